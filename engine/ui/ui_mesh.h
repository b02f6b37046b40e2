// Triangles of a graphic, in the space of its rectangle: +y up, the pivot at (0, 0).
#pragma once
#include "engine/maths/colour.h"
#include "engine/maths/vector.h"
#include <vector>

namespace engine {

// What mesh effects read and write. Three in a row make a triangle.
struct UiVertex {
    Vector3 position, normal{0, 0, -1};
    Vector4 tangent{1, 0, 0, -1};
    Colour32 colour;
    Vector4 uv0, uv1, uv2, uv3;
};
using UiTriangles = std::vector<UiVertex>;

// What is kept of them for drawing.
struct MeshVertex {
    Vector3 position;
    Vector2 uv, uv1;
    Colour32 colour;
};

class MeshBuilder {
public:
    std::vector<MeshVertex> vertices;

    void Triangle(const MeshVertex& a, const MeshVertex& b, const MeshVertex& c)
    {
        vertices.push_back(a);
        vertices.push_back(b);
        vertices.push_back(c);
    }
    // Corners in a circle.
    void Quad(const MeshVertex& a, const MeshVertex& b, const MeshVertex& c, const MeshVertex& d)
    {
        Triangle(a, b, c);
        Triangle(a, c, d);
    }
    void Rectangle(Rect place, Rect uv, Colour32 bottom, Colour32 top)
    {
        if (place.width <= 0 || place.height <= 0) return;
        float r = place.XMax(), t = place.YMax(), ur = uv.XMax(), ut = uv.YMax();
        Quad({{place.x, place.y, 0}, {uv.x, uv.y}, {}, bottom}, {{place.x, t, 0}, {uv.x, ut}, {}, top},
             {{r, t, 0}, {ur, ut}, {}, top}, {{r, place.y, 0}, {ur, uv.y}, {}, bottom});
    }
};

} // namespace engine
