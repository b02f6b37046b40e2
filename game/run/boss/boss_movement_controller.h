// BossMovementController: flies the boss's body. A runner of his own keeps the player's pace on the main track, some
// way ahead; the boss is drawn to a place beside or above that point, and bobs a little as he changes his height.
#pragma once
#include "engine/physics/body.h"
#include "game/runner/track_runner.h"

namespace Krell {

class BossMovementController : public Component {
    TYPE(BossMovementController)
public:
    enum class LookAt { MovementDirection, CurrentCharacter };

    // Units ahead of the player, an offset from the track there, and how fast he gets there besides the player's pace.
    void MoveTo(float splineOffsetFromCharacter, Vector3 offsetFromSpline, float speed);
    void MoveToImmediate(float splineOffsetFromCharacter, Vector3 offsetFromSpline);
    bool IsAtDestination(float tolerance) const;
    void LookAtCharacter() { m_lookAtDirection = LookAt::CurrentCharacter; }
    void LookInMovementDirection() { m_lookAtDirection = LookAt::MovementDirection; }
    float ShownTrackZ() const; // the place on the track, as far behind the last physics step as his body is drawn
    const TrackRunner* Runner() const { return m_trackRunner.get(); } // none before he was first switched on

    void OnCreate() override;
    void OnEnable() override;
    void OnStep() override;

private:
    void FollowRunner(Vector3 runner);
    void Face(Vector3 way) const;
    void Event_OnRevive() { m_recalculateSplinePosition = true; }
    void Event_ResetToOrigin(Matrix4 reset);

    float m_pullFactor = 20;        // how strongly he is drawn to his height, a step
    float m_airResistance = 0.001f; // share of his vertical speed lost in a step
    std::unique_ptr<TrackRunner> m_trackRunner;
    float m_targetSplineOffsetFromCharacter = 0, m_targetMovementSpeed = 0;
    Vector3 m_targetOffsetFromSpline;
    float m_currentSplineOffsetFromJorrin = std::numeric_limits<float>::max(); // that m_trackRunner was put at
    bool m_immediatelyMoveTo = false, m_recalculateSplinePosition = false;
    Ref<Body> m_rigidbody;
    Vector3 m_virtualPositon; // on his smoothed way
    float m_velocity = 0;     // upwards
    LookAt m_lookAtDirection = LookAt::MovementDirection;
};
ENUM(BossMovementController::LookAt, MovementDirection, CurrentCharacter)

} // namespace Krell
