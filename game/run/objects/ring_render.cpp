#include "game/run/objects/ring_render.h"
#include "engine/app/time.h"
#include "engine/base/fingerprint.h"
#include "engine/render/camera.h"
#include "game/views/flow_view.h"

namespace Velox::Rings {

// Rings that he runs below come so near to the camera that each fills half of the picture: a row of them would flash.
// They fade between these distances.
constexpr float kWhole = 5, kGone = 2.5f;

DESCRIBE(Render, Renderer)
{
    PRIVATE_MEMBERS(m_size)
    ORDER(100) // behind the cameras
}

struct Queued {
    Vector3 position;
    Ring::Type type;
    float depth; // along the camera's view
};
static Session<std::vector<Queued>> s_ringSequence;

void Render::AddRing(const Ring& ring)
{
    if (!Drawing::HasPainter()) return;
    auto camera = Camera::Main();
    if (!camera) return;
    float depth = Dot(camera->Owner().Forward(), ring.m_position - camera->Owner().Position());
    if (depth >= 0) s_ringSequence->push_back({ring.m_position, ring.RingType(), depth});
}
void Render::ClearSequence() { s_ringSequence->clear(); }

void Render::OnCreate()
{
    m_mesh = std::make_shared<Mesh>();
    constexpr float kEverywhere = 1e9f; // it is never left out
    m_mesh->bounds.Add({-kEverywhere, -kEverywhere, -kEverywhere});
    m_mesh->bounds.Add({kEverywhere, kEverywhere, kEverywhere});
}

void Render::OnAfterFrame()
{
    Animate();
    m_mesh->positions.clear();
    auto camera = Camera::Main();
    if (camera && FlowView::Current().IsRunInProgress()) BuildMesh(camera->Owner().Position());
    ClearSequence();
}

void Render::Animate()
{
    for (int type = 0; type < Ring::TypeLength; ++type) {
        float seconds = 1 / Settings::Get().AnimationSpeed(Ring::Type(type));
        if ((m_time[size_t(type)] += Time::Delta()) < seconds) continue;
        m_time[size_t(type)] -= seconds;
        m_frame[size_t(type)] = (m_frame[size_t(type)] + 1) % AnimationSheetFrames;
    }
}

void Render::BuildMesh(Vector3 camera)
{
    auto& queue = *s_ringSequence;
    auto isNearer = [](const Queued& a, const Queued& b) { return a.depth < b.depth; };
    if (queue.size() > s_maximumRingsToRender) {
        std::nth_element(queue.begin(), queue.begin() + s_maximumRingsToRender, queue.end(), isNearer);
        queue.resize(s_maximumRingsToRender);
    }
    std::sort(queue.rbegin(), queue.rend(), isNearer);

    auto& mesh = *m_mesh;
    mesh.uv.clear();
    mesh.colours.clear();
    mesh.triangles.clear();
    for (auto& ring : queue) {
        Vector3 scale = Settings::Get().Scale(ring.type) * (m_size / 2);
        Vector3 view = (ring.position - camera).Normalised();
        Vector3 right = Cross({0, 1, 0}, view).Normalised(), up = Cross(view, right) * scale.y;
        right = right * scale.x;
        int frame = m_frame[size_t(ring.type)];
        constexpr float kStep = AnimationSheetFrameSize;
        float u = float(frame % AnimationSheetDimensions) * kStep;
        float v = float(int(ring.type) * AnimationSheetRingRows + frame / AnimationSheetDimensions) * kStep;
        auto first = uint32_t(mesh.positions.size());
        for (Vector3 corner : {ring.position - right - up, ring.position + right - up, ring.position - right + up,
                               ring.position + right + up})
            mesh.positions.push_back(corner);
        for (Vector2 corner : {Vector2(u, v), {u + kStep, v}, {u, v + kStep}, {u + kStep, v + kStep}})
            mesh.uv.push_back(corner);
        float seen = std::clamp((ring.depth - kGone) / (kWhole - kGone), 0.f, 1.f);
        mesh.colours.resize(mesh.positions.size(), {255, 255, 255, uint8_t(255 * seen)});
        for (uint32_t corner : {0, 2, 3, 0, 3, 1}) mesh.triangles.push_back(first + corner);
    }
    uint64_t drawn = Fingerprint().Add(mesh.positions).Add(mesh.uv).Add(mesh.colours).Value();
    if (std::exchange(m_drawn, drawn) != drawn) mesh.MarkChanged();
}

void Render::AddTo(FramePicture& frame)
{
    if (m_mesh->positions.empty()) return;
    frame.meshes.push_back(
        {m_mesh.Get(), MaterialOrPlain(), Matrix4(), Colour(), Owner().Layer(), order, Camera::Main().Get(), false});
}

} // namespace Velox::Rings
