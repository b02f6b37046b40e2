// Where the rings of a streak lie.
#include "game/run/objects/ring_streak.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/team.h"
#include "game/runner/track_runner.h"
#include "game/track/splines/base_spline.h"
#include "game/track/track_resources_manager.h"
#include "game/track/track_section.h"

namespace Krell {

using Velox::Player::CharacterDefaultParameters;
using Lane = TrackPiece::Lane;

// For whom the rings are laid out: the runner, or before there is one, anybody at the start of a run.
struct RunnerMeasures {
    float speed = 0, jumpHeight = 0, jumpTime = 0, hangingDistance = 0, maxAngle = 360;

    static RunnerMeasures Now()
    {
        RunnerMeasures m;
        auto team = Velox::Player::Team::Instance();
        if (auto runner = team ? team->CurrentCharacter() : nullptr) {
            auto* way = runner->TrackRunner();
            m = {way ? way->CurrentSpeed : 0, runner->JumpHeight(), runner->JumpTimeLength(),
                 runner->GrapnelHangingDistance(), runner->GrapnelMaxAngle()};
        } else if (auto defaults = CharacterDefaultParameters::Instance()) {
            auto& movement = defaults->m_mainTrackMovementControllerParameters;
            m.jumpHeight = movement.m_jumpHeight;
            m.jumpTime = movement.m_jumpingHeight.EndTime();
            m.hangingDistance = defaults->m_grapnelControllerParameters.m_grapnelHangingDistance;
        }
        auto pace =
            TrackResourcesManager::Instance() ? TrackResourcesManager::Instance()->GetSpeedDescriptor() : nullptr;
        if (m.speed <= 0 && pace) m.speed = pace->GetSpeedAtProgress(0); // he stands, and will start at that
        return m;
    }
};

void LightWeightRingStreak::SetRingPositions()
{
    if (m_ownerSpring)
        PlaceAlongSpringJump();
    else if (m_isGrapnelStreak)
        PlaceBelowBeam();
    else
        PlaceAlongLane();
}

void LightWeightRingStreak::PlaceAlongSpringJump()
{
    auto team = Velox::Player::Team::Instance();
    auto runner = team ? team->CurrentCharacter() : nullptr;
    auto* way = runner ? runner->TrackRunner() : nullptr;
    if (!way || way->CurrentSpeed <= 0) return; // as soon as he runs
    auto& p = runner->m_MainTrackMovementController->Parameters();
    float gravity = p.m_springJumpGravityMultiplier * -9.8f;
    float start = std::sqrt(p.m_springJumpArcHeight * -2 * gravity);
    float step = 2 * std::abs(start / gravity) / float(m_ringPoints.size()), time = 0;
    for (auto& ring : m_ringPoints) {
        Vector3 flown(0, start * time + gravity * time * time / 2, way->CurrentSpeed * time);
        ring.m_position = Owner().Position() + Owner().Rotation() * flown;
        time += step;
    }
    m_isLaidOut = true;
}

void LightWeightRingStreak::PlaceBelowBeam()
{
    auto measures = RunnerMeasures::Now();
    float start = std::clamp(m_beamStartAngle, -measures.maxAngle, measures.maxAngle);
    float end = std::clamp(m_beamEndAngle, -measures.maxAngle, measures.maxAngle);
    float last = float(std::max<size_t>(m_ringPoints.size(), 2) - 1), i = 0;
    for (auto& ring : m_ringPoints) {
        Vector3 beam = Owner().PointToWorld(ring.m_offset), along = Owner().Forward();
        ResnapToSpline(beam, along);
        float swung = (1 - std::cos(std::numbers::pi_v<float> * i++ / last)) / 2; // slow at both ends
        auto swing = Quaternion::AngleAxis(Lerp(start, end, swung), along);
        ring.m_position = beam - swing * ring.m_up * measures.hangingDistance;
    }
    m_isLaidOut = true;
}

void LightWeightRingStreak::PlaceAlongLane()
{
    auto measures = RunnerMeasures::Now();
    Vector3 obstacle;
    bool isJump = FindObstacle(obstacle);
    for (auto& ring : m_ringPoints) {
        ring.m_position = Owner().PointToWorld(ring.m_offset);
        float lift = Velox::Rings::Settings::Get().Offset();
        if (isJump)
            lift += RingArcOffset(measures.speed, measures.jumpTime, (ring.m_position - obstacle).Length(),
                                  measures.jumpHeight);
        ring.m_position = ring.m_position + ring.m_up * lift;
    }
    m_isLaidOut = true;
}

float LightWeightRingStreak::RingArcOffset(float speed, float jumpTime, float distance, float jumpHeight)
{
    float reach = speed * jumpTime;
    float share = reach > 0 ? std::min(distance / reach, 1.f) : 1;
    return (1 - share * share) * jumpHeight;
}

bool LightWeightRingStreak::ResnapToSpline(Vector3& position, Vector3& tangent) const
{
    auto object = Get<TrackObject>();
    if (!object || !object->Section) return false;
    BaseSpline::SplinePosition nearest;
    auto distance = [&](const BaseSpline::SplinePosition& p) { return (p.m_position - position).SquaredLength(); };
    for (auto& segment : object->Section->m_segments) {
        auto piece = segment ? segment->GetPiece(Lane::Middle) : nullptr;
        if (!piece || !piece->m_spline) continue;
        auto found = piece->m_spline->FindNearestPointOnSpline(position);
        if (found.m_valid && (!nearest.m_valid || distance(found) < distance(nearest))) nearest = found;
    }
    if (!nearest.m_valid) return false;
    nearest.m_spline->PointAndTangentAlongSpline(position, tangent, nearest.m_knotIndex, nearest.m_t);
    return true;
}

// --- what lies below -------------------------------------------------------------------------------------------------

bool LightWeightRingStreak::FindObstacle(Vector3& position) const
{
    constexpr float kMiddleOfGap = 15;
    auto object = Get<TrackObject>();
    if (!object || !object->Section) return false;
    auto isJump = [&](Vector3 place) {
        position = place;
        return IsObstacleInStreak(place);
    };
    for (auto& segment : object->Section->m_segments) {
        if (!segment) continue;
        for (auto& obstacle : segment->m_obstacles)
            if (obstacle && IsObstacleBlockingLane(*obstacle, object->m_lane) && isJump(obstacle->Owner().Position()))
                return true;
        for (auto& piece : segment->m_pieces)
            if (piece && piece->m_type == TrackPiece::Type::Gap && piece->m_lane == object->m_lane &&
                isJump(piece->Owner().Position() + Vector3(0, 0, kMiddleOfGap)))
                return true;
    }
    position = {};
    return false;
}

bool LightWeightRingStreak::IsObstacleBlockingLane(const TrackObstacle& obstacle, Lane lane)
{
    auto wayPast = TrackObstacle::WayPastKind(obstacle.m_type);
    bool isPassedOnGround = wayPast == TrackObstacle::WayPast::Under || wayPast == TrackObstacle::WayPast::Through;
    return !isPassedOnGround && obstacle.BlocksLane(lane);
}

bool LightWeightRingStreak::IsObstacleInStreak(Vector3 position) const
{
    Vector3 start = Owner().Position(), along = EndPoint() - start;
    return Dot(position - start, along) > 0 && Dot(EndPoint() - position, along) > 0;
}

} // namespace Krell
