// CanvasTree: what stands on one root canvas, flattened in the order of drawing. Collected anew whenever the hierarchy
// changed; places, clips and fading are followed each frame.
#pragma once
#include "engine/render/canvas_output.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

namespace engine {

class Widget;

struct CanvasNode {
    SceneObject* object;
    Graphic* graphic;   // none: only a place; an object with several graphics has a node for each
    CanvasGroup* group; // none when there is none
    Widget* widget;
    int parent; // -1: the root
    bool shown; // below no inner canvas that is switched off
    bool casts; // the nearest ray caster above is enabled
    bool clips; // nothing below it shows outside its rectangle

    // Of the last update.
    uint32_t version = 0; // of the object's placement
    float map[2][4] = {}; // from the object's space to pixels
    float alpha = -1;
    Rect clip; // pixels; for what stands below, if it clips
    Colour tint;

    Vector2 ToPixels(Vector3 p) const
    {
        return {map[0][0] * p.x + map[0][1] * p.y + map[0][2] * p.z + map[0][3],
                map[1][0] * p.x + map[1][1] * p.y + map[1][2] * p.z + map[1][3]};
    }
    std::optional<Vector2> FromPixels(Vector2 pixel) const; // none when it is seen from the edge
};

class CanvasTree {
public:
    explicit CanvasTree(Canvas& canvas) : m_canvas(&canvas) {}
    Canvas& Root() const { return *m_canvas; }

    void Layout();
    void Rebuild();                       // meshes that changed
    const CanvasNode* Hit(Vector2 pixel); // the topmost graphic that takes pointers there
    const CanvasOutput& Output();         // put together when somebody looks and anything has changed
    const std::vector<CanvasNode>& Nodes();

    static const std::vector<CanvasTree*>& All(); // in the order of drawing
    // For outputs: no two canvases ever have the same, or the painter would take one for the other.
    static uint64_t NextVersion();

private:
    friend struct CanvasList;
    void CollectIfChanged();
    void Collect(SceneObject& object, int parent, bool shown, bool casts);
    void Update();
    void Draw();

    Canvas* m_canvas;
    std::vector<CanvasNode> m_nodes;
    std::vector<LayoutPart*> m_layouts;
    std::vector<SceneObject*> m_viewports; // found so far while collecting
    CanvasOutput m_output;
    uint64_t m_settled = 0;     // what the layouts saw when they last had nothing to do
    uint32_t m_collected = ~0u; // the world's version then
    bool m_stale = true;        // something visible differs from the output
    float m_pixels = 0;         // of a unit, and the middle of the screen, when places were last taken
    Vector2 m_centre;
};

} // namespace engine
