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
    // Every corner gets a vertex of its own unless an equal one is there already.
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
    // Corners sorted by place, so that those that meet stand together; and for each corner, where its company begins.
    std::vector<std::pair<uint64_t, uint32_t>> corners;
    std::vector<uint32_t> meeting;
    if (smoothDegrees > 0) {
        corners.reserve(triangles.size());
        for (size_t i = 0; i < triangles.size(); ++i) corners.emplace_back(keyOf(positions[triangles[i]]), uint32_t(i));
        std::sort(corners.begin(), corners.end());
        meeting.resize(corners.size());
        for (uint32_t i = 0, first = 0; i < corners.size(); ++i) {
            if (corners[i].first != corners[first].first) first = i;
            meeting[corners[i].second] = first;
        }
    }

    float limit = std::cos(smoothDegrees * kRadians);
    auto normalise = [](Vector3 v) { // small faces have short normals
        float length = v.Length();
        return length > 0 ? v / length : Vector3(0, 1, 0);
    };
    Mesh result;
    std::vector<std::vector<uint32_t>> made(positions.size()); // new vertices by old
    for (size_t i = 0; i < triangles.size(); ++i) {
        uint32_t old = triangles[i];
        Vector3 own = normalise(faces[i / 3]), normal;
        if (smoothDegrees > 0)
            for (size_t at = meeting[i], first = at; at < corners.size() && corners[at].first == corners[first].first; ++at) {
                size_t face = corners[at].second / 3;
                if (face == i / 3 || Dot(own, normalise(faces[face])) > limit) normal += faces[face];
            }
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
    normals.resize(first + count, {0, 1, 0});
    positions.resize(first + count);
    colours.resize(first + count);
    uv.resize(first + count);
    uv1.resize(first + count);
    std::copy_n(other.uv.begin(), std::min(count, other.uv.size()), uv.begin() + first);
    std::copy_n(other.uv1.begin(), std::min(count, other.uv1.size()), uv1.begin() + first);
    Matrix4 inverse = placement.Inverse();
    bool mirrored = placement.Determinant() < 0;
    bool isTinted = tint != Colour();
    for (size_t i = 0; i < count; ++i) {
        positions[first + i] = placement.MultiplyPoint(other.positions[i]);
        Vector3 n = i < other.normals.size() ? other.normals[i] : Vector3(0, 1, 0);
        // Normals turn by the transposed inverse, so that they stay upright on stretched faces.
        Vector3 turned(inverse(0, 0) * n.x + inverse(1, 0) * n.y + inverse(2, 0) * n.z,
                       inverse(0, 1) * n.x + inverse(1, 1) * n.y + inverse(2, 1) * n.z,
                       inverse(0, 2) * n.x + inverse(1, 2) * n.y + inverse(2, 2) * n.z);
        normals[first + i] = turned.Normalised();
        Colour32 colour = i < other.colours.size() ? other.colours[i] : Colour32();
        colours[first + i] = isTinted ? Colour32(Colour(colour) * tint) : colour;
    }
    for (size_t i = 0; i + 2 < other.triangles.size(); i += 3) {
        triangles.push_back(first + other.triangles[i]);
        triangles.push_back(first + other.triangles[i + (mirrored ? 2 : 1)]);
        triangles.push_back(first + other.triangles[i + (mirrored ? 1 : 2)]);
    }
}

} // namespace engine
