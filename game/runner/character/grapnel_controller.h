// GrapnelController: carries the runner along the grapple beam. A point travels along the beam's track, and he hangs
// below it on a rope, swinging as the player tilts the device. At the beam's end the movement machine takes over.
#pragma once
#include "game/runner/beam_runner.h"
#include "game/runner/character/character_parameters.h"
#include "game/runner/namespaces.h"

namespace Velox::Player::Components {

class GrapnelController {
public:
    // When the character is made, and again at every start of a run.
    void Initialise(Character& character, Ref<Utils::SpeedDescriptor> speed);
    void Reset();
    void Shutdown(); // the character goes

    bool Enabled() const { return m_enabled; } // a ride is in progress
    void SetEnabled(bool enabled);
    // Hangs the runner below the beam. False when the track has no segments.
    bool SetUpHanger(Krell::Track& track);
    void RecalculatePosition(Krell::Track& track, Vector3 position);
    void MoveBy(const Matrix4& reset); // the world has moved

    void Step(float timeStep); // each physics step
    void UpdateWhipModel();    // after each frame's updates

    static int TrackLength(const GrapnelControllerParameters& parameters); // segments, with what a companion adds
    int CalcGrapnelTrackLength() const { return TrackLength(*m_parameters); }
    const GrapnelControllerParameters& Parameters() const { return *m_parameters; }

    Ref<Krell::Track> GetCurrentTrack() const { return m_parentTrack; }
    Vector3 PointAbove() const; // on the beam, as it is shown between two physics steps
    const BeamRunner* Runner() const { return m_beamTracker ? &*m_beamTracker : nullptr; }
    Ref<TrackSegment> GetCurrentSegment() const { return m_beamTracker ? m_beamTracker->Segment() : nullptr; }
    Ref<TrackPiece> GetCurrentPiece() const { return m_beamTracker ? m_beamTracker->Piece() : nullptr; }
    float SplineProgress() const { return m_beamTracker ? m_beamTracker->m_tracker.SplineRatio() : 0; }
    TrackPiece::Lane GetCurrentLane() const { return TrackPiece::Lane::Middle; }

private:
    float PointSpeed() const; // of the point on the beam, units a second
    bool UpdateTracker(float timeStep); // false: the ride is over
    void UpdateCharacterPosition(float timeStep);
    Vector3 HangingPosition() const; // without what is left of the launch
    void CreateWhip();

    ParametersOf<GrapnelControllerParameters> m_parameters;
    Ref<Character> m_character;
    Ref<SceneObject> m_whipModel;
    Ref<Krell::Track> m_parentTrack;
    std::optional<BeamRunner> m_beamTracker;
    Vector3 m_lastMove; // of the point on the beam
    Ref<Utils::SpeedDescriptor> m_movementSpeedDescriptor;
    bool m_enabled = false;
    Vector3 m_launchOffset, m_launchOffsetVelocity;                     // from the hanging place; fades out
    float m_currentHangingAngle = 0, m_currentHangingAngleVelocity = 0; // degrees about the way ahead
    float m_characterRotation = 0, m_characterRotationVelocity = 0;     // degrees about the upright
};

} // namespace Velox::Player::Components
