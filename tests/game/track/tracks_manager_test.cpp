// What the manager builds while somebody runs, stands still in a fork, passes a side track by or ends the run.
#include "engine/log/trace.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/objects/spring.h"
#include "game/track/tracks_manager.h"
#include "game/views/tutorial_view.h"
#include "tests/game/track/track_world.h"

namespace Krell {
namespace {

class DummyRun : public Component, public RunView {
    TYPE(DummyRun)
public:
    int GetLoadedTeamSize() const override { return teamSize; }
    bool IsBossLoaded() const override { return isBossLoaded; }
    CharacterDefines::Type GetPendingRunner() const override { return CharacterDefines::Type::Graff; }
    static inline bool isBossLoaded = false;
    static inline int teamSize = 3;
};
DESCRIBE(DummyRun, Component) {}

class DummyTutorial : public Component, public TutorialView {
    TYPE(DummyTutorial)
public:
    bool IsPhaseActive(Phase phase) const override { return active.contains(phase); }
    bool GameplayTutorialInProgress() const override { return active.contains(Phase::Tutorial_Gameplay); }
    std::set<Phase> active;
};
DESCRIBE(DummyTutorial, Component) {}

using Lane = TrackPiece::Lane;

struct TracksManagerTest : testing::Test, TrackWorld {
    TracksManagerTest()
    {
        StandardZone();
        List("Main", {Section("Easy", {{"m_difficultyMax", 5}}, {{}})});
        managerFields["m_startSection"] = Section("Start", Json::object(), {{}});
    }
    ~TracksManagerTest() override { Trace::Stop(); }

