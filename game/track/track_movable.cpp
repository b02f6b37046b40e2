#include "game/track/track_movable.h"
#include "engine/app/time.h"
#include "engine/physics/body.h"
#include "game/foundation/event_dispatch.h"
#include "game/track/object_kinds.h"
#include "game/track/tracks_manager.h"

namespace Krell {

DESCRIBE(TrackMovable, Component)
{
    MEMBERS(m_activationDistance, m_speedDescriptor)
    STATES(IsMovingAwayFromCharacter, HaveConfirmation)
    PRIVATE_MEMBERS(Event_ResetToOrigin)
}
DESCRIBE(TrackMovableAnimatorHelper, Component) { MEMBERS(StartMoving) }

// --- life ------------------------------------------------------------------------------------------------------------

void TrackMovable::OnCreate()
{
    m_placeable = Get<TrackPlaceable>();
    // Registered for good: pooled objects are switched on and off all the time.
    QXEventDispatch::RegisterInterest("ResetToOrigin", this);
}

Ref<SpeedDescriptor> TrackMovable::GetSpeedDescriptor() const
{
    return m_speedDescriptor ? m_speedDescriptor : Get<SpeedDescriptor>();
}

Ref<Track> TrackMovable::FindTrack() const
{
    auto segment = Owner().Parent();
    auto track = segment ? segment->Parent() : nullptr;
    return track ? track->Get<Track>() : nullptr;
}

void TrackMovable::Initialize(TrackPiece::Lane lane)
{
    m_lane = lane;
    m_active = HaveConfirmation = false;
    m_previousSegment = Owner().Parent() ? Owner().Parent()->Get<TrackSegment>() : nullptr;
    m_squaredPreviousDistance = std::numeric_limits<float>::max();
    m_squaredDistanceToActivate = m_activationDistance * m_activationDistance;
    m_speedDescriptor = GetSpeedDescriptor();
    m_track = FindTrack();
    if (!m_track || !m_placeable) return;
    Vector3 position = Owner().Position();
    if (!m_trackRunner) m_trackRunner = LaneMover::Make(*m_track, m_placeable->m_lane, position, m_speedDescriptor);
    if (m_trackRunner) m_trackRunner->RecalculatePosition(*m_track, position, m_lane);
}

void TrackMovable::ForceActivate()
{
    m_active = true;
    if (m_track && m_trackRunner)
        m_trackRunner->RecalculatePosition(*m_track, Owner().Position(), m_lane);
}

void TrackMovable::Clear()
{
    m_active = false;
    m_track = nullptr;
    if (auto speed = GetSpeedDescriptor()) speed->ResetProgress();
}

void TrackMovable::Reset()
{
    m_forceStop = false;
    m_speedDescriptor = Get<SpeedDescriptor>();
}

void TrackMovable::EnforceMaxActivationDistance(float maxDistance)
{
    m_activationDistance = std::min(m_activationDistance, maxDistance);
}

void TrackMovable::Event_ResetToOrigin(Matrix4)
{
    if (!IsActiveAndEnabled() || !m_track || !m_trackRunner) return;
    auto body = Get<Body>(); // is shown between two places: its own is another
    m_trackRunner->RecalculatePosition(body ? body->Position() : Owner().Position());
}

// --- movement --------------------------------------------------------------------------------------------------------

void TrackMovable::OnStep()
{
    auto manager = TracksManager::Instance();
    auto runner = RunnerView::Current();
    if (m_forceStop || !m_track || !m_trackRunner || !manager || !manager->IsRunning() || !runner) return;
    float distance = (Owner().Position() - runner->CurrentPosition()).SquaredLength();
    if (m_active) {
        HaveConfirmation = false;
        if (runner->IsDead()) return;
        Move();
    } else if (distance < m_squaredDistanceToActivate)
        TryToStart();
    IsMovingAwayFromCharacter = distance > m_squaredPreviousDistance;
    m_squaredPreviousDistance = distance;
}

void TrackMovable::TryToStart()
{
    auto* object = m_placeable.As<TrackObject>().Get();
    if (!HaveConfirmation && object && object->Kind() && object->KindComponent() &&
        object->Kind()->ActivatedByDistance(*object->KindComponent()))
        return; // its animation plays, and confirms
    ForceActivate();
}

void TrackMovable::Move()
{
    if (m_speedDescriptor) m_speedDescriptor->IncreaseProgress(Time::Step());
    m_trackRunner->Update(Owner().Position());
    auto segment = m_trackRunner->GetCurrentSegment();
    if (segment && segment != m_previousSegment) { // there is none behind the end of the track
        if (m_previousSegment) TrackSegment::TransferPlaceable(*m_previousSegment, *segment, *m_placeable);
        m_previousSegment = segment;
    }
    // Now: a body forgets where it wants to go when it gets another parent.
    Vector3 position = m_trackRunner->GetPosition();
    if (auto body = Get<Body>())
        body->Move(position);
    else
        Owner().SetPosition(position);
}

void TrackMovableAnimatorHelper::OnCreate()
{
    if (auto parent = Owner().Parent()) m_tMovable = parent->Get<TrackMovable>();
}
void TrackMovableAnimatorHelper::StartMoving()
{
    if (m_tMovable) m_tMovable->HaveConfirmation = true;
}

} // namespace Krell
