#include "engine/input/input.h"
#include "game/foundation/time_scaler.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/lungeing.h"
#include "game/run/objects/checkpoints.h"
#include "game/run/objects/overlay_trigger.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

void Swipe(GameLoop& loop, Vector2 way)
{
    Vector2 centre(500, 900);
    Input::Feed(TouchEvent{1, centre, TouchPhase::Began});
    loop.Frames(1);
    Input::Feed(TouchEvent{1, centre + way * 100, TouchPhase::Moved});
    loop.Frames(1);
    Input::Feed(TouchEvent{1, centre + way * 100, TouchPhase::Ended});
    loop.Frames(1);
}

std::string Locks()
{
    auto& tutorial = TutorialView::Current();
    std::string locks;
    if (tutorial.LeftDisabled) locks += "left ";
    if (tutorial.RightDisabled) locks += "right ";
    if (tutorial.JumpDisabled) locks += "jump ";
    if (tutorial.RollDisabled) locks += "roll ";
    return locks;
}
void LockAll()
{
    auto& tutorial = TutorialView::Current();
    tutorial.LeftDisabled = tutorial.RightDisabled = tutorial.JumpDisabled = tutorial.RollDisabled = true;
}

struct CheckpointsTest : testing::Test, RunStart {
    // Has to be told what it teaches; nobody else steers.
    SlowdownCheckpoint& Enter(const std::function<void(SlowdownCheckpoint&)>& setUp)
    {
        Runner().m_invincibility.SetInvincible(true);
        auto& checkpoint = SceneObject::Create("Checkpoint").Add<SlowdownCheckpoint>();
        checkpoint.m_endOnLunge = false;
        setUp(checkpoint);
        checkpoint.OnPlayerEnter();
        return checkpoint;
    }
};

TEST_F(CheckpointsTest, TimeSlowsDownUntilThePlayerJumps)
{
    LockAll();
    auto& checkpoint = Enter([](auto& point) {
        point.m_endOnSwipeUp = true;
        point.m_DialogueBeforeSlowDownTime = 1;
    });
    loop.Frames(59);
    EXPECT_FLOAT_EQ(TimeScaler::Game(), 1);
    loop.Frames(61);
    EXPECT_NEAR(TimeScaler::Game(), 0.5f, 0.02f);
    EXPECT_EQ(Locks(), "left right roll ");
    Swipe(loop, {1, 0});
    EXPECT_FALSE(Movement().TrackRunner()->ChangingLanes());
    loop.Frames(90);
    EXPECT_EQ(TimeScaler::Game(), 0);
    EXPECT_TRUE(OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::gesture_up));
    Swipe(loop, {0, 1});
    EXPECT_EQ(TimeScaler::Game(), 1);
    loop.Frames(3);
    EXPECT_TRUE(Movement().IsJumping());
    EXPECT_FALSE(checkpoint.IsActive());
    EXPECT_FALSE(OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::gesture_up));
    EXPECT_EQ(Locks(), "left right jump roll ") << "only a trigger gives back what the tutorial has locked";

    SceneObject::Create("Trigger").Add<OverlayTrigger>().Trigger();
    EXPECT_EQ(Locks(), "");
}

TEST_F(CheckpointsTest, ALaneThatWasTaughtStaysFree)
{
    LockAll();
    Enter([](auto& point) { point.m_endOnSwipeLeft = true; });
    loop.Frames(30);
    Swipe(loop, {-1, 0});
    EXPECT_EQ(Locks(), "right jump roll ");
    EXPECT_EQ(Movement().TrackRunner()->GetTargetLane(), TrackPiece::Lane::Left);
}

TEST_F(CheckpointsTest, AWrongSwipeIsNotMadeUpForAfterTheLesson)
{
    for (float wrong : {1.f, -1.f}) {
        Enter([](auto& point) {
            point.m_endOnSwipeLeft = true;
            point.m_slowDownTime = 0.5f;
        });
        loop.Frames(60);
        Swipe(loop, {0, wrong});
        Swipe(loop, {-1, 0});
        loop.Frames(3);
        EXPECT_EQ(Movement().CurrentState(), Velox::Player::MainTrackMovementController::State::Running) << wrong;
    }
}

// Else he would run into what the lesson warns of: the rest of a roll is too short, and after many he has to wait.
TEST_F(CheckpointsTest, WhoObeysRollsHoweverOftenHeHasRolledBefore)
{
    auto rolls = [] { return PlayerStats::Instance()->GetStat(PlayerStat::UsedRoll_Run); };
    for (auto [times, isUpAgain] : {std::pair(1, false), {3, false}, {3, true}}) {
        SCOPED_TRACE(std::to_string(times) + (isUpAgain ? ", and is up again" : ""));
        for (int i = 0; i < times; ++i) Swipe(loop, {0, -1});
        if (isUpAgain) Until([] { return !Movement().IsRolling; });
        Enter([](auto& point) {
            point.m_endOnSwipeDown = true;
            point.m_slowDownTime = 0.1f;
        });
        loop.Frames(30);
        ASSERT_EQ(Movement().IsRolling, !isUpAgain);
        auto before = rolls();
        Swipe(loop, {0, -1});
        loop.Frames(3);
        EXPECT_EQ(rolls(), before + 1);
        loop.Frames(150); // he has rested
    }
}

