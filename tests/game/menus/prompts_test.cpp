// Dialogs that ask for themselves, and those that ask for the player's age.
#include "app/played_server.h"
#include "engine/ui/widget.h"
#include "game/foundation/property_store.h"
#include "game/menus/ladder/xp_progress_manager.h"
#include "game/menus/prompts/interstitial_trigger_controller.h"
#include "game/menus/prompts/rate_us.h"
#include "game/profile/inventory/daily_login_bonus_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state_writer.h"
#include "game/run/game_flow.h"
#include "game/run/pause_system.h"
#include "game/ui/page_identifiers.h"
#include "game/vaz/server_dispatch.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using Rule = InterstitialTriggerController;
using Fields = std::vector<std::pair<const char*, Value>>;

// The game at home with the tutorial done, on a day of our choice, with one more rule than it ships with.
class Home {
public:
    Home(const std::filesystem::path& folder, DateTime utc, const Fields& fields)
        : game(folder, [&](EngineOptions& options) {
              auto own = std::make_unique<SimulatedClock>(utc);
              clock = own.get();
              options.clock = std::move(own);
          })
    {
        game.UntilMenu("landing");
        WithPlayerStateWriter("test",
                              [](PlayerStateWriter& writer) { writer.PlayerState().SetCompletedFTUEPhases(0x3ff); });
        auto& object = SceneObject::Create("rule");
        object.SetActive(false);
        rule = &object.Add<Rule>();
        Set("m_dialogId", std::string("news"));
        Set("m_pageToOpen", DialogPageIdentifier::new_features);
        Set("m_location", MenuPageIdentifier::settings);
        for (auto& [name, value] : fields) Set(name, value);
        object.SetActive(true);
        Goes(MenuPageIdentifier::credits);
    }
    void Set(const char* field, const Value& value)
    {
        EXPECT_TRUE(rule->GetType().FindField(field)->Set(*rule, value)) << field;
    }
    bool Goes(MenuPageIdentifier page) // and whether the dialog comes
    {
        DialogSystem::Instance().CloseAllPages();
        game.loop.Frames(30);
        MenuSystem::Instance().MoveToPage(page);
        game.loop.Frames(90);
        return DialogSystem::Instance().IsPageOpen(DialogPageIdentifier::new_features);
    }
    bool ComesBack() // to the rule's page
    {
        Goes(MenuPageIdentifier::credits);
        return Goes(MenuPageIdentifier::settings);
    }
    std::string Remembered(const char* key)
    {
        auto& entries = (*PlayerState::Instance())->DialogManager;
        auto entry = entries.find(key);
        return entry == entries.end() ? "nothing" : entry->second;
    }
    SimulatedClock* clock = nullptr;
    GameStart game;
    Ref<Rule> rule;
};

TEST(PromptsTest, OnceADayAndTwiceInAll)
{
    TemporaryFolder folder;
    Fields fields{{"m_triggerType",
                   Rule::TriggerType(int(Rule::TriggerType::OnceDaily) | int(Rule::TriggerType::NumberOfImpressions))},
                  {"m_timesToShowTotal", 2}};
    DateTime day(2026, 12, 30, 12, 0, 0, DateTime::Kind::Utc);
    {
        Home home(folder.Path(), day, fields);
        EXPECT_TRUE(home.Goes(MenuPageIdentifier::settings));
        EXPECT_EQ(home.Remembered("DialogTimesShown_news"), "1");
        EXPECT_FALSE(home.ComesBack());
        home.game.loop.engine.reset();
    }
    Home home(folder.Path(), day.AddHours(2), fields);
    EXPECT_FALSE(home.ComesBack()) << "it forgot that it was shown before the restart";
    home.clock->SetUtc(day.AddDays(1));
    EXPECT_TRUE(home.ComesBack());
    EXPECT_EQ(home.Remembered("DialogTimesShown_news"), "2");
    home.clock->SetUtc(day.AddDays(2)); // over the new year
    EXPECT_FALSE(home.ComesBack());
}

