// LightWeightRingStreak: a row of rings along a lane, over an obstacle or a gap, along the jump from a spring, or below
// the grapple beam. It belongs to its section, because the row may be longer than a segment.
//
// The template says where the rings lie on flat ground; their real places depend on what stands there, and on how fast
// the runner is and how high he jumps when the section is built.
#pragma once
#include "game/run/magnetizer.h"
#include "game/run/objects/ring.h"
#include "game/track/object_kinds.h"
#include "game/util/visitor.h"

namespace Krell {

class LightWeightRingStreak : public Component, public Visitable {
    TYPE(LightWeightRingStreak)
public:
    static Ref<LightWeightRingStreak> Spawn(LightWeightRingStreak& source, const ObjectPlacement& placement);
    static void Despawn(LightWeightRingStreak& streak);
    // Hands new streaks from their segment over to the section.
    static void FixUp(std::vector<Ref<TrackObject>>& objects, TrackSection& section);
    static void UpdateRingPositions(TrackSection& section);

    // --- magnets; of all streaks. Each ring is on its way for the same time, however far it lies.
    static void MagnetizeRingsAtDistanceFromCharacter(Vector3 runner, float distance, float seconds,
                                                      Magnetizer::MagneticObject attracted);
    // The same in a narrow column along the runner's way.
    static void MagnetizeRingsAheadAndBehindAtDistanceFromCharacter(Magnetizer::MagneticObject attracted,
                                                                    Vector3 runner, float distance, float seconds,
                                                                    Vector3 forward, float width);
    static bool IsRingTypeAttracted(Ring::Type type, Magnetizer::MagneticObject attracted);

    // --- places
    void SetRingPositions();
    Vector3 EndPoint() const { return Owner().PointToWorld(m_endPointOffset); }
    // What the runner has to jump over below the streak: an obstacle or a gap.
    bool FindObstacle(Vector3& position) const;
    static bool IsObstacleBlockingLane(const TrackObstacle& obstacle, TrackPiece::Lane lane);
    bool IsObstacleInStreak(Vector3 position) const; // between its two ends
    // The height of a jump at that distance from its middle.
    static float RingArcOffset(float speed, float jumpTime, float distance, float jumpHeight);

    int GetNumOfActiveRings() const;
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

    std::vector<Ring> m_ringPoints;
    Vector3 m_endPointOffset;       // the streak's other end, in its own frame
    Ref<SceneObject> m_ownerSpring; // whose arc the rings follow
    bool m_isGrapnelStreak = false;
    float m_beamStartAngle = 0, m_beamEndAngle = 0; // degrees, from the first to the last ring

private:
    void PlaceAlongSpringJump();
    void PlaceBelowBeam();
    void PlaceAlongLane();
    bool ResnapToSpline(Vector3& position, Vector3& tangent) const; // to the middle lane
    void Event_ResetToOrigin(Matrix4 reset);

    bool m_ringsActive = false; // one was still there in the last frame
    bool m_isLaidOut = false;
};

} // namespace Krell
