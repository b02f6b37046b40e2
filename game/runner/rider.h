// Rider: runs along the track by itself and takes everything that it offers: forks in turn, tunnels, springs to the rails,
// the grapple beam. It stands in for the characters, and shows the track to whoever builds it: krell --ride.
//
// It keeps to its lanes and hops over what lies there, but nothing can hurt it.
#pragma once
#include "game/runner/track_runner.h"

namespace Krell {

class Rider : public Component, public RunnerView {
    TYPE(Rider)
public:
    // Puts it at the start of the main track. From then on it runs while the game does.
    void StartRun();
    bool IsInTheAir() const { return m_airTime > 0; }
    Track::Type TrackType() const { return m_runner ? m_runner->TrackType() : Track::Type::Main; }

    Vector3 CurrentPosition() const override { return Owner().Position(); }
    Ref<Track> CurrentTrack() const override { return m_runner ? m_runner->GetCurrentTrack() : nullptr; }
    Ref<TrackSegment> CurrentSegment() const override { return m_runner ? m_runner->GetCurrentSegment() : nullptr; }
    Ref<TrackPiece> CurrentPiece() const override { return m_runner ? m_runner->GetCurrentPiece() : nullptr; }
    std::optional<TrackPiece::Lane> CurrentLane() const override;
    float CurrentSegmentProgression() const override { return m_runner ? m_runner->SplineProgress() : 0; }
    float CurrentBaseSpeed() const override { return m_runner ? m_runner->CurrentSpeed : 0; }
    float JumpTimeLength() const override { return 0.7f; }
    float VariableGapProportionOfTotalJumpDistance() const override { return 0.7f; }
    bool IsFalling() const override { return IsInTheAir() && IsOn(Track::Type::Main); }
    bool IsSpringJumping() const override { return IsInTheAir() && IsOn(Track::Type::Rails); }
    bool IsJumpingToGrapnel() const override { return IsInTheAir() && IsOn(Track::Type::Grapnel); }
    bool isOnGrapnel() const override { return IsOn(Track::Type::Grapnel); }
    bool IsChangingLanes() const override { return m_runner && m_runner->ChangingLanes(); }
    float GrapnelInitialPullTime() const override { return kPullTime; }
    void SetToMiddleLaneOnNextSegment() override { m_runner->SetToMiddleLaneOnNextSegment = true; }
    void FindNextSpline() override { m_runner->FindNextSpline(*m_runner->GetCurrentTrack()); }

    void OnCreate() override;
    void OnStep() override;
    void OnDestroy() override;

private:
    static constexpr float kPullTime = 1;
    using Lane = TrackPiece::Lane;

    bool IsOn(Track::Type type) const { return m_runner && m_runner->TrackType() == type; }
    void TakeEntrances();
    void LeaveEndedTrack();
    void FlyTo(Track& track, Vector3 place, float seconds);
    void Steer();
    Lane WantedLane() const;
    void Hop();
    void TakeRings();
    void Event_ResetToOrigin(Matrix4 reset);

    std::unique_ptr<TrackRunner> m_runner;
    Vector3 m_flightStart;              // from where the rider came, seen from its place on the track
    float m_airTime = 0, m_flightTime = 1; // seconds left, and of the whole flight
    float m_hopHeight = 0, m_hopSpeed = 0;
    Curve m_laneChange;
};

} // namespace Krell
