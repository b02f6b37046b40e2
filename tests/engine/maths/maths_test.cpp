// The conventions that every placement, camera and path stands on.
#include "engine/json/json.h"
#include "engine/maths/curve.h"
#include "engine/maths/matrix.h"
#include "engine/maths/random_generator.h"
#include "engine/maths/scalar.h"
#include <gtest/gtest.h>
#include <set>

namespace engine {
namespace {

const Vector3 kRight(1, 0, 0), kUp(0, 1, 0), kForward(0, 0, 1);

#define EXPECT_NEAR3(a, ...)                                                                                           \
    EXPECT_LT(Distance(a, Vector3(__VA_ARGS__)), 1e-4f) << (a).x << ' ' << (a).y << ' ' << (a).z

TEST(RotationTest, TurnsGoTheRightWayAndInOrder)
{
    EXPECT_NEAR3(Quaternion::Euler(0, 90, 0) * kForward, 1, 0, 0);
    EXPECT_NEAR3(Quaternion::Euler(90, 0, 0) * kForward, 0, -1, 0);
    EXPECT_NEAR3(Quaternion::Euler(0, 0, 90) * kRight, 0, 1, 0);
    EXPECT_NEAR3(Quaternion::Euler(90, 90, 0) * kForward, 0, -1, 0) << "about x first, then y";
    Quaternion quarter = Quaternion::AngleAxis(90, kUp), nod = Quaternion::AngleAxis(30, kRight);
    EXPECT_NEAR3((quarter * nod) * kForward, quarter * (nod * kForward));
}

TEST(RotationTest, EulerAnglesComeBack)
{
    for (float x : {0.f, 15.f, 89.7f, 270.3f, 345.f})
        for (float y : {0.f, 90.f, 200.f, 359.f})
            for (float z : {0.f, 45.f, 180.f, 300.f}) {
                Vector3 back = Quaternion::Euler(x, y, z).EulerAngles();
                Vector3 off(DeltaAngle(x, back.x), DeltaAngle(y, back.y), DeltaAngle(z, back.z));
                EXPECT_LT(off.Length(), 0.05f) << x << ' ' << y << ' ' << z;
            }
    Quaternion up = Quaternion::Euler(270, 40, 25); // where yaw and roll are one
    EXPECT_LT(Angle(up, Quaternion::Euler(up.EulerAngles())), 0.2f);
}

TEST(RotationTest, LookingIsNeverNotANumber)
{
    Quaternion look = Quaternion::Look({3, 0, 0});
    EXPECT_NEAR3(look * kForward, 1, 0, 0);
    EXPECT_NEAR3(look * kUp, 0, 1, 0);
    EXPECT_EQ(Quaternion::Look({0, 1e-6f, 0}), Quaternion());
    for (Vector3 forward : {kUp, -kUp}) {
        Quaternion steep = Quaternion::Look(forward);
        EXPECT_NEAR3(steep * kForward, forward);
        EXPECT_NEAR(Dot(steep, steep), 1, 1e-4);
    }
}

TEST(MatrixTest, PlacementsAndTheirInverses)
{
    Matrix4 placement = Matrix4::TRS({1, 2, 3}, Quaternion::Euler(10, 20, 30), {2, 3, -4});
    EXPECT_EQ(placement(0, 3), 1);
    EXPECT_NEAR3(placement.Inverse().MultiplyPoint(placement.MultiplyPoint({5, 6, 7})), 5, 6, 7);
    EXPECT_NEAR3((placement * placement.Inverse()).Position(), 0, 0, 0);
    Matrix4 view = Matrix4::Perspective(60, 0.5f, 0.1f, 100) * placement;
    Vector4 back = view.Inverse().Multiply(view.Multiply({5, 6, 7, 1}));
    EXPECT_NEAR3((Vector3(back.x, back.y, back.z) / back.w), 5, 6, 7);
    EXPECT_EQ(Matrix4::TRS({1, 2, 3}, {}, {0, 1, 1}).Inverse(), Matrix4()) << "flat: there is none";
}

TEST(ScalarTest, RoundingByName)
{
    struct {
        double value;
        int32_t even, truncated, halfUp, away;
    } cases[] = {{2.5, 2, 2, 3, 3},
                 {-2.5, -2, -2, -2, -3},
                 {3.5, 4, 3, 4, 4},
                 {-0.4, 0, 0, 0, 0},
                 {3e9, INT32_MIN, INT32_MIN, INT32_MIN, INT32_MIN},
                 {NAN, INT32_MIN, INT32_MIN, INT32_MIN, INT32_MIN}};
    for (auto& c : cases) {
        EXPECT_EQ(RoundEven(c.value), c.even) << c.value;
        EXPECT_EQ(Truncate(c.value), c.truncated) << c.value;
        EXPECT_EQ(RoundHalfUp(c.value), c.halfUp) << c.value;
        EXPECT_EQ(RoundAwayFromZero(c.value), c.away) << c.value;
    }
}

TEST(ScalarTest, SmoothingArrivesWithoutOvershoot)
{
    float value = 350, velocity = 0;
    EXPECT_EQ(SmoothDamp(value, 10, velocity, 0.3f, 0), value);
    float before = value;
    for (int i = 0; i < 120; ++i) {
        value = SmoothDampAngle(value, 10, velocity, 0.3f, 1 / 60.f);
        EXPECT_GE(value, before) << "the short way, through 360";
        before = value;
    }
    EXPECT_NEAR(value, 370, 0.1f);
}

TEST(RandomGeneratorTest, RangesAreUniformAndRepeatable)
{
    RandomGenerator random(5), again(5);
    int counts[10] = {};
    for (int i = 0; i < 100000; ++i) ++counts[random.Int(-5, 5) + 5];
    for (int count : counts) EXPECT_NEAR(count, 10000, 500);
    for (int i = 0; i < 100000; ++i) again.Next();
    EXPECT_EQ(random.State(), again.State());
    std::set<bool> signs;
    for (int i = 0; i < 64; ++i) signs.insert(random.Int(INT32_MIN, INT32_MAX) < 0);
    EXPECT_EQ(signs.size(), 2u);
    EXPECT_EQ(random.Int(3, 3), 3);
    for (int i = 0; i < 1000; ++i) {
        float f = random.Float(-0.1f, 0.3f);
        EXPECT_TRUE(f >= -0.1f && f <= 0.3f);
    }
}

TEST(CurveTest, BetweenAndBeyondTheKeys)
{
    Curve curve({{0, 0, 0, 0}, {1, 2, 0, Curve::kStraight}, {3, 6}}, Curve::End::Extend, Curve::End::Repeat);
    struct {
        float time, value;
    } cases[] = {{0, 0}, {0.5f, 1}, {0.25f, 0.3125f}, {1, 2}, {2, 4}, {3, 6}, {3.5f, 1}, {-2, 0}};
    for (auto& c : cases) EXPECT_FLOAT_EQ(curve.Evaluate(c.time), c.value) << c.time;
    Curve plain({{1, 5}, {2, 7}});
    EXPECT_EQ(plain.Evaluate(-9), 5);
    EXPECT_EQ(plain.Evaluate(INFINITY), 7);
    EXPECT_FLOAT_EQ(Curve({{1, 5}, {2, 7}}, Curve::End::Clamp, Curve::End::Extend).Evaluate(4), 11);
    EXPECT_EQ(Curve().Evaluate(1), 0);
    EXPECT_FALSE(Curve());
}

TEST(CurveTest, AWrittenValueIsSeenByAllWhoHoldTheCurve)
{
    Curve authored({{0, 0.1f}, {0.5f, 0.8f}}), held = authored;
    held.SetValue(1, 1);
    EXPECT_EQ(authored.Evaluate(0.5f), 1);
    EXPECT_THROW(held.SetValue(2, 1), std::out_of_range);
}

TEST(CurveTest, AsItStandsInContent)
{
    struct Reader : JsonReader {
        void Report(const std::string& path, const std::string& what) override { reports += path + ": " + what + "\n"; }
        std::string reports;
    } reader;
    Curve curve;
    auto json = *ParseJson(R"({"keys": [[0, 0.1], [1, 2, null, 3.5]], "after": "repeat"})");
    EXPECT_TRUE(reader.Read(ValueTypeOf<Curve>(), &curve, json, "")) << reader.reports;
    EXPECT_EQ(curve, Curve({{0, 0.1f}, {1, 2, Curve::kStraight, 3.5f}}, Curve::End::Clamp, Curve::End::Repeat));
    EXPECT_EQ(WriteJson(ValueTypeOf<Curve>(), &curve), json);

    json = *ParseJson(R"({"keys": [[1, 0], [0, 0], [2]], "after": "stop", "ends": 1})");
    EXPECT_FALSE(reader.Read(ValueTypeOf<Curve>(), &curve, json, "c"));
    for (auto* place : {"c/keys/1", "c/keys/2", "c/after", "c/ends"})
        EXPECT_NE(reader.reports.find(place), std::string::npos) << place;
}

} // namespace
} // namespace engine