    void StartRun()
    {
        Start();
        Trace::Start();
        tracks = TracksManager::Instance();
        RunnerView::SetCurrent(runner.Get());
        RunView::SetCurrent(&SceneObject::Create("Run").Add<DummyRun>());
        QXEventDispatch::GenerateEvent("InitialGameLoadComplete");
        WaitUntilReady();
        QXEventDispatch::GenerateEvent("StartRunning");
    }
    void WaitUntilReady()
    {
        for (int i = 0; i < 1000 && !tracks->IsReadyForRun(); ++i) loop.Frames(1);
        ASSERT_TRUE(tracks->IsReadyForRun());
    }
    void PutRunnerOn(const Ref<TrackSegment>& segment, Lane lane = Lane::Middle)
    {
        runner->m_track = segment->GetTrack();
        runner->m_segment = segment;
        runner->m_lane = lane;
        runner->m_progression = 0.6f;
        runner->Owner().SetPosition(segment->Owner().Position());
    }
    static ptrdiff_t Count(std::string_view event)
    {
        return std::ranges::count_if(
            Trace::Entries(), [&](auto& entry) { return entry.kind == "event" && entry.text.starts_with(event); });
    }
    int Tunnels() const
    {
        return int(std::ranges::count(mainTrack->m_segments, TrackSegment::Type::Tunnel, &TrackSegment::m_type));
    }
    Ref<TracksManager> tracks;
};

// Junctions are due all the time. None may end the tunnel, and none may come back after the run.
TEST_F(TracksManagerTest, AForkLeadsIntoATunnelThatLastsUntilTheRunEnds)
{
    List("Junctions", {Section("Fork", Json::object(),
                               {{.fields = {{"m_type", "ForkSplit"}, {"m_goingToTunnels", {true, false, true}}}}})});
    managerFields["m_minTimeBeforeJuntcions"] = managerFields["m_maxTimeBeforeJuntcions"] = 0;
    managerFields["m_tunnelSection"] = Section("Tunnel", Json::object(), {{.fields = {{"m_type", "Tunnel"}}}});
    StartRun();
    Ref<TrackSegment> fork;
    for (size_t next = 1; !fork && next < 100; ++next) {
        PutRunnerOn(mainTrack->m_segments[1]);
        loop.Frames(20);
        if (mainTrack->m_segments[1]->IsFork()) fork = mainTrack->m_segments[1];
    }
    ASSERT_TRUE(fork);
    EXPECT_EQ(Count("StartBankRings"), 0) << "the middle lane goes on";
    Ref<TrackSegment> next = mainTrack->GetNextSegment(fork);
    PutRunnerOn(next->IsFork() ? next : fork, Lane::Left);
    loop.Frames(300);
    EXPECT_EQ(Count("StartBankRings"), 1);
    EXPECT_EQ(Tunnels(), int(mainTrack->m_segments.size()) - 1 - mainTrack->IndexOf(runner->m_segment));
    EXPECT_GT(Tunnels(), 8);

    // The runner who lies there doesn't meet the fork again.
    QXEventDispatch::GenerateEvent("EndRunning", Value(), Value());
    tracks->ResetTrack(0, {}, false);
    loop.Frames(5);
    QXEventDispatch::GenerateEvent("ChangeZone"); // of a swap that nobody has stopped
    WaitUntilReady();
    loop.Frames(100);
    EXPECT_EQ(Count("StartBankRings"), 1);
    EXPECT_EQ(Tunnels(), 0);
    EXPECT_EQ(mainTrack->m_segments.size(), 13u);
    EXPECT_EQ(mainTrack->m_segments[0]->SegmentNumber, 0);
}

TEST_F(TracksManagerTest, ASideTrackThatNobodyTakesIsGoneOnceItHasBeenPassed)
{
    ObjectPool("Spring", {Component("Spring")});
    auto spring =
        Part("Spring", 1, 20,
             {Component("TrackObject"),
              Component("Spring", {{"m_type", "Arcing"}, {"m_targetLevel", "Rails"}, {"m_numSegmentsToSpawn", 20}})});
    managerFields["m_startSection"] = Section("Start", Json::object(), {{.objects = {spring}}});
    StartRun();
    auto rails = tracks->GetTrack(Track::Type::Rails);
    PutRunnerOn(mainTrack->m_segments[0]);
    loop.Frames(200);
    EXPECT_EQ(rails->m_segments.size(), 6u);
    EXPECT_FALSE(tracks->CanSpawnRail());
    for (int i = 0; i < 30; ++i) {
        PutRunnerOn(mainTrack->m_segments[1]);
        loop.Frames(25);
    }
    EXPECT_TRUE(tracks->CanSpawnRail());
    EXPECT_TRUE(rails->m_segments.empty());
}

// The first run before the boss, the boss before the character.
TEST_F(TracksManagerTest, ARunBeginsWithTheTutorialThatIsDue)
{
    using enum TutorialView::Phase;
    managerFields["m_FTUESection"] = Section("First", Json::object(), {{}});
    managerFields["m_bossTutorial"] = Section("Boss", Json::object(), {{}});
    managerFields["m_characterTutorialPairs"] = {
        {{"m_character", "Graff"}, {"m_tutorialSection", Section("Graff", Json::object(), {{}})}}};
    StartRun();
    auto& tutorial = SceneObject::Create("Tutorial").Add<DummyTutorial>();
    TutorialView::SetCurrent(&tutorial);
    auto opening = [&](std::set<TutorialView::Phase> active, bool isBossLoaded) {
        tutorial.active = std::move(active);
        DummyRun::isBossLoaded = isBossLoaded;
        tracks->ResetTrack(0, {}, false);
        loop.Frames(5);
        WaitUntilReady();
        auto name = mainTrack->m_segments[1]->Owner().Name();
        return name.substr(name.rfind('-') + 1);
    };
    EXPECT_EQ(opening({Tutorial_Gameplay, Tutorial_Boss, Tutorial_Graff}, true), "First");
    EXPECT_EQ(opening({Tutorial_Boss, Tutorial_Graff}, true), "Boss");
    EXPECT_EQ(opening({Tutorial_Graff}, true), "Easy");
    EXPECT_EQ(opening({Tutorial_Boss, Tutorial_Graff}, false), "Graff");
    EXPECT_EQ(opening({Tutorial_Ossik}, false), "Easy");
}

TEST_F(TracksManagerTest, RailsGoWithTheBranchThatLedToThem)
{
    ObjectPool("Spring", {Component("Spring")});
    auto spring =
        Part("Spring", 1, 20,
             {Component("TrackObject"),
              Component("Spring", {{"m_type", "Arcing"}, {"m_targetLevel", "Rails"}, {"m_numSegmentsToSpawn", 20}})});
    List("Junctions", {Section("Fork", Json::object(),
                               {{.fields = {{"m_type", "ForkSplit"}, {"m_goingToTunnels", {true, false, true}}}},
                                {.objects = {spring}}})});
    managerFields["m_minTimeBeforeJuntcions"] = managerFields["m_maxTimeBeforeJuntcions"] = 0;
    managerFields["m_tunnelSection"] = Section("Tunnel", Json::object(), {{.fields = {{"m_type", "Tunnel"}}}});
    StartRun();
    for (int i = 0; i < 100 && !mainTrack->m_segments[1]->IsFork(); ++i) {
        PutRunnerOn(mainTrack->m_segments[1]);
        loop.Frames(20);
    }
    ASSERT_FALSE(tracks->GetTrack(Track::Type::Rails)->m_segments.empty());
    PutRunnerOn(mainTrack->m_segments[1], Lane::Left);
    loop.Frames(30);
    EXPECT_GT(Tunnels(), 0);
    EXPECT_TRUE(tracks->GetTrack(Track::Type::Rails)->m_segments.empty());
    EXPECT_TRUE(tracks->CanSpawnRail());
}

TEST_F(TracksManagerTest, NothingStandsWhereTheRailsLetGo)
{
    ObjectPool("Spring", {Component("Spring")});
    auto spring =
        Part("Spring", 1, 20,
             {Component("TrackObject"),
              Component("Spring", {{"m_type", "Arcing"}, {"m_targetLevel", "Rails"}, {"m_numSegmentsToSpawn", 4}})});
    auto block = Part("Block", 1, 15, {Component("TrackObstacle", {{"m_type", "Block"}, {"m_lane", "Middle"}})});
    List("Main", {Section("Hard", Json::object(), {{.obstacles = {block}}})});
    managerFields["m_startSection"] = Section("Start", Json::object(), {{.objects = {spring}}});
    StartRun();
    auto rails = tracks->GetTrack(Track::Type::Rails);
    PutRunnerOn(mainTrack->m_segments[0]);
    loop.Frames(200);
    ASSERT_EQ(rails->m_segments.size(), 4u);
    float end = rails->GetLastSegment()->EndPoint(Lane::Middle).m_location.z;
    auto standing = [&] {
        int count = 0;
        for (auto& segment : mainTrack->m_segments)
            for (auto& obstacle : segment->m_obstacles) {
                float beyond = obstacle->Owner().Position().z - end;
                count += obstacle->Owner().IsActive() && beyond > -14 && beyond < 66;
            }
        return count;
    };
    EXPECT_GT(standing(), 0);
    runner->m_speed = 45; // he comes down later
    PutRunnerOn(rails->m_segments[0]);
    loop.Frames(60);
    EXPECT_EQ(standing(), 0);
}

TEST_F(TracksManagerTest, SpeedAndDifficultyGoByTheTimeSpentRunning)
{
    StartRun();
    auto speed = TrackResourcesManager::Instance()->GetSpeedDescriptor();
    auto level = speed->m_speeds.at(0);
    speed->m_speeds = {level, level, level};
    for (int i = 0; i < 3; ++i) speed->m_speeds[size_t(i)].m_Duration = 10.f * float(i + 1);
    speed->m_speeds[2].m_ProgressCurve = Curve({{0, 0}, {1, 1}});
    speed->m_speeds[2].m_MaxSpeed = 30;
    for (auto& [progress, difficulty] : {std::pair(0.f, 1.f), {10.f, 2.f}, {29.9f, 2.f}, {30.f, 3.f}, {100.f, 3.f}}) {
        speed->m_progress = progress;
        EXPECT_EQ(tracks->GetDifficultyAtCharacterPoint(), difficulty) << "at " << progress << " s";
    }
    EXPECT_EQ(speed->GetSpeedAtProgress(45), 25);
    speed->m_progress = 45;
    speed->SetProgressToLevel(1, false);
    EXPECT_EQ(speed->GetProgress(), 25);

    // What is built now will be reached in 20 s.
    speed->m_progress = 0;
    PutRunnerOn(mainTrack->m_segments[0]);
    EXPECT_EQ(tracks->GetDifficultyAtNextNegmentGenerationPoint(), 2);
    loop.Frames(60);
    EXPECT_NEAR(speed->GetProgress(), 1, 0.02f);
    mainTrack->m_segments[0]->m_pieces[1]->m_type = TrackPiece::Type::Tunnel;
    loop.Frames(60);
    EXPECT_NEAR(speed->GetProgress(), 1, 0.02f) << "not in tunnels";

    speed->m_speeds[2].m_Duration = 0;
    speed->m_progress = 30;
    EXPECT_EQ(speed->GetSpeed(), 30) << "a level without length is over at once";
}

TEST_F(TracksManagerTest, TheRunStaysSlowOnlyUntilTheJunctionsLesson)
{
    using enum TutorialView::Phase;
    managerFields["m_minTimeBeforeJuntcions"] = managerFields["m_maxTimeBeforeJuntcions"] = 2;
    managerFields["m_junctionFTUESection"] = Section("Lesson", Json::object(), {{}});
    StartRun();
    auto& tutorial = SceneObject::Create("Tutorial").Add<DummyTutorial>();
    TutorialView::SetCurrent(&tutorial);
    auto speed = TrackResourcesManager::Instance()->GetSpeedDescriptor();
    // Alone or before a boss there are no junctions. The mission to swap runners at one comes after the first.
    for (auto [lesson, teamSize, isBossLoaded, waits] : {std::tuple(Tutorial_Junction, 1, false, false),
                                                         {Tutorial_Junction, 3, true, false},
                                                         {Tutorial_Junction, 3, false, true},
                                                         {FTUE_Run_With_Second_Character, 3, false, true}}) {
        tutorial.active = {lesson};
        DummyRun::teamSize = teamSize;
        DummyRun::isBossLoaded = isBossLoaded;
        tracks->ResetTrack(0, {}, false);
        loop.Frames(5);
        WaitUntilReady();
        QXEventDispatch::GenerateEvent("StartRunning");
        PutRunnerOn(mainTrack->m_segments[0]);
        loop.Frames(60);
        EXPECT_EQ(speed->GetProgress() == 0, waits) << teamSize << " runners, boss: " << isBossLoaded;
    }
    std::set<int> lessons; // he passes them all by
    for (int i = 0; i < 30; ++i) {
        PutRunnerOn(mainTrack->m_segments[1]);
        loop.Frames(20);
        for (auto& segment : mainTrack->m_segments)
            if (segment->Owner().Name().ends_with("Lesson")) lessons.insert(segment->SegmentNumber);
    }
    EXPECT_GT(lessons.size(), 1u) << "it comes again";
    EXPECT_GT(speed->GetProgress(), 5);
}

} // namespace
} // namespace Krell
