// The road of a run, from the wish to play to the results and back.
#include "app/played_server.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/log/trace.h"
#include "engine/render/camera.h"
#include "engine/ui/event_system.h"
#include "engine/ui/widget.h"
#include "game/platform/deep_linking.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/progression/end_run.h"
#include "game/profile/progression/mission_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state_manager.h"
#include "game/run/pause_system.h"
#include "game/run/scoring.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_registry.h"
#include "game/vaz/server_dispatch.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

struct GameFlowTest : testing::Test {
    GameFlowTest() { Trace::Start(); }
    ~GameFlowTest() override { Trace::Stop(); }

    static int64_t Counted(PlayerStat stat) { return PlayerStats::Instance()->GetStat(stat); }
    static size_t Transactions(std::string_view name)
    {
        auto all = PlayerStateManager::Instance()->PlayerStateDataTransactions();
        return size_t(std::ranges::count_if(all, [&](auto& one) { return one.TransactionName == name; }));
    }
    static bool IsAt(std::string_view page)
    {
        auto current = MenuSystem::Instance().CurrentPage();
        return current && current->Identifier() == page;
    }
    static void RunAtConstantSpeed(float speed)
    {
        auto& descriptor = SceneObject::Create("Speed").Add<Velox::Utils::SpeedDescriptor>();
        descriptor.m_speeds = {TrackResourcesManager::Instance()->GetSpeedDescriptor()->m_speeds.at(0)};
        descriptor.m_speeds[0].m_minSpeed = descriptor.m_speeds[0].m_MaxSpeed = speed;
        TrackResourcesManager::Instance()->OverrideSpeedDescriptor(&descriptor);
        // Lunge pads on the way make him no faster.
        auto& parameters = *Velox::Player::CharacterDefaultParameters::Instance();
        parameters.m_mainTrackMovementControllerParameters.m_lungepaddingSpeedMultiplier = Curve({{0, 1}, {1, 1}});
        parameters.m_characterParameters.m_debugInvincible = true;
    }
};

TEST_F(GameFlowTest, TwoRunsFromTheLandingPageToTheResults)
{
    GameStart game({}, [](EngineOptions& options) { options.seed = 1; }); // nothing on the way makes him stumble
    game.UntilMenu("landing");
    RunAtConstantSpeed(20);
    for (int run = 0; run < 2; ++run) {
        SCOPED_TRACE(run);
        auto finished = TimesRaised("CutsceneFinished");
        GameStart::PressInMenu("Play");
        ASSERT_TRUE(game.Until([] { return GameFlow::Instance()->RunInProgress(); }, 10));
        EXPECT_TRUE(OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::ingameHUD));
        // The villain shows himself for long only once.
        double scene = run == 0 ? 3 : 1;
        game.loop.Frames(int(scene * 60) - 3);
        EXPECT_EQ(TimesRaised("CutsceneFinished"), finished);
        game.loop.Frames(6);
        EXPECT_EQ(TimesRaised("CutsceneFinished"), finished + 1);
        game.loop.Frames(int((13 - scene) * 60) - 3);
        EXPECT_NEAR(double(Counted(PlayerStat::DistanceRun_Run)), run == 0 ? 228 : 248, 2);
        EXPECT_NEAR(double(Counted(PlayerStat::TimeRun_Run)), 13000, 40);

        PauseSystem::Instance()->RequestPause(true);
        ASSERT_TRUE(game.UntilMenu("pause"));
        GameStart::PressInMenu("Quit");
        PauseSystem::Instance()->RequestQuit(); // the finger was quick
        EXPECT_TRUE(GameFlow::Instance()->HasQuitFromRun());
        EXPECT_EQ(Transactions("Quit Run"), size_t(run + 1));
        game.loop.Frames(14);
        EXPECT_FALSE(IsAt("results"));
        ASSERT_TRUE(game.UntilMenu("results"));
        EXPECT_FALSE(OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::ingameHUD));
        EXPECT_EQ(PlayerState::Instance()->Values().BestScore, Scoring::Instance()->BestScore());
        GameStart::PressInMenu("Button_okay");
        ASSERT_TRUE(game.UntilMenu("mission_prize")); // he has run far enough, then banked enough rings
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing);
        ASSERT_TRUE(game.UntilMenu("landing"));
    }
    EXPECT_EQ(TimesRaised("EndRunning"), 2);
    EXPECT_EQ(GameFlow::Instance()->WaitingFor(), "");
}

