// Whole stretches of a run with the real scenes, as a player has them.
#include "engine/input/input.h"
#include "engine/log/trace.h"
#include "engine/ui/widget.h"
#include "game/profile/progression/counting.h"
#include "game/run/lungeing.h"
#include "game/run/objects/enemy.h"
#include "game/run/objects/ring.h"
#include "game/run/pause_system.h"
#include "game/run/scoring.h"
#include "game/runscreens/hud/character_switch_page.h"
#include "game/store/vip_manager.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

using enum CharacterDefines::Type;
using Movement = Velox::Player::MainTrackMovementController;
using SwapState = Velox::Player::Team::SwapState;

struct WalksTest : testing::Test {
    WalksTest() { Trace::Start(); }
    ~WalksTest() override { Trace::Stop(); }
};

// Where the finger is drawn to, one frame for each place, in pixels from where it came down. 37.8 of them are 3 mm.
void Draw(RunStart& run, std::initializer_list<Vector2> places)
{
    Vector2 start(500, 900), last = start;
    Input::Feed(TouchEvent{1, start, TouchPhase::Began});
    run.loop.Frames(1);
    for (auto place : places) {
        Input::Feed(TouchEvent{1, last = start + place, TouchPhase::Moved});
        run.loop.Frames(1);
    }
    Input::Feed(TouchEvent{1, last, TouchPhase::Ended});
    run.loop.Frames(1);
}

TEST_F(WalksTest, TheFingerLeadsFromLaneToLane)
{
    using enum TrackPiece::Lane;
    RunStart run({None, Jorrin}, [](EngineOptions& options) { options.device.dpi = 320; });
    Velox::Player::CharacterDefaultParameters::Instance()->m_characterParameters.m_debugInvincible = true;
    // Far enough from forks and walls.
    auto isWide = [&] {
        auto segment = run.Runner().CurrentSegment();
        auto track = run.Runner().CurrentTrack();
        for (int ahead = 0; ahead < 3; ++ahead, segment = segment ? track->GetNextSegment(segment) : nullptr)
            for (auto lane : {Left, Middle, Right}) {
                auto piece = segment ? segment->GetPiece(lane) : nullptr;
                if (!piece || piece->m_type != TrackPiece::Type::Straight) return false;
            }
        return run.Movement().CurrentState() == Movement::State::Running && run.Runner().CurrentLane() == Middle;
    };
    ASSERT_TRUE(run.Until(isWide, 60));
    auto lane = [&] {
        run.loop.Frames(30);
        return *run.Runner().CurrentLane();
    };
    Draw(run, {{37, 0}, {37, 0}});
    EXPECT_EQ(lane(), Middle);
    Draw(run, {{-39, 0}});
    EXPECT_EQ(lane(), Left);
    Draw(run, {{50, 0}});
    Draw(run, {{50, 0}});
    EXPECT_EQ(lane(), Right) << "the second swipe waits for the first";
    Draw(run, {{-50, 50}});
    EXPECT_EQ(lane(), Middle) << "across wins on the diagonal";
    Draw(run, {{-50, 0}, {-50, 0}, {50, 0}, {50, 0}, {-50, 0}, {-50, 0}});
    EXPECT_EQ(lane(), Middle) << "there and back; a third move counts nothing";
}

// The autopilot lets go of the wheel where a gap lies right ahead.
void FallIntoNextGap(RunStart& run)
{
    run.SteerByItself();
    auto& pilot = *Objects::FindFirst<Autopilot>();
    auto isAhead = [&] {
        auto& runner = run.Runner();
        auto segment = runner.CurrentSegment();
        auto next = segment && runner.CurrentLane() ? runner.CurrentTrack()->GetNextSegment(segment) : nullptr;
        auto piece = next ? next->GetPiece(*runner.CurrentLane()) : nullptr;
        return piece && piece->m_type == TrackPiece::Type::Gap &&
               runner.CurrentTrack()->m_trackType == Track::Type::Main && runner.CurrentSegmentProgression() > 0.7f &&
               run.Movement().CurrentState() == Movement::State::Running && !runner.IsChangingLanes();
    };
    ASSERT_TRUE(run.Until(isAhead, 600));
    pilot.SetEnabled(false);
    Velox::Player::CharacterDefaultParameters::Instance()->m_characterParameters.m_debugInvincible = false;
}

struct FallTest : WalksTest, testing::WithParamInterface<bool> {};

