#include "engine/render/jointed_renderer.h"

namespace engine {

DESCRIBE(JointedRenderer, Renderer) { MEMBERS(parts, colour, castsShadow) }

void JointedRenderer::AddTo(FramePicture& frame)
{
    if (!m_figure) m_figure = std::make_shared<Mesh>();
    Mesh& figure = *m_figure;
    figure.positions.clear(); // they keep their memory
    figure.normals.clear();
    figure.colours.clear();
    figure.uv.clear();
    figure.uv1.clear();
    figure.triangles.clear();
    Matrix4 place = Owner().LocalToWorld(), toOwn = place.Inverse();
    for (auto& part : parts)
        if (part.joint && part.mesh && part.joint->IsActive())
            figure.Add(*part.mesh, toOwn * part.joint->LocalToWorld());
    if (figure.positions.empty()) return;
    figure.FindBounds();
    figure.MarkChanged();
    frame.meshes.push_back({&figure, MaterialOrPlain(), place, colour, Owner().Layer(), order, nullptr, castsShadow});
}

} // namespace engine
