// Long runs: the autopilot takes everything that the track offers.
#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "engine/log/trace.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/objects/enemy.h"
#include "game/track/tracks_manager.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

// Told before everybody else when the world moves back.
class ResetWatcher : public Component {
    TYPE(ResetWatcher)
public:
    void OnCreate() override
    {
        QXEventDispatch::RegisterInterest("ResetToOrigin", this, QXEventDispatch::Priority::Highest);
    }
    void Event_ResetToOrigin(Matrix4 reset)
    {
        expected = reset.MultiplyPoint(RunnerView::Current()->CurrentPosition());
    }
    std::optional<Vector3> expected; // of the runner
};
DESCRIBE(ResetWatcher, Component) { PRIVATE_MEMBERS(Event_ResetToOrigin) }

struct RideTest : testing::Test {
    RideTest() { Trace::Start(); }
    ~RideTest() override { Trace::Stop(); }

    static std::function<void(EngineOptions&)> From(uint64_t seed)
    {
        return [seed](EngineOptions& options) {
            options.firstScene = "s_ride";
            options.seed = seed;
        };
    }
    // Names, without those of each segment.
    static std::vector<std::string> Events()
    {
        std::vector<std::string> events;
        for (auto& entry : Trace::Entries())
            if (entry.kind == "event" && !entry.text.starts_with("On"))
                events.push_back(entry.text.substr(0, entry.text.find_first_of(" (")));
        return events;
    }
    static ptrdiff_t Count(std::string_view event) { return std::ranges::count(Events(), event); }

    // From now on the main track has only these sections, and he keeps that speed.
    static void Lay(const std::set<std::string_view>& names, float speed)
    {
        for (auto& level : TrackResourcesManager::Instance()->GetSpeedDescriptor()->m_speeds)
            level.m_minSpeed = level.m_MaxSpeed = speed;
        std::vector<Ref<TemplateSection>> sections;
        auto list = TemplateSectionList::Load(TemplateGroups::Group::Main);
        for (auto& section : list->Sections())
            if (names.contains(section->Owner().Name())) sections.push_back(section);
        ASSERT_EQ(sections.size(), names.size());
        TracksManager::Instance()->SetOrderedGameplayForTrack(Track::Type::Main, sections, true, true);
    }
};

TEST_F(RideTest, EveryTunnelLeadsToTheNextZone)
{
    for (uint64_t seed = 1; seed <= 8; ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        Trace::Start();
        GameStart game({}, From(seed));
        std::vector<std::string> expected{"StartBankRings",
                                          "EnterTunnel",
                                          "StartTeamSwap",
                                          "CharacterLoadingComplete",
                                          "ChangeZone",
                                          "ResetToOrigin",
                                          "TeamSwapCharacterSelected",
                                          "EndTeamSwap"};
        auto isWhole = [&] { return Count("ExitTunnel") > 0 && Count("EndTeamSwap") > 0; };
        auto isRunning = [] { return TracksManager::NotNull() && TracksManager::Instance()->IsRunning(); };
        ASSERT_TRUE(game.Until(isRunning, 30));
        int nextZone = TrackResourcesManager::Instance()->GetNextZone();
        ASSERT_TRUE(game.Until(isWhole, 240));
        EXPECT_EQ(TrackResourcesManager::Instance()->CurrentZoneIndex(), nextZone);
        auto events = Events();
        events.erase(events.begin(), std::ranges::find(events, "StartBankRings"));
        // The junction's own way back, where a side track has held it up: the tunnel closes that.
        auto early = std::ranges::find(events, "ResetToOrigin");
        if (early < std::ranges::find(events, "CharacterLoadingComplete")) events.erase(early);
        // Whenever they like: before or after the swap has ended, and what he picked up may run out on the way.
        std::erase_if(events,
                      [](auto& event) { return event == "ExitTunnel" || event.starts_with("DoubleScoreMode"); });
        EXPECT_EQ(events, expected);
    }
}

TEST_F(RideTest, ASpringThrowsTheFastestWhereItsSectionKeepsTheWayFree)
{
    RunStart run;
    Lay({"leap", "rings"}, 41);
    run.SteerByItself();
    auto isFlying = [&] { return run.Runner().IsSpringJumping(); };
    ASSERT_TRUE(run.Until(isFlying, 30));
    ASSERT_TRUE(run.Until([&] { return !isFlying(); }, 5));
    EXPECT_TRUE(run.Runner().LastKnownSegment()->Owner().Name().ends_with("-leap"))
        << run.Runner().LastKnownSegment()->Owner().Name();
}

