// Mesh: triangles that can be drawn any number of times. Loaded from .mesh.json under content/resources (see
// mesh_file.h), one of the built-in shapes (see shapes.h), or made and rewritten by code.
//
// The corners of a triangle run clockwise as seen from its front.
#pragma once
#include "engine/maths/bounds.h"
#include "engine/maths/colour.h"
#include "engine/reflect/declare.h"

namespace engine {

class Mesh final : public AssetObject {
    TYPE(Mesh)
public:
    // One entry for each vertex. Only positions are needed: what is absent or too short reads as up, white and (0, 0).
    std::vector<Vector3> positions, normals;
    std::vector<Colour32> colours; // alpha below 1: that much less is left of light and shadow, the mesh glows
    std::vector<Vector2> uv, uv1;
    std::vector<uint32_t> triangles; // three vertices each

    Bounds bounds; // beyond them nothing of it is expected; wider ones keep it from being left out too early
    bool readable = true;

    void FindBounds(); // from the positions
    // Gives each corner the mean normal of the faces that meet there at less than the angle; 0 leaves every face flat.
    // Vertices are split where they need several.
    void FindNormals(float smoothDegrees);
    void Add(const Mesh& other, const Matrix4& placement = {}, Colour tint = {});
    void MarkChanged() { ++m_version; } // after writing: what is on the graphics card is replaced
    uint32_t Version() const { return m_version; }

private:
    uint32_t m_version = 1;
};

} // namespace engine
