#include "app/played_server.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/language_string_identifier.h"
#include "game/menus/characters/character_content.h"
#include "game/menus/dialogs/event_dialogs.h"
#include "game/menus/events/event_info.h"
#include "game/menus/events/event_progress.h"
#include "game/menus/events/event_widgets.h"
#include "game/menus/events/events_menu.h"
#include "game/menus/inbox/inbox_banner.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/progression/end_run.h"
#include "game/profile/progression/feature_unlock_manager.h"
#include "game/profile/state/player_state_writer.h"
#include "game/run/game_flow.h"
#include "game/run/scoring.h"
#include "game/runscreens/ftue/ftue_manager.h"
#include "game/runscreens/results/results_page.h"
#include "game/ui/page_identifiers.h"
#include "game/util/time_utils.h"
#include "game/vaz/server_dispatch_events.h"
#include "tests/game/game_start.h"

namespace Krell {

using VJVazTypes::EventDef;

namespace {

// The other edition, with a server that answers.
struct Events : GameStart {
    Events() : GameStart({}, [](EngineOptions& options) { options.settings["edition"] = "store"; })
    {
        UntilMenu("landing");
        loop.Frames(30);
        server.StartEvents();
    }
    void SetTickets(int count)
    {
        PlayerStateWriter writer("Test");
        writer.PlayerState().AddTickets(count - (*PlayerState::Instance())->Tickets);
    }
    static int Tickets() { return (*PlayerState::Instance())->Tickets; }
    static std::shared_ptr<Event> Of(int id) { return EventsController::Instance()->FindEvent(id); }
    void Change(int id, const std::function<void(EventDef&)>& change)
    {
        auto events = server.Events();
        change(events[size_t(id - 1)]);
        server.Publish(events);
    }
    void OpenPageOf(int id)
    {
        EventInfo::Open(Of(id));
        UntilMenu("Events_Info");
    }
    static std::string Text(std::string_view path)
    {
        auto object = Objects::FindObject(path);
        auto text = object ? object->Get<engine::Text>() : nullptr;
        return text ? text->text : "(not seen)";
    }
    PlayedServer server;
};

TEST(EventsPagesTest, ThePageThatSwipesInShowsWhoWillRun)
{
    Events game;
    int id = PlayedServer::RankingEvent;
    game.Change(id, [](EventDef& event) { event.SpecialLineUp = "Korvo,Lira,Brund"; });
    EventEnterDialog::EventCommence(game.Of(id));
    game.loop.Frames(30);
    auto places = Objects::FindObject("/Game swipe")->GetAllBelow<CharacterSlotSpecificContent>();
    EXPECT_EQ(places.size(), 3u);
    for (auto& place : places)
        EXPECT_EQ(place->GetCharacter(), game.Of(id)->m_definition.SpecialLineUp()[size_t(place->Slot())]);
}

TEST(EventsPagesTest, ARunCostsItsTicketsOnceTheServerAgrees)
{
    Events game;
    int id = PlayedServer::RankingEvent;
    game.server.Mine().entries[id].score = 50'000; // his best run so far
    game.Change(id, [](EventDef& event) { event.Cost = 3; });
    game.SetTickets(1);
    game.OpenPageOf(id);
    EventInfo::Instance->Get()->StartEvent();
    ASSERT_TRUE(game.UntilDialog("tickets"));
    EXPECT_EQ(game.Text("/Tickets/Content/Panel/Several"), "You need 2 more tickets");
    DialogSystem::Instance().CloseAllPages();
    game.SetTickets(3);
    game.Until([] { return DialogSystem::Instance().Empty(); });

    auto road = *VJVaz::RequestRoad;
    std::pair<int, const char*> refusals[] = {{5, "Event Closed"},
                                              {VJVazTypes::EventEnterResponse::OtherError, "Can't Reach the Server"}};
    for (auto& refusal : refusals) {
        *VJVaz::RequestRoad = [&](std::string_view endpoint, auto body, auto answer) {
            if (endpoint != "EventEnter") return road(endpoint, body, answer);
            answer(0,
                   ToObject(VJVazTypes::EventEnterResponse{0, refusal.first, {}})); // at once, before the dialog stands
        };
        EventInfo::Instance->Get()->StartEvent();
        ASSERT_TRUE(game.UntilDialog("general_information"));
        EXPECT_EQ(game.Text("/General Information/Content/Panel/Title"), refusal.second);
        EXPECT_EQ(game.Tickets(), 3);
        DialogSystem::Instance().CloseAllPages();
        game.Until([] { return DialogSystem::Instance().Empty(); });
    }

    *VJVaz::RequestRoad = road;
    game.Change(id, [](EventDef& event) { event.Cost = 5; }); // dearer by the time the server agrees
    EventEnterDialog::EventCommence(game.Of(id));
    EXPECT_EQ(game.Tickets(), 3);
    ASSERT_TRUE(game.UntilDialog("tickets"));
    DialogSystem::Instance().CloseAllPages();
    game.Until([] { return DialogSystem::Instance().Empty(); });
    game.Change(id, [](EventDef& event) { event.Cost = 3; });

    EventInfo::Instance->Get()->StartEvent();
    auto flow = GameFlow::Instance();
    game.Until([&] { return flow->RunIniting(); });
    EXPECT_EQ(game.Tickets(), 0);
    EventEnterDialog::EventCommence(game.Of(id)); // another tap
    EXPECT_EQ(game.Tickets(), 0);
    ASSERT_TRUE(game.Until([&] { return flow->RunInProgress(); }, 60));
    EXPECT_EQ(flow->CurrentEvent(), game.Of(id));
    EndRun("Run", "Died");
    ASSERT_TRUE(game.UntilMenu("results"));
    auto results = Objects::FindFirst<ResultsPage>();
    EXPECT_EQ(results->EventTitle(), "Vorbald's Revenge");
    EXPECT_EQ(game.Of(id)->OwnScore(), 50'000);
    EXPECT_EQ(results->ScoreValue(), Scoring::Instance()->GetTotalScore()) << "of this run";
    EventInfo::SetEvent(game.Of(PlayedServer::DailyEvent)); // it doesn't matter what the page has shown
    Objects::FindObject("/Results/Content/Column/Buttons/Button_okay")->Get<Button>()->Press();
    ASSERT_TRUE(game.UntilMenu("Events_Info"));
    EXPECT_EQ(game.Text("/Event/Content/Header/Title"), "Vorbald's Revenge");
}

TEST(EventsPagesTest, ABannerTellsWhetherThePlayerCanRun)
{
    Events game;
    using enum EventBanner::EventBannerState;
    const int64_t minute = 60'000, now = TimeUtils::ToUnixTime(QXTime::GetCurrentTime().CurrentTime);
    struct Case {
        const char* what;
        std::function<void(EventDef&)> change;
        EventBanner::EventBannerState state;
    };
    const Case cases[] = {
        {"an hour left", [&](EventDef& e) { e.EndTimeUTC = now + 61 * minute; }, Active},
        {"less than an hour", [&](EventDef& e) { e.EndTimeUTC = now + 59 * minute; }, FinishingSoon},
        {"to come", [&](EventDef& e) { e.StartTimeUTC = now + 30 * minute; }, NotStarted},
        {"a higher level", [&](EventDef& e) { e.RequiredXP = 9; }, NotEligible},
        {"another runner", [&](EventDef& e) { e.RequiredXP = 0, e.RequiredCharacter = "Ossik"; }, NotEligible},
    };
    for (auto& c : cases) {
        game.Change(PlayedServer::ProgressEvent, c.change);
        EXPECT_EQ(EventBanner::StateOf(game.Of(PlayedServer::ProgressEvent).get()), c.state) << c.what;
    }
}

// The server to play against keeps what the path of levels promises.
TEST(EventsPagesTest, EventsOpenAtTheirLevel)
{
    Events game;
    game.server.world.Fill();
    using enum LanguageStringIdentifier;
    int unlocked = FeatureUnlockManager::Instance()->FeatureUnlockedLevel(FEATURE_UNLOCK_EVENTS);
    for (auto& plan : game.server.world.plans) EXPECT_EQ(plan["requiredXP"], unlocked + 1) << plan["title"];
}

TEST(EventsPagesTest, APromotionTellsWhatTheInboxSaid)
{
    Events game;
    game.server.world.SendMessage(game.server.Mine(), {{"messageType", 34},
                                                       {"messageCaption", "EVENT_RANK_PROMOTED"},
                                                       {"messageBody", "EVENT_RANK_PROMOTED_BODY,3,1500,1"}});
    game.server.StartEvents();
    game.loop.Frames(120);
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::inbox);
    game.UntilMenu("inbox");
    auto banner = Objects::FindFirst<Velox::UI::Content::InboxBanner>();
    std::string said = banner->DescriptionString();
    banner->ShowMessage();
    ASSERT_TRUE(game.UntilDialog("league_ranking"));
    EXPECT_EQ(game.Text("/New Rank/Content/Panel/Info/Words"), said);
}

TEST(EventsPagesTest, EachPrizeOwnsAnEqualPartOfTheBar)
{
    Events game;
    auto event = game.Of(PlayedServer::ProgressEvent); // prizes at 500, 1250 and 2500
    for (auto [progress, fill] :
         std::map<int, float>{{0, 0.f}, {250, 1 / 6.f}, {500, 1 / 3.f}, {875, 0.5f}, {2500, 1.f}, {4500, 1.f}}) {
        event->SetProgress(progress);
        EXPECT_NEAR(EventProgress::RewardProgress(*event), fill, 1e-5) << progress;
    }
    game.OpenPageOf(PlayedServer::ProgressEvent);
    auto box = Objects::FindFirst<EventPrizebox>();
    event->SetProgress(250); // over all its days
    box->Setup();
    EXPECT_EQ(box->Owner().FindBelow("Numbers")->Get<engine::Text>()->text, "250/500");
}

// What the server tells while the page stands is seen at once.
TEST(EventsPagesTest, TheTableComesAfterThePage)
{
    Events game;
    int id = PlayedServer::RankingEvent;
    game.server.failures["EventData"] = std::deque<int>(99, QXVazInterfaceStatus::HTTPError);
    game.Of(id)->SetLeaderboard({}, 0, true);
    game.OpenPageOf(id);
    EXPECT_EQ(game.Text("/Event/Content/Body/Middle/Tutorial/Top"), "Vorbald is getting away! After him!");
    game.server.failures.clear();
    ServerDispatchEvents::Instance()->EventDataFetch(id);
    game.loop.Frames(2);
    EXPECT_FALSE(Objects::FindObject("/Event/Content/Body/Middle/Tutorial"));
    EXPECT_EQ(game.Text("/Event/Content/Body/Middle/Table/List/EventTableRow(Clone)/Texts/Name"), "Tom");
    std::string places; // and what they bring
    for (auto& box : EventInfo::Instance->Get()->Owner().FindBelow("Places")->Children())
        for (auto& text : box->GetAllBelow<engine::Text>()) places += text->text + " ";
    EXPECT_EQ(places, "1 10 2-3 1 4-8 200 ");
}

// The server sends the same threshold to everybody.
TEST(EventsPagesTest, NobodyRisesFromTheTopLeague)
{
    constexpr int Top = EventsController::MaxRankIcons - 1;
    for (auto [league, rising] : {std::pair(Top - 1, 3), {Top, 0}}) {
        Events game;
        game.server.Mine().league = league;
        game.server.StartEvents();
        game.loop.Frames(5);
        game.OpenPageOf(PlayedServer::RankingEvent);
        auto& page = EventInfo::Instance->Get()->Owner();
        auto isMarked = [](auto& row) { return row->Owner().FindBelow("Rise")->IsActive(); };
        EXPECT_EQ(std::ranges::count_if(page.GetAllBelow<LeaderboardUIEntry>(), isMarked), rising) << league;
    }
}

// Their bars stand in the same place.
TEST(EventsPagesTest, TheLaddersNumbersStayOnTheLadder)
{
    Events game;
    for (auto [page, name] :
         {std::pair(MenuPageIdentifier::progressLadder, "progressLadder"), {MenuPageIdentifier::events, "events"}}) {
        MenuSystem::Instance().MoveToPage(page);
        game.UntilMenu(name);
        game.loop.Frames(5);
        EXPECT_EQ(bool(Objects::FindObject("/Top Bar/Content/Experience")), page == MenuPageIdentifier::progressLadder);
    }
}

TEST(EventsPagesTest, WhoKnowsTheWayHearsOfNewEvents)
{
    Events game;
    auto& tutorial = *FTUEManager::Instance();
    WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
        tutorial.ActivatePhases(int(TutorialView::Phase::FTUE_Events), writer);
    });
    game.Change(PlayedServer::ProgressEvent, [](EventDef& event) {
        event.Params = {{"showinterstitial", "true"}, {"contentid", "event_advert"}};
    });
    auto& menus = MenuSystem::Instance();
    menus.MoveToPage(MenuPageIdentifier::events);
    game.UntilMenu("events");
    menus.MoveToPreviousPage();
    ASSERT_TRUE(game.UntilDialog("event_advert"));
    game.loop.Frames(1);
    EXPECT_EQ(game.Text("/New Event/Content/Panel/Name"), "Ring Rush");
    Objects::FindFirst<EventDialogUIButton>()->ShowEventInfo();
    ASSERT_TRUE(game.UntilMenu("Events_Info"));
    EXPECT_EQ(EventInfo::ShownEvent(), game.Of(PlayedServer::ProgressEvent));
}

TEST(EventsPagesTest, NothingLeadsToEventsWhereThereIsNoServer)
{
    for (bool hasServer : {false, true}) {
        GameStart game({}, [&](EngineOptions& options) { options.settings["edition"] = hasServer ? "store" : "kids"; });
        game.UntilMenu("landing");
        EXPECT_EQ(bool(Objects::FindObject("/Landing/Content/Dock/Events")), hasServer);
        EXPECT_EQ(bool(Objects::FindObject("/Landing/Content/Dock/Missions")), !hasServer);
    }
}

} // namespace
} // namespace Krell
