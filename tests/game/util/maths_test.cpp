// Vectors, angles, triangles and easing as the game's formulas expect them.
#include "game/util/barycentric.h"
#include "game/util/ease_utilities.h"
#include "game/util/lightweight_transform.h"
#include "game/util/math_utilities.h"
#include "game/util/vector_extensions.h"
#include <gtest/gtest.h>

namespace Krell {
namespace {

using namespace MathUtilities;
const Vector3 kUp(0, 1, 0);

TEST(MathUtilitiesTest, AnglesAndRounding)
{
    struct {
        float angle, shortest;
    } angles[] = {{540, 180}, {-180, 180}, {-190, 170}, {180, 180}, {1e10f, -80}};
    for (auto& a : angles) EXPECT_EQ(ShortestAngle(a.angle), a.shortest) << a.angle;
    EXPECT_TRUE(std::isnan(ShortestAngle(INFINITY)));

    EXPECT_EQ(RoundToMultipleOf(25, 10), 20);
    EXPECT_EQ(RoundToMultipleOf(35, 10), 40);
    EXPECT_EQ(MathUtilities::ClampToInt(2.99995f, 0.0001f), 3);
    EXPECT_EQ(MathUtilities::ClampToInt(-1.00001f, 0.001f), -1.00001f);
    EXPECT_FALSE(WithinTolerance(1, 1, 0));
    EXPECT_TRUE(WithinRange(5, 10, 0));
    EXPECT_EQ(MathUtilities::Lerp(0, 5, 0.5f), 2);
    EXPECT_EQ(MathUtilities::Lerp(0, INT32_MAX, 1), INT32_MAX);
    EXPECT_EQ(MathUtilities::Lerp(std::optional<int>(), std::optional(5), 0.5f), std::nullopt);
    EXPECT_EQ(Vector2Extensions::RoundToInt({0.5f, 1.5f}), (Vector2Int{0, 2}));
    EXPECT_EQ(Vector2Extensions::FloorToInt({-0.5f, 2.7f}), (Vector2Int{0, 2}));
    EXPECT_EQ(Vector2Extensions::CeilToInt({-0.5f, 2.1f}), (Vector2Int{0, 3}));
}

TEST(MathUtilitiesTest, QuadraticThroughThreePoints)
{
    EXPECT_EQ(QuadraticFromPoints(0, 1, 1, 2, 2, 5), Vector3(1, 0, 1));
    EXPECT_EQ(QuadraticFromPoints(-1, 2, 1, 4, 2, 8), Vector3(1, 1, 2)) << "two points at one distance from 0";
    EXPECT_FALSE(Vector3Extensions::IsValid(QuadraticFromPoints(1, 1, 1, 2, 2, 5)));
}

TEST(MathUtilitiesTest, TheEllipseIsMetOnThePointsSide)
{
    for (Vector2 point : {Vector2(6, 8), {-6, 8}, {0.03f, -0.04f}, {-0.03f, -0.04f}, {0, -0.2f}, {-7, 0}}) {
        Vector2 met = ClosestPointOnEllipse(point, 2, 1);
        EXPECT_NEAR(met.x * met.x / 4 + met.y * met.y, 1, 1e-5);
        EXPECT_GT(Dot(met, point), 0) << point.x << ' ' << point.y;
    }
}

TEST(VectorExtensionsTest, Placements)
{
    Matrix4 mirrored = Matrix4::TRS({1, 2, 3}, Quaternion::Euler(10, 20, 30), {-2, 3, 4});
    EXPECT_TRUE(IsNear(Vector3Extensions::ExtractScaleNegativeX(mirrored), {-2, 3, 4}));
    EXPECT_EQ(QuaternionExtensions::ExtractRotationFromMatrix(Matrix4::TRS({}, {}, {})), Quaternion());
    Quaternion turn = Quaternion::Euler(10, 20, 30);
    Matrix4 placed = Matrix4::TRS({1, 2, 3}, turn, {2, 3, 4});
    EXPECT_LT(Angle(QuaternionExtensions::ExtractRotationFromMatrix(placed), turn), 0.1f);

    auto signedTurn = [](float degrees, Vector3 axis) {
        return QuaternionExtensions::SignedAngle({}, Quaternion::AngleAxis(degrees, kUp), axis);
    };
    EXPECT_NEAR(signedTurn(90, kUp), 90, 1e-3);
    EXPECT_NEAR(signedTurn(90, -kUp), -90, 1e-3);
    EXPECT_NEAR(signedTurn(270, kUp), -90, 1e-3);
    EXPECT_NEAR(Vector3Extensions::SignedVectorAngle({0, 0, 1}, {1, 0, 0}, -kUp), -90, 1e-3);

    EXPECT_EQ(Vector3Extensions::MoveTowards({}, {5, -5, 1}, {2, 2, 2}), Vector3(2, -2, 1));
    Vector3 velocity(7, 0, 0);
    Vector3 next =
        Vector3Extensions::SmoothDampAngleIndependentAxis({5, 350, 0}, {5, 10, 0}, velocity, {1, 1, 1}, 0.02f);
    EXPECT_EQ(next.x, 5);
    EXPECT_GT(next.y, 350);
    EXPECT_EQ(velocity.x, 7) << "an axis that has arrived keeps its velocity";
    Vector3 point(3, 9, 0);
    EXPECT_TRUE(Vector3Extensions::ProjectPointOnLine({0, 0, 0}, {5, 0, 0}, point, 0));
    EXPECT_EQ(point, Vector3(3, 0, 0));
    EXPECT_FALSE(Vector3Extensions::ProjectPointOnLine({0, 0, 0}, {5, 0, 0}, point, 2));
}

TEST(VectorExtensionsTest, TextsComeBack)
{
    EXPECT_EQ(Vector3Extensions::ToDebugString({1, 2.5f, -3}, 2), "(1.00, 2.50, -3.00)");
    Vector3 read;
    EXPECT_TRUE(Vector3Extensions::TryParse("(1.00, 2.50, -3.00)", read));
    EXPECT_EQ(read, Vector3(1, 2.5f, -3));
    for (auto* wrong : {"(1, 2)", "1, 2, 3", "(1, 2, x)", "(", ""})
        EXPECT_FALSE(Vector3Extensions::TryParse(wrong, read)) << wrong;
    EXPECT_EQ(read, Vector3(1, 2.5f, -3));
}

TEST(BarycentricTest, WeightsOfAPoint)
{
    Vector3 a(0, 0, 0), b(4, 0, 0), c(0, 0, 4);
    struct {
        Vector3 point, weights;
        bool isInside;
    } cases[] = {{a, {1, 0, 0}, true},
                 {b, {0, 1, 0}, true},
                 {c, {0, 0, 1}, true},
                 {{2, 0, 2}, {0, 0.5f, 0.5f}, true},
                 {{2.1f, 0, 2}, {-0.025f, 0.525f, 0.5f}, false}};
    for (auto& t : cases) {
        Barycentric weights(a, b, c, t.point);
        EXPECT_TRUE(IsNear({weights.u, weights.v, weights.w}, t.weights));
        EXPECT_EQ(weights.IsInside(), t.isInside);
        EXPECT_TRUE(IsNear(weights.Interpolate(a, b, c), t.point));
    }
    EXPECT_FALSE(Barycentric(a, b, b * 2, a).IsInside()) << "corners in a line";
}

TEST(LightweightTransformTest, FollowsATarget)
{
    LightweightTransform target({0, 0, 10}, Quaternion::AngleAxis(90, kUp)), self({}, {});
    self.SmoothTowards(target, 4, 30, false);
    EXPECT_TRUE(IsNear(self.m_location, {0, 0, 4}));
    EXPECT_NEAR(Angle(self.m_orientation, target.m_orientation), 60, 0.01);
    self.SmoothTowards(target, 12, 0, false);
    EXPECT_EQ(self.m_location, target.m_location);
    EXPECT_NEAR(Angle(self.m_orientation, target.m_orientation), 60, 0.01);
    self.SmoothTowards(target, -1, 0, true);
    EXPECT_EQ(self, target);
    self.SmoothTowards({{}, {}}, -1, 0, false);
    EXPECT_TRUE(IsNear(self.m_location, {0, 0, 11})) << "a negative step moves away";
}

TEST(EaseUtilitiesTest, EveryCurveGoesFromStartToEnd)
{
    using namespace EaseUtilities;
    for (auto& type : EnumOf<EaseType>().Members()) {
        EXPECT_NEAR(Ease(EaseType(type.value), 0), 0, 2e-6) << type.name;
        EXPECT_NEAR(Ease(EaseType(type.value), 1), 1, 2e-6) << type.name;
        float before = 0;
        for (int i = 1; i <= 1000; ++i) { // no curve jumps
            float now = Ease(EaseType(type.value), i / 1000.f);
            EXPECT_LT(std::abs(now - before), 0.02f) << type.name << " at " << i;
            before = now;
        }
    }
    struct {
        float value, expected;
    } cases[] = {{OutBack(0.5f), 1.0877f},
                 {OutBounce(6 / 11.f), 0.75f},
                 {OutSmallBounce(0.8f), 0.96f},
                 {InQuad(2), 4},
                 {InSinusoidal(2), 1},
                 {Ease(EaseType(99), 0.3f), 0.3f},
                 {InOutElastic(0.75f), 0.98803f},
                 {InElastic(0.9f), -0.25f},
                 {InOutExponential(0.25f), 0.015625f},
                 {InOutQuadIntergral(0.5f), -1 / 12.f},
                 {InOutQuadIntergral(1), 1 / 3.f},
                 {OutQuadIntergral(1), 2 / 3.f}};
    for (auto& c : cases) EXPECT_NEAR(c.value, c.expected, 1e-4) << &c - cases;
}

} // namespace
} // namespace Krell
