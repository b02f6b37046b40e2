#include "game/ui/gui_list.h"
#include "game/ui/page_identifiers.h"
#include "game/util/names.h"
#include "tests/engine/game_loop.h"
#include <gmock/gmock.h>
#include <set>

namespace Krell {

namespace {

template<class E> void AddPages(PageType type, std::set<int64_t>& values, std::set<std::string>& scenes)
{
    for (auto& member : engine::EnumOf<E>().Members().subspan(1)) {
        EXPECT_EQ(GuiList::IdentifierToCRC(member.name), member.value) << member.name;
        EXPECT_TRUE(values.insert(member.value).second) << member.name;
        auto scene = GuiList::IdentifierToSceneName(member.name, type);
        EXPECT_EQ(GuiList::SceneNameToIdentifier(GuiList::IdentifierToSceneName(member.name, type, true, true), type),
                  member.name);
        scenes.insert(scene);
    }
}

} // namespace

TEST(PageIdentifiers, EachPageHasItsNumberAndItsScene)
{
    std::set<int64_t> values;
    std::set<std::string> scenes{
        "s_boot",   "s_common", "s_daily_login_bonuses", "s_game", "s_gui", "s_missions", "s_prizes", "s_sprites",
        "s_tracks", "s_vendor"};
    AddPages<MenuPageIdentifier>(PageType::Menu, values, scenes);
    AddPages<DialogPageIdentifier>(PageType::Dialog, values, scenes);
    AddPages<OverlayPageIdentifier>(PageType::Overlay, values, scenes);
    EXPECT_EQ(values.size(), 25u + 50u + 40u);
    EXPECT_EQ(scenes, std::set<std::string>(std::begin(SceneNames::All), std::end(SceneNames::All)));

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