TEST(PromptsTest, WhatWasShownWhileTheClockWasWrongComesAgain)
{
    Home home({}, DateTime(2036, 12, 31, 12, 0, 0, DateTime::Kind::Utc),
              {{"m_triggerType", Rule::TriggerType::OnceDaily}});
    EXPECT_TRUE(home.Goes(MenuPageIdentifier::settings));
    home.clock->SetUtc(DateTime(2027, 12, 5, 12, 0, 0, DateTime::Kind::Utc));
    EXPECT_TRUE(home.ComesBack());
}

TEST(PromptsTest, EachTestCanRefuse)
{
    using enum Rule::TriggerType;
    Home home({}, DateTime(2026, 7, 15, 12, 0, 0, DateTime::Kind::Utc), {});
    struct Case {
        const char* what;
        Fields fields;
        bool shown;
    } cases[] = {
        {"the window of dates",
         {{"m_triggerType", DateInterval},
          {"m_startDate", std::string("15/07/2026 12:00")},
          {"m_endDate", std::string("16/07/2026 12:00")}},
         true},
        {"a window that is over", {{"m_endDate", std::string("15/07/2026 11:59")}}, false},
        {"an interval without a length", {{"m_triggerType", TimeInterval}}, false},
        {"an interval never shown before", {{"m_intervalInDays", 3}, {"m_dialogId", std::string("other")}}, true},
        {"an interval just shown", {}, false},
        {"too few runs",
         {{"m_triggerType", NumberOfRuns}, {"m_dialogId", std::string("runs")}, {"m_minRunCount", 1}},
         false},
        {"an event that nobody allowed", {{"m_triggerType", EventActive}}, false},
        {"the switch", {{"m_triggerType", OnceSession}, {"m_killSwitch", true}}, false},
    };
    for (auto& c : cases) {
        for (auto& [name, value] : c.fields) home.Set(name, value);
        EXPECT_EQ(home.ComesBack(), c.shown) << c.what;
    }
}

TEST(PromptsTest, AnEventIsAnnouncedOnceItHasBegun)
{
    TemporaryFolder folder;
    Home home(folder.Path(), DateTime(2026, 7, 15, 12, 0, 0, DateTime::Kind::Utc),
              {{"m_triggerType", Rule::TriggerType::EventActive}});
    PlayedServer server;
    server.StartEvents();
    auto events = server.Events();
    events[1].Params = {{"showinterstitial", "true"}, {"contentid", "news"}, {"priority", "5"}};
    events[0].Params = {{"showinterstitial", "true"}, {"contentid", "nobody's"}, {"priority", "9"}};
    auto start = std::exchange(events[1].StartTimeUTC, events[1].EndTimeUTC - 1);
    server.Publish(events);
    EXPECT_FALSE(home.ComesBack());
    events[1].StartTimeUTC = start;
    server.Publish(events);
    server.Publish({}); // gone before he is there
    EXPECT_FALSE(home.ComesBack());
    server.Publish(events);
    EXPECT_TRUE(home.ComesBack());

    events[1].RequiredXP = 40;
    server.Publish(events);
    EXPECT_FALSE(home.ComesBack()) << "he can't run it";
    events[1].RequiredXP = 0;
    server.Publish(events);
    EXPECT_TRUE(home.ComesBack());
    WithPlayerStateWriter("test",
                          [&](PlayerStateWriter& writer) { writer.PlayerState().AddEnteredEvent(events[1].EventId); });
    EXPECT_FALSE(home.ComesBack()) << "he has run it";
}

