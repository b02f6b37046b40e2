// Small components for authors of scenes.
#pragma once
#include "engine/app/session.h"
#include "engine/device/device.h"
#include "engine/objects/callback_list.h"
#include "engine/ui/graphic.h"
#include "game/foundation/platform.h"

namespace Krell {

// Shows its object in some editions only, or in all but these.
class PlatformSpecificEnabler : public Component {
    TYPE(PlatformSpecificEnabler)
public:
    void OnCreate() override { Owner().SetActive(Platform::HasPlatformFlag(m_platform) == m_enabled); }

private:
    Platform::PlatformFlag m_platform = Platform::PlatformFlag::Android;
    bool m_enabled = true;
};

// Shows its object only where there are keys to press, or only where there are none.
class KeyboardSpecificEnabler : public Component {
    TYPE(KeyboardSpecificEnabler)
public:
    void OnCreate() override { Owner().SetActive(Device().hasKeyboard == m_enabled); }

private:
    bool m_enabled = true;
};

class DestroyAfterTime : public Component {
    TYPE(DestroyAfterTime)
public:
    void OnCreate() override { CallLater(*this, "Destroy", m_delayBeforeDestroy); }

private:
    void Destroy() { engine::Destroy(Owner()); }
    float m_delayBeforeDestroy = 5; // scaled seconds
};

// Switches another object on once it is alive itself.
class SceneObjectActivator : public Component {
    TYPE(SceneObjectActivator)
public:
    void OnStart() override
    {
        if (m_objectToActivate) m_objectToActivate->SetActive(true);
    }

private:
    Ref<SceneObject> m_objectToActivate;
};

class SceneBehaviourEvents : public Component {
    TYPE(SceneBehaviourEvents)
public:
    void OnEnable() override { m_onEnable.Fire(); }
    void OnDisable() override { m_onDisable.Fire(); }

private:
    CallbackList m_onEnable, m_onDisable;
};

// Gives back the memory that all graphics of the canvas share while they are built.
class GraphicsLeakHelper : public Graphic {
    TYPE(GraphicsLeakHelper)
public:
    static void ClearLeakyMesh() { DropBuildMesh(); }
};

} // namespace Krell
