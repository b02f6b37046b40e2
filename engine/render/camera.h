// Camera: draws what it sees into the picture of the frame, looking along +z of its object. Several cameras draw one
// after the other, by depth; each clears what its clear mode says.
//
// Screen points are pixels with y upwards, viewport points shares of the picture from 0 to 1; their z is the distance
// from the camera along its view.
#pragma once
#include "engine/base/connection.h"
#include "engine/maths/colour.h"
#include "engine/maths/ray.h"
#include "engine/objects/component.h"

namespace engine {

class Camera : public Component {
    TYPE(Camera)
public:
    enum class Clear { Sky, Colour, Depth, Nothing };

    float fieldOfView = 60; // from bottom to top, in degrees
    bool orthographic = false;
    float orthographicSize = 5; // half of the height that is seen
    float nearClip = 0.3f, farClip = 1000;
    float depth = 0; // the lowest draws first
    Clear clear = Clear::Sky;
    Colour background{0.2f, 0.3f, 0.5f};
    uint32_t layers = ~0u;            // one bit for each layer that it sees
    std::vector<float> cullDistances; // by layer: nothing farther away is drawn; 0 or absent: the far clip

    static Ref<Camera> Main();                    // the first enabled one whose object is tagged "MainCamera"
    static Ref<Camera> Drawing();                 // whose pre-draw hook or drawing is under way; none otherwise
    static const std::vector<Ref<Camera>>& All(); // enabled ones, in the order of drawing
    // Called once a frame for each enabled camera, before anything is drawn; without a window, too.
    static Connection OnPreDraw(std::function<void(Camera&)> listener);

    Matrix4 View() const; // from the world to the camera's space, +z ahead
    Matrix4 Projection() const;
    float Aspect() const;                   // width by height of the screen
    float ViewHeight(float distance) const; // how much of the world is seen from bottom to top at that distance

    Vector3 WorldToViewport(Vector3 world) const;
    Vector3 ViewportToWorld(Vector3 viewport) const;
    Vector3 WorldToScreen(Vector3 world) const;
    Vector3 ScreenToWorld(Vector3 screen) const;
    Vector3 ScreenToViewport(Vector3 screen) const;
    Ray RayThrough(Vector2 screen) const; // from the near clip on

    void OnEnable() override;
    void OnDisable() override;
};
ENUM(Camera::Clear, Sky, Colour, Depth, Nothing)

} // namespace engine
