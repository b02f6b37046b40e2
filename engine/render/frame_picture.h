// FramePicture: everything that is to be seen in one frame, as plain data. Components and code add to it while the
// frame runs; in the draw phase it goes to the painter, a window or an off-screen picture. Without one it is dropped.
#pragma once
#include "engine/maths/matrix.h"
#include "engine/render/canvas_output.h"
#include "engine/render/mesh.h"
#include <limits>

namespace engine {

class Camera;

struct MeshDraw {
    const Mesh* mesh;
    const Material* material;
    Matrix4 placement;
    Colour tint;
    int layer = 0;
    int order = 0;                  // among what is see-through: higher ones later, before distance counts
    const Camera* camera = nullptr; // only this one sees it; none: all
    bool castsShadow = true;
};

struct Sprite { // a square that faces the camera
    Vector3 position;
    float size = 1, angle = 0; // angle in degrees
    Colour32 colour;
    Vector3 stretch; // drawn out along this way in the world, for sparks and rain
};
struct SpriteDraw {
    const Material* material;
    uint32_t first, count; // in `sprites`
    Vector3 centre;        // by which they are sorted among other see-through things
    int layer = 0, order = 0;
};

struct CameraDraw {
    const Camera* camera;
    Matrix4 view, projection;
    Vector3 position;
};

struct CanvasDraw {
    const CanvasOutput* canvas;
    const Camera* camera; // drawn right after that camera's scene; none: over everything
};

struct LineDraw {
    Vector3 from, to;
    Colour32 colour;
};

struct FramePicture {
    std::vector<CameraDraw> cameras; // in the order of drawing
    std::vector<MeshDraw> meshes;
    std::vector<Sprite> sprites;
    std::vector<SpriteDraw> spriteDraws;
    std::vector<CanvasDraw> canvases;
    std::vector<LineDraw> lines;
    Vector3 sunDirection{-0.35f, -0.8f, 0.45f}; // the way that its light goes
    Colour sunColour{1, 0.95f, 0.85f};

    void Clear();
};

// What the last frame took; all 0 without a painter.
struct DrawStatistics {
    int calls = 0, triangles = 0, vertices = 0, textures = 0;
    size_t textureBytes = 0;
};

class Painter {
public:
    virtual ~Painter() = default;
    virtual DrawStatistics Paint(const FramePicture& frame) = 0;
};

namespace Drawing {
// One painter at a time; it has to take itself off before it goes.
void SetPainter(Painter* painter);
bool HasPainter();
const DrawStatistics& Statistics();

// Draws once, in this frame. The assets are held until then.
void AddMesh(const Asset<Mesh>& mesh, const Matrix4& placement, const Asset<Material>& material, int layer = 0,
             const Camera* camera = nullptr);
// In the order of drawing. It has to stay as it is until the frame has been drawn.
void AddCanvas(const CanvasOutput& canvas, const Camera* camera);

// For development; nothing is drawn in a release build.
void AddLine(Vector3 from, Vector3 to, Colour colour);
void AddRay(Vector3 origin, Vector3 direction, Colour colour);
void AddSphere(Vector3 centre, float radius, Colour colour);
} // namespace Drawing

} // namespace engine