TEST_P(FallTest, WhoPaysOrIsVipRunsOnBehindTheGap)
{
    bool isVip = GetParam();
    RunStart run;
    WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
        auto& profile = writer.PlayerState();
        profile.AddFreeGarnetRings(9 - profile.GetGarnetRingsFree());
        if (isVip) VipManager::Instance()->PurchaseVipMode(24, writer);
    });
    ASSERT_NO_FATAL_FAILURE(FallIntoNextGap(run));
    auto& scoring = *Scoring::Instance();
    ASSERT_TRUE(run.Until([&] { return run.Runner().IsDead(); }));
    double fallen = Time::Real();
    scoring.AddScore(ScoreCriteria::RingsCollected, 7);
    auto held = scoring.CurrentHeldRings();
    auto score = scoring.GetTotalScore();
    auto isAsked = [] {
        return DialogSystem::Instance().CurrentPage() && DialogSystem::Instance().CurrentPage()->IsShowing();
    };
    ASSERT_TRUE(run.Until(isAsked));
    EXPECT_NEAR(Time::Real() - fallen, 2, 0.5);

    for (auto& button : DialogSystem::Instance().CurrentPage()->Owner().GetAllBelow<Button>())
        if (button->Owner().Name() == (isVip ? "VIPRevive" : "Button_ringrevive")) {
            button->Press();
            button->Press();
        }
    ASSERT_TRUE(run.Until([] { return OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::ingame_countdown); }));
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), isVip ? 9 : 8);
    EXPECT_EQ(Counted(PlayerStat::FreeVIPRevive_Run), isVip);
    EXPECT_EQ(Counted(PlayerStat::PaidRevive_Run), !isVip);
    double counting = Time::Real();
    auto runs = [&] { return Time::Scale() == 1 && run.Movement().CurrentState() == Movement::State::Running; };
    ASSERT_TRUE(run.Until(runs));
    EXPECT_NEAR(Time::Real() - counting, PauseSystem::Instance()->UnpauseDuration(), 0.1);
    EXPECT_FALSE(run.Runner().TrackRunner()->IsGap());
    EXPECT_TRUE(Enemy::GetEnemyWithinDistance(run.Runner().BodyPosition(), 30, TrackPiece::Lane::Any).empty());
    EXPECT_GE(scoring.CurrentHeldRings(), held);
    EXPECT_GE(scoring.GetTotalScore(), score);
    auto distance = Counted(PlayerStat::DistanceRun_Run);
    run.loop.Frames(60);
    EXPECT_GT(Counted(PlayerStat::DistanceRun_Run), distance + 3);
}
INSTANTIATE_TEST_SUITE_P(, FallTest, testing::Bool());

TEST_F(WalksTest, ALungeBreaksThroughAndEndsOnFirmGround)
{
    RunStart run({None, Jorrin});
    run.SteerByItself();
    auto& level = TrackResourcesManager::Instance()->GetSpeedDescriptor()->m_speeds;
    for (auto& speed : level) speed.m_minSpeed = speed.m_MaxSpeed = 20;
    auto& lunge = *Lungeing::Instance();
    auto takeOrb = [&] {
        Ring orb;
        orb.m_type = Ring::Type::Blue;
        orb.m_position = run.Runner().CurrentPosition();
        EXPECT_TRUE(orb.CheckCollection(orb.m_position, orb.m_position));
    };
    lunge.ResetState();
    for (int i = 0; i < 10; ++i) takeOrb();
    EXPECT_EQ(lunge.GetChargeProgress(), 1);
    run.loop.Frames(60);
    EXPECT_EQ(TimesRaised("OnLungeFilled"), 1);

    Draw(run, {{0, 0}});
    run.loop.Frames(22); // 0.4 s
    Draw(run, {{0, 0}});
    ASSERT_TRUE(run.Until([&] { return lunge.IsLungeing(); }, 3));
    // From now on nobody steers, and nothing but the lunge protects him.
    Objects::FindFirst<Autopilot>()->SetEnabled(false);
    Velox::Player::CharacterDefaultParameters::Instance()->m_characterParameters.m_debugInvincible = false;
    int rings = Scoring::Instance()->CurrentHeldRings();
    takeOrb();
    EXPECT_EQ(Scoring::Instance()->CurrentHeldRings(), rings + 1);
    double begun = Time::Elapsed(), emptied = 0;
    float fastest = 0;
    auto hasEnded = [&] {
        EXPECT_FALSE(run.Runner().IsDead());
        auto& runner = *run.Runner().TrackRunner();
        if (run.Movement().CurrentState() == Movement::State::Running)
            fastest = std::max(fastest, runner.CurrentSpeed * run.Movement().SpeedMultiplier);
        if (emptied == 0 && lunge.GetChargeProgress() == 0) emptied = Time::Elapsed() - begun;
        return TimesRaised("OnLungeEnded") > 0;
    };
    ASSERT_TRUE(run.Until(hasEnded, 30));
    EXPECT_NEAR(fastest, 26, 0.1);
    EXPECT_NEAR(emptied, 5, 0.1);
    EXPECT_FALSE(run.Runner().TrackRunner()->IsGap());
    auto smashed = Scoring::Instance()->GetTotalScoreFromCriteria(ScoreCriteria::ObstacleDestroyed);
    EXPECT_GT(smashed + Scoring::Instance()->GetTotalScoreFromCriteria(ScoreCriteria::EnemiesDestroyed), 0);
}

