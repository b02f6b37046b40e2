// RunnerView: all that the track knows of the one who runs on it. The team says who that is; tests use a dummy.
#pragma once
#include "engine/app/session.h"
#include "game/track/speed_descriptor.h"
#include "game/track/track_piece.h"

namespace Krell {

class Track;
class TrackSegment;

struct BeamDefaults {
    float hangingDistance = 3;          // of a runner below the grapple beam
    float pullTime = 2;                 // from its power-up to the beam, seconds
    int (*length)() = [] { return 5; }; // of its track, in segments
};

class RunnerView {
public:
    static Ref<RunnerView> Current();               // none outside of runs and while nobody is chosen
    static void SetCurrent(Ref<RunnerView> runner); // of a class derived from Object

    // --- place
    virtual Vector3 CurrentPosition() const = 0;
    virtual Ref<Track> CurrentTrack() const = 0;
    virtual Ref<TrackSegment> CurrentSegment() const = 0;
    virtual Ref<TrackPiece> CurrentPiece() const = 0;
    virtual std::optional<TrackPiece::Lane> CurrentLane() const = 0;
    virtual float CurrentSegmentProgression() const = 0; // 0 to 1 along its spline

    // --- movement
    virtual float CurrentBaseSpeed() const = 0; // of the speed profile, units a second
    virtual float GetMovementSpeedMultiplier() const { return 1; }
    virtual float JumpTimeLength() const { return 0; } // seconds
    virtual float VariableGapProportionOfTotalJumpDistance() const { return 0; }
    virtual bool IsDead() const { return false; }
    virtual bool IsFalling() const { return false; }
    virtual bool IsSpringJumping() const { return false; }
    virtual bool IsChangingLanes() const { return false; }

    // --- grapple beam
    virtual bool IsJumpingToGrapnel() const { return false; }
    virtual bool isOnGrapnel() const { return false; }
    virtual int CalcGrapnelTrackLength() const { return s_beamDefaults->length(); } // segments
    virtual float GrapnelPullTime() const { return s_beamDefaults->pullTime; } // from its power-up to the beam, seconds
    virtual float GrapnelMaxAngle() const { return 180; }                      // degrees
    virtual float GrapnelHangingDistance() const { return s_beamDefaults->hangingDistance; }

    // --- what the track asks for behind a fork
    virtual void SetToMiddleLaneOnNextSegment() {}
    virtual void FindNextSpline() {} // the track ahead has changed

    // What counts without a runner. Set by the runner's side from its parameters.
    static inline Session<BeamDefaults> s_beamDefaults;

protected:
    ~RunnerView() = default;
};

// LaneMover: moves something along the lanes of a track at the pace of a speed profile. The runner's side provides it;
// what moves on the track by itself uses it, too.
class LaneMover {
public:
    virtual ~LaneMover() = default;
    virtual void Update(Vector3 position, float speedMultiplier = 1) = 0;                        // once a physics step
    virtual void RecalculatePosition(Track& track, Vector3 position, TrackPiece::Lane lane) = 0; // Any: the nearest
    virtual void RecalculatePosition(Vector3 position) = 0; // on the same track and lane
    virtual Vector3 GetPosition() const = 0;
    virtual Ref<TrackSegment> GetCurrentSegment() const = 0;

    using Maker = std::unique_ptr<LaneMover> (*)(Track& track, TrackPiece::Lane lane, Vector3 position,
                                                 Ref<Velox::Utils::SpeedDescriptor> speed);
    static void SetMaker(Maker maker); // for the whole process
    static std::unique_ptr<LaneMover> Make(Track& track, TrackPiece::Lane lane, Vector3 position,
                                           Ref<Velox::Utils::SpeedDescriptor> speed); // none without a maker
};

} // namespace Krell
