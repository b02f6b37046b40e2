// Shapes: simple bodies made by formula. Each stands around the origin and is 1 high, wide and deep, unless told
// otherwise. Every one of them is also a resource under its own name: "mesh": "Sphere".
#pragma once
#include "engine/render/mesh.h"

namespace engine {

enum class MeshShape {
    Cube,
    RoundedBox, // radius: of the edges
    Sphere,
    Capsule, // 2 high
    Cylinder,
    Cone,
    Torus,   // a ring that lies flat; radius: half its thickness
    Wedge,   // a ramp that rises towards +z
    Quad,    // faces -z, whoever looks along +z
    Disc,    // lies flat, faces up
    Lathe,   // the outline (distance from the axis, height), from the bottom up, turned about the y axis
    Outline, // the outline (x, y), against the clock as seen along +z, 1 deep
};
ENUM(MeshShape, Cube, RoundedBox, Sphere, Capsule, Cylinder, Cone, Torus, Wedge, Quad, Disc, Lathe, Outline)

struct ShapeOptions {
    float radius = 0.1f;
    int sides = 0;            // around the axis; 0: enough to look round
    float smoothDegrees = 50; // faces that meet at less than this look like one; 0: each face is flat
    std::vector<Vector2> outline;
};

// Without triangles when the outline is not one.
std::shared_ptr<Mesh> MakeShape(MeshShape shape, const ShapeOptions& options = {});
const Asset<Mesh>& BuiltIn(MeshShape shape); // with the ordinary options; not for the two that need an outline

} // namespace engine