TEST_F(GameFlowTest, TheSwipeInPassesAScreenOfAnyWidth)
{
    for (int width : {1080, 3840}) {
        SCOPED_TRACE(width);
        GameStart game({}, [&](EngineOptions& options) { options.device.screenWidth = width; });
        game.UntilMenu("landing");
        enum Side { Left = 0, Right = 2 }; // the numbers of corners
        auto side = [](const char* part, Side which) {
            auto page = GuiPageRegistry::GetGuiPageIfLoaded(int32_t(OverlayPageIdentifier::game_swipe));
            return page->Owner().FindChild(part)->GetRect()->WorldCorners()[which].x;
        };
        GameStart::PressInMenu("Play");
        game.loop.Frames(2);
        EXPECT_LT(side("Content/Curtain", Right), side("Content", Left));
        game.loop.Frames(60);
        EXPECT_EQ(side("Content/Curtain", Left), side("Content", Left));
        EXPECT_GT(side("Content/Stripe", Left), side("Content", Right));
    }
}

TEST_F(GameFlowTest, ATipIsThereForWhoHasTimeToReadIt)
{
    for (auto [runs, least, most] : {std::tuple(0, 2.9, 3.5), {4, 2.9, 3.5}, {5, 0, 0}}) {
        SCOPED_TRACE(runs);
        GameStart game;
        game.UntilMenu("landing");
        PlayerStats::Instance()->IncreaseStatBy(GenericPlayerStat::NumberOfRuns, runs);
        GameStart::PressInMenu("Play");
        double seconds = 0;
        game.Until([&] {
            auto tip = Objects::FindObject("/Game swipe/Content/Team/Tip");
            if (tip && tip->Parent()->LocalScale().x >= 1) seconds += 1 / 60.0;
            return GameFlow::Instance()->RunInProgress();
        });
        EXPECT_GE(seconds, least);
        EXPECT_LE(seconds, most);
    }
}

TEST_F(GameFlowTest, NoPageLiesOverARunWhateverWasTappedAfterPlay)
{
    for (int frames : {0, 3, 20, 60}) {
        SCOPED_TRACE(frames);
        GameStart game;
        game.UntilMenu("landing");
        game.loop.Frames(30);
        GameStart::PressInMenu("Play");
        game.loop.Frames(frames);
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::ringstore);
        DialogSystem::Instance().ShowPage(DialogPageIdentifier::friend_info);
        ASSERT_TRUE(game.Until([] { return GameFlow::Instance()->RunInProgress(); }, 20));
        EXPECT_TRUE(MenuSystem::Instance().Empty());
        EXPECT_TRUE(DialogSystem::Instance().Empty());
    }
}

TEST_F(GameFlowTest, ResultsFollowAPauseInTheLastFrameOnASlowPhone)
{
    RunStart run;
    PauseSystem::Instance()->RequestPause(true);
    EndRun("Test", "Death");
    run.loop.Frames(8, 1 / 8.0);
    run.UntilMenu("results");
}

TEST_F(GameFlowTest, MissionsDontMeasureTheLastRun)
{
    RunStart game;
    Scoring::Instance()->AddScore(ScoreCriteria::EnemiesDestroyed, 5000);
    EndRun("Test", "Death");
    game.UntilMenu("results");
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetFTUEMission(-1);
        writer.PlayerState().SetChainAMission(10); // asks for a score
    });
    GameFlow::Instance()->StartFreeRun();
    game.loop.Frames(60);
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::update_game); // has to be closed first
    game.Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
    EXPECT_FALSE(MissionManager::Instance()->GetCurrentMission(true)->IsComplete());
}

TEST_F(GameFlowTest, AnEventsRunShowsNoMissionWhereverThePlayerComesFrom)
{
    RunStart game;
    EndRun("Test", "Death");
    game.UntilMenu("results");
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::events, true); // as a tapped reminder does
    game.UntilMenu("events");
    auto told = TimesRaised("CutsceneFinished");
    GameFlow::Instance()->GameStartSelected(RunType::Event, std::make_shared<Event>());
    ASSERT_TRUE(game.Until([&] { return TimesRaised("CutsceneFinished") > told; }, 30));
    EXPECT_FALSE(OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::ingame_mission));
}

TEST_F(GameFlowTest, NothingLeadsANewcomerAwayFromHisLessons)
{
    GameStart game;
    game.UntilMenu("landing");
    for (bool isNewcomer : {true, false}) {
        if (!isNewcomer)
            WithPlayerStateWriter(
                "Test", [](PlayerStateWriter& writer) { writer.PlayerState().SetCompletedFTUEPhases(0x3ff); });
        DeepLinkingUtilities::HandleReceivedNotifications(false, "GoToPage", {{"pageName", "credits"}});
        game.loop.Frames(60);
        EXPECT_EQ(IsAt("landing"), isNewcomer);
    }
}

