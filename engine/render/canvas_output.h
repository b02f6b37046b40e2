// What a canvas hands to the renderer: triangles in pixels, y upwards, in the order of drawing.
#pragma once
#include "engine/maths/colour.h"
#include "engine/maths/vector.h"
#include "engine/reflect/asset.h"
#include "engine/render/material.h"
#include "engine/render/picture.h"

namespace engine {

struct CanvasVertex {
    Vector2 position, uv, uv1;
    Colour32 colour;
};

struct CanvasBatch {
    Asset<Picture> picture;   // none: plain colour
    Asset<Material> material; // none: the ordinary one
    Rect clip;                // pixels; nothing is drawn outside
    uint32_t first = 0, count = 0; // vertices; three make a triangle
};

struct CanvasOutput {
    std::vector<CanvasVertex> vertices;
    std::vector<CanvasBatch> batches;
    uint64_t version = 0; // grows with every change
};

} // namespace engine
