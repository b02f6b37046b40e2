// Shapes against a slow but simple reference: two convex cores are as far apart as the points that one finds by going
// to and fro between the nearest points of each.
#include "engine/maths/random_generator.h"
#include "engine/physics/shape.h"
#include <algorithm>
#include <gtest/gtest.h>

namespace engine {
namespace {

// Works on the core alone, without the radius: the offset from the centre is clamped along each
// axis to that axis's half size. With a half size of 2 and an offset of 5, the axis adds 2. A core
// whose half sizes are all 0 gives its centre.
Vector3 NearestPoint(const Shape& core, Vector3 to)
{
    Vector3 nearest = core.centre;
    for (int i = 0; i < 3; ++i)
        nearest += core.axes[i] * std::clamp(Dot(to - core.centre, core.axes[i]), -core.half[i], core.half[i]);
    return nearest;
}
// Projects to and fro, starting from the centre of a. Once the cores meet their gap is 0, so the
// result never falls lower than minus both radii.
float SlowDistance(const Shape& a, const Shape& b)
{
    Vector3 onA = a.centre, onB;
    for (int i = 0; i < 3000; ++i) {
        onB = NearestPoint(b, onA);
        onA = NearestPoint(a, onB);
    }
    return Distance(onA, onB) - a.radius - b.radius;
}

struct Shapes {
    // The seed is fixed, so the pair or ray number in a failure leads to the same shapes on the
    // next run.
    RandomGenerator random{7};
    float Number(float min, float max) { return random.Float(min, max); }
    Vector3 Point(float size) { return {Number(-size, size), Number(-size, size), Number(-size, size)}; }
    Shape Any()
    {
        Quaternion rotation = Quaternion::Euler(Point(180));
        switch (random.Int(0, 4)) {
        case 0: return Shape::Sphere(Point(1.2f), Number(0.1f, 1));
        case 1: return Shape::Capsule(Point(1.2f), rotation, Number(0.1f, 0.5f), Number(0.1f, 3));
        case 2: return Shape::Box(Point(1.2f), {}, Point(3)); // upright ones have parallel edges
        default: return Shape::Box(Point(1.2f), rotation, Point(3));
        }
    }
};

TEST(ShapeTest, OverlapAgreesWithTheDistance)
{
    Shapes shapes;
    int overlapping = 0;
    for (int i = 0; i < 3000; ++i) {
        Shape a = shapes.Any(), b = shapes.Any();
        float distance = SlowDistance(a, b);
        // The search stops after a fixed number of rounds and rounds its sums, so the sign of a
        // tiny distance proves nothing.
        if (std::abs(distance) < 0.002f) continue; // too close to call
        overlapping += distance < 0;
        ASSERT_EQ(Overlap(a, b), distance < 0) << "pair " << i << ", distance " << distance;
        ASSERT_EQ(Overlap(b, a), distance < 0) << "pair " << i << ", the other way round";
    }
    // Without this the test could pass on pairs that hardly ever overlap.
    EXPECT_GT(overlapping, 500);
}

TEST(ShapeTest, RaysMeetTheSurface)
{
    Shapes shapes;
    int met = 0;
    for (int i = 0; i < 3000; ++i) {
        Shape shape = shapes.Any();
        Vector3 from = shapes.Point(4);
        // Aimed at a point near the middle, where the shapes are, so that many rays hit and some
        // still miss.
        Ray ray{from, (shapes.Point(1) - from).Normalised()};
        // Signed: positive outside, 0 on the surface, negative within.
        auto outside = [&](float at) { return Distance(NearestPoint(shape, ray.At(at)), ray.At(at)) - shape.radius; };
        auto distance = Distance(ray, shape, 20);
        met += distance.has_value();
        if (distance) {
            // A distance of 0 doesn't promise that the start lies on the surface, so the bound is
            // loose there.
            EXPECT_LT(std::abs(outside(*distance)), *distance > 0 ? 0.001f : 10.f) << "ray " << i;
            EXPECT_FALSE(Distance(ray, shape, *distance - 0.01f)) << "ray " << i << " is cut off in front of the shape";
        }
        // Walks up to the hit, or the full 20 after a miss, and so finds hits reported too late
        // and shapes passed through unnoticed.
        for (float at = 0; at < (distance ? *distance : 20) - 0.01f; at += 0.05f)
            ASSERT_GT(outside(at), -0.001f) << "ray " << i << " is inside the shape before it has met it";
    }
    EXPECT_GT(met, 300);
}

} // namespace
} // namespace engine
