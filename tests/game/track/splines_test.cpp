// Paths of the track: even speed over uneven curves, from knot to knot and from spline to spline.
#include "game/track/splines/light_weight_spline.h"
#include "game/track/splines/pool.h"
#include "game/track/splines/tracker.h"
#include "tests/engine/game_loop.h"

namespace Krell {
namespace {

// A lane of 30 units: straight track for 12, a gap of 6 and a bend to the right. The first curve's control points are
// far from even.
constexpr const char* kScene = R"({"objects": [
  {"name": "Piece", "position": [0, 0, 100], "components": [{"type": "LightWeightSpline", "m_knots": [
    {"m_controlPointNext": [0, 0, 0.5]},
    {"m_localtransform": {"position": [0, 0, 12]}, "m_type": "Gap", "m_controlPointPrev": [0, 0, -1], "m_controlPointNext": [0, 0, 2]},
    {"m_localtransform": {"position": [0, 0, 18]}, "m_controlPointPrev": [0, 0, -2], "m_controlPointNext": [0, 0, 6]},
    {"m_localtransform": {"position": [8, 0, 26], "rotation": [0, 90, 0]}, "m_controlPointPrev": [0, 0, -6]}]}]},
  {"name": "Rail", "components": [{"type": "Spline", "m_knots": ["A:Knot", "B:Knot", "C:Knot"]}],
   "children": [
    {"name": "A", "components": [{"type": "Knot"}]},
    {"name": "B", "position": [0, 0, 10], "components": [{"type": "Knot"}, {"type": "KnotTrackType", "m_type": "Gap"}]},
    {"name": "C", "position": [0, 0, 20], "components": [{"type": "Knot"}]}]}]})";

class Passenger : public Component {
    TYPE(Passenger)
public:
    void SplinePoolTraversalFinished()
    {
        ++m_arrivals;
        if (m_next) Pool::Add(Owner(), *m_next, Curve({{0, 0}, {1, 1}}));
    }
    int m_arrivals = 0;
    Ref<Spline> m_next;
};
DESCRIBE(Passenger, Component) { MEMBERS(SplinePoolTraversalFinished) }

struct SplineTest : testing::Test {
    GameLoop loop;
    Ref<LightWeightSpline> piece;
    Ref<Spline> rail;
    SplineTest()
    {
        loop.content.Write("scenes/track.json", kScene);
        Scenes::Load("track");
        loop.Frames(1, 0.1);
        piece = Objects::FindFirst<LightWeightSpline>();
        rail = Objects::FindFirst<Spline>();
    }
    static Vector3 Place(const Tracker& tracker)
    {
        Vector3 position;
        Quaternion rotation;
        tracker.GetTransform(position, rotation);
        return position;
    }
};

TEST(BezierTest, AMeasuredCurveIsWalkedEvenly)
{
    Bezier::BezierControls curve{{0, 0, 0}, {0, 0, 9}, {1, 2, 9}, {10, 0, 10}};
    std::vector<float> table;
    float length = Bezier::MeasureCurve(curve, table);
    EXPECT_NEAR(length, Bezier::CalculateLength(curve), 0.01f);
    ASSERT_EQ(table.size(), 129u);
    for (int i = 0; i < 128; ++i) {
        float part = Bezier::CalculateSegmentLengthRecursive(table[size_t(i)], table[size_t(i + 1)], curve);
        EXPECT_NEAR(part, length / 128, 0.003f) << i;
    }
    EXPECT_FALSE(std::isfinite(Bezier::CalculateLength({{}, {}, {}, {NAN, 0, 0}}))) << "and it comes to an end";

    Bezier::BezierControls first, second;
    Bezier::SplitSpline(first, second, curve, 0.3f);
    EXPECT_NEAR(Bezier::CalculateLength(first) + Bezier::CalculateLength(second), length, 0.02f);
    EXPECT_TRUE(IsNear(Bezier::PointAlongBezier(0.5f, second), Bezier::PointAlongBezier(0.65f, curve)));

    Vector3 min, max;
    Bezier::CalculateBoundsAxisAligned(min, max, 4, {{0, 0, 0}, {-4, 0, 3}, {-4, 0, 6}, {0, 0, 9}});
    EXPECT_TRUE(IsNear(min, {-3, 0, 0}) && IsNear(max, {0, 0, 9}));
}

