// What the immediate-mode GUI keeps between its calls: the pass that is being made, and those of the last frame, by
// which presses find their controls.
#pragma once
#include "engine/gui/gui.h"
#include "engine/gui/rich_text.h"
#include "engine/objects/component.h"
#include "engine/render/canvas_output.h"

namespace engine {

struct GuiNode {
    GuiKind kind;
    int parent, end; // end: the first node behind what it holds
    GuiContent content;
    GuiStyle style;
    float width = 0, height = 0; // asked for; 0: by content
    bool enabled = true, on = false;
    float value = 0; // slider: 0 to 1
    Vector2 scroll;
    Gui::Colours colours;

    // Found by the layout; in units, y downwards.
    Vector2 natural;
    bool grows = false; // takes what height is left
    Rect rect, clip;
};

struct GuiPass {
    Ref<Component> component;
    Vector2 scale{1, 1};
    std::vector<GuiNode> nodes;

    void LayOut();
    Rect ToPixels(Rect rect) const;

private:
    template<class F> void ForChildren(int node, F&& visit);
    Vector2 Room(int node) const; // taken by padding, title and scrollbar
    void MeasureWidth(int node);
    void ShareWidth(int node);
    void MeasureHeight(int node);
    void Place(int node);
};

struct GuiState {
    std::vector<GuiPass> last, passes; // in the order of drawing
    GuiPass* pass = nullptr;           // under way
    std::vector<int> open;             // rows, columns and the like, innermost last

    GuiSkin skin;
    bool enabled = true, changed = false;
    Gui::Colours colours;
    Vector2 windowMove;

    struct Held { // by the finger
        Ref<Component> component;
        int node = -1, finger = -1;
        Vector2 position, delta; // pixels
        float moved = 0;
        bool released = false; // over the same control, in this frame
        std::string text;      // of the control as the finger went down, without its figures
    } held;
    std::string pressText; // from code, for the next frame
    bool pressing = false;

    std::vector<GuiItem> items;
    CanvasOutput output;

    static GuiState& Get();
    void FollowFinger();
    void RunPasses();
    void ListItems();
    void Draw();

    GuiNode& Add(GuiKind kind, const GuiContent& content, const GuiStyle& style, float width);
    void Begin(GuiKind kind, const GuiContent& content, const GuiStyle& style, float width);
    void End(GuiKind kind);
    const GuiPass* PassBefore() const;     // of the same component, in the last frame
    const GuiNode* Before(int node) const; // the same control then
    bool IsHeld(int node) const;
    bool WasPressed(int node);
};

} // namespace engine
