#include "game/track/track_placeable.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game/track/track_movable.h"

namespace Krell {

DESCRIBE(TrackPlaceable, Component)
{
    MEMBERS(m_lane, m_grapnelAngle, RemoveModel, DelayedDestroy)
    STATES(m_laneValid, m_spline)
}

void TrackPlaceable::OnCreate() { m_movable = Get<TrackMovable>(); }

void TrackPlaceable::Despawn()
{
    if (m_movable) m_movable->Clear();
}

void TrackPlaceable::CopyMovability(const TrackMovable* source)
{
    if (!m_movable) return;
    auto* speed = source ? source->GetSpeedDescriptor().Get() : nullptr;
    auto mine = m_movable->GetSpeedDescriptor();
    m_movable->SetEnabled(speed && mine && source->IsEnabled());
    if (!speed || !mine) return;
    // Each keeps its own progress.
    mine->m_overrideLevel = speed->m_overrideLevel;
    mine->m_speeds = speed->m_speeds;
    mine->m_progress = speed->m_progress;
    m_movable->m_activationDistance = source->m_activationDistance;
    m_movable->Initialize();
}

void TrackPlaceable::SetLaneLike(const TrackPlaceable& source)
{
    using enum TrackPiece::Lane;
    float x = Owner().LocalPosition().x;
    m_lane = source.m_lane != Any ? source.m_lane : x < 0 ? Left : x > 0 ? Right : Middle;
}

void TrackPlaceable::UpdateHangPosition(float hangDistance)
{
    auto turn = Quaternion::AngleAxis(m_grapnelAngle, {0, 0, 1});
    Owner().SetLocalPosition(Owner().LocalPosition() + turn * Vector3(0, -hangDistance, 0));
    Owner().SetLocalRotation(turn);
}

void TrackPlaceable::RotateIfNeeded()
{
    if (!m_spline || !LiesOnSpline()) return;
    auto place = m_spline->FindAdjacentPointOnSpline(Owner().Position(), {0, 0, 1});
    if (!place.m_valid) return;
    Vector3 position;
    Quaternion rotation;
    BaseSpline::GetTransform(position, rotation, place, false);
    Owner().SetPositionAndRotation(position, rotation);
}

void TrackPlaceable::RemoveModel()
{
    while (auto child = Owner().Child(0)) DestroyNow(*child);
    for (auto& collider : Owner().GetAll<Collider>()) DestroyNow(*collider);
    for (auto& body : Owner().GetAll<Body>()) DestroyNow(*body);
}

Routine TrackPlaceable::DelayedDestroy()
{
    co_await NextFrame();
    DestroyNow(Owner());
}

} // namespace Krell
