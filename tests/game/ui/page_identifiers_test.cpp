#include "game/ui/gui_list.h"
#include "game/ui/page_identifiers.h"
#include "game/util/names.h"
#include "tests/engine/game_loop.h"
#include <gmock/gmock.h>
#include <set>

namespace Krell {

namespace {

template<class E> void CheckPages(PageType type, std::set<int64_t>& values)
{
    for (auto& member : engine::EnumOf<E>().Members().subspan(1)) {
        EXPECT_EQ(GuiList::IdentifierToCRC(member.name), member.value) << member.name;
        EXPECT_TRUE(values.insert(member.value).second) << member.name;
        EXPECT_EQ(GuiList::SceneNameToIdentifier(GuiList::IdentifierToSceneName(member.name, type, true, true), type),
                  member.name);
    }
}

} // namespace

TEST(PageIdentifiers, EachPageHasItsNumberAndItsScene)
{
    std::set<int64_t> values;
    CheckPages<MenuPageIdentifier>(PageType::Menu, values);
    CheckPages<DialogPageIdentifier>(PageType::Dialog, values);
    CheckPages<OverlayPageIdentifier>(PageType::Overlay, values);
    EXPECT_EQ(GuiList::IdentifierToSceneName("Events_Info", PageType::Menu), SceneNames::s_menu_Events_Info);

    EXPECT_EQ(int(MenuPageIdentifier::landing), 796970992);
    EXPECT_EQ(int(MenuPageIdentifier::settings), -594951306);
    EXPECT_EQ(GuiList::IdentifierToCRC("EVENTS_INFO"), int(MenuPageIdentifier::Events_Info));
}

TEST(PageIdentifiers, UnknownValuesShowTheirBits)
{
    EXPECT_EQ(OstrelEnumExtensions::GetString(OverlayPageIdentifier::None), "None");
    EXPECT_EQ(OstrelEnumExtensions::GetString(OverlayPageIdentifier::ingameHUD), "ingameHUD");
    EXPECT_EQ(OstrelEnumExtensions::GetString(OverlayPageIdentifier(0x1234ABCD)), "0x1234ABCD");
    EXPECT_EQ(OstrelEnumExtensions::GetString(OverlayPageIdentifier(42)), "0x2A");
}

TEST(PageIdentifiers, FindThePagesThatHaveAScene)
{
    engine::GameLoop loop;
    for (auto* scene : {"s_menu_results", "s_menu_Events_Info", "s_dialog_revive", "s_gui"})
        loop.content.Write("scenes/" + std::string(scene) + ".json", "{}");
    EXPECT_THAT(GuiList::GetPageIdentifiersFromScenes(PageType::Menu), testing::ElementsAre("Events_Info", "results"));
}

} // namespace Krell