// Phones keep a game in memory for days.
TEST(PromptsTest, EachDayBringsItsPrizesWithoutANewStart)
{
    for (auto* edition : {"kids", "store"}) {
        SCOPED_TRACE(edition);
        SimulatedClock* clock = nullptr;
        GameStart game({}, [&](EngineOptions& options) {
            options.settings["edition"] = edition;
            options.clock.reset(clock = new SimulatedClock(DateTime(2027, 12, 6, 12, 0, 0, DateTime::Kind::Utc)));
        });
        game.UntilMenu("landing");
        WithPlayerStateWriter("test",
                              [](PlayerStateWriter& writer) { writer.PlayerState().SetCompletedFTUEPhases(0x3ff); });
        auto comesBackAfter = [&](double hours) {
            game.loop.engine->Post({HostEvent::Pause});
            game.loop.Frames(1);
            clock->Advance(hours * 3600);
            game.loop.engine->Post({HostEvent::Resume});
            game.loop.Frames(60);
            return DialogSystem::Instance().IsPageOpen(DialogPageIdentifier::daily_login_bonus);
        };
        DailyLoginBonusManager::Instance()->ClaimBonuses();
        EXPECT_FALSE(comesBackAfter(8));
        EXPECT_TRUE(comesBackAfter(8));
        DailyLoginBonusManager::Instance()->ClaimBonuses();
        DialogSystem::Instance().CloseAllPages();
        game.loop.Frames(60);

        DialogSystem::Instance().ShowPage(DialogPageIdentifier::rate_us);
        game.UntilDialog("rate_us");
        EXPECT_FALSE(comesBackAfter(24)) << "it lies over another dialog";
        DialogSystem::Instance().CloseAllPages();
        game.UntilDialog("daily_login_bonus");
        DailyLoginBonusManager::Instance()->ClaimBonuses();
        DialogSystem::Instance().CloseAllPages();
        game.loop.Frames(60);

        GameFlow::Instance()->StartFreeRun();
        game.Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
        EXPECT_FALSE(comesBackAfter(24)) << "it lies over the run";
        PauseSystem::Instance()->RequestPause(true);
        game.UntilMenu("pause");
        PauseSystem::Instance()->RequestQuit();
        game.UntilMenu("results");
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing, true);
        game.UntilDialog("daily_login_bonus");
    }
}

TEST(PromptsTest, WhoWillRateLaterIsAskedInAWeek)
{
    DateTime day(2026, 7, 15, 12, 0, 0, DateTime::Kind::Utc);
    Home home({}, day, {});
    PlayedServer server;
    server.StartEvents();
    home.game.Until([] { return ServerDispatch::IsOnline(); });
    PlayerStats::Instance()->IncreaseStatBy(PlayerStats::GenericStat::NumberOfRuns, 5);
    auto& rating = *RateUs::Instance();
    EXPECT_TRUE(rating.TryShowRateUsDialog());
    rating.UserRequest_RateLater();
    for (auto& [days, isAsked] : {std::pair(0., false), {6.9, false}, {7.1, true}, {-8., true}}) {
        home.clock->SetUtc(day.AddDays(days)); // it may have been wrong
        EXPECT_EQ(rating.TryShowRateUsDialog(), isAsked) << days;
    }
}

TEST(PromptsTest, WhoeverRunsAtOnceHearsOfItWhenHeIsBack)
{
    Home home({}, DateTime(2026, 7, 15, 12, 0, 0, DateTime::Kind::Utc), {{"m_location", MenuPageIdentifier::landing}});
    DailyLoginBonusManager::Instance()->ClaimBonuses();
    auto& menus = MenuSystem::Instance();
    menus.MoveToPage(MenuPageIdentifier::landing);
    home.game.UntilMenu("landing");
    auto& flow = *GameFlow::Instance();
    flow.StartFreeRun();
    home.game.Until([&] { return flow.RunInProgress(); }, 30);
    home.game.loop.Frames(60);
    EXPECT_TRUE(DialogSystem::Instance().Empty()) << "it lies over the run";
    PauseSystem::Instance()->RequestPause(true);
    home.game.UntilMenu("pause");
    PauseSystem::Instance()->RequestQuit();
    home.game.UntilMenu("results");
    EXPECT_TRUE(DialogSystem::Instance().Empty());
    menus.MoveToPage(MenuPageIdentifier::landing, true);
    home.game.Until([] { return DialogSystem::Instance().IsPageOpen(DialogPageIdentifier::new_features); });
}

