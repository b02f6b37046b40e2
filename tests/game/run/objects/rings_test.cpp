#include "game/run/objects/ring_explosion.h"
#include "game/run/objects/ring_streak.h"
#include "game/run/scoring.h"
#include "game/views/flow_view.h"
#include "tests/game/runner/runner_world.h"

namespace Krell {
namespace {

TEST(RingTest, IsTakenByWhoComesNearOrRunsPast)
{
    struct Case {
        const char* what;
        Vector3 before, now;
        bool taken;
    };
    GameLoop loop;
    const Case cases[] = {{"beside it", {0.8f, 0, 0}, {0.8f, 0, 0}, true},
                          {"on the next lane", {1.6f, 0, -0.2f}, {1.6f, 0, 0.2f}, false},
                          {"on the way between two frames", {0, 0, -2.5f}, {0, 0, 2.5f}, true},
                          {"not there yet", {0, 0, -6}, {0, 0, -1}, false},
                          {"jumping over it", {0, 1.5f, -0.3f}, {0, 1.5f, 0.3f}, false}};
    for (auto& c : cases) {
        Ring ring;
        ring.m_position = {0, Velox::Rings::Settings::Get().Offset(), 0};
        EXPECT_EQ(ring.CheckCollection(c.before, c.now), c.taken) << c.what;
        EXPECT_EQ(ring.Active, !c.taken) << c.what;
    }
}

class Flow : public Component, public FlowView {
    TYPE(Flow)
public:
    bool IsRunInProgress() const override { return true; }
};

struct StreaksTest : testing::Test, RunnerWorld {
    StreaksTest()
    {
        ObjectPool("Ring Streak", {Component("LightWeightRingStreak")});
        ObjectPool("Spring", {Component("Spring")});
    }
    static Json Row(int lane, float start, int count, float spacing = 2, Fields fields = Json::object())
    {
        for (int i = 0; i < count; ++i) fields["m_ringPoints"].push_back({{"m_offset", {0, 0, float(i) * spacing}}});
        fields["m_endPointOffset"] = {0, 0, float(count - 1) * spacing};
        return Part("Row" + std::to_string(lane), lane, start,
                    {Component("TrackObject"), Component("LightWeightRingStreak", fields)});
    }
    Ref<LightWeightRingStreak> Streak(TrackPiece::Lane lane) const
    {
        for (auto& section : mainTrack->m_sections)
            for (auto& object : section->m_objects)
                if (auto streak = object->Get<LightWeightRingStreak>(); streak && object->m_lane == lane) return streak;
        throw std::logic_error("There is no such streak");
    }
    void Begin()
    {
        FlowView::SetCurrent(&SceneObject::Create("Flow").Add<Flow>());
        SceneObject::Create("Score").Add<Scoring>();
        loop.Frames(1);
        RunnerWorld::Run();
        loop.ExpectError("no scene for the overlay"); // that tells of the score
    }
};

TEST_F(StreaksTest, FollowTheJumpThatTheirLaneAsksFor)
{
    auto spring = Part("Spring", 2, 5, {Component("TrackObject"), Component("Spring")});
    auto arc = Row(2, 5, 20, 0, {{"m_ownerSpring", "../Spring"}});
    Lay({{.obstacles = {Obstacle("Low", 0, 15), Obstacle("Medium", 1, 15)},
          .objects = {Row(0, 3, 13), Row(1, 3, 13), spring, arc}}});
    mainTrack->m_sections[0]->OnSegmentsMoved(); // now that it is known how high he jumps
    float onGround = Velox::Rings::Settings::Get().Offset();
    auto height = [&](TrackPiece::Lane lane, size_t ring) { return Streak(lane)->m_ringPoints[ring].m_position.y; };
    using enum TrackPiece::Lane;
    EXPECT_NEAR(height(Left, 6), onGround + character->JumpHeight(), 0.01f) << "above the obstacle";
    EXPECT_NEAR(height(Left, 0), onGround, 0.01f) << "before the jump begins";
    EXPECT_NEAR(height(Middle, 6), onGround, 0.01f) << "below what is passed on the ground";
    Begin();
    loop.Frames(2);
    EXPECT_NEAR(height(Right, 10), character->SpringJumpHeight(), 0.1f) << "as soon as he runs";
}

TEST_F(StreaksTest, AMagnetBringsAllRingsInTheSameTime)
{
    Lay({{.objects = {Row(0, 20, 5)}}, {}});
    Begin();
    UntilPlace(12);
    EXPECT_EQ(Scoring::Instance()->CurrentHeldRings(), 0);
    LightWeightRingStreak::MagnetizeRingsAtDistanceFromCharacter(character->CurrentPosition(), 20, 0.25f,
                                                                 Magnetizer::MagneticObject::Rings);
    loop.Frames(8);
    EXPECT_LT(Scoring::Instance()->CurrentHeldRings(), 5);
    loop.Frames(8);
    EXPECT_EQ(Scoring::Instance()->CurrentHeldRings(), 5);
    EXPECT_EQ(Streak(TrackPiece::Lane::Left)->GetNumOfActiveRings(), 0);
}

} // namespace
DESCRIBE(Flow, Component) {}
} // namespace Krell
