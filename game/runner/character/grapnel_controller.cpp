#include "game/runner/character/grapnel_controller.h"
#include "engine/maths/scalar.h"
#include "engine/render/mesh_renderer.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/run/input/simple_gesture_monitor.h"
#include "game/run/objects/ring_streak.h"
#include "game/runner/character/character.h"
#include "game/runner/track_runner.h"
#include "game/track/tracks_manager.h"

namespace Velox::Player::Components {

void GrapnelController::Initialise(Character& character, Ref<Utils::SpeedDescriptor> speed)
{
    m_parameters = ParametersOf<GrapnelControllerParameters>(character.Owner());
    m_character = &character;
    if (!m_whipModel && m_parameters->m_grapnelWhipModel && character.m_handBone) CreateWhip();
    m_movementSpeedDescriptor = speed;
    Reset();
}

void GrapnelController::CreateWhip()
{
    m_whipModel = &Copy(m_parameters->m_grapnelWhipModel);
    m_whipModel->SetParent(m_character->m_handBone.Get(), false);
    m_whipModel->SetLocalPosition({});
    m_whipModel->SetLocalRotation({});
    m_whipModel->SetLocalScale({1, 1, 1});
    auto mesh = m_whipModel->FindBelow("grapnel_mesh");
    if (auto renderer = mesh ? mesh->Get<MeshRenderer>() : nullptr) renderer->colour = m_character->m_grapnelWhipColour;
}

void GrapnelController::Reset()
{
    SetEnabled(false);
    auto tracks = TracksManager::Instance();
    m_parentTrack = tracks ? tracks->GetTrack(Krell::Track::Type::Grapnel) : nullptr;
}

void GrapnelController::Shutdown() { Destroy(m_whipModel); }

void GrapnelController::SetEnabled(bool enabled)
{
    Ref<SpriteInstance> companion;
    if (enabled != m_enabled && SpriteInventory::GetEquippedBehaviour<GrapnelDurationBehaviour>(companion))
        companion->SetEffectActive(enabled);
    m_enabled = enabled;
    if (m_whipModel) m_whipModel->SetActive(enabled);
}

int GrapnelController::TrackLength(const GrapnelControllerParameters& parameters)
{
    Ref<SpriteInstance> companion;
    auto ability = SpriteInventory::GetEquippedBehaviour<GrapnelDurationBehaviour>(companion);
    return parameters.m_grapnelMinLength + (ability ? ability->GetExtraDuration(*companion) : 0);
}

// --- the start -------------------------------------------------------------------------------------------------------

bool GrapnelController::SetUpHanger(Krell::Track& track)
{
    m_parentTrack = &track;
    Vector3 position = m_character->BodyPosition();
    auto segment = track.FindNearestSegment(position);
    if (!segment) return false;
    m_beamTracker.emplace(position, segment);
    m_currentHangingAngle = m_currentHangingAngleVelocity = m_characterRotation = m_characterRotationVelocity = 0;
    RecalculatePosition(track, position);
    m_lastMove = {};
    m_launchOffset = position - HangingPosition();
    // From the point that moves on above him: he keeps his own speed.
    m_launchOffsetVelocity = m_character->TrackRunner()->Forward * (m_character->CurrentActualSpeed() - PointSpeed());
    return true;
}

void GrapnelController::RecalculatePosition(Krell::Track& track, Vector3 position)
{
    m_parentTrack = &track;
    float closest = std::numeric_limits<float>::infinity();
    for (auto& segment : track.m_segments) {
        BeamRunner candidate(position, segment);
        float distance = (candidate.m_position - position).SquaredLength();
        if (!candidate.Valid() || distance >= closest) continue;
        closest = distance;
        m_beamTracker = candidate;
    }
}

void GrapnelController::MoveBy(const Matrix4& reset)
{
    if (!m_enabled || !m_beamTracker || !m_parentTrack) return;
    RecalculatePosition(*m_parentTrack, reset.MultiplyPoint(m_beamTracker->m_position));
    m_launchOffset = reset.MultiplyVector(m_launchOffset);
}

// --- the ride --------------------------------------------------------------------------------------------------------

void GrapnelController::Step(float timeStep)
{
    if (timeStep <= 0 || !m_enabled || !m_beamTracker) return;
    Vector3 before = m_beamTracker->m_position;
    if (!UpdateTracker(timeStep)) return;
    m_lastMove = m_beamTracker->m_position - before;
    UpdateCharacterPosition(timeStep);
}
Vector3 GrapnelController::PointAbove() const
{
    return m_beamTracker->m_position - m_lastMove * (1 - Time::StepShare());
}

float GrapnelController::PointSpeed() const
{
    float drag = m_launchOffset.Length() * m_parameters->m_grapnelLaunchWhipLengthDragFactor;
    float speed = m_movementSpeedDescriptor ? m_movementSpeedDescriptor->GetSpeed() : 0;
    return m_parameters->m_grapnelSpeedMultiplier * std::max(speed - drag, 0.f);
}

bool GrapnelController::UpdateTracker(float)
{
    if (!m_beamTracker->Valid() || !m_parentTrack) return true;
    if (!m_beamTracker->NextSpline()) m_beamTracker->FindNextSpline(*m_parentTrack);
    if (!m_beamTracker->Advance(PointSpeed())) return true;
    m_beamTracker->MoveOntoNextSegment(*m_parentTrack);
    if (m_beamTracker->Valid()) return true;
    m_character->m_animationController.LeaveGrapnel();
    m_character->GrapnelFinished();
    return false;
}

Vector3 GrapnelController::HangingPosition() const
{
    Quaternion swing = Quaternion::AngleAxis(m_currentHangingAngle, {0, 0, 1});
    return m_beamTracker->m_position + swing * Vector3(0, -m_parameters->m_grapnelHangingDistance, 0) -
           Vector3(0, 0, m_parameters->m_grapnelHangingBehindDistance);
}

void GrapnelController::UpdateCharacterPosition(float timeStep)
{
    auto& p = *m_parameters;
    float tilt = std::clamp(SimpleGestureMonitor::Instance().Tilt().x * p.m_grapnelTiltSensitivity, -1.f, 1.f);
    float pull = p.m_grapnelUserPull * (p.m_grapnelMaxAngle * tilt - m_currentHangingAngle);
    m_currentHangingAngleVelocity += (pull - m_currentHangingAngleVelocity * p.m_grapnelAirResistance) * timeStep;
    m_currentHangingAngle += m_currentHangingAngleVelocity * timeStep;
    for (int i = 0; i < 3; ++i)
        m_launchOffset[i] =
            engine::SmoothDamp(m_launchOffset[i], 0, m_launchOffsetVelocity[i], p.m_grapnelLaunchPull, timeStep);
    m_characterRotation =
        engine::SmoothDamp(m_characterRotation, m_currentHangingAngleVelocity * p.m_grapnelCharacterRotationFactor,
                           m_characterRotationVelocity, p.m_grapnelCharacterRotationSmoothing, timeStep);
    auto body = m_character->m_rigidBody;
    body->Move(HangingPosition() + m_launchOffset);
    body->Turn(Quaternion::AngleAxis(m_characterRotation, {0, 1, 0}) *
               Quaternion::AngleAxis(m_currentHangingAngle, {0, 0, 1}));
    LightWeightRingStreak::MagnetizeRingsAtDistanceFromCharacter(m_character->BodyPosition(), p.m_grapnelMagnetRange,
                                                                 p.m_grapnelMagnetAttractionTime,
                                                                 Magnetizer::MagneticObject::All);
}

void GrapnelController::UpdateWhipModel()
{
    auto hand = m_whipModel ? m_whipModel->Parent() : nullptr;
    if (!m_enabled || !hand || !m_beamTracker || !m_beamTracker->Valid()) return;
    Vector3 way = PointAbove() - hand->Position();
    m_whipModel->SetRotation(Quaternion::Look(way));
    Vector3 scale = m_whipModel->LocalScale();
    m_whipModel->SetLocalScale({scale.x, scale.y, way.Length() / 2});
}

} // namespace Velox::Player::Components