// Up to the beam or the high rails, along them and down again.
TEST_F(RideTest, NothingHoldsHimUpOnBeamAndRails)
{
    for (float speed : {18.f, 41.f}) {
        RunStart run;
        Lay({"beam", "spring", "rings"}, speed);
        run.SteerByItself();
        enum { None, Beam, Rails } way = None;
        std::array<int, 3> rides{};
        Vector3 place;
        for (int frame = 0; rides[Beam] < 3 || rides[Rails] < 3; ++frame) {
            ASSERT_LT(frame, 30 * 60 * 60);
            run.loop.Frames(1);
            auto& runner = run.Runner();
            auto before = way;
            if (runner.IsJumpingToGrapnel() || runner.isOnGrapnel())
                way = Beam;
            else if (run.Movement().IsSpringJumpingToRails() || runner.isOnHighRails())
                way = Rails;
            else if (!runner.IsFalling())
                way = None;
            Vector3 last = std::exchange(place, runner.CurrentPosition());
            rides[way] += way != before;
            if (way == None || way != before) continue;
            ASSERT_GT(place.z - last.z, 0.75f * speed / 60) << run.Movement().Steps().ToText(60);
        }
    }
}

TEST_F(RideTest, WhoSwipesOnHisWayToTheHighRailsChoosesOne)
{
    using enum TrackPiece::Lane;
    using Swipes = std::map<int, Key>; // each so many frames after the spring throws him
    std::optional<int> takeOff;        // this frame, known from the first ride
    for (auto& swipes : {Swipes{},
                         {{-2, Key::Left}},
                         {{1, Key::Left}},
                         {{20, Key::Left}},
                         {{40, Key::Left}},
                         {{55, Key::Left}}, // he is there before he has changed lanes
                         {{62, Key::Left}}, // at the moment of his arrival
                         {{-80, Key::Right}, {-10, Key::Left}, {-6, Key::Left}}}) { // two lanes on
        RunStart run;
        Velox::Player::CharacterDefaultParameters::Instance()->m_characterParameters.m_debugInvincible = true;
        Lay({"spring", "rings"}, 30);
        bool hasFlown = false, flies = false;
        float height = 0, rise = 0; // of the last frame
        for (int frame = 0; !hasFlown || flies; ++frame) {
            ASSERT_LT(frame, 60 * 60);
            if (auto swipe = swipes.find(frame - takeOff.value_or(0)); swipe != swipes.end()) {
                Input::Feed(swipe->second, true);
                Input::Feed(swipe->second, false);
            }
            run.loop.Frames(1);
            flies = run.Movement().IsSpringJumpingToRails();
            hasFlown |= flies;
            if (flies && !takeOff) takeOff = frame;
            rise = run.Runner().BodyPosition().y - std::exchange(height, run.Runner().BodyPosition().y);
        }
        SCOPED_TRACE(swipes.empty() ? 0 : swipes.rbegin()->first);
        EXPECT_LT(rise, 0.2f) << "his flight ends in the hop, not below it";
        EXPECT_EQ(run.Runner().TrackRunner()->GetTargetLane(), swipes.empty() ? Middle : Left);
        EXPECT_EQ(run.Movement().IsRailHopping(), run.Runner().IsChangingLanes()) << "between rails is nothing";
    }
}

TEST_F(RideTest, WhoChangesLanesAsHeLandsOnRailsHopsOn)
{
    for (int fallen : {5, 14}) { // frames; the last swipe meets the moment in which he lands
        SCOPED_TRACE(fallen);
        RunStart run;
        Velox::Player::CharacterDefaultParameters::Instance()->m_characterParameters.m_debugInvincible = true;
        Lay({"spring", "rings"}, 30);
        ASSERT_TRUE(run.Until([&] { return run.Movement().IsSpringJumpingToRails(); }, 30));
        ASSERT_TRUE(run.Until([&] { return !run.Movement().IsSpringJumpingToRails(); }));
        Input::Feed(Key::Up, true);
        ASSERT_TRUE(run.Until([&] { return run.Runner().IsFalling(); }));
        run.loop.Frames(fallen);
        Input::Feed(Key::Left, true);
        ASSERT_TRUE(run.Until([&] { return run.Movement().IsRailHopping(); }, 1));
        run.loop.Frames(2);
        EXPECT_EQ(run.Runner().Owner().GetBelow<Animator>()->CurrentState(), "hop");
        run.loop.Frames(30);
        EXPECT_EQ(run.Runner().CurrentLane(), TrackPiece::Lane::Left);
        for (size_t i = 0; i < 36; ++i) {
            auto& step = run.Movement().Steps().FromLast(i);
            EXPECT_FALSE(step.state == "RailGrinding" && step.changingLanes) << step.ToText();
        }
    }
}

TEST_F(RideTest, WhoHopsWhereTheHighRailsEndFallsLikeEverybody)
{
    int end = 0;                      // the frame in which he leaves them
    for (bool hops : {false, true}) { // the second time he swipes just before
        RunStart run;
        Lay({"spring", "rings"}, 30);
        run.SteerByItself();
        bool wasOnThem = false, isOnThem = false;
        for (int frame = 0; !wasOnThem || isOnThem; ++frame) {
            ASSERT_LT(frame, 5 * 60 * 60);
            if (hops && frame == end - 1) Input::Feed(Key::Left, true);
            run.loop.Frames(1);
            wasOnThem = std::exchange(isOnThem, run.Runner().isOnHighRails());
            if (!hops) end = frame;
        }
        run.loop.Frames(10);
        EXPECT_GT(run.Runner().BodyPosition().y, 20) << run.Movement().Steps().ToText(12);
    }
}

