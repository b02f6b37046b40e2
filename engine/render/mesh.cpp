#include "engine/render/mesh.h"
#include "engine/maths/scalar.h"

namespace engine {

DESCRIBE(Mesh, AssetObject) {}

void Mesh::FindBounds()
{
    bounds = {};
    for (auto& p : positions) bounds.Add(p);
}

void Mesh::FindNormals(float smoothDegrees)
{
    // Every corner gets a vertex of its own first; equal ones are joined again at the end.
    struct Corner {
        uint32_t from;
        Vector3 normal;
    };
    std::vector<Vector3> faces(triangles.size() / 3); // as long as the faces are large
    for (size_t f = 0; f < faces.size(); ++f) {
        Vector3 a = positions[triangles[f * 3]], b = positions[triangles[f * 3 + 1]],
                c = positions[triangles[f * 3 + 2]];
        faces[f] = Cross(b - a, c - a);
    }
    auto keyOf = [](Vector3 p) {
        auto part = [](float v) { return uint64_t(int64_t(std::lround(double(v) * 4096))) & 0x1fffff; };
        return part(p.x) << 42 | part(p.y) << 21 | part(p.z);
    };
    std::unordered_map<uint64_t, std::vector<uint32_t>> meeting; // faces by place
    for (size_t i = 0; i < triangles.size(); ++i) meeting[keyOf(positions[triangles[i]])].push_back(uint32_t(i / 3));

    float limit = std::cos(smoothDegrees * kRadians);
    auto normalise = [](Vector3 v) { // small faces have short normals
        float length = v.Length();
        return length > 0 ? v / length : Vector3(0, 1, 0);
    };
    Mesh result;
    std::unordered_map<uint64_t, std::vector<uint32_t>> made; // new vertices by old
    for (size_t i = 0; i < triangles.size(); ++i) {
        uint32_t old = triangles[i];
        Vector3 own = normalise(faces[i / 3]), normal;
        if (smoothDegrees > 0)
            for (uint32_t face : meeting[keyOf(positions[old])])
                if (face == i / 3 || Dot(own, normalise(faces[face])) > limit) normal += faces[face];
        normal = smoothDegrees > 0 ? normalise(normal) : own;
        auto& candidates = made[old];
        auto same = std::find_if(candidates.begin(), candidates.end(),
                                 [&](uint32_t v) { return IsNear(result.normals[v], normal); });
        if (same != candidates.end()) {
            result.triangles.push_back(*same);
            continue;
        }
        uint32_t added = uint32_t(result.positions.size());
        candidates.push_back(added);
        result.triangles.push_back(added);
        result.positions.push_back(positions[old]);
        result.normals.push_back(normal);
        if (old < colours.size()) result.colours.push_back(colours[old]);
        if (old < uv.size()) result.uv.push_back(uv[old]);
        if (old < uv1.size()) result.uv1.push_back(uv1[old]);
    }
    positions = std::move(result.positions);
    normals = std::move(result.normals);
    colours = std::move(result.colours);
    uv = std::move(result.uv);
    uv1 = std::move(result.uv1);
    triangles = std::move(result.triangles);
}

void Mesh::Add(const Mesh& other, const Matrix4& placement, Colour tint)
{
    uint32_t first = uint32_t(positions.size());
    size_t count = other.positions.size();
    normals.resize(first, {0, 1, 0});
    colours.resize(first);
    uv.resize(first);
    uv1.resize(first);
    Matrix4 inverse = placement.Inverse();
    bool mirrored = placement.Determinant() < 0;
    for (size_t i = 0; i < count; ++i) {
        positions.push_back(placement.MultiplyPoint(other.positions[i]));
        Vector3 n = i < other.normals.size() ? other.normals[i] : Vector3(0, 1, 0);
        // Normals turn by the transposed inverse, so that they stay upright on stretched faces.
        Vector3 turned(inverse(0, 0) * n.x + inverse(1, 0) * n.y + inverse(2, 0) * n.z,
                       inverse(0, 1) * n.x + inverse(1, 1) * n.y + inverse(2, 1) * n.z,
                       inverse(0, 2) * n.x + inverse(1, 2) * n.y + inverse(2, 2) * n.z);
        normals.push_back(turned.Normalised());
        colours.push_back(Colour(i < other.colours.size() ? other.colours[i] : Colour32()) * tint);
        uv.push_back(i < other.uv.size() ? other.uv[i] : Vector2());
        uv1.push_back(i < other.uv1.size() ? other.uv1[i] : Vector2());
    }
    for (size_t i = 0; i + 2 < other.triangles.size(); i += 3) {
        triangles.push_back(first + other.triangles[i]);
        triangles.push_back(first + other.triangles[i + (mirrored ? 2 : 1)]);
        triangles.push_back(first + other.triangles[i + (mirrored ? 1 : 2)]);
    }
}

} // namespace engine
