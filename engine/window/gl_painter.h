// GlPainter: draws frames with OpenGL 3.3 into a buffer of its own, as large as the device's screen. Needs a current
// context from before it is made until after it is gone.
//
// A frame: shadows of the sun into a map; then for each camera what is opaque (equal meshes in one call), the sky, what
// is see-through from the back to the front, and its canvases; at last the canvases that belong to no camera. A world
// in which nothing has changed since the frame before isn't drawn anew, and a picture without any change not at all.
#pragma once
#include "engine/base/bytes.h"
#include "engine/render/frame_picture.h"
#include "engine/window/gl_store.h"

namespace engine {

class GlPainter final : public Painter {
public:
    // Not fine: without real shadows and smooth edges, for machines that draw without a graphics card.
    explicit GlPainter(bool fine = true);
    ~GlPainter() override;

    DrawStatistics Paint(const FramePicture& frame) override;
    void Show(int x, int y, int width, int height); // into the window's buffer, black around it
    Bytes Read(int& width, int& height);            // as RGBA, rows from the top

private:
    struct Buffer {
        GLuint frame = 0, colour = 0, depth = 0;
        int width = 0, height = 0;
    };
    struct Instance {
        float rows[3][4];
        Colour tint;
    };
    struct Item { // one mesh or group of sprites that a camera sees
        const MeshDraw* mesh;
        const SpriteDraw* sprites;
        float distance;
        bool mirrored;
    };
    struct Corner { // of sprites, lines and canvases
        Vector3 position;
        Colour32 colour;
        Vector2 uv, uv1;
    };

    static void Delete(Buffer& buffer);
    void FitBuffers();
    void Draw(const FramePicture& frame, std::span<const CameraDraw> cameras, uint64_t world,
              const std::vector<const CanvasOutput*>& pages);
    static void Copy(const Buffer& from, const Buffer& to);
    void DrawShadows(const FramePicture& frame);
    void DrawCamera(const FramePicture& frame, const CameraDraw& camera);
    void DrawSky();
    void DrawMeshes(const std::vector<Item>& items, GlShader* only = nullptr);
    void DrawSprites(const FramePicture& frame, const SpriteDraw& draw, const CameraDraw& camera);
    void DrawLines(const FramePicture& frame);
    void DrawCanvas(const CanvasOutput& canvas);
    void DrawCorners(GLenum kind, const std::vector<Corner>& corners);
    void Apply(const Material& material, GlShader& shader);
    void SetValues(const GlFrameValues& values);

    const bool m_fine;
    GlStore m_store;
    GlFrameValues m_values;
    uint32_t m_valuesVersion = 0;
    // For smooth edges, if they are wanted; the finished picture; that of the world alone; depth as the sun sees it.
    Buffer m_samples, m_picture, m_world, m_shadow;
    std::vector<uint64_t> m_shown; // what the finished picture was drawn from: the world, then each page
    GLuint m_cornerArray = 0, m_cornerBuffer = 0, m_instances = 0;
    DrawStatistics m_statistics;
    std::vector<Item> m_opaque, m_clear;
    std::vector<Instance> m_instanceData;
    std::vector<Corner> m_corners;
    Material m_canvasMaterial, m_lineMaterial, m_skyMaterial, m_shadowMaterial;
};

} // namespace engine
