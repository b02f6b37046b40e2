// TrackMovable: lets a placeable run along its track, towards the runner or ahead of him by the sign of its speeds. It
// needs a SpeedDescriptor on the same object.
//
// It starts when the runner comes near. Kinds that play an animation first confirm it by StartMoving of the helper
// below, or by HaveConfirmation.
#pragma once
#include "game/track/runner_view.h"
#include "game/track/speed_descriptor.h"
#include "game/track/track_placeable.h"

namespace Krell {

using Velox::Utils::SpeedDescriptor;

class TrackMovable : public Component {
    TYPE(TrackMovable)
public:
    // Stands still where it is. It will run on that lane, or on the nearest one.
    void Initialize(TrackPiece::Lane lane = TrackPiece::Lane::Any);
    void ForceActivate(); // starts at once
    void ForceStop() { m_forceStop = true; }
    void Clear();                                         // before the object goes back to its pool
    void Reset();                                         // may move again, by its own speeds
    void EnforceMaxActivationDistance(float maxDistance); // counts from the next Initialize

    Ref<SpeedDescriptor> GetSpeedDescriptor() const; // works on templates, too

    bool IsMovingAwayFromCharacter = false; // the distance to the runner grew in the last step
    bool HaveConfirmation = false;          // it may start
    float m_activationDistance = 0;         // from the runner
    Ref<SpeedDescriptor> m_speedDescriptor; // the one on its object when not given

    void OnCreate() override;
    void OnEnable() override { m_forceStop = false; }
    void OnDisable() override { m_forceStop = false; }
    void OnStep() override;

private:
    void Move();
    void TryToStart();
    Ref<Track> FindTrack() const;
    void Event_ResetToOrigin(Matrix4 reset);

    Ref<TrackPlaceable> m_placeable;
    Ref<Track> m_track;
    TrackPiece::Lane m_lane = TrackPiece::Lane::Any;
    std::unique_ptr<LaneMover> m_trackRunner;
    Ref<TrackSegment> m_previousSegment;
    float m_squaredDistanceToActivate = 0, m_squaredPreviousDistance = 0;
    bool m_active = false, m_forceStop = false;
};

// On a child with an animator: its animation calls StartMoving.
class TrackMovableAnimatorHelper : public Component {
    TYPE(TrackMovableAnimatorHelper)
public:
    void OnCreate() override;
    void StartMoving();

private:
    Ref<TrackMovable> m_tMovable;
};

} // namespace Krell
