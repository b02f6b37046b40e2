// Shape: a sphere, capsule or box as it stands in the world, with exact tests against other shapes and rays.
//
// Each is a core with a radius around it: a point, a line or a box. The core is given by half its extents along three
// axes, so that one description serves all of them.
#pragma once
#include "engine/maths/quaternion.h"
#include "engine/maths/ray.h"
#include <optional>

namespace engine {

struct Shape {
    Vector3 centre;
    Vector3 axes[3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    Vector3 half;     // sphere: 0; capsule: y is half the length of its line; box: half its size
    float radius = 0; // 0 for boxes
    bool isBox = false;

    static Shape Sphere(Vector3 centre, float radius);
    static Shape Capsule(Vector3 centre, const Quaternion& rotation, float radius, float height); // stands along y
    static Shape Box(Vector3 centre, const Quaternion& rotation, Vector3 size);

    Vector3 Reach() const; // half the size of the upright box around it
};

bool Overlap(const Shape& a, const Shape& b); // touching counts
// How far along the ray the shape begins, 0 when the ray begins inside it; none when it is missed.
std::optional<float> Distance(const Ray& ray, const Shape& shape, float length);

} // namespace engine
