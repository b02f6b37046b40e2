#include "game/track/skybox_controller.h"
#include "engine/app/time.h"
#include "engine/render/camera.h"
#include "engine/render/render_settings.h"
#include "game/foundation/event_dispatch.h"
#include "game/track/reset_to_origin.h"
#include "game/track/runner_view.h"

namespace Krell {

DESCRIBE(SkyboxController, Component)
{
    MEMBERS(m_lowSkyboxMaterial, m_verticalRotator, m_model, m_horizontalRotationSpeed, m_verticalRotationStrength,
            m_heightBasedRotationStrength)
    PRIVATE_MEMBERS(Event_ResetToOrigin)
}

void SkyboxController::OnCreate() { QXEventDispatch::RegisterInterest("ResetToOrigin", this); }

void SkyboxController::Event_ResetToOrigin(Matrix4 reset) { MoveBy(reset, Owner()); }

void SkyboxController::OnAfterFrame()
{
    auto runner = RunnerView::Current();
    auto camera = Camera::Main();
    if (!runner || !camera) return;
    Vector3 place = camera->Owner().Position();
    Vector4 bend = Rendering().GetVector("_Bend"); // to the side, up
    if (m_model) {
        float yaw = m_model->LocalRotation().EulerAngles().y;
        yaw -= m_horizontalRotationSpeed * runner->GetMovementSpeedMultiplier() * Time::Delta() * bend.x;
        m_model->SetLocalRotation(Quaternion::Euler(0, yaw, 0));
    }
    if (m_verticalRotator) {
        float pitch = m_verticalRotationStrength * (bend.y + 10) + place.y * m_heightBasedRotationStrength;
        m_verticalRotator->SetPositionAndRotation({place.x, m_verticalRotator->Position().y, place.z},
                                                  Quaternion::Euler(pitch, 0, 0));
    }
}

} // namespace Krell
