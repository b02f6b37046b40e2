#include "engine/render/mesh_file.h"
#include "engine/content/resources.h"
#include "engine/content/scene_reader.h"

namespace engine {

static std::shared_ptr<Mesh> MakeBody(const MeshPart& part, std::string& problem)
{
    auto body = std::make_shared<Mesh>();
    if (part.mesh) {
        body->Add(*part.mesh);
        return body;
    }
    if (part.shape) {
        body = MakeShape(*part.shape, {part.radius, part.sides, part.smooth, part.outline});
        if (body->triangles.empty())
            problem = "the outline makes no body: it needs three points or more that don't cross";
        return body;
    }
    if (part.triangles.empty() || part.triangles.size() % 3 != 0) {
        problem = "a part needs a shape, a mesh, or triangles of three positions each";
        return body;
    }
    for (size_t i = 0; i < part.triangles.size(); ++i) {
        int corner = part.triangles[i];
        if (corner < 0 || size_t(corner) >= part.positions.size()) {
            problem = "there is no position " + std::to_string(corner);
            return body;
        }
        // Each triangle has its own colour, so it has its own corners.
        body->positions.push_back(part.positions[size_t(corner)]);
        body->triangles.push_back(uint32_t(i));
        if (!part.colours.empty()) body->colours.push_back(part.colours[std::min(i / 3, part.colours.size() - 1)]);
    }
    body->FindNormals(part.smooth);
    return body;
}

bool AddPart(Mesh& mesh, const MeshPart& part, std::string& problem)
{
    auto body = MakeBody(part, problem);
    if (!problem.empty()) return false;
    body->FindBounds();
    float low = body->bounds.min.y, height = std::max(1e-6f, body->bounds.Size().y);
    body->colours.resize(body->positions.size());
    for (size_t i = 0; i < body->positions.size(); ++i) {
        float share = (body->positions[i].y - low) / height;
        float width = Lerp(1, part.taper, share);
        body->positions[i].x *= width;
        body->positions[i].z *= width;
        Colour tint = part.bottomColour ? Lerp(*part.bottomColour, part.colour, share) : part.colour;
        Colour colour = Colour(body->colours[i]) * tint;
        colour.a *= 1 - Clamp01(part.glow);
        body->colours[i] = colour;
    }
    // Slanted sides look elsewhere than upright ones.
    if (part.taper != 1) body->FindNormals(part.smooth);

    Matrix4 place = Matrix4::TRS(part.position, Quaternion::Euler(part.rotation), part.scale);
    Matrix4 next = Matrix4::TRS(part.step, Quaternion::Euler(part.turn), Vector3(1, 1, 1) * part.shrink);
    Matrix4 mirrored = Matrix4::TRS({}, {}, {-1, 1, 1}), from;
    for (int i = 0; i < part.copies; ++i) {
        mesh.Add(*body, from * place);
        if (part.mirror) mesh.Add(*body, mirrored * from * place);
        from = next * from;
    }
    return true;
}

static Asset<AssetObject> LoadMesh(const std::filesystem::path& file, std::vector<std::string>& problems)
{
    auto json = ReadJsonFile(file, problems);
    if (!json) return nullptr;
    SceneReader reader(file.string());
    std::vector<MeshPart> parts;
    if (!json->is_object() || json->size() != 1 || !json->contains("parts"))
        reader.Report("", "expects one list \"parts\"");
    else
        reader.Read(ValueTypeOf<std::vector<MeshPart>>(), &parts, (*json)["parts"], "/parts");
    auto mesh = std::make_shared<Mesh>();
    for (size_t i = 0; i < parts.size(); ++i) {
        std::string problem;
        if (!AddPart(*mesh, parts[i], problem)) reader.Report("/parts/" + std::to_string(i), problem);
    }
    problems.insert(problems.end(), reader.problems.begin(), reader.problems.end());
    mesh->FindBounds();
    return mesh;
}
static const ResourceKind s_kind(".mesh.json", &TypeOf<Mesh>, &LoadMesh);

} // namespace engine