TEST_F(GameFlowTest, TheFirstSwipeIsAnsweredAtOnce)
{
    GameStart game;
    game.UntilMenu("landing");
    GameFlow::Instance()->StartFreeRun();
    game.Until([] { return TimesRaised("CutsceneFinished") > 0; }, 30);
    float before = RunStart::Runner().BodyPosition().x;
    Input::Feed(Key::Left, true);
    Input::Feed(Key::Left, false);
    game.loop.Frames(20);
    EXPECT_LT(RunStart::Runner().BodyPosition().x, before - 0.05f);
}

TEST_F(GameFlowTest, WhoeverLooksAwayFindsTheRunAsHeLeftIt)
{
    RunStart run;
    auto& pause = *PauseSystem::Instance();
    run.loop.Frames(60);
    run.loop.engine->Post({HostEvent::Unfocus});
    run.loop.Frames(2);
    EXPECT_TRUE(pause.IsPaused());
    EXPECT_FALSE(pause.ShowQuitButton());
    ASSERT_TRUE(run.UntilMenu("pause"));
    float place = run.Runner().BodyPosition().z;
    run.loop.Frames(60);
    EXPECT_EQ(run.Runner().BodyPosition().z, place);

    // Two taps make one countdown; a pause within it takes it back, and then he can quit.
    pause.RequestUnpause();
    pause.RequestUnpause();
    run.loop.Frames(30);
    EXPECT_TRUE(OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::ingame_countdown));
    auto countdown = GuiPageRegistry::GetGuiPageIfLoaded(int32_t(OverlayPageIdentifier::ingame_countdown));
    auto number = Pointers::CentreOf(*countdown->Owner().FindChild("Content/Three"));
    Vector3 ahead = Camera::Main()->WorldToScreen(run.Runner().BodyPosition() + Vector3(0, 0, 100));
    ASSERT_TRUE(number);
    EXPECT_GT(number->y - 100, ahead.y) << "it hides the road";
    pause.RequestQuit();
    EXPECT_TRUE(GameFlow::Instance()->RunInProgress());
    pause.RequestPause(true);
    run.loop.Frames(90);
    EXPECT_TRUE(pause.IsPaused());
    EXPECT_FALSE(pause.IsUnpausing());
    EXPECT_EQ(run.Runner().BodyPosition().z, place);

    pause.RequestUnpause();
    run.loop.Frames(2);
    pause.RequestPause(true); // the page has not yet gone
    run.loop.Frames(30);
    ASSERT_TRUE(run.UntilMenu("pause"));

    pause.RequestUnpause();
    run.loop.Frames(int(pause.UnpauseDuration() * 60) - 2);
    EXPECT_EQ(run.Runner().BodyPosition().z, place);
    run.loop.Frames(6);
    EXPECT_GT(run.Runner().BodyPosition().z, place);
}

TEST_F(GameFlowTest, ASwipeAMomentBeforeTheCountdownEndsCounts)
{
    RunStart run;
    auto& pause = *PauseSystem::Instance();
    for (bool isEarly : {true, false}) {
        pause.RequestPause(true);
        ASSERT_TRUE(run.UntilMenu("pause"));
        pause.RequestUnpause();
        int early = isEarly ? 30 : 9; // frames
        run.loop.Frames(int(pause.UnpauseDuration() * 60) - early);
        Input::Feed(Key::Up, true);
        Input::Feed(Key::Up, false);
        ASSERT_TRUE(run.Until([&] { return !pause.IsPaused(); }));
        run.loop.Frames(3);
        EXPECT_EQ(run.Movement().IsJumping(), !isEarly);
    }
}

TEST_F(GameFlowTest, WhoClosesTheWindowKeepsWhatHeHasCollected)
{
    TemporaryFolder folder;
    int rings = 0;
    {
        RunStart run({CharacterDefines::Type::Korvo, CharacterDefines::Type::Jorrin},
                     [&](EngineOptions& options) { options.persistent = folder.Path(); });
        run.SteerByItself();
        ASSERT_TRUE(run.Until([] { return Scoring::Instance()->CurrentHeldRings() > 5; }, 60));
        rings = PlayerState::Instance()->Values().Rings + int(Scoring::Instance()->CurrentHeldRings());
        run.loop.engine->Post({HostEvent::Quit});
        run.loop.Frames(1);
    }
    GameStart again(folder.Path());
    again.UntilMenu("landing");
    EXPECT_GE(PlayerState::Instance()->Values().Rings, rings);
}

