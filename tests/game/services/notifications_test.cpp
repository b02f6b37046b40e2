// What the device reminds the player of: only what he has agreed to, at the right time.
#include "app/played_server.h"
#include "engine/bridge/bridge.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/property_store.h"
#include "game/platform/notification_scheduler.h"
#include "game/profile/inventory/daily_login_bonus_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state_writer.h"
#include "game/store/vip_manager.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/game_start.h"
#include "tests/game/platform/notification_recorder.h"

namespace Krell {
namespace {

using enum NotificationType;

struct Reminded : GameStart {
    explicit Reminded(const std::filesystem::path& folder = {}, const char* edition = "store",
                      std::unique_ptr<SimulatedClock> clock = nullptr)
        : GameStart(folder, [&](EngineOptions& options) {
              options.settings["edition"] = edition;
              options.clock = std::move(clock);
          })
    {
        device = NotificationRecorder::Start();
        UntilMenu("landing");
        Until([] { return DialogSystem::Instance().Empty(); });
    }
    void Ask(const char* answer)
    {
        ASSERT_TRUE(NotificationManager::TryEnableNotificationScheduling());
        UntilDialog("notification_prompt");
        loop.Frames(30);
        PressInDialog(answer);
        loop.Frames(60);
    }
    std::string Planned(NotificationType kind) // hours from now
    {
        std::string hours;
        for (auto& entry : device->entries)
            if (entry.category == NameOf(kind))
                hours += ToFixed((entry.time - Time::DeviceUtc()).TotalHours(), 1) + " ";
        return hours;
    }
    static int Wanted() { return (*PlayerState::Instance())->NotificationsEnabledFlags; }
    std::shared_ptr<NotificationRecorder> device;
};

TEST(NotificationsTest, ARefusalOutlivesTheNextStart)
{
    TemporaryFolder folder;
    {
        Reminded game(folder.Path());
        game.Ask("Button_negative");
        EXPECT_EQ(Reminded::Wanted(), 0);
        EXPECT_EQ(game.device->timesAsked, 0);
        // He wants one of them after all: now the device asks.
        NotificationScheduler::SetNotificationEnabled(PlayReminder, true);
        EXPECT_GE(game.device->timesAsked, 1);
        EXPECT_EQ(game.Planned(PlayReminder), "72.0 ");
        QXPropertyStore::Save();
    }
    Reminded game(folder.Path());
    EXPECT_EQ(Reminded::Wanted(), 1 << int(PlayReminder));
    EXPECT_FALSE(NotificationManager::TryEnableNotificationScheduling()) << "he has answered";
    game.Until([&] { return game.Planned(PlayReminder) == "72.0 "; }); // from this start on
}

TEST(NotificationsTest, RemindsWhenThereIsSomething)
{
    Reminded game;
    NotificationScheduler::RefreshReminders();
    EXPECT_TRUE(game.device->entries.empty()) << "nobody has asked him";
    game.Ask("Button_okay");
    EXPECT_EQ(Reminded::Wanted(), 0xff);
    EXPECT_EQ(game.Planned(PlayReminder), "72.0 ") << "he may never come back";
    EXPECT_EQ(game.Planned(FreeSpriteDrop), "") << "he doesn't know companions yet";
    WithPlayerStateWriter("test", [&](PlayerStateWriter& writer) {
        writer.PlayerState().SetTickets(0);
        writer.PlayerState().SetLastTicketRefresh(Time::DeviceLocal());
    });
    NotificationScheduler::RefreshReminders();
    EXPECT_EQ(game.Planned(TicketsRefilled), "") << "nor events";
    WithPlayerStateWriter("test", [](PlayerStateWriter& writer) { writer.PlayerState().SetXP(100'000); });
    NotificationScheduler::RefreshReminders();
    EXPECT_EQ(game.Planned(TicketsRefilled), "2.0 ") << "they are back sooner, but he has hardly left";
    EXPECT_EQ(game.Planned(GarnetRingReminder), "24.0 ");

    WithPlayerStateWriter("test",
                          [](PlayerStateWriter& writer) { VipManager::Instance()->PurchaseVipMode(24, writer); });
    EXPECT_EQ(game.Planned(TicketsRefilled), "") << "Krell Boost has brought them";
    EXPECT_EQ(game.Planned(FreeSpriteDrop), "1.0 ") << "he has hardly left";
    NotificationScheduler::SetNotificationEnabled(GarnetRingReminder, false);
    EXPECT_EQ(game.Planned(GarnetRingReminder), "");

    game.loop.Frames(48, 3600);
    game.loop.engine->Post({HostEvent::Pause});
    game.loop.Frames(1);
    EXPECT_EQ(game.Planned(PlayReminder), "72.0 ") << "he has played until now";
}

TEST(NotificationsTest, WakesNobodyAndCallsNobodyWhoIsThere)
{
    DateTime afternoon(2026, 1, 31, 13, 30, 0, DateTime::Kind::Utc); // half past ten in the evening where he lives
    auto own = std::make_unique<SimulatedClock>(afternoon, TimeSpan::FromHours(9));
    auto& clock = *own;
    Reminded game({}, "store", std::move(own));
    game.Ask("Button_okay");
    WithPlayerStateWriter("test", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetXP(100'000);
        writer.PlayerState().SetTickets(0);
    });
    NotificationScheduler::RefreshReminders();
    EXPECT_EQ(game.Planned(FreeSpriteDrop), "10.5 ");
    EXPECT_EQ(game.Planned(TicketsRefilled), "11.5 ") << "not both at once";
    EXPECT_EQ(game.Planned(GarnetRingReminder), "34.5 ");
    // The boost would end late in the evening, at half past four, and in the morning. He hears of it while he is awake.
    for (auto [hours, planned] : {std::pair{30 * 24, "717.5 "}, {6, "717.5 "}, {6, "731.0 "}}) {
        WithPlayerStateWriter("test", [hours = hours](PlayerStateWriter& writer) {
            VipManager::Instance()->PurchaseVipMode(hours, writer);
        });
        EXPECT_EQ(game.Planned(KrellBoostReminder), planned);
    }

    game.loop.engine->Post({HostEvent::Pause});
    game.loop.Frames(1);
    clock.Advance(20 * 3600); // he comes back before it
    game.loop.engine->Post({HostEvent::Resume});
    game.loop.Frames(1);
    EXPECT_EQ(game.Planned(GarnetRingReminder), "24.0 ");
}

TEST(NotificationsTest, TellsTheAddressOnlyOfWhoWantsNews)
{
    Reminded game;
    Bridge::Post("Notifications", "Native_ReceivedPushToken", "token");
    game.loop.Frames(2);
    EXPECT_EQ(NotificationManager::GetDevicePushNotificationToken(), "");
    game.Ask("Button_okay");
    EXPECT_EQ(NotificationManager::GetDevicePushNotificationToken(), "token");
    NotificationScheduler::SetNotificationEnabled(PushNotifications, false);
    EXPECT_EQ(NotificationManager::GetDevicePushNotificationToken(), "");
}

TEST(NotificationsTest, OpensThePageOfTheOneThatWasTapped)
{
    TemporaryFolder folder;
    {
        Reminded game(folder.Path());
        game.Ask("Button_okay");
        WithPlayerStateWriter("test",
                              [](PlayerStateWriter& writer) { writer.PlayerState().SetCompletedFTUEPhases(0x3ff); });
        QXPropertyStore::Save();
    }
    GameStart game(folder.Path(), [](EngineOptions& options) { options.settings["edition"] = "store"; });
    NotificationRecorder::Start()->received = {{"action", "GoToPage"}, {"pageName", "events"}};
    game.Until([] { return DialogSystem::Instance().IsOpen(); }); // the day's bonus comes first
    DialogSystem::Instance().CloseCurrentPage();
    game.UntilMenu("events");
}

TEST(NotificationsTest, WhoTurnsOutToBeAChildHearsNothingMore)
{
    TemporaryFolder folder;
    {
        Reminded game(folder.Path());
        game.Ask("Button_okay");
        WithPlayerStateWriter("test", [](PlayerStateWriter& writer) {
            writer.PlayerState().SetPlayersAge(8);
            QXEventDispatch::GenerateEvent("PlayersAgeSet", &writer);
        });
    }
    GameStart game(folder.Path(), [](EngineOptions& options) { options.settings["edition"] = "store"; });
    PlayedServer server;
    auto device = NotificationRecorder::Start();
    device->entries.push_back({.text = "Where are you?", .category = "PlayReminder"}); // from last time
    game.UntilDialog("player_consent");
    game.loop.Frames(30);
    game.PressInDialog("Agree");
    game.Until([&] { return device->entries.empty(); });
    game.Until([&] { return server.Count("PostPNSToken") > 0; });
    EXPECT_EQ(server.Bodies("PostPNSToken")[0]["deviceToken"], "");
    EXPECT_EQ(device->timesAsked, 0);
}

// A window shows none.
TEST(NotificationsTest, NobodyIsAskedWhatNoDeviceShows)
{
    for (bool hasService : {false, true}) {
        GameStart game({}, [](EngineOptions& options) { options.settings["edition"] = "store"; });
        if (hasService) NotificationRecorder::Start();
        game.UntilMenu("landing");
        WithPlayerStateWriter("test",
                              [](PlayerStateWriter& writer) { writer.PlayerState().SetCompletedFTUEPhases(0x3ff); });
        DailyLoginBonusManager::Instance()->ClaimBonuses();
        PlayerStats::Instance()->IncreaseStatBy(PlayerStats::GenericStat::NumberOfRuns, 1);
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
        game.UntilMenu("settings");
        auto list = MenuSystem::Instance().CurrentPage()->Owner().FindChild("Content/Panel/View/List");
        EXPECT_EQ(list->FindChild("Reminders")->IsActive(), hasService);
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing);
        game.UntilMenu("landing");
        game.loop.Frames(60);
        EXPECT_EQ(DialogSystem::Instance().IsPageOpen(DialogPageIdentifier::notification_prompt), hasService);
    }
}

TEST(NotificationsTest, TheKidsEditionHasNone)
{
    Reminded game({}, "kids");
    EXPECT_EQ(Reminded::Wanted(), 0);
    for (auto& kind : EnumOf<NotificationType>().Members())
        NotificationScheduler::SetNotificationEnabled(NotificationType(kind.value), true);
    EXPECT_EQ(game.device->timesAsked, 0);
    EXPECT_TRUE(game.device->entries.empty());
}

} // namespace
} // namespace Krell
