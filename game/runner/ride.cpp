#include "game/runner/ride.h"
#include "engine/objects/scenes.h"
#include "game/foundation/event_dispatch.h"
#include "game/runner/rider.h"
#include "game/track/reset_to_origin.h"
#include "game/track/tracks_manager.h"

namespace Krell {

DESCRIBE(Ride, Component) { MEMBERS(m_scenes) }
DESCRIBE(RideCamera, Component)
{
    MEMBERS(m_offset, m_lookAt, m_offsetBelowBeam, m_turnTime)
    PRIVATE_MEMBERS(Event_ResetToOrigin)
}

Routine Ride::Start()
{
    for (size_t i = 0; i < m_scenes.size(); ++i) {
        Scenes::Load(m_scenes[i]);
        co_await NextFrame();
    }
    co_await NextFrame();
    QXEventDispatch::GenerateEvent("InitialGameLoadComplete");
    auto isReady = [] { return TracksManager::Instance()->IsReadyForRun(); };
    co_await Until(isReady);
    auto rider = Owner().GetBelow<Rider>(true);
    rider->StartRun();
    QXEventDispatch::GenerateEvent("StartRunning");
}

// --- camera ----------------------------------------------------------------------------------------------------------

void RideCamera::OnCreate()
{
    m_currentOffset = m_offset;
    QXEventDispatch::RegisterInterest("ResetToOrigin", this, QXEventDispatch::Priority::Lowest);
}
void RideCamera::OnDestroy() { QXEventDispatch::UnregisterAllInterests(this); }

void RideCamera::Event_ResetToOrigin(Matrix4 reset)
{
    m_heading = QuaternionExtensions::ExtractRotationFromMatrix(reset) * m_heading;
    OnAfterFrame();
}

void RideCamera::OnAfterFrame()
{
    auto runner = RunnerView::Current();
    if (!runner) return;
    auto segment = runner->GetCurrentSegment();
    auto piece = runner->GetCurrentPiece();
    Quaternion heading = piece && segment ? segment->EndPoint(*runner->GetCurrentLane()).m_orientation : m_heading;
    float share = 1 - std::exp(-Time::Delta() / m_turnTime);
    m_heading = Slerp(m_heading, heading, share);
    m_currentOffset = Lerp(m_currentOffset, runner->IsOnGrapnel() ? m_offsetBelowBeam : m_offset, share);
    Vector3 place = runner->GetPosition();
    Vector3 at = place + m_heading * m_currentOffset;
    Owner().SetPositionAndRotation(at, Quaternion::Look(place + m_heading * m_lookAt - at));
}

} // namespace Krell
