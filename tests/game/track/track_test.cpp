// Segments from templates: which looks are chosen, where lanes end, what stands on them, and that all of it returns to
// its pools.
#include "engine/routines/routine.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/objects/enemy.h"
#include "game/run/objects/power_up.h"
#include "game/run/objects/ring_streak.h"
#include "game/run/objects/spring.h"
#include "game/track/track_movable.h"
#include "tests/engine/allocation_count.h"
#include "tests/game/track/track_world.h"

namespace Krell {
namespace {

using Lane = TrackPiece::Lane;

struct TrackTest : testing::Test, TrackWorld {
    TrackTest() { StandardZone(); }
    void Main(const std::vector<Plan>& plans)
    {
        List("Main", {Section("Mixed", Json::object(), plans)});
        Start();
    }
    static std::string NameOfPiece(const TrackSegment& segment, int lane)
    {
        auto piece = segment.m_pieces[size_t(lane)];
        std::string name = piece ? piece->Owner().Name() : "none";
        return name.substr(0, name.find(' ')); // the pool's name comes first
    }
    int Spawned(std::string_view pool)
    {
        auto pools = TrackResourcesManager::TrackPools();
        return pools->SpawnedCount(*pools->GetPool(pool));
    }
};

TEST_F(TrackTest, SegmentsJoinAtTheEndOfTheChosenLane)
{
    Main({{.lanes = {"TurnLeft", "Up", "Gap"}},
          {.lanes = {"", "Straight", ""}, .fields = {{"m_endPositions", {{-1, 0, 25}, {0, 0, 0}, {1, 2, 25}}}}},
          {.lanes = {"", "", ""}, .fields = {{"m_type", "VariableGap"}}}});
    RunnerView::SetCurrent(runner.Get());
    mainTrack->Owner().SetPosition({0, 5, 0});
    auto first = Build(), second = Build(Lane::Right), third = Build(Lane::Left), fourth = Build();
    EXPECT_EQ(first->Owner().Name(), "0-Segment0-Mixed");
    EXPECT_EQ(NameOfPiece(*first, 2), "gap");
    EXPECT_TRUE(IsNear(first->Owner().Position(), {0, 5, 0}));
    EXPECT_TRUE(IsNear(first->EndPoint(Lane::Middle).m_location, {0, 9, 30}));
    EXPECT_TRUE(IsNear(second->Owner().Position(), {1.6f, 5, 30})) << "heights are the business of pieces";
    EXPECT_TRUE(IsNear(second->EndPoint(Lane::Right).m_location, {2.6f, 7, 55})) << "as the template has it";
    EXPECT_TRUE(IsNear(third->Owner().Position(), {0.6f, 5, 55}));
    EXPECT_TRUE(IsNear(fourth->Owner().Position(), {0.6f, 5, 55 + 20 * 0.8f * 0.5f})) << "half a jump";

    EXPECT_EQ(mainTrack->GetNextSegment(fourth), nullptr);
    EXPECT_EQ(mainTrack->GetPreviousSegment(first), nullptr);
    EXPECT_EQ(mainTrack->FindNearestSegment({0, 0, 44}), third);

    // The first three are one section; it goes with its last segment.
    EXPECT_EQ(Spawned("PooledSection"), 2);
    for (int i = 0; i < 3; ++i) generator->DespawnFirstSegment();
    EXPECT_EQ(Spawned("PooledSection"), 1);
    EXPECT_EQ(Spawned("PooledSegment"), 1);
    mainTrack->Clear();
    for (auto name : {"PooledSection", "PooledSegment", "Gap", "Straight"}) EXPECT_EQ(Spawned(name), 0) << name;
    EXPECT_EQ(Build()->SegmentNumber, 0);
}

TEST_F(TrackTest, LooksAreChosenByTheGroundBelow)
{
    // Every combination of the three flags for the pieces that care.
    std::vector<Json> pieces, obstacles;
    for (std::string type : {"Straight", "Up", "HalfUp", "Down"})
        for (std::string flags : {"", "o", "s", "t"}) {
            Fields fields{{"m_type", type},
                          {"m_isOnlyOverGround", flags == "o"},
                          {"m_isOnlySecondLevel", flags == "s"},
                          {"m_isTransitionGround", flags == "t"}};
            pieces.push_back(Piece(type + flags, fields));
            fields["m_type"] = type == "Up" ? "HeightGapBlocker" : type == "Down" ? "HalfHeightGapBlocker" : "Block";
            obstacles.push_back(Template("Block" + type + flags, {Component("TrackObstacle", fields)}));
        }
    Zone("Zone1", pieces, obstacles);

    struct Case {
        const char* type;
        int level;
        const char *piece, *withBlocker, *withHalfBlocker;
    };
    const Case cases[] = {
        {"Straight", 0, "straight", "blockup", "blockdown"},
        {"Up", 0, "ups", "blockupo", "blockdowno"},
        {"HalfUp", 0, "halfupo", "blockupo", "blockdowno"},
        {"Straight", 1, "straighto", "blockupt", "blockdowno"},
        {"Up", 1, "ups", "blockupt", "blockdowno"},
        {"Down", 1, "downt", "blockupt", "blockdowno"},
        {"Straight", 2, "straights", "blockups", "blockdowno"},
        {"Up", -1, "upt", "blockupo", "blockdowno"},
    };
    std::vector<Plan> plans;
    for (auto& c : cases) {
        Plan plan{.lanes = {"", c.type, ""}, .levels = {0, c.level, 0}};
        for (std::string type : {"HeightGapBlocker", "HalfHeightGapBlocker"})
            plan.obstacles.push_back(
                Part(type, 1, 10, {Component("TrackObstacle", {{"m_type", type}, {"m_lane", "Middle"}})}));
        plans.push_back(plan);
    }
    Main(plans);
    loop.errors.clear(); // this zone has no decorations for the steps between these
    auto nameOf = [](auto& part) { return part->Owner().Name().substr(0, part->Owner().Name().find(' ')); };
    for (auto& c : cases) {
        auto segment = Build();
        EXPECT_EQ(NameOfPiece(*segment, 1), c.piece) << c.type << " at " << c.level;
        ASSERT_EQ(segment->m_obstacles.size(), 2u);
        EXPECT_EQ(nameOf(segment->m_obstacles[0]), c.withBlocker) << c.type << " at " << c.level;
        EXPECT_EQ(nameOf(segment->m_obstacles[1]), c.withHalfBlocker) << c.type << " at " << c.level;
    }
    loop.errors.clear();
}

TEST_F(TrackTest, WhatTheZoneLacksIsLeftOutAndToldOnce)
{
    auto trap = Component("TrackObstacle", {{"m_type", "Trap"}, {"m_placement", "Triple"}, {"m_lane", "Left"}});
    auto lost = Component("TrackObstacle", {{"m_type", "Block"}, {"m_lane", "Right"}});
    Main({{.lanes = {"Straight", "Gap", ""}, .obstacles = {Part("Trap", 0, 5, {trap}), Part("Lost", 2, 5, {lost})}}});
    Zone("Zone1", {}, {});
    for (int i = 0; i < 3; ++i) {
        auto segment = Build(Lane::Middle, true);
        EXPECT_EQ(NameOfPiece(*segment, 1), "straight") << "somebody may land here";
        EXPECT_TRUE(segment->m_obstacles.empty());
    }
    loop.ExpectError("Mixed/Segment0-x/Lane0\"");
    loop.ExpectError("Mixed/Segment0-x/Lost");
}

TEST_F(TrackTest, StepsAndRailsAreDecorated)
{
    Main({{.lanes = {"Straight", "Up", "Straight"}, .rails = "--r"},
          {.lanes = {"Straight", "Straight", "Straight"}, .rails = "r--"},
          {.lanes = {"Straight", "", "Straight"}}});
    auto first = Build(), second = Build(), third = Build();
    auto types = [](auto& segment) {
        std::vector<TrackObstacle::Type> types;
        for (auto& obstacle : segment->m_obstacles) types.push_back(obstacle->m_type);
        return types;
    };
    using enum TrackObstacle::Type;
    EXPECT_EQ(types(first), std::vector{DecorationNormalEndFall});
    EXPECT_TRUE(IsNear(first->m_obstacles[0]->Owner().LocalPosition(), {0, 4, 30})) << "where the high lane ends";
    EXPECT_EQ(types(second), (std::vector{DecorationNormalToRail, DecorationRailToNormal}));
    EXPECT_EQ(types(third), std::vector{DecorationRailToNormal}) << "nothing beside an empty lane";
}

// One part a physics step. While the team swap freezes game time, frames take their place: the swap waits for the
// track.
TEST_F(TrackTest, BuildingIsSpreadOverStepsAndGoesOnWhileTimeIsFrozen)
{
    Main({{}});
    for (float scale : {1.f, 0.f}) {
        Time::SetScale(scale);
        auto build = BeginToBuild();
        size_t before = mainTrack->m_segments.size();
        loop.Frames(2);
        EXPECT_TRUE(build);
        EXPECT_EQ(mainTrack->m_segments.size(), before) << "nobody meets half a segment";
        loop.Frames(5);
        EXPECT_FALSE(build) << scale;
        EXPECT_EQ(mainTrack->m_segments.size(), before + 1);
    }
}

TEST_F(TrackTest, ObjectsCarryWhatTheirTemplatesSay)
{
    ObjectPool("Spring", {Component("Spring")});
    ObjectPool("PowerUp", {Component("PowerUp")});
    ObjectPool("Ring Streak", {Component("LightWeightRingStreak")});
    ObjectPool("EnemyCrab", {Component("Enemy")});
    auto object = [](std::string lane = "Any") {
        return Component("TrackObject", {{"m_lane", lane}, {"m_grapnelAngle", 50}});
    };
    std::vector<Json> objects{
        Part("ToRails", 0, 20,
             {object(),
              Component("Spring", {{"m_type", "Arcing"}, {"m_targetLevel", "Rails"}, {"m_numSegmentsToSpawn", 4}})}),
        Part("Beam", 1, 10, {object(), Component("PowerUp", {{"m_powerUpType", "Grapnel"}})}),
        Part("Magnet", 1, 10, {object(), Component("PowerUp", {{"m_powerUpType", "Magnet"}})}),
        Part("Rings", 2, 5,
             {object(), Component("LightWeightRingStreak", {{"m_ringPoints", {{{"m_offset", {0, 0, 3}}}}}})}),
        Part("Crab", 1, 25, {object("Left"), Component("Enemy", {{"m_kind", "Crab"}})}),
        Part("Sign", 1, 25, {object()})};
    Main({{.objects = objects}, {.objects = {objects[2]}, .fields = {{"m_type", "Energy"}}}});
    RunnerView::SetCurrent(runner.Get());

    auto segment = Build();
    ASSERT_EQ(segment->m_objects.size(), 3u) << "the rings belong to the section, the sign is nothing";
    auto& section = *mainTrack->m_sections[0];
    ASSERT_EQ(section.m_objects.size(), 1u);
    EXPECT_TRUE(
        IsNear(section.m_objects[0]->Get<LightWeightRingStreak>()->m_ringPoints.at(0).m_position, {1.6f, 0.4f, 8}));
    EXPECT_EQ(segment->m_objects[0]->m_lane, Lane::Left) << "by its side";
    EXPECT_EQ(segment->m_objects[1]->m_lane, Lane::Middle);
    EXPECT_EQ(segment->m_objects[2]->m_lane, Lane::Left) << "as it says";
    EXPECT_EQ(segment->m_objects[0]->Get<Spring>()->m_numSegmentsToSpawn, 4);
    EXPECT_EQ(segment->FindEntranceTo(Track::Type::Rails), segment->m_objects[0]);
    EXPECT_EQ(segment->FindEntranceTo(Track::Type::Grapnel), nullptr) << "not beside a spring to the rails";

    mainTrack->HideObjectsWhenLungeing(false);
    EXPECT_FALSE(segment->m_objects[0]->Owner().IsActive());
    EXPECT_TRUE(segment->m_objects[1]->Owner().IsActive() && segment->m_objects[2]->Owner().IsActive());
    mainTrack->HideObjectsWhenLungeing(true);
    mainTrack->BanishPlaceablesAround(segment, {0, 0, 25}, 30, true, true, Lane::Right);
    EXPECT_TRUE(segment->m_objects[2]->Owner().IsActive()) << "beside the lane that is cleared";
    mainTrack->BanishPlaceablesAround(segment, {0, 0, 25}, 30, true, true);
    EXPECT_TRUE(segment->m_objects[0]->Owner().IsActive());
    EXPECT_FALSE(segment->m_objects[2]->Owner().IsActive()) << "an enemy where somebody lands";

    auto beam = Build();
    auto hanging = beam->m_objects.at(0);
    EXPECT_EQ(hanging->m_grapnelAngle, 30) << "no farther round than the runner can swing";
    EXPECT_TRUE(IsNear(hanging->Owner().LocalPosition(), Vector3(3.75f * 0.5f, -3.75f * std::sqrt(0.75f), 10)));

    mainTrack->Clear();
    auto pools = TrackResourcesManager::ObjectPools();
    for (auto name : {"Spring", "PowerUp", "Ring Streak", "EnemyCrab"})
        EXPECT_EQ(pools->SpawnedCount(*pools->GetPool(name)), 0) << name;
}

TEST_F(TrackTest, WhatIsNearIsFoundByLaneDirectionAndArc)
{
    auto obstacle = [](std::string name, int lane, float z, std::string type, std::string placement) {
        std::string lanes[] = {"Left", "Middle", "Right"};
        return Part(
            name, lane, z,
            {Component("TrackObstacle", {{"m_type", type}, {"m_placement", placement}, {"m_lane", lanes[lane]}})});
    };
    std::vector<Json> obstacles;
    for (std::string placement : {"DoubleLeft", "Single"})
        obstacles.push_back(Template("Wide" + placement,
                                     {Component("TrackObstacle", {{"m_type", "Low"}, {"m_placement", placement}})}));
    Zone("Zone1", {Piece("Flat", {{"m_type", "Straight"}})}, obstacles);
    Main({{.obstacles = {obstacle("A", 1, 10, "Low", "DoubleLeft"), obstacle("B", 2, 20, "Low", "Single")}}});
    auto first = Build(), second = Build();

    std::vector<Ref<TrackObstacle>> found;
    mainTrack->GetObstaclesNear(first, {0, 0, 15}, 40, Lane::Any, true, true, found);
    EXPECT_EQ(found.size(), 4u) << "its neighbour counts, too";
    mainTrack->GetObstaclesNear(first, {0, 0, 15}, 40, Lane::Right, true, false, found);
    EXPECT_EQ(found.size(), 2u);
    mainTrack->GetObstaclesNear(first, {0, 0, 15}, 6, Lane::Any, false, true, found);
    EXPECT_EQ(found, std::vector{first->m_obstacles[0]});

    BitFlags32 low = BitFlags32::SelectFlag(TrackObstacle::Type::Low);
    float distance = 0;
    auto nearest = [&](Vector3 from, Vector3 direction, float angle, Lane lane, BitFlags32 types) {
        return mainTrack->GetNearestObstacleInArc(first, from, direction, angle, 100, lane, types, distance);
    };
    EXPECT_EQ(nearest({0, 5, 4}, {}, 0, Lane::Left, low), first->m_obstacles[0]) << "it spans both lanes on the left";
    EXPECT_FLOAT_EQ(distance, 6) << "heights don't count";
    EXPECT_EQ(nearest({0, 5, 4}, {}, 0, Lane::Right, low), first->m_obstacles[1]);
    EXPECT_EQ(nearest({0, 0, 15}, {0, 0, 1}, 90, Lane::Any, low), first->m_obstacles[1]) << "not the one behind";
    EXPECT_EQ(nearest({0, 0, 15}, {}, 0, Lane::Any, BitFlags32::SelectFlag(TrackObstacle::Type::High)), nullptr);
    first->m_obstacles[1]->Banish();
    EXPECT_EQ(nearest({0, 0, 15}, {0, 0, 1}, 90, Lane::Any, low), second->m_obstacles[0]);
}

TEST_F(TrackTest, ATunnelIsCutShortBehindTheRunner)
{
    Main({{.lanes = {"Tunnel", "Tunnel", "Tunnel"}, .fields = {{"m_type", "Tunnel"}}}});
    for (int i = 0; i < 12; ++i) Build();
    mainTrack->RemoveTunnelSegmentsUntil(4, mainTrack->m_segments[3]);
    EXPECT_EQ(mainTrack->m_segments.size(), 6u);
    mainTrack->RemoveTunnelSegmentsUntil(4, mainTrack->m_segments[3]);
    EXPECT_EQ(mainTrack->m_segments.size(), 6u) << "already short enough";

    auto build = BeginToBuild();
    mainTrack->RemoveTunnelSegmentsUntil(4, mainTrack->m_segments[0]);
    while (build) loop.Frames(1);
    EXPECT_EQ(mainTrack->m_segments.size(), 4u);
    EXPECT_FLOAT_EQ(mainTrack->GetLastSegment()->Owner().Position().z, 90) << "no hole before the one in the making";
}

TEST_F(TrackTest, ATrackThatHasSettledAsksForNoMemory)
{
    ObjectPool("Spring", {Component("Spring")});
    ObjectPool("PowerUp", {Component("PowerUp")});
    ObjectPool("Ring Streak", {Component("LightWeightRingStreak")});
    ObjectPool("EnemyCrab", {Component("Enemy")});
    std::vector<Json> objects, obstacles;
    std::pair<std::string, Json> kinds[] = {
        {"Spring", Component("Spring")},
        {"PowerUp", Component("PowerUp", {{"m_powerUpType", "Magnet"}})},
        {"Rings", Component("LightWeightRingStreak", {{"m_ringPoints", {{{"m_type", "Gold"}}, {{"m_type", "Gold"}}}}})},
        {"Crab", Component("Enemy", {{"m_kind", "Crab"}})}};
    Fields level{{"m_minSpeed", 10}, {"m_MaxSpeed", 10}, {"m_Duration", 5}};
    for (int i = 0; i < 12; ++i)
        objects.push_back(Part(kinds[i % 4].first + std::to_string(i), i % 3, float(i),
                               {Component("TrackObject"), kinds[i % 4].second}));
    for (int i = 0; i < 8; ++i)
        obstacles.push_back(Part("Block" + std::to_string(i), 1, float(i),
                                 {Component("TrackObstacle", {{"m_type", "Low"}, {"m_lane", "Middle"}}),
                                  Component("TrackMovable"), Component("SpeedDescriptor", {{"m_speeds", {level}}})}));
    Main({{.obstacles = obstacles, .objects = objects}, {.lanes = {"Up", "Gap", "HalfUp"}, .objects = objects}});

    size_t before = 0;
    for (int segment = 0; segment < 400; ++segment) {
        if (segment == 200) before = AllocationCount();
        auto build = BeginToBuild();
        while (build) loop.Frames(1);
        if (mainTrack->m_segments.size() > 12) generator->DespawnFirstSegment();
    }
    EXPECT_EQ(AllocationCount() - before, 0u);
}

// Two enemies of one template run towards the runner, from one segment onto the next.
TEST_F(TrackTest, MovingObjectsChangeSegmentsAndKeepTheirOwnPace)
{
    ObjectPool("EnemyRollik", {Component("Enemy"), Component("Body", {{"interpolation", "Interpolate"}})});
    Fields level{{"m_minSpeed", -10}, {"m_MaxSpeed", -10}, {"m_Duration", 5}};
    Main({{.objects = {Part("Rollik", 1, 5,
                            {Component("TrackObject"), Component("Enemy", {{"m_kind", "Rollik"}}),
                             Component("TrackMovable", {{"m_activationDistance", 50}}),
                             Component("SpeedDescriptor", {{"m_speeds", {level}}})})}}});
    RunnerView::SetCurrent(runner.Get());
    std::vector<Ref<TrackSegment>> segments{Build(), Build(), Build()};
    auto near = segments[1]->m_objects.at(0), far = segments[2]->m_objects.at(0);
    loop.Frames(60);
    EXPECT_FLOAT_EQ(near->Owner().Position().z, 35) << "no run, no movement";

    QXEventDispatch::GenerateEvent("StartRunning");
    loop.Frames(6);
    for (int frame = 0; frame < 130; ++frame) { // a fast screen shows no jerk, also between two segments
        if (frame == 53) {                      // nor when the world moves
            auto aside = Matrix4::Translation({1, 0, 0});
            mainTrack->MoveBy(aside);
            QXEventDispatch::GenerateEvent("ResetToOrigin", aside);
        }
        float before = near->Owner().Position().z;
        loop.Frames(1, 1 / 144.0);
        EXPECT_NEAR(before - near->Owner().Position().z, 10 / 144.f, 0.01f) << "frame " << frame;
    }
    EXPECT_NEAR(near->Owner().Position().z, 25, 0.5f);
    EXPECT_FLOAT_EQ(far->Owner().Position().z, 65) << "too far away to start";
    EXPECT_EQ(segments[0]->m_objects.size(), 2u);
    EXPECT_EQ(near->Owner().Parent(), &segments[0]->Owner()) << "or it would vanish with the other segment";
    EXPECT_NEAR(near->Get<SpeedDescriptor>()->m_progress, 1, 0.1f);
    EXPECT_EQ(far->Get<SpeedDescriptor>()->m_progress, 0);

    // The world moves back below it.
    near->Owner().SetPosition({0, 0, 5});
    QXEventDispatch::GenerateEvent("ResetToOrigin", Matrix4());
    loop.Frames(1);
    EXPECT_NEAR(near->Owner().Position().z, 5, 0.5f);
}

} // namespace
} // namespace Krell