TEST_F(SplineTest, ContentNeedsNoLengths)
{
    float bend = piece->GetKnotLength(2);
    EXPECT_FLOAT_EQ(piece->GetKnotLength(0), 12);
    EXPECT_FLOAT_EQ(piece->TotalLength(), 18 + bend);
    EXPECT_EQ(piece->GetKnotType(1), KnotTrackType::Type::Gap);
    EXPECT_FLOAT_EQ(rail->TotalLength(), 20);
    EXPECT_EQ(rail->GetKnotType(1), KnotTrackType::Type::Gap);
    // The last knot starts no curve and has no table.
    EXPECT_EQ(piece->GetKnotLUTValue(3, 5), 0);
    EXPECT_EQ(piece->GetKnotLUTValue(0, 129), 1);
    EXPECT_EQ(piece->FindRatio(3, 0.5f), 1);
    EXPECT_EQ(piece->FindRatio(0, piece->GetKnotLUTValue(0, 37)), 37 / 128.f);
    EXPECT_EQ(piece->FindRatio(0, -0.1f), 1);
}

TEST_F(SplineTest, PointsAreFoundWhereThePieceStandsNow)
{
    piece->Owner().SetPosition({0, 0, 200});
    piece->RecalulatePositions();
    auto nearest = piece->FindNearestPointOnSpline({1, 1, 215});
    EXPECT_EQ(nearest.m_knotIndex, 1);
    EXPECT_NEAR(nearest.m_position.z, 215, 0.05f);
    EXPECT_EQ(rail->FindNearestPointOnSpline({5, 0, 10}).m_knotIndex, 0) << "of two equally near curves the first";

    auto beside = piece->FindAdjacentPointOnSpline({-1.6f, 0, 206}, {0, 0, 1});
    EXPECT_TRUE(beside.m_valid);
    EXPECT_NEAR(beside.m_position.z, 206, 0.011f);
    auto reversed = piece->FindAdjacentPointOnSpline({-1.6f, 0, 206}, {0, 0, -1});
    EXPECT_NEAR(reversed.m_position.z, 206, 0.011f) << "also for those who come the other way";
    auto atKnot = piece->FindAdjacentPointOnSpline({3, 0, 212.005f}, {0, 0, 1});
    EXPECT_EQ(atKnot.m_knotIndex, 1);
    EXPECT_EQ(atKnot.m_t, 0);
    EXPECT_FALSE(piece->FindAdjacentPointOnSpline({0, 0, 190}, {0, 0, 1}).m_valid);

    // At the very end there is no further curve, yet it is a place like any other.
    auto atEnd = piece->FindAdjacentPointOnSpline({0, 0, 226}, {0, 0, 1});
    ASSERT_EQ(atEnd.m_knotIndex, 3);
    Vector3 position;
    Quaternion rotation;
    BaseSpline::GetTransform(position, rotation, atEnd, false);
    EXPECT_LT(Distance(position, {8, 0, 226}), 0.001f);
    EXPECT_LT(Distance(rotation * Vector3(0, 0, 1), {1, 0, 0}), 0.001f);
    EXPECT_LT(Distance(Place(Tracker(atEnd)), position), 0.001f);
    BaseSpline::GetTransform(position, rotation, atEnd, true);
    EXPECT_LT(Distance(rotation * Vector3(0, 0, 1), {-1, 0, 0}), 0.001f);

    EXPECT_THROW(rail->RecalulatePositions(), std::logic_error);
    auto& stranger = SceneObject::Create("stranger").Add<Knot>();
    EXPECT_THROW(rail->GetKnotIndex(stranger), std::invalid_argument);
    EXPECT_EQ(rail->GetKnotAfter((*rail)[1]), rail->m_knots[2]);
    EXPECT_LT(Distance(rail->PointOnSpline(0.5f), {0, 0, 10}), 0.001f);
}

