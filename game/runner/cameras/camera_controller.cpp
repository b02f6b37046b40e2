#include "game/runner/cameras/camera_controller.h"
#include "game/foundation/event_dispatch.h"
#include "game/runner/cameras/camera_transitions.h"
#include "game/track/reset_to_origin.h"

namespace Velox::Cameras {

DESCRIBE(CameraProxy, Component) { MEMBERS(m_fieldOfView, m_characterFilter) }
DESCRIBE(CameraController, SingletonComponent)
{
    ORDER(60) // behind the rigs
    MEMBERS(m_mainCamera)
    STATES(CameraEnabled)
    PRIVATE_MEMBERS(Event_ResetToOrigin)
}
DESCRIBE(CameraDrawDistanceConfiguration, Component) { MEMBERS(m_supportedDevices, m_drawDistances, m_farClipPlane) }

void CameraController::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() != this) return;
    if (m_mainCamera) m_mainCamera->SetEnabled(false);
    QXEventDispatch::RegisterInterest("ResetToOrigin", this);
}

void CameraController::setProxy(Ref<CameraProxy> proxy, Ref<CameraTransition> transition)
{
    m_proxy = proxy;
    setSecondaryProxy(nullptr, 0);
    m_cameraTransition = transition;
    if (transition && m_mainCamera && proxy) transition->Prepare(*m_mainCamera, *proxy);
}
void CameraController::setSecondaryProxy(Ref<CameraProxy> proxy, float initialWeight)
{
    m_secondaryProxy = proxy;
    m_secondaryProxyWeight = initialWeight;
}
bool CameraController::isCameraTransitioning() const
{
    return !m_cameraTransition || m_cameraTransition->TransitionInProgress;
}

void CameraController::OnAfterFrame()
{
    if (m_mainCamera) m_mainCamera->SetEnabled(CameraEnabled);
    if (!m_proxy) return;
    LightweightTransform target(m_proxy->Owner());
    if (m_secondaryProxy)
        target = LightweightTransform::Lerp(target, LightweightTransform(m_secondaryProxy->Owner()),
                                            std::clamp(m_secondaryProxyWeight, 0.f, 1.f));
    if (m_cameraTransition)
        target = m_cameraTransition->ProcessTransformTransition(LightweightTransform(Owner()), target);
    target.ApplyTo(Owner());
    if (!m_mainCamera) return;
    float view = m_proxy->getFieldOfView();
    m_mainCamera->fieldOfView =
        m_cameraTransition ? m_cameraTransition->ProcessFOVTransition(m_mainCamera->fieldOfView, view) : view;
}

void CameraController::Event_ResetToOrigin(Matrix4 reset) { MoveBy(reset, Owner()); }

void CameraDrawDistanceConfiguration::OnCreate()
{
    auto device = SupportedDevices::getCurrentDeviceType();
    auto camera = Get<Camera>();
    if (!camera || !m_supportedDevices.IsIndexSet(int(device))) return;
    camera->cullDistances = m_drawDistances;
    camera->farClip = m_farClipPlane;
    bool isPlain = SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::SkyboxEnabled) ||
                   device == SupportedDevices::Type::iPhone4 || device == SupportedDevices::Type::AndroidUltraLo;
    camera->clear = isPlain ? Camera::Clear::Colour : Camera::Clear::Sky;
}

} // namespace Velox::Cameras