TEST_F(CheckpointsTest, WhoeverIsSentToTheMiddleLaneGetsThere)
{
    using enum TrackRunner::Direction;
    using Lane = TrackPiece::Lane;
    struct Case {
        const char* description;
        Lane from;
        std::vector<TrackRunner::Direction> swipes;
    };
    const Case cases[] = {
        {"on the way out", Lane::Middle, {Left}},
        {"on the way there", Lane::Right, {Left}},
        {"on the way across", Lane::Left, {Right, Right}},
    };
    Runner().m_invincibility.SetInvincible(true);
    auto& trigger = SceneObject::Create("Trigger").Add<OverlayTrigger>();
    trigger.m_SetToMiddleLane = true;
    auto& lanes = *Movement().TrackRunner();
    auto hasArrived = [&] { return !lanes.ChangingLanes(); };
    for (auto& c : cases) {
        SCOPED_TRACE(c.description);
        lanes.SendToLane(c.from);
        ASSERT_TRUE(Until(hasArrived));
        for (auto swipe : c.swipes) lanes.SwitchLanes(swipe, false);
        loop.Frames(3);
        trigger.Trigger();
        ASSERT_TRUE(Until(hasArrived));
        EXPECT_EQ(lanes.GetCurrentLane(), Lane::Middle);
    }
}

// However it ends, time and gestures come back.
TEST_F(CheckpointsTest, ALessonThatCannotBeFinishedLeavesNothingBehind)
{
    struct Case {
        std::string name;
        std::function<void(SlowdownCheckpoint&)> end;
    };
    const Case cases[] = {
        {"its segment has gone", [](auto& point) { point.Owner().SetActive(false); }},
        {"the run ends", [](auto&) { QXEventDispatch::GenerateEvent("EndRunning", Value(), std::string("Test")); }},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.name);
        auto& checkpoint = Enter([](auto& point) {
            point.m_endOnLunge = true;
            point.m_slowDownTime = 0.3f;
        });
        EXPECT_FLOAT_EQ(Lungeing::Instance()->GetChargeProgress(), 1);
        loop.Frames(6);
        EXPECT_LT(TimeScaler::Game(), 1);
        c.end(checkpoint);
        loop.Frames(30);
        EXPECT_FALSE(checkpoint.IsActive());
        EXPECT_FLOAT_EQ(TimeScaler::Game(), 1);
        EXPECT_EQ(Locks(), "");
        EXPECT_FALSE(OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::ftue_text_box));
    }
}

TEST_F(CheckpointsTest, AHintFadesAsItWasRead)
{
    Movement().ForceJump();
    loop.Frames(5);
    Enter([](auto& point) { point.m_endOnSwipeDown = true; });
    auto isRead = [](const std::string& hint) {
        return bool(Objects::FindObject("/Gesture down/Content/Messages/" + hint));
    };
    ASSERT_TRUE(Until([&] { return isRead("Slam"); })); // for who is in the air
    Swipe(loop, {0, -1});
    EXPECT_TRUE(isRead("Slam"));
    Until([&] {
        EXPECT_FALSE(isRead("Roll"));
        return !isRead("Slam");
    });
    EXPECT_FALSE(Runner().isInAir());
}

TEST_F(CheckpointsTest, NobodyIsTaughtWhenHeIsDead)
{
    auto& checkpoint = Enter([](auto& point) { point.m_endOnSwipeDown = true; });
    loop.Frames(6);
    Movement().ForceDeath();
    loop.Frames(30);
    EXPECT_FALSE(checkpoint.IsActive());
    EXPECT_FLOAT_EQ(TimeScaler::Game(), 1);
    EXPECT_EQ(Locks(), "");
}

TEST(OpeningLessonTest, IsThatOfWhoRunsFirst)
{
    GameStart game;
    game.UntilMenu("landing");
    SaveTeam({CharacterDefines::Type::None, CharacterDefines::Type::Brund});
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        TutorialView::Current().ActivatePhase(writer, TutorialView::Phase::Tutorial_Brund);
    });
    GameStart::PressInMenu("Play");
    game.Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
    EXPECT_EQ(Objects::FindAll<SlowdownCheckpoint>().size(), 2u); // the jump and the slam
}

