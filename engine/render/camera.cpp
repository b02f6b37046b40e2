/*
 * Keeps the list of enabled cameras and converts points between world, viewport and screen.
 * Enabling appends a camera to the shared list, disabling takes it out, and the list is put in
 * order of depth only when All is called. Conversions between world and viewport rest on
 * ViewHeight; screen points pass through viewport points both ways, and RayThrough builds on that.
 */
#include "engine/render/camera.h"
#include "engine/app/session.h"
#include "engine/device/device.h"
#include "engine/maths/scalar.h"
#include "engine/render/drawing_state.h"

namespace engine {

DESCRIBE(Camera, Component)
{
    MEMBERS(fieldOfView, orthographic, orthographicSize, nearClip, farClip, depth, clear, background, layers,
            cullDistances)
}

static Session<std::vector<Ref<Camera>>> s_cameras;

void Camera::OnEnable() { s_cameras->push_back(this); }
void Camera::OnDisable()
{
    std::erase_if(*s_cameras, [this](auto& camera) { return camera.GetEvenIfDestroyed() == this; });
}

const std::vector<Ref<Camera>>& Camera::All()
{
    // Depths are written at any time. Equal ones keep the order in which they were enabled.
    auto earlier = [](auto& a, auto& b) { return a->depth < b->depth; };
    // Sorts the shared list itself, so the new order also decides which camera Main finds first.
    if (!std::is_sorted(s_cameras->begin(), s_cameras->end(), earlier))
        std::stable_sort(s_cameras->begin(), s_cameras->end(), earlier);
    // This is the live list: enabling or disabling a camera while looping over it invalidates the
    // iterators.
    return *s_cameras;
}
Ref<Camera> Camera::Main()
{
    for (auto& camera : *s_cameras)
        if (camera->Owner().Tag() == "MainCamera") return camera;
    return nullptr;
}
Ref<Camera> Camera::Drawing() { return DrawingState::Get().camera; }

Connection Camera::OnPreDraw(std::function<void(Camera&)> listener)
{
    return DrawingState::Get().preDraw.Add(std::move(listener));
}

// --- between world and screen ----------------------------------------------------------------------------------------

float Camera::Aspect() const { return float(Device().screenWidth) / float(std::max(1, Device().screenHeight)); }

float Camera::ViewHeight(float distance) const
{
    // At 60 degrees and distance 10 this is 2 * 10 * tan(30°), about 11.55. Negative distances
    // give negative heights in perspective.
    return orthographic ? orthographicSize * 2 : 2 * distance * std::tan(fieldOfView * kRadians / 2);
}

Matrix4 Camera::View() const
{
    // Inverts the object's placement by hand: turn * (p - position) equals turn * p + turn *
    // -position. The object's scale is left out.
    Quaternion turn = Owner().Rotation().Inverse();
    return Matrix4::TRS(turn * -Owner().Position(), turn, {1, 1, 1});
}
Matrix4 Camera::Projection() const
{
    if (!orthographic) return Matrix4::Perspective(fieldOfView, Aspect(), nearClip, farClip);
    float height = orthographicSize, width = height * Aspect();
    return Matrix4::Orthographic(-width, width, -height, height, nearClip, farClip);
}

Vector3 Camera::WorldToViewport(Vector3 world) const
{
    Vector3 seen = Owner().Rotation().Inverse() * (world - Owner().Position());
    float height = ViewHeight(seen.z);
    // In perspective the height shrinks to 0 at the camera itself; the centre is returned instead
    // of dividing by it.
    if (std::abs(height) < 1e-6f) return {0.5f, 0.5f, seen.z};
    return {seen.x / (height * Aspect()) + 0.5f, seen.y / height + 0.5f, seen.z};
}
Vector3 Camera::ViewportToWorld(Vector3 viewport) const
{
    float height = ViewHeight(viewport.z);
    Vector3 seen((viewport.x - 0.5f) * height * Aspect(), (viewport.y - 0.5f) * height, viewport.z);
    return Owner().Position() + Owner().Rotation() * seen;
}
Vector3 Camera::WorldToScreen(Vector3 world) const
{
    Vector3 p = WorldToViewport(world);
    return {p.x * float(Device().screenWidth), p.y * float(Device().screenHeight), p.z};
}
Vector3 Camera::ScreenToViewport(Vector3 screen) const
{
    return {screen.x / float(Device().screenWidth), screen.y / float(Device().screenHeight), screen.z};
}
Vector3 Camera::ScreenToWorld(Vector3 screen) const { return ViewportToWorld(ScreenToViewport(screen)); }

Ray Camera::RayThrough(Vector2 screen) const
{
    // Two depths one unit apart give the direction in either projection; orthographic rays come
    // out parallel.
    Vector3 near = ScreenToWorld({screen.x, screen.y, nearClip}),
            far = ScreenToWorld({screen.x, screen.y, nearClip + 1});
    return {near, (far - near).Normalised()};
}

} // namespace engine