TEST_F(SplineTest, ATrackerKeepsItsSpeedAcrossKnotsAndSplines)
{
    Tracker tracker(piece->FindNearestPointOnSpline({0, 0, 100}));
    Vector3 last = Place(tracker);
    int ends = 0;
    for (int i = 0; i < 40; ++i) { // 0.1 s at 10 units a second
        ends += tracker.AdvanceAlongSpline(10, ends ? nullptr : rail.Get());
        Vector3 now = Place(tracker);
        if (tracker.GetSpline() == piece) {
            EXPECT_NEAR(Distance(last, now), 1, 0.02f) << i;
        }
        last = now;
    }
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(tracker.GetSpline(), rail);
    EXPECT_NEAR(tracker.SplineDistance(), 40 - piece->TotalLength(), 0.3f);
    EXPECT_NEAR(last.z, tracker.SplineDistance(), 0.01f);

    while (!tracker.AdvanceAlongSpline(10, nullptr)) {
    }
    EXPECT_LT(Distance(Place(tracker), {0, 0, 20}), 0.001f) << "waits where the last spline ends";

    tracker.SetReverse(true);
    while (!tracker.AdvanceAlongSpline(7, piece.Get())) {
    }
    EXPECT_EQ(tracker.KnotIndex(), 2) << "comes onto the last curve from its end";
    EXPECT_NEAR(tracker.SegmentDistance(), piece->GetKnotLength(2) - 0.3f, 0.02f)
        << "29 steps of 0.7 lead 0.3 beyond 20";
    EXPECT_TRUE(tracker.IsReverse());
}

TEST_F(SplineTest, ATrackerStepsOverGaps)
{
    Tracker tracker(piece->FindNearestPointOnSpline({0, 0, 105}));
    EXPECT_FALSE(tracker.AdvanceToNextKnot(rail.Get()));
    EXPECT_EQ(tracker.SplineDistance(), 12);
    EXPECT_EQ(Place(tracker), Vector3(0, 0, 112));
    EXPECT_FALSE(tracker.AdvanceToNextKnot(rail.Get()));
    EXPECT_FALSE(tracker.AdvanceToNextKnot(nullptr));
    EXPECT_EQ(tracker.KnotIndex(), 2);
    EXPECT_TRUE(tracker.AdvanceToNextKnot(rail.Get()));
    EXPECT_EQ(tracker.GetSplinePosition().m_position, Vector3(0, 0, 0));

    Tracker ahead(piece->FindNearestPointOnSpline({0, 0, 107})), behind(piece->FindNearestPointOnSpline({0, 0, 103}));
    EXPECT_TRUE(Tracker::IsInFront(ahead, behind));
    EXPECT_FALSE(Tracker::IsInFront(ahead, ahead));
    behind.SetReverse(true);
    EXPECT_TRUE(Tracker::IsInFront(behind, ahead));
}

TEST_F(SplineTest, KnotsWithoutLengthStopNobody)
{
    (*rail)[1].Owner().SetPosition({0, 0, 0}); // on the first one
    for (auto& knot : rail->m_knots) {
        knot->m_tLUT.clear();
        knot->m_length = 0;
        knot->ResetControlPoints();
    }
    (*rail)[0].m_controlPointNext = (*rail)[1].m_controlPointPrev = {};
    rail->MeasureKnots();
    Tracker tracker(rail->FindNearestPointOnSpline({0, 0, 0}));
    for (int i = 0; i < 30; ++i) {
        tracker.AdvanceAlongSpline(10, nullptr);
        EXPECT_TRUE(std::isfinite(Place(tracker).z)) << i;
    }
    EXPECT_LT(Distance(Place(tracker), {0, 0, 20}), 0.001f);
}

TEST_F(SplineTest, TheSplinePoolCarriesObjectsToTheEnd)
{
    std::vector<Passenger*> passengers;
    for (int i = 0; i < 12; ++i) passengers.push_back(&SceneObject::Create("passenger").Add<Passenger>());
    for (auto* passenger : passengers) Pool::Add(passenger->Owner(), *rail, Curve({{0, 0}, {0.95f, 1}}));
    passengers[0]->m_next = rail;
    Pool::Remove(passengers[1]->Owner());
    DestroyNow(passengers[2]->Owner());

    loop.Frames(5, 0.1);
    EXPECT_NEAR(passengers[0]->Owner().Position().z, 20 * 0.5f / 0.95f, 1);
    loop.Frames(5, 0.1);
    for (size_t i : {0, 3, 11}) {
        EXPECT_EQ(passengers[i]->m_arrivals, 1);
        EXPECT_EQ(passengers[i]->Owner().Position(), Vector3(0, 0, 20));
    }
    EXPECT_EQ(passengers[1]->m_arrivals, 0);
    loop.Frames(2, 0.1);
    EXPECT_LT(passengers[0]->Owner().Position().z, 10) << "on its next ride";
    DestroyNow(rail->Owner());
    loop.Frames(1, 0.1);
    EXPECT_EQ(passengers[0]->m_arrivals, 2) << "nobody hangs in the air when the spline goes";
}

} // namespace
} // namespace Krell