TEST_F(RideTest, TheWorldStaysNearItsOriginAndNobodyNotices)
{
    GameStart game({}, From(7));
    auto& watcher = SceneObject::Create("Watcher").Add<ResetWatcher>();
    float farthest = 0;
    std::set<std::string> tracks;
    for (int frame = 0; frame < 30 * 60 * 60; ++frame) {
        game.loop.Frames(1);
        auto runner = RunnerView::Current();
        if (!runner) continue; // the menus
        if (auto expected = std::exchange(watcher.expected, std::nullopt)) {
            auto& first = TracksManager::Instance()->GetTrack(Track::Type::Main)->GetFirstSegment()->Owner();
            ASSERT_LT(first.Position().Length(), 1e-3f);
            ASSERT_GT(first.Rotation().w, 0.99999f);
            ASSERT_LT(Distance(runner->CurrentPosition(), *expected), 0.001f);
        }
        if (auto track = runner->CurrentTrack()) tracks.insert(track->Owner().Name());
        farthest = std::max(farthest, runner->CurrentPosition().Length());
    }
    // A junction, every 35 s at most, asks for the way back; it waits until both side tracks are empty. Floats bear
    // this.
    EXPECT_LT(farthest, 5000);
    EXPECT_EQ(tracks, (std::set<std::string>{"Grapnel", "Main", "Rails"}));
    EXPECT_GT(Count("StartTeamSwap"), 8);
    EXPECT_GE(Count("EndTeamSwap") + 1, Count("StartTeamSwap"));
}

// There are more pictures than physics steps, and the world moves back between two of these.
TEST_F(RideTest, AFastScreenShowsNoJerk)
{
    GameStart game({}, From(7));
    auto& watcher = SceneObject::Create("Watcher").Add<ResetWatcher>();
    struct Way {
        float z = 0, advance = 0;
        int pictures = 0;
        float Jerk(float now) // against the picture before
        {
            float before = std::exchange(advance, now - std::exchange(z, now));
            return ++pictures > 9 ? std::abs(advance - before) : 0;
        }
    };
    Way runner;
    std::map<std::pair<uint64_t, int>, Way> rollers; // their objects serve again and again
    int resets = 0, seen = 0;
    for (int picture = 0; picture < 120 * 144; ++picture) {
        game.loop.Frames(1, 1 / 144.0);
        if (!RunnerView::Current()) continue; // the menus
        auto reset = std::exchange(watcher.expected, std::nullopt);
        bool isRunning = RunStart::Runner().StateText() == "0" && Time::Scale() == 1;
        if (reset) {
            runner.z = reset->z - runner.advance;
            rollers.clear();
            resets += isRunning;
        }
        if (!isRunning) runner = {};
        EXPECT_LT(runner.Jerk(RunnerView::Current()->CurrentPosition().z), 0.05f) << "picture " << picture;
        for (auto& robot : Objects::FindAll<Enemy>()) {
            if (robot->m_kind != Enemy::Kind::Rollik || !robot->IsActiveAndEnabled()) continue;
            auto& roller = rollers[{robot->Id(), robot->SpawnCount()}];
            EXPECT_LT(roller.Jerk(robot->Owner().Position().z), 0.05f) << "picture " << picture;
            ++seen;
        }
    }
    EXPECT_GT(resets, 0);
    EXPECT_GT(seen, 100);
}

TEST_F(RideTest, AResetAskedForAtAnyTimeIsCarriedOut)
{
    GameStart game;
    ASSERT_TRUE(game.UntilMenu("landing"));
    auto isReady = [] { return TracksManager::NotNull() && TracksManager::Instance()->IsReadyForRun(); };
    auto isLoading = [] { return TracksManager::Instance()->IsLoading(); };
    auto reset = [&](std::string zone) {
        TracksManager::Instance()->ResetTrack(0, {zone}, true);
        EXPECT_FALSE(isReady());
    };
    auto expectZone = [&](std::string_view zone) {
        ASSERT_TRUE(game.Until(isReady));
        EXPECT_EQ(TrackResourcesManager::Instance()->CurrentZoneID(), zone);
        EXPECT_EQ(TracksManager::Instance()->GetTrack(Track::Type::Main)->GetFirstSegment()->SegmentNumber, 0);
    };
    ASSERT_TRUE(game.Until(isReady));
    reset("Zone2");
    game.loop.Frames(3); // the first one is under way
    reset("Zone1");
    expectZone("Zone1");

    SaveTeam({CharacterDefines::Type::Korvo, CharacterDefines::Type::Jorrin});
    SceneObject::Create("Autopilot").Add<Autopilot>();
    GameFlow::Instance()->StartFreeRun();
    ASSERT_TRUE(game.Until(isLoading, 240)); // a team swap changes the zone
    RunStart::Runner().KillPlayer();
    reset("Zone2");
    expectZone("Zone2");
}

} // namespace
} // namespace Krell
