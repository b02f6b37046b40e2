#include "engine/render/shapes.h"
#include "engine/app/session.h"
#include "engine/content/resources.h"

namespace engine {

namespace {
constexpr float kTurn = 6.2831853f;

struct Maker {
    Mesh& mesh;

    uint32_t Vertex(Vector3 position, Vector2 uv = {})
    {
        mesh.positions.push_back(position);
        mesh.uv.push_back(uv);
        return uint32_t(mesh.positions.size() - 1);
    }
    void Triangle(uint32_t a, uint32_t b, uint32_t c)
    {
        // Where a lathe's outline touches the axis, one side of a face has no length.
        auto& p = mesh.positions;
        if (IsNear(p[a], p[b]) || IsNear(p[b], p[c]) || IsNear(p[c], p[a])) return;
        mesh.triangles.insert(mesh.triangles.end(), {a, b, c});
    }
    // Clockwise as seen from its front, from the lower left corner.
    void Face(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
    {
        uint32_t i = Vertex(a, {0, 0});
        Vertex(b, {0, 1});
        Vertex(c, {1, 1});
        Vertex(d, {1, 0});
        Triangle(i, i + 1, i + 2);
        Triangle(i, i + 2, i + 3);
    }

    void Cube()
    {
        float h = 0.5f;
        Face({-h, -h, -h}, {-h, h, -h}, {h, h, -h}, {h, -h, -h});
        Face({h, -h, h}, {h, h, h}, {-h, h, h}, {-h, -h, h});
        Face({-h, -h, h}, {-h, h, h}, {-h, h, -h}, {-h, -h, -h});
        Face({h, -h, -h}, {h, h, -h}, {h, h, h}, {h, -h, h});
        Face({-h, h, -h}, {-h, h, h}, {h, h, h}, {h, h, -h});
        Face({-h, -h, h}, {-h, -h, -h}, {h, -h, -h}, {h, -h, h});
    }
    void Wedge()
    {
        float h = 0.5f;
        Face({-h, -h, -h}, {-h, h, h}, {h, h, h}, {h, -h, -h});
        Face({h, -h, h}, {h, h, h}, {-h, h, h}, {-h, -h, h});
        Face({-h, -h, h}, {-h, -h, -h}, {h, -h, -h}, {h, -h, h});
        uint32_t i = Vertex({-h, -h, h}, {0, 0});
        Vertex({-h, h, h}, {0, 1});
        Vertex({-h, -h, -h}, {1, 0});
        Triangle(i, i + 1, i + 2);
        i = Vertex({h, -h, -h}, {0, 0});
        Vertex({h, h, h}, {1, 1});
        Vertex({h, -h, h}, {1, 0});
        Triangle(i, i + 1, i + 2);
    }
    // A cube of many faces, its outer layer pressed onto a sphere about each corner.
    void RoundedBox(float radius, int steps)
    {
        radius = std::clamp(radius, 0.f, 0.5f);
        std::vector<float> at; // along one edge: close together in the rounded parts only
        for (int i = 0; i <= steps; ++i) at.push_back(-0.5f + radius * float(i) / float(steps));
        for (int i = 0; i <= steps; ++i) at.push_back(0.5f - radius + radius * float(i) / float(steps));
        float inner = 0.5f - radius;
        auto round = [&](Vector3 p) {
            Vector3 core(std::clamp(p.x, -inner, inner), std::clamp(p.y, -inner, inner),
                         std::clamp(p.z, -inner, inner));
            // Tangents spread the points evenly over the arc.
            Vector3 out = p - core;
            if (radius > 0)
                for (int i = 0; i < 3; ++i) out[i] = std::tan(out[i] / radius * kTurn / 8) * radius;
            return core + out.Normalised() * radius;
        };
        const Vector3 sides[6][3] = {{{0, 0, -1}, {1, 0, 0}, {0, 1, 0}},  {{0, 0, 1}, {-1, 0, 0}, {0, 1, 0}},
                                     {{-1, 0, 0}, {0, 0, -1}, {0, 1, 0}}, {{1, 0, 0}, {0, 0, 1}, {0, 1, 0}},
                                     {{0, 1, 0}, {1, 0, 0}, {0, 0, 1}},   {{0, -1, 0}, {1, 0, 0}, {0, 0, -1}}};
        for (auto& [normal, right, up] : sides) {
            uint32_t first = uint32_t(mesh.positions.size()), count = uint32_t(at.size());
            for (float v : at)
                for (float u : at) Vertex(round(normal * 0.5f + right * u + up * v), {u + 0.5f, v + 0.5f});
            for (uint32_t y = 0; y + 1 < count; ++y)
                for (uint32_t x = 0; x + 1 < count; ++x) {
                    uint32_t a = first + y * count + x;
                    Triangle(a, a + count, a + count + 1);
                    Triangle(a, a + count + 1, a + 1);
                }
        }
    }
    void Lathe(const std::vector<Vector2>& outline, int sides)
    {
        uint32_t first = uint32_t(mesh.positions.size()), count = uint32_t(outline.size());
        for (int side = 0; side <= sides; ++side) {
            float angle = kTurn * float(side % sides) / float(sides), x = std::sin(angle), z = -std::cos(angle);
            for (uint32_t i = 0; i < count; ++i)
                Vertex({x * outline[i].x, outline[i].y, z * outline[i].x},
                       {float(side) / float(sides), float(i) / float(std::max(1u, count - 1))});
        }
        for (int side = 0; side < sides; ++side)
            for (uint32_t i = 0; i + 1 < count; ++i) {
                uint32_t a = first + uint32_t(side) * count + i;
                Triangle(a, a + 1, a + 1 + count);
                Triangle(a, a + 1 + count, a + count);
            }
    }
    // Cuts off one ear after the other; falls silent on outlines that cross themselves.
    std::vector<uint32_t> Ears(const std::vector<Vector2>& points)
    {
        std::vector<uint32_t> left(points.size()), triangles;
        for (uint32_t i = 0; i < left.size(); ++i) left[i] = i;
        auto cross = [](Vector2 a, Vector2 b, Vector2 c) {
            return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
        };
        while (left.size() > 2) {
            bool cut = false;
            for (size_t i = 0; i < left.size() && !cut; ++i) {
                uint32_t a = left[(i + left.size() - 1) % left.size()], b = left[i], c = left[(i + 1) % left.size()];
                if (cross(points[a], points[b], points[c]) <= 0) continue;
                bool isEar = std::none_of(left.begin(), left.end(), [&](uint32_t p) {
                    return p != a && p != b && p != c && cross(points[a], points[b], points[p]) >= 0 &&
                           cross(points[b], points[c], points[p]) >= 0 && cross(points[c], points[a], points[p]) >= 0;
                });
                if (!isEar) continue;
                triangles.insert(triangles.end(), {a, b, c});
                left.erase(left.begin() + i);
                cut = true;
            }
            if (!cut) return {};
        }
        return triangles;
    }
    void Extrude(const std::vector<Vector2>& outline)
    {
        auto ears = Ears(outline);
        if (ears.empty()) return;
        uint32_t front = uint32_t(mesh.positions.size()), count = uint32_t(outline.size()), back = front + count;
        for (float z : {-0.5f, 0.5f})
            for (auto p : outline) Vertex({p.x, p.y, z}, p + Vector2(0.5f, 0.5f));
        for (size_t i = 0; i < ears.size(); i += 3) {
            Triangle(front + ears[i], front + ears[i + 2], front + ears[i + 1]);
            Triangle(back + ears[i], back + ears[i + 1], back + ears[i + 2]);
        }
        for (uint32_t i = 0, last = count - 1; i < count; last = i++) {
            Vector2 a = outline[last], b = outline[i];
            Face({a.x, a.y, 0.5f}, {a.x, a.y, -0.5f}, {b.x, b.y, -0.5f}, {b.x, b.y, 0.5f});
        }
    }
};

// Points on an arc, in parts of a full turn from straight down against the clock.
void AddArc(std::vector<Vector2>& outline, Vector2 centre, float radius, float from, float to, int steps)
{
    for (int i = 0; i <= steps; ++i) {
        float angle = kTurn * (from + (to - from) * float(i) / float(steps));
        outline.push_back(centre + Vector2(std::sin(angle), -std::cos(angle)) * radius);
    }
}
} // namespace

std::shared_ptr<Mesh> MakeShape(MeshShape shape, const ShapeOptions& options)
{
    auto mesh = std::make_shared<Mesh>();
    Maker maker{*mesh};
    int sides = options.sides > 2 ? options.sides : shape == MeshShape::Torus ? 28 : 24;
    std::vector<Vector2> outline;
    switch (shape) {
    case MeshShape::Cube: maker.Cube(); break;
    case MeshShape::RoundedBox: maker.RoundedBox(options.radius, options.sides > 0 ? options.sides : 3); break;
    case MeshShape::Sphere:
        AddArc(outline, {}, 0.5f, 0, 0.5f, std::max(3, sides / 2));
        maker.Lathe(outline, sides);
        break;
    case MeshShape::Capsule:
        AddArc(outline, {0, -0.5f}, 0.5f, 0, 0.25f, std::max(2, sides / 4));
        AddArc(outline, {0, 0.5f}, 0.5f, 0.25f, 0.5f, std::max(2, sides / 4));
        maker.Lathe(outline, sides);
        break;
    case MeshShape::Cylinder: maker.Lathe({{0, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {0, 0.5f}}, sides); break;
    case MeshShape::Cone: maker.Lathe({{0, -0.5f}, {0.5f, -0.5f}, {0, 0.5f}}, sides); break;
    case MeshShape::Torus: {
        float radius = std::clamp(options.radius, 0.01f, 0.25f);
        AddArc(outline, {0.5f - radius, 0}, radius, 0, 1, std::max(6, sides / 2));
        maker.Lathe(outline, sides);
        break;
    }
    case MeshShape::Wedge: maker.Wedge(); break;
    case MeshShape::Quad: maker.Face({-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}); break;
    case MeshShape::Disc:
        maker.Lathe({{0.5f, 0}, {0, 0}}, sides);
        for (size_t i = 0; i < mesh->uv.size(); ++i)
            mesh->uv[i] = {mesh->positions[i].x + 0.5f, mesh->positions[i].z + 0.5f};
        break;
    case MeshShape::Lathe: maker.Lathe(options.outline, sides); break;
    case MeshShape::Outline: maker.Extrude(options.outline); break;
    }
    mesh->FindNormals(options.smoothDegrees);
    mesh->FindBounds();
    return mesh;
}

// --- as resources ----------------------------------------------------------------------------------------------------

namespace {
constexpr int kBuiltIn = int(MeshShape::Disc) + 1;
struct BuiltInShapes {
    std::array<Asset<Mesh>, kBuiltIn> meshes;
};
Session<BuiltInShapes> s_shapes; // holds them: releasing unused resources leaves them
} // namespace

const Asset<Mesh>& BuiltIn(MeshShape shape)
{
    auto& mesh = s_shapes->meshes.at(size_t(shape));
    if (!mesh) {
        mesh = MakeShape(shape);
        mesh->SetName(std::string(NameOf(shape)));
    }
    return mesh;
}

static const BuiltInResources s_resources(&TypeOf<Mesh>, [](std::string_view name) -> Asset<AssetObject> {
    auto shape = ValueOf<MeshShape>(name);
    return shape && int(*shape) < kBuiltIn ? Asset<AssetObject>(BuiltIn(*shape)) : nullptr;
});

} // namespace engine
