#include "engine/device/actions.h"
#include "engine/driver/loopback_server.h"
#include "engine/ui/widget.h"
#include "game/foundation/language.h"
#include "game/menus/settings_page.h"
#include "game/profile/state/player_state_writer.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/game_start.h"
#include "tests/game/platform/notification_recorder.h"

namespace Krell {
namespace {

TEST(SettingsPageTest, OnlyThePlayerChangesWhatHeIsRemindedOf)
{
    GameStart start({}, [](EngineOptions& options) {
        options.settings["edition"] = "store";
        options.settings["supportAddress"] = "help me?@krell.example";
    });
    NotificationRecorder::Start();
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

TEST(SettingsPageTest, WhoComesBackFindsTheListWhereHeLeftIt)
{
    GameStart start({}, [](EngineOptions& options) { options.settings["edition"] = "store"; });
    start.UntilMenu("landing");
    auto list = [&] {
        start.UntilMenu("settings");
        return MenuSystem::Instance().CurrentPage()->Owner().GetBelow<ScrollView>();
    };
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
    list()->SetVerticalPosition(0.3f);
    start.PressInMenu("Credits");
    start.UntilMenu("credits");
    MenuSystem::Instance().MoveToPreviousPage();
    EXPECT_NEAR(list()->Position().y, 0.3, 0.01);
    MenuSystem::Instance().MoveToPreviousPage();
    start.UntilMenu("landing");
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
    EXPECT_EQ(list()->Position().y, 1) << "another time it begins at its top";
}

// TEXT_PRIVACY_5_BODY tells the parents what is in it.
TEST(SettingsPageTest, AChildsLetterDoesntTellItsAdvertisingId)
{
    GameStart start; // the kids' edition
    start.UntilMenu("landing");
    std::string link;
    SetDeviceActions(
        {.openLink = [&](const std::string& address) { return link = address, true; }, .writeClipboard = {}});
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
    start.UntilMenu("settings");
    MenuSystem::Instance().CurrentPage().As<Velox::UI::Content::SettingsPage>()->SendSupportEmail();
    EXPECT_TRUE(Contains(link, "Device%20Id")) << link;
    EXPECT_FALSE(Contains(link, "Advertis")) << link;
}

TEST(SettingsPageTest, TheServerTellsWhereTheLegalTextsAre)
{
    LoopbackServer server([](const std::string&) {
        std::string body = R"({"PP":"https://krell.example/privacy","TOU":7})";
        return "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: " + ToText(body.size()) + "\r\n\r\n" + body;
    });
    GameStart start({}, [](EngineOptions& options) { options.settings["edition"] = "store"; });
    start.UntilMenu("landing");
    auto live = std::make_shared<Ostrel::Localisation::QXLiveStrings>();
    ASSERT_TRUE(live->LoadFromSaveData(R"({"status":0,"hash":"h","entries":[{"k":"LEGAL_DOCUMENTS_FILE_URL","v":")" +
                                       server.Address("/documents") + R"("}]})"));
    QXLanguage::Strings()->SetLiveStrings(live);
    std::string link;
    SetDeviceActions(
        {.openLink = [&](const std::string& address) { return link += address, true; }, .writeClipboard = {}});
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
    start.UntilMenu("settings");
    auto legal = MenuSystem::Instance().CurrentPage()->Owner().FindChild("Content/Panel/View/List/Legal");
    for (int i = 0; i < 2; ++i) legal->FindChild("Privacy")->Get<Button>()->Press();
    start.loop.Frames(5);
    EXPECT_EQ(link, "https://krell.example/privacy");
    EXPECT_FALSE(legal->FindChild("No connection")->IsActive());
    legal->FindChild("Terms")->Get<Button>()->Press();
    start.loop.Frames(5);
    EXPECT_EQ(link, "https://krell.example/privacy");
    EXPECT_TRUE(legal->FindChild("No connection")->IsActive());
}

} // namespace
} // namespace Krell
