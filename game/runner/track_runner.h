// TrackRunner: moves somebody along a track, on one of its three lanes, at the pace of a speed profile.
//
// Each lane has a tracker, and the two beside the runner are kept level with him. A lane switch blends him over to the
// target lane's along a designer's curve. Where there is nothing under him he keeps going straight on: LaneValid tells.
//
//     runner.Update(position, multiplier); // once a physics step
//     if (swipedLeft) runner.SwitchLanes(TrackRunner::Direction::Left, false);
#pragma once
#include "game/runner/lane_tracker.h"
#include "game/track/runner_view.h"
#include "game/util/curve_runner.h"

namespace Krell {

class TrackRunner final : public LaneMover {
public:
    using Lane = TrackPiece::Lane;
    enum class Direction { Left, Right };

    // Curves lead from 0 to 1 over the time of a lane switch; without one it takes no time.
    TrackRunner(Track& track, Lane lane, Vector3 position, Ref<Velox::Utils::SpeedDescriptor> speed,
                const Curve& laneChange = {}, const Curve& laneChangeRails = {}, float acceptableHeightLimit = 0.2f);
    TrackRunner(const TrackRunner&) = delete;

    // --- movement
    bool SetUpRunner(Lane startLane); // false when the track has nothing near the position
    void Update(Vector3 position, float speedMultiplier = 1) override;
    // Onto the nearest point of a track. Any: on the nearest lane.
    void RecalculatePosition(Track& track, Vector3 position, Lane lane) override;
    void RecalculatePosition(Vector3 position) override
    {
        RecalculatePosition(*m_parentTrack, position, m_currentLane);
    }
    void FindNextSpline(const Track& track) { ActiveTracker().FindNextSpline(track); }
    void AdvanceCurrentLaneToNearestNonGap(Vector3 startPosition); // a revived runner must not fall at once
    void Reset();

    // --- lanes
    // False when there is no such lane, it lies too high or turns away. A second request in the same direction is kept
    // until the first switch is done. Nobody reverses a forced switch.
    bool SwitchLanes(Direction direction, bool forced, float acceptableHeightDelta = 0);
    void ForceMoveToLane(Lane lane);
    void CancelSwitch();        // back to where he came from
    void SendToLane(Lane lane); // whatever switch is under way
    void SetToMiddleLane();
    bool SetToMiddleLaneOnNextSegment = false;

    bool ChangingLanes() const { return m_switchingLanes; }
    bool ChangingLanesComplete() const { return m_switchingLanesComplete; } // in the step in which he arrives
    float ChangingLaneProgress() const { return m_switchingLanes ? m_currentLaneChangingPattern->Progress() : 1; }
    bool IsMostlyAcross() const { return m_switchingLanes && ShareAcross() > 0.5f; } // nearer to the target lane
    Direction ChangingLanesDirection() const { return m_lastSwitchDirection; }
    float GetRailsLaneChangeDuration() const { return m_laneChangeRatioRails.GetDuration(); }

    // --- place
    Vector3 GetPosition() const override { return Position; }
    Ref<Track> GetCurrentTrack() const { return m_parentTrack; }
    Track::Type TrackType() const { return m_parentTrack->m_trackType; }
    Lane GetCurrentLane() const { return m_currentLane; }
    Lane GetTargetLane() const { return m_targetLane; } // the current one unless he switches
    Lane GetWantedLane() const;                         // one lane on where a second request is kept
    Ref<TrackSegment> GetCurrentSegment() const override { return ActiveTracker().Segment(); }
    Ref<TrackPiece> GetCurrentPiece() const { return PieceOf(m_currentLane); }
    Ref<TrackPiece> GetTargetPiece() const { return PieceOf(m_targetLane); }
    float SplineProgress() const { return ActiveTracker().m_tracker.SplineRatio(); }
    bool TrackValid() const { return m_trackValid; } // he is on the track or above it
    bool LaneValid() const { return m_laneValid; }
    bool IsGap() const { return m_isGap; }

    bool IsLaneValid(Lane lane) const { return TrackerOf(lane).Valid(); }
    LightweightTransform getLaneTransform(Lane lane) const
    {
        return {TrackerOf(lane).m_position, TrackerOf(lane).m_orientation};
    }
    bool IsTargetLaneCurrentPositionGap(Lane lane) const { return TrackerOf(lane).IsGap(); }
    Vector3 getLowestTrackerPosition() const;
    const LaneTracker& ActiveTracker() const { return TrackerOf(m_currentLane); }
    const LaneTracker& TargetTracker() const { return TrackerOf(m_targetLane); }
    void Draw() const; // as lines, for whoever looks for a mistake

    Vector3 Position;
    Quaternion Orientation;
    Vector3 Up{0, 1, 0}, Forward{0, 0, 1}, Right{1, 0, 0};
    float CurrentSpeed = 0, CurrentModifiedSpeed = 0; // units a second
    bool IncreaseSpeed = true;                        // for others to set and read

    // Whether a lane far above counts as one to pass under. Set from the characters' parameters.
    static inline Session<bool> s_fallUnderTrack;

private:
    LaneTracker& TrackerOf(Lane lane) { return m_splineTrackers[size_t(lane)]; }
    const LaneTracker& TrackerOf(Lane lane) const { return m_splineTrackers[size_t(lane)]; }
    LaneTracker& ActiveTracker() { return TrackerOf(m_currentLane); }
    Ref<TrackPiece> PieceOf(Lane lane) const;
    void PlaceOn(const Ref<TrackSegment>& segment, Vector3 position);
    bool AdvanceActiveTracker(float& way);
    void MoveStraightOn(float way);
    void PlaceSideLane(LaneTracker& side);
    void UpdateTransform();
    void BlendAcross();
    float ShareAcross() const;           // of the way to the target lane
    void TurnBack(CurveRunner& pattern); // from where he is
    bool HasPassedNextStart() const;
    void MoveOntoNextSegment();
    bool TakeMiddleLane();
    bool IsTargetLaneValid(Lane target, float acceptableHeightDelta) const;

    Ref<Track> m_parentTrack;
    std::array<LaneTracker, 3> m_splineTrackers;
    CurveRunner m_laneChangeRatio, m_laneChangeRatioRails;
    CurveRunner* m_currentLaneChangingPattern = &m_laneChangeRatio;
    Ref<Velox::Utils::SpeedDescriptor> m_movementSpeedDescriptor;
    Lane m_currentLane = Lane::Middle, m_targetLane = Lane::Middle;
    Direction m_lastSwitchDirection = Direction::Left;
    float m_laneChangeAcceptableHightLimit, m_laneChangeUnderneathHeightValue = 1;
    bool m_initialised = false, m_switchingLanes = false, m_switchingLanesComplete = false, m_repeatLaneSwitch = false;
    bool m_trackValid = false, m_laneValid = false, m_isGap = false, m_doingForcedChange = false;
};

} // namespace Krell