// Whoever does what he is told, at once or once he has read it, sees the lesson succeed and isn't hurt; also who meets
// it late in a run.
struct Lesson {
    const char* description;
    CharacterDefines::Type runner;
    TutorialView::Phase phase;
    OverlayPageIdentifier last; // page
    PlayerStat smashed;
    int count;
    friend void PrintTo(const Lesson& lesson, std::ostream* out) { *out << lesson.description; }
};
struct Pace {
    float speed;
    int frames; // a second; few on a slow phone
};
class LessonTest : public testing::TestWithParam<std::tuple<Lesson, float, Pace>> {};
constexpr Lesson kLessons[] = {
    {"Brund", CharacterDefines::Type::Brund, TutorialView::Phase::Tutorial_Brund, OverlayPageIdentifier::brund_slam,
     PlayerStat::EnemiesDestroyed_Run, 3},
    {"Graff", CharacterDefines::Type::Graff, TutorialView::Phase::Tutorial_Graff, OverlayPageIdentifier::gesture_down,
     PlayerStat::EnemiesDestroyed_Run, 2},
    {"Ossik", CharacterDefines::Type::Ossik, TutorialView::Phase::Tutorial_Ossik, OverlayPageIdentifier::ossik_ftue_03,
     PlayerStat::MinesDestroyed_Run, 3},
    {"Boss", CharacterDefines::Type::Jorrin, TutorialView::Phase::Tutorial_Boss, OverlayPageIdentifier::vorbald_ftue_04,
     PlayerStat::BossHit_Run, 1},
};
INSTANTIATE_TEST_SUITE_P(All, LessonTest,
                         testing::Combine(testing::ValuesIn(kLessons), testing::Values(0.3f, 1.5f),
                                          testing::Values(Pace{18, 60}, Pace{41, 60}, Pace{41, 12})));

TEST_P(LessonTest, IsSurvivedAndLearnedByWhoeverObeys)
{
    auto& [lesson, delay, pace] = GetParam();
    using enum OverlayPageIdentifier;
    GameStart game;
    game.UntilMenu("landing");
    SaveTeam({CharacterDefines::Type::None, lesson.runner});
    WithPlayerStateWriter(
        "Test", [&](PlayerStateWriter& writer) { writer.PlayerState().SetActiveFTUEPhases(int(lesson.phase)); });
    for (auto& level : TrackResourcesManager::Instance()->GetSpeedDescriptor()->m_speeds)
        level.m_minSpeed = level.m_MaxSpeed = pace.speed;
    EventDefinition boss;
    boss.m_parameters = {{"boss", "Vorbald"}};
    if (lesson.phase == TutorialView::Phase::Tutorial_Boss)
        GameFlow::Instance()->GameStartSelected(RunType::Event, std::make_shared<Event>(boss));
    else
        GameFlow::Instance()->StartFreeRun();
    game.Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
    PlayerStats::Instance()->IncreaseStatBy(GenericPlayerStat::UsedRoll, 1); // on the way there
    auto isShown = [](auto page) { return OverlaySystem::Instance().IsOpen(page); };
    std::map<OverlayPageIdentifier, int> frames;
    bool wasLastShown = false, wasHurt = false;
    auto runner = Velox::Player::Team::Instance()->CurrentCharacter();
    auto isOver = [&] { return runner->IsDead() || TutorialView::Current().IsPhaseComplete(lesson.phase); };
    for (int i = 0; i < pace.frames * 30 && !isOver(); ++i) {
        game.loop.Frames(1, 1.0 / pace.frames);
        wasLastShown |= isShown(lesson.last);
        wasHurt |= runner->IsDead() || runner->m_invincibility.Invincible();
        for (auto [page, key] : {std::pair(gesture_up, Key::Up), std::pair(gesture_down, Key::Down),
                                 std::pair(ossik_ftue_02, Key::Down)}) {
            if (!isShown(page) || ++frames[page] != std::lround(delay * float(pace.frames))) continue;
            Input::Feed(key, true);
            Input::Feed(key, false);
        }
    }
    EXPECT_FALSE(wasHurt);
    EXPECT_TRUE(TutorialView::Current().IsPhaseComplete(lesson.phase));
    EXPECT_TRUE(wasLastShown);
    EXPECT_GE(PlayerStats::Instance()->GetStat(lesson.smashed), lesson.count);
}

TEST(LessonTextTest, GoesWithTheRun)
{
    GameStart game;
    game.UntilMenu("landing");
    SaveTeam({CharacterDefines::Type::None, CharacterDefines::Type::Ossik});
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetActiveFTUEPhases(int(TutorialView::Phase::Tutorial_Ossik));
    });
    auto isShown = [] { return OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::ossik_ftue_01); };
    GameFlow::Instance()->StartFreeRun();
    game.Until(isShown, 60);
    QXEventDispatch::GenerateEvent("EndRunning", Value(), std::string("Test"));
    game.UntilMenu("results");
    EXPECT_FALSE(isShown());
}

// The first run of all, as it ships.
TEST(TutorialTest, LeavesThePlayerWithAllMoves)
{
    RunStart run({CharacterDefines::Type::None, CharacterDefines::Type::Jorrin},
                 [](auto& options) { options.settings.erase("lessons"); });
    EXPECT_EQ(Locks(), "left right jump roll ");
    SceneObject::Create("Autopilot").Add<Autopilot>();
    run.Until([&] { return !TutorialView::Current().GameplayTutorialInProgress(); }, 60);
    using enum PlayerStat;
    for (auto done : {ChangedLane_Run, JumpedInTheAir_Run, UsedRoll_Run, UsedLunge_Run})
        EXPECT_GT(PlayerStats::Instance()->GetStat(done), 0) << "statistic " << int(done);
    run.loop.Frames(60);
    EXPECT_EQ(Locks(), "");
}

} // namespace
} // namespace Krell
