// Canvas: the root of a user interface. Its rectangle always fills the screen; everything below it with a rectangle is
// laid out, drawn in the order of the hierarchy, and hit by pointers in the reverse order.
//
// Once a frame, in the layout phase: layouts settle sizes and places, OnRectChanged is told. Then the meshes that
// changed are rebuilt. A canvas on which nothing changed costs one walk over its objects.
//
// A canvas below another one is drawn in its place in the hierarchy; switched off, it takes what stands below it along.
#pragma once
#include "engine/objects/component.h"
#include "engine/render/camera.h"

namespace engine {

class Canvas : public Component {
    TYPE(Canvas)
public:
    Ref<Camera> camera;  // drawn over that camera's picture; none: over everything
    int order = 0;       // among those of one camera; equal ones in order of loading
    float distance = 10; // from the camera

    float PixelsPerUnit() const { return m_scale; }
    Vector2 ToPixels(Vector3 world) const; // where a point of the canvas appears on the screen
    Vector3 ToWorld(Vector2 pixel) const;
    void Fit(); // rectangle and placement to screen and camera; done each frame

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class CanvasTree;
    friend struct CanvasList;
    uint64_t m_number = 0;
    float m_scale = 1;
};

// Beside a canvas: gives it a size in units that follows a reference screen.
class CanvasScaler : public Component {
    TYPE(CanvasScaler)
public:
    enum class Mode { MatchWidthOrHeight, Expand, Shrink };
    Vector2 referenceResolution{1080, 1920};
    Mode mode = Mode::MatchWidthOrHeight;
    float match = 0; // 0 follows the width, 1 the height

    float PixelsPerUnit(Vector2 screen) const;
};
ENUM(CanvasScaler::Mode, MatchWidthOrHeight, Expand, Shrink)

// Fades what stands below it, and switches its widgets off, together.
class CanvasGroup : public Component {
    TYPE(CanvasGroup)
public:
    float alpha = 1;
    bool interactable = true;
};

// Pointers reach only what has an enabled one above it. The nearest one counts.
class RayCaster : public Component {
    TYPE(RayCaster)
};

} // namespace engine
