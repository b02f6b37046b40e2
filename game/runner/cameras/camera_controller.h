// CameraController: puts the main camera where a proxy is. Rigs move the proxies, the director (CameraStateMachine)
// chooses one, and a CameraTransition on the new proxy's object eases the change.
//
//     CameraController::Instance()->setProxy(proxy, transition); // without a transition: a cut
#pragma once
#include "engine/render/camera.h"
#include "game/core/scene_singleton.h"
#include "game/foundation/character_defines.h"
#include "game/foundation/device_classes.h"
#include "game/runner/namespaces.h"
#include "game/util/bit_flags32.h"

namespace Velox::Cameras {
class CameraTransition;

// A place from which the run may be seen.
class CameraProxy : public Component {
    TYPE(CameraProxy)
public:
    bool isCharacterSupported(CharacterDefines::Type type) const { return m_characterFilter.IsIndexSet(int(type)); }
    float getFieldOfView() const { return m_fieldOfView; }

    float m_fieldOfView = 90;
    BitFlags32 m_characterFilter = BitFlags32::AllSelectedNonFlags<CharacterDefines::Type>(); // whom it is for
};

class CameraController : public SceneSingleton<CameraController> {
    TYPE(CameraController)
public:
    bool CameraEnabled = false; // counts from the end of this frame on

    void setProxy(Ref<CameraProxy> proxy, Ref<CameraTransition> transition = nullptr);
    // Blended in by weight: 0 is the main proxy, 1 the second one. Each setProxy ends it.
    void setSecondaryProxy(Ref<CameraProxy> proxy, float initialWeight);
    void setSecondaryProxyWeight(float weight) { m_secondaryProxyWeight = weight; }
    float getSecondaryProxyWeight() const { return m_secondaryProxyWeight; }
    bool isCameraTransitioning() const; // true while there is no transition, too
    Ref<CameraProxy> MainProxy() const { return m_proxy; }
    Ref<Camera> MainCamera() const { return m_mainCamera; }

    void OnCreate() override;
    void OnAfterFrame() override;

private:
    void Event_ResetToOrigin(Matrix4 reset);

    Ref<Camera> m_mainCamera; // on this object or below it
    Ref<CameraProxy> m_proxy, m_secondaryProxy;
    float m_secondaryProxyWeight = 0;
    Ref<CameraTransition> m_cameraTransition;
};

// How far a camera sees on some kinds of devices.
class CameraDrawDistanceConfiguration : public Component {
    TYPE(CameraDrawDistanceConfiguration)
public:
    void OnCreate() override;

private:
    BitFlags32 m_supportedDevices = BitFlags32::AllSelectedNonFlags<SupportedDevices::Type>();
    std::vector<float> m_drawDistances = std::vector<float>(32, 1000); // by layer
    float m_farClipPlane = 200;
};

} // namespace Velox::Cameras

namespace Krell {
using Velox::Cameras::CameraController;
using Velox::Cameras::CameraProxy;
} // namespace Krell
