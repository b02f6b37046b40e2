#include "engine/device/actions.h"
#include "engine/ui/widget.h"
#include "game/profile/state/player_state_writer.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

TEST(SettingsPageTest, OnlyThePlayerChangesWhatHeIsRemindedOf)
{
    GameStart start({}, [](EngineOptions& options) {
        options.settings["edition"] = "store";
        options.settings["supportAddress"] = "help me?@krell.example";
    });
    start.UntilMenu("landing");
    WithPlayerStateWriter("test", [](PlayerStateWriter& writer) {
        for (auto kind :
             {NotificationType::CollectPrize, NotificationType::EventIsEnding, NotificationType::PlayReminder})
            writer.PlayerState().SetNotificationEnabled(kind, true);
    });
    auto enabled = [] {
        std::string kinds;
        for (int kind = 0; kind <= int(NotificationType::KrellBoostReminder); ++kind)
            if (PlayerState::Instance()->IsNotificationEnabled(NotificationType(kind))) kinds += ToText(kind) + " ";
        return kinds;
    };
    auto before = enabled();
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
    start.UntilMenu("settings");
    start.loop.Frames(5);
    EXPECT_EQ(enabled(), before) << "opening the page changed it";
    auto list = MenuSystem::Instance().CurrentPage()->Owner().FindChild("Content/Panel/View/List");
    list->FindChild("Reminders/Events")->Get<Toggle>()->SetOn(false); // both kinds at once
    EXPECT_FALSE(PlayerState::Instance()->IsNotificationEnabled(NotificationType::CollectPrize));
    EXPECT_FALSE(PlayerState::Instance()->IsNotificationEnabled(NotificationType::EventIsEnding));
    EXPECT_TRUE(PlayerState::Instance()->IsNotificationEnabled(NotificationType::PlayReminder));

    std::string link;
    SetDeviceActions(
        {.openLink = [&](const std::string& address) { return link = address, true; }, .writeClipboard = {}});
    list->FindChild("Legal/Support")->Get<Button>()->Press();
    EXPECT_EQ(link.find("mailto:help%20me%3F@krell.example?subject=Jorrin%20Lunge"), 0u) << link;
    EXPECT_EQ(link.find_first_of(" +\n"), std::string::npos) << link;
}

} // namespace
} // namespace Krell