TEST_F(WalksTest, TheBeamSwingsHimAsFarAsHeLeans)
{
    RunStart run({None, Jorrin}, [](EngineOptions& options) { options.seed = 7; });
    run.SteerByItself();
    ASSERT_TRUE(run.Until([&] { return run.Runner().IsJumpingToGrapnel(); }, 900));
    double jumped = Time::Elapsed();
    ASSERT_TRUE(run.Until([&] { return run.Runner().isOnGrapnel(); }));
    EXPECT_NEAR(Time::Elapsed() - jumped, 1, 0.05);
    run.loop.Frames(150);
    Input::FeedTilt({0.67f, 0, 0});
    double leant = Time::Elapsed(), passed = 0, peaked = 0;
    float most = 0;
    for (int i = 0; i < 210; ++i) {
        run.loop.Frames(1);
        Vector3 beam;
        Quaternion along;
        ASSERT_TRUE(run.Runner().GetGrapnelTransform(beam, along));
        Vector3 from = run.Runner().BodyPosition() - beam;
        float degrees = std::atan2(from.x, -from.y) * 57.29578f;
        if (passed == 0 && degrees > 60) passed = Time::Elapsed() - leant;
        if (degrees > most) peaked = Time::Elapsed() - leant;
        most = std::max(most, degrees);
    }
    Input::FeedTilt({});
    EXPECT_NEAR(passed, 1.8, 0.1);
    EXPECT_NEAR(most, 92, 3);
    EXPECT_NEAR(peaked, 3.2, 0.1);
}

TEST_F(WalksTest, MetresBelowTheBeamCountForItAlsoAboveARail)
{
    RunStart run({None, Jorrin}, [](EngineOptions& options) { options.seed = 7; });
    run.SteerByItself();
    ASSERT_TRUE(run.Until([&] { return run.Runner().isOnGrapnel(); }, 900));
    run.Runner().TrackRunner()->GetCurrentPiece()->m_isRail = true;
    auto before = Counted(PlayerStat::GrapnelDistance_Run);
    run.loop.Frames(60);
    EXPECT_GT(Counted(PlayerStat::GrapnelDistance_Run), before + 10);
}

TEST_F(WalksTest, ATapOnAnEmptyPlaceChoosesNobody)
{
    RunStart run({Korvo, Jorrin, None});
    run.SteerByItself();
    ASSERT_TRUE(run.Until([&] { return run.Team().TeamSwapState() == SwapState::Starting; }, 400));
    Objects::FindFirst<Autopilot>()->SetEnabled(false);
    ASSERT_TRUE(run.Until([&] { return run.Team().TeamSwapState() == SwapState::Selecting; }));
    auto& page = *Objects::FindFirst<CharacterSwitchPage>();
    page.SelectCharacterInLane(2);
    run.loop.Frames(60);
    EXPECT_EQ(run.Team().SelectedSlot(), -1);
    // Time runs out, and the page chooses.
    EXPECT_TRUE(run.Until([&] { return run.Team().TeamSwapState() == SwapState::None; }, 15));
}

// Fails whenever it hears something.
class Grumbler : public Component {
    TYPE(Grumbler)
public:
    void Event_OnSegmentSpawned() { Fail(); }
    void Event_StartBankRings() { Fail(); }
    void Event_ChangeZone() { Fail(); }
    void Event_ResetToOrigin(const Value&) { Fail(); }
    void Event_TeamSwapCharacterSelected() { Fail(); }
    void Event_EndTeamSwap() { Fail(); }

private:
    static void Fail() { throw std::runtime_error("grumble"); }
};
DESCRIBE(Grumbler, Component)
{
    PRIVATE_MEMBERS(Event_OnSegmentSpawned, Event_StartBankRings, Event_ChangeZone, Event_ResetToOrigin,
                    Event_TeamSwapCharacterSelected, Event_EndTeamSwap)
}

