// For scenes in which developers try something out: see s_developer_spline.
#include "engine/render/mesh_renderer.h"
#include "game/core/scene_singleton.h"
#include "game/track/splines/spline.h"
#include "game/track/splines/tracker.h"

namespace Krell {

// Makes a material of its own at creation and gives it to the renderer at the first colouring.
// Until then the object keeps the look it came with.
class SpriteDebugRender : public Component {
    TYPE(SpriteDebugRender)
public:
    void OnCreate() override { m_debugMaterial = Material::Make("Jorrin Lunge 2/SolidColour"); }
    void SetMaterialColour(Colour colour)
    {
        m_debugMaterial->colour = colour;
        // The colour is stored in the material even if there is no renderer to take it.
        if (auto renderer = Get<Renderer>()) renderer->material = m_debugMaterial;
    }

private:
    Asset<Material> m_debugMaterial;
};
DESCRIBE(SpriteDebugRender, Component) { MEMBERS(SetMaterialColour) }

// Leads an object along a spline, round and round.
class SplineFollowTest : public Component {
    TYPE(SplineFollowTest)
public:
    void OnStart() override
    {
        // OnFrame uses both references unchecked, so the component switches itself off if either
        // is missing.
        if (!m_jorrin || !m_theSpline) return SetEnabled(false);
        // Starts at the spline's point nearest to the object, not at the spline's beginning, which
        // keeps the first jump short.
        m_splineTracker.Reset(m_theSpline->FindNearestPointOnSpline(m_jorrin->Position()));
        UpdateJorrin();
    }
    void OnFrame() override
    {
        m_splineTracker.AdvanceAlongSpline(m_speed, m_theSpline.Get());
        UpdateJorrin();
    }
    void UpdateJorrin()
    {
        Vector3 position;
        Quaternion rotation;
        m_splineTracker.GetTransform(position, rotation);
        m_jorrin->SetPosition(position);
        m_jorrin->SetRotation(rotation);
    }

private:
    Ref<SceneObject> m_jorrin;
    Ref<Spline> m_theSpline;
    float m_speed = 2;
    Tracker m_splineTracker;
};
DESCRIBE(SplineFollowTest, Component) { MEMBERS(m_jorrin, m_theSpline, m_speed) }

} // namespace Krell

namespace Velox::DebugToggle {
REFLECTED_NAMESPACE("Velox.DebugToggle")

class DebugToggleManager : public SceneSingleton<DebugToggleManager> {
    TYPE(DebugToggleManager)
};
DESCRIBE(DebugToggleManager, SingletonComponent) {}

// On an object that is there for debugging only: hidden until somebody wants to see such objects.
class DebugToggler : public Component {
    TYPE(DebugToggler)
public:
    void OnCreate() override { Owner().SetActive(false); }
    void SetDebugObjectActive(bool isActive)
    {
        // Switching off first notes whether the object was active itself, since SetActive(false)
        // would wipe out the answer. Switching on then brings back only what was active before.
        if (!isActive) m_enableOnActivate = Owner().IsActiveSelf();
        if (!isActive || m_enableOnActivate) Owner().SetActive(isActive);
    }

private:
    // Also a described member: OnCreate hides the object without noting anything, so the value
    // given here decides about a first switching on.
    bool m_enableOnActivate = false;
};
DESCRIBE(DebugToggler, Component) { MEMBERS(m_enableOnActivate, SetDebugObjectActive) }

} // namespace Velox::DebugToggle
