#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "engine/app/time.h"
#include "engine/log/guard.h"
#include "engine/render/drawing_state.h"

namespace engine {

void FramePicture::Clear()
{
    // Keeps the memory, and the sun where it stands by default.
    cameras.clear();
    meshes.clear();
    sprites.clear();
    spriteDraws.clear();
    canvases.clear();
    lines.clear();
    sunDirection = FramePicture().sunDirection;
    sunColour = FramePicture().sunColour;
}

DrawingState& DrawingState::Get()
{
    static Session<std::unique_ptr<DrawingState>> state([] { return std::make_unique<DrawingState>(); });
    return **state;
}
LiveList<Drawable>& Drawable::All()
{
    static Session<LiveList<Drawable>> all;
    return *all;
}

namespace Drawing {
static Painter* s_painter = nullptr; // belongs to the program, which may start several engines

void SetPainter(Painter* painter) { s_painter = painter; }
bool HasPainter() { return s_painter; }
const DrawStatistics& Statistics() { return DrawingState::Get().statistics; }

void AddMesh(const Asset<Mesh>& mesh, const Matrix4& placement, const Asset<Material>& material, int layer,
             const Camera* camera)
{
    if (!s_painter || !mesh || !material) return;
    auto& state = DrawingState::Get();
    state.held.push_back(mesh);
    state.held.push_back(material);
    MeshDraw draw{mesh.Get(), material.Get(), placement};
    draw.layer = layer;
    draw.camera = camera;
    state.frame.meshes.push_back(draw);
}

void AddCanvas(const CanvasOutput& canvas, const Camera* camera)
{
    if (s_painter) DrawingState::Get().frame.canvases.push_back({&canvas, camera});
}

void AddLine([[maybe_unused]] Vector3 from, [[maybe_unused]] Vector3 to, [[maybe_unused]] Colour colour)
{
#ifdef BUILD_DEVELOPMENT
    if (s_painter) DrawingState::Get().frame.lines.push_back({from, to, colour});
#endif
}
void AddRay(Vector3 origin, Vector3 direction, Colour colour) { AddLine(origin, origin + direction, colour); }
void AddSphere(Vector3 centre, float radius, Colour colour)
{
    constexpr int kSides = 16;
    for (int i = 0; i < kSides; ++i) {
        float a = 6.2831853f * float(i) / kSides, b = 6.2831853f * float(i + 1) / kSides;
        float ca = std::cos(a) * radius, sa = std::sin(a) * radius, cb = std::cos(b) * radius,
              sb = std::sin(b) * radius;
        AddLine(centre + Vector3(ca, sa, 0), centre + Vector3(cb, sb, 0), colour);
        AddLine(centre + Vector3(ca, 0, sa), centre + Vector3(cb, 0, sb), colour);
        AddLine(centre + Vector3(0, ca, sa), centre + Vector3(0, cb, sb), colour);
    }
}
} // namespace Drawing

static void DrawFrame()
{
    auto& state = DrawingState::Get();
    state.cameras = Camera::All();
    for (auto& camera : state.cameras) {
        if (!camera || !camera->IsActiveAndEnabled()) continue;
        state.camera = camera;
        Guard("a pre-draw hook", [&] { state.preDraw.Fire(*camera); });
    }
    state.camera = nullptr;
    if (Drawing::s_painter) {
        auto& frame = state.frame;
        for (auto& camera : Camera::All())
            frame.cameras.push_back({camera.Get(), camera->View(), camera->Projection(), camera->Owner().Position()});
        Drawable::All().ForEach("what is drawn", [&](Drawable& drawable) { drawable.AddTo(frame); });
        state.statistics = Drawing::s_painter->Paint(frame);
        frame.Clear();
        state.held.clear();
    } else if (Time::Frame() % 1000 == 0) // the list forgets who has left only when it is visited
        Drawable::All().ForEach("what nobody draws", [](Drawable&) {});
}
static const FramePart s_picturePart(Phase::Draw, "picture", &DrawFrame, 100); // after those who still add to it

} // namespace engine