TEST_F(WalksTest, NobodyWhoFailsHoldsUpTheRun)
{
    RunStart run({Korvo, Jorrin, Brund});
    run.SteerByItself();
    auto& grumbler = SceneObject::Create("Grumbler").Add<Grumbler>();
    for (auto* event : {"OnSegmentSpawned", "StartBankRings", "ChangeZone", "ResetToOrigin",
                        "TeamSwapCharacterSelected", "EndTeamSwap"})
        QXEventDispatch::RegisterInterest(event, &grumbler, QXEventDispatch::Priority::Highest);
    ASSERT_TRUE(run.Until([] { return Counted(PlayerStat::Stages_Run) == 2; }, 400));
    auto distance = Counted(PlayerStat::DistanceRun_Run);
    run.loop.Frames(600);
    EXPECT_GT(Counted(PlayerStat::DistanceRun_Run), distance + 100);
    EXPECT_GT(std::erase_if(run.loop.errors, [](auto& error) { return error.find("grumble") != error.npos; }), 10u);
}

// By the page that the player sees, which freezes the game by its own animation.
TEST_F(WalksTest, TheTunnelBanksTheRingsAndBringsTheChosenOne)
{
    RunStart run({Korvo, Jorrin, Brund});
    run.SteerByItself();
    ASSERT_TRUE(run.Until([] { return Counted(PlayerStat::Stages_Run) == 2; }, 400));
    auto& scoring = *Scoring::Instance();
    auto before = run.Team().CurrentCharacterType(), left = run.Team().GetCharacterType(0);
    auto banks = TimesRaised("StartBankRings"), swaps = TimesRaised("StartTeamSwap"),
         chosen = TimesRaised("TeamSwapCharacterSelected");
    int held = 0;
    int64_t banked = 0;
    auto isBanked = [&] {
        if (TimesRaised("StartBankRings") > banks) return true;
        held = scoring.CurrentHeldRings();
        banked = Counted(PlayerStat::RingsBanked_Run);
        return false;
    };
    ASSERT_TRUE(run.Until(isBanked, 400));
    ASSERT_GT(held, 10);
    EXPECT_NEAR(double(Counted(PlayerStat::RingsBanked_Run) - banked), held * 2, 4)
        << "he may have taken one meanwhile";
    EXPECT_TRUE(OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::ingame_ringsbanked));

    ASSERT_TRUE(run.Until([&] { return TimesRaised("StartTeamSwap") > swaps; }, 60));
    Objects::FindFirst<Autopilot>()->SetEnabled(false);
    double begun = Time::Real();
    ASSERT_TRUE(run.Until([] { return OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::ingame_switch); }));
    EXPECT_NEAR(Time::Real() - begun, 2, 0.1);
    auto zone = TrackResourcesManager::Instance()->GetNextZone();
    auto stages = Counted(PlayerStat::Stages_Run);
    ASSERT_TRUE(run.Until([] { return Objects::FindFirst<CharacterSwitchPage>()->IsShowing(); }));
    Input::Feed(Key::Up, true); // still steering: he hasn't seen yet who is to be chosen
    run.loop.Frames(40);
    PauseSystem::Instance()->RequestPause(true);
    run.UntilMenu("pause");
    Input::Feed(Key::Right, true); // chooses nobody behind that page
    run.loop.Frames(40);
    PauseSystem::Instance()->RequestUnpause();
    ASSERT_TRUE(run.Until([] { return !PauseSystem::Instance()->IsPaused(); }));
    run.loop.Frames(40);
    Input::Feed(Key::Left, true);
    double pressed = Time::Real();
    double frozen = 0;
    auto isChosen = [&] {
        if (Time::Scale() == 0) frozen += Time::UnscaledDelta();
        return TimesRaised("TeamSwapCharacterSelected") > chosen;
    };
    ASSERT_TRUE(run.Until(isChosen));
    EXPECT_GE(frozen, 1);
    double selected = Time::Real();
    EXPECT_LT(selected - pressed, 5) << "by the key, not because his time was up";
    ASSERT_TRUE(run.Until([&] { return run.Team().TeamSwapState() == SwapState::None; }));
    EXPECT_NEAR(Time::Real() - selected, 1, 0.1);
    EXPECT_EQ(run.Team().CurrentCharacterType(), left);
    EXPECT_EQ(run.Team().GetCharacterType(0), before);
    EXPECT_EQ(TrackResourcesManager::Instance()->CurrentZoneIndex(), zone);
    EXPECT_FALSE(OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::ingame_switch));
    ASSERT_TRUE(run.Until([&] { return Counted(PlayerStat::Stages_Run) == stages + 1; }, 30));
    EXPECT_TRUE(OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::ingameHUD));
}

} // namespace
} // namespace Krell
