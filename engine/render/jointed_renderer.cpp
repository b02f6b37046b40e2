#include "engine/render/jointed_renderer.h"
#include "engine/base/fingerprint.h"

namespace engine {

DESCRIBE(JointedRenderer, Renderer) { MEMBERS(parts, colour, castsShadow) }

static bool IsSeen(const JointedPart& part) { return part.joint && part.mesh && part.joint->IsActive(); }

void JointedRenderer::AddTo(FramePicture& frame)
{
    if (!m_figure) m_figure = std::make_shared<Mesh>();
    const Matrix4& place = Owner().LocalToWorld();
    Fingerprint print;
    print.Add(place);
    for (auto& part : parts)
        if (IsSeen(part)) print.Add(part.mesh->Id()).Add(part.mesh->Version()).Add(part.joint->LocalToWorld());
    if (std::exchange(m_built, print.Value()) != print.Value()) Build(place.Inverse());
    if (m_figure->positions.empty()) return;
    frame.meshes.push_back(
        {m_figure.get(), MaterialOrPlain(), place, colour, Owner().Layer(), order, nullptr, castsShadow});
}

void JointedRenderer::Build(const Matrix4& toOwn)
{
    Mesh& figure = *m_figure;
    figure.positions.clear(); // they keep their memory
    figure.normals.clear();
    figure.colours.clear();
    figure.uv.clear();
    figure.uv1.clear();
    figure.triangles.clear();
    for (auto& part : parts)
        if (IsSeen(part)) figure.Add(*part.mesh, toOwn * part.joint->LocalToWorld());
    figure.FindBounds();
    figure.MarkChanged();
}

} // namespace engine
