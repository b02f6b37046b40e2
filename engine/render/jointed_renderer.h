// JointedRenderer: a figure of many moving parts, drawn as one mesh. Each part is fixed to an object below; what that
// object does, and whether it is active, counts in each frame. Without a painter it costs nothing.
//
//     { "type": "JointedRenderer", "parts": [ { "joint": "Hips", "mesh": "Fox/Hips" },
//                                             { "joint": "Hips/Tail", "mesh": "Fox/Tail" } ] }
#pragma once
#include "engine/render/mesh_renderer.h"

namespace engine {

struct JointedPart {
    Ref<SceneObject> joint;
    Asset<Mesh> mesh;
};
RECORD(JointedPart, joint, mesh)

class JointedRenderer : public Renderer {
    TYPE(JointedRenderer)
public:
    std::vector<JointedPart> parts;
    Colour colour;
    bool castsShadow = true;

    void AddTo(FramePicture& frame) override;

private:
    void Build(const Matrix4& toOwn);

    std::shared_ptr<Mesh> m_figure; // as it stands in this frame
    uint64_t m_built = 0;           // what it was put together from
};

} // namespace engine
