// Rings::Render: draws all rings of a frame as one mesh in one call. Whoever has rings queues them in each frame:
//
//     Rings::Render::AddRing(ring);
//
// They face the camera and turn by the pictures of a sheet, two rows of eight for each type. Only the nearest ones are
// drawn, the farthest first.
#pragma once
#include "engine/render/mesh_renderer.h"
#include "game/run/objects/ring.h"

namespace Velox::Rings {

class Render : public Renderer {
    TYPE(Render)
public:
    static constexpr int AnimationSheetDimensions = 8, AnimationSheetRingRows = 2, AnimationSheetFrames = 16;
    static constexpr float AnimationSheetFrameSize = 0.125f;
    static constexpr size_t s_maximumRingsToRender = 400;

    static void AddRing(const Ring& ring); // nothing when it is behind the camera
    static void ClearSequence();

    void OnCreate() override;
    void OnAfterFrame() override;
    void AddTo(FramePicture& frame) override;

private:
    void Animate();
    void BuildMesh(Vector3 camera);
    Asset<Mesh> m_mesh;
    uint64_t m_drawn = 0; // the mesh's corners
    std::array<int, Ring::TypeLength> m_frame{};
    std::array<float, Ring::TypeLength> m_time{}; // of the picture that is shown
    float m_size = 1;                             // of a ring's picture in the world
};

} // namespace Velox::Rings