TEST_F(GameFlowTest, NoRunBeginsBehindThePlayersBack)
{
    GameStart game;
    game.UntilMenu("landing");
    GameStart::PressInMenu("Play");
    game.loop.Frames(20);
    game.loop.engine->Post({HostEvent::Unfocus});
    ASSERT_TRUE(game.UntilMenu("pause"));
    EXPECT_TRUE(PauseSystem::Instance()->IsPaused());
}

TEST_F(GameFlowTest, AnEventsResultWaitsForTheServerOrForThePlayer)
{
    auto reach = [](Reachability reachability) {
        auto facts = Device();
        facts.reachability = reachability;
        SetDevice(facts);
    };
    GameStart game({}, [](EngineOptions& options) { options.settings["edition"] = "store"; });
    PlayedServer server;
    game.UntilMenu("landing");
    game.Until(&ServerDispatch::IsServerOnline);
    auto event = std::make_shared<Event>();
    GameFlow::Instance()->GameStartSelected(RunType::Event, event);
    ASSERT_TRUE(game.Until([] { return GameFlow::Instance()->RunInProgress(); }, 20));
    EventsController::m_eventRunEnded = event;
    reach(Reachability::None);
    Velox::Player::Team::Instance()->CurrentCharacter()->KillPlayer();
    auto isAsked = [] {
        auto dialog = DialogSystem::Instance().CurrentPage();
        return dialog && dialog->IsShowing();
    };
    for (bool isReached : {false, true}) {
        ASSERT_TRUE(game.Until(isAsked));
        game.loop.Frames(60);
        EXPECT_FALSE(IsAt("results"));
        if (isReached) reach(Reachability::Local);
        for (auto& button : DialogSystem::Instance().CurrentPage()->Owner().GetAllBelow<Button>())
            if (button->Owner().Name() == "Button_okay") button->Press();
        game.loop.Frames(30);
    }
    ASSERT_TRUE(game.UntilMenu("results"));
}

// Fails whenever a run ends.
class Spoilsport : public Component {
    TYPE(Spoilsport)
public:
    void OnCreate() override
    {
        QXEventDispatch::RegisterInterest("EndRunning", this, QXEventDispatch::Priority::Highest);
    }
    void Event_EndRunning(const Value&, const Value&) { throw std::runtime_error("no sport"); }
};
DESCRIBE(Spoilsport, Component) { PRIVATE_MEMBERS(Event_EndRunning) }

TEST_F(GameFlowTest, ResultsComeWhateverAListenerDoes)
{
    RunStart run;
    auto& spoilsport = SceneObject::Create("Spoilsport").Add<Spoilsport>();
    EXPECT_THROW(run.Runner().KillPlayer(), std::runtime_error);
    ASSERT_TRUE(run.UntilMenu("results"));
    GameStart::PressInMenu("Button_okay");
    ASSERT_TRUE(run.UntilMenu("landing"));
    EXPECT_EQ(Time::Scale(), 1);
    run.StartFreeRun();
    EXPECT_EQ(Transactions("End of Run"), 1u);
    DestroyNow(spoilsport.Owner()); // the game ends, and this run with it
}

TEST_F(GameFlowTest, ARunThatCantBePreparedLeadsBackToTheMenu)
{
    GameStart game;
    game.UntilMenu("landing");
    Destroy(TracksManager::Instance());
    GameFlow::Instance()->StartFreeRun();
    game.loop.Frames(120);
    EXPECT_TRUE(IsAt("landing"));
    game.loop.ExpectError("TracksManager");
}

TEST_F(GameFlowTest, AnEventOfTheServerMayNameWhatIsNotThere)
{
    GameStart game;
    game.UntilMenu("landing");
    EventDefinition definition;
    definition.m_eventId = 7;
    definition.m_parameters = {{"zones", "Nowhere, Zone2"}, {"track", "no such track"}, {"boss", "Vorbald"}};
    definition.m_specialLineUp = {CharacterDefines::Type::None, CharacterDefines::Type(99)};
    GameFlow::Instance()->GameStartSelected(RunType::Event, std::make_shared<Event>(definition));
    ASSERT_TRUE(game.Until([] { return GameFlow::Instance()->RunInProgress(); }, 20));
    EXPECT_EQ(TrackResourcesManager::Instance()->CurrentZoneID(), "Zone2");
    EXPECT_TRUE(Velox::Player::Team::Instance()->CurrentCharacter());
    EXPECT_EQ(GameFlow::Instance()->CurrentEvent()->EventId(), 7);
    game.loop.errors.clear(); // each name that isn't there is told
}

} // namespace
} // namespace Krell