TEST(PromptsTest, ANewLevelIsSurpriseEnough)
{
    Home home({}, DateTime(2026, 7, 15, 12, 0, 0, DateTime::Kind::Utc),
              {{"m_locationType", Rule::LocationType::AfterDailyBonus}});
    *XPProgressManager::LevelUpShownSinceLastRun = true;
    EXPECT_FALSE(Rule::TryToShowDialog("news"));
    *XPProgressManager::LevelUpShownSinceLastRun = false;
    EXPECT_FALSE(Rule::TryToShowDialog("nobody's"));
    EXPECT_TRUE(Rule::TryToShowDialog("news"));
}

TEST(PromptsTest, WhoeverClosesTheBonusOfTheDayHasIt)
{
    Home home({}, DateTime(2026, 7, 15, 12, 0, 0, DateTime::Kind::Utc), {});
    home.Goes(MenuPageIdentifier::landing);
    auto& dialogs = DialogSystem::Instance();
    ASSERT_TRUE(dialogs.IsPageOpen(DialogPageIdentifier::daily_login_bonus));
    dialogs.CurrentPage()->Owner().FindBelow("Button_close")->Get<Button>()->Press();
    EXPECT_EQ((*PlayerState::Instance())->LocalInboxItems.size(), 1u);
    home.Goes(MenuPageIdentifier::credits);
    home.Goes(MenuPageIdentifier::landing);
    EXPECT_TRUE(dialogs.Empty()) << "he is asked again";
}

TEST(PromptsTest, WhoseProgressCantBeSavedIsToldSoOnce)
{
    TemporaryFolder folder;
    Home home(folder.Path(), DateTime(2026, 7, 15, 12, 0, 0, DateTime::Kind::Utc), {});
    std::filesystem::create_directory(folder.Path() / ".save.new"); // where the new file would be written first
    QXPropertyStore::Save();
    auto isTold = [&] {
        home.Goes(MenuPageIdentifier::landing);
        return DialogSystem::Instance().IsPageOpen(DialogPageIdentifier::general_information);
    };
    EXPECT_TRUE(isTold());
    home.Goes(MenuPageIdentifier::credits);
    EXPECT_FALSE(isTold());
    std::filesystem::remove(folder.Path() / ".save.new");
    home.game.loop.errors.clear();
}

TEST(AgeDialogTest, TakesTwoDigitsAndStoresThem)
{
    GameStart game;
    game.UntilMenu("landing");
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::age_gate, true);
    game.loop.Frames(60);
    auto& page = DialogSystem::Instance().CurrentPage()->Owner();
    auto press = [&](const char* key) { page.FindChild(std::string("Content/Panel/") + key)->Get<Button>()->Press(); };
    press("Row 3/0"); // no age begins so
    press("Row 3/Confirm");
    EXPECT_EQ((*PlayerState::Instance())->PlayersAge, -1);
    for (auto* key : {"Row 0/1", "Row 0/2", "Row 0/3"}) press(key);
    game.loop.Frames(2);
    EXPECT_FALSE(page.FindChild("Content/Panel/Row 1/4")->Get<Button>()->interactable);
    press("Row 3/Confirm");
    press("Row 3/Confirm");
    EXPECT_EQ((*PlayerState::Instance())->PlayersAge, 12);
    game.loop.Frames(60);
    EXPECT_EQ(DialogSystem::Instance().CurrentPage()->Identifier(), "general_information"); // start again, please
}

} // namespace
} // namespace Krell
