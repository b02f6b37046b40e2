// TrackPlaceable: what stands on a track besides its pieces. Obstacles are drawn from the zone's looks, objects are
// made by their kinds.
#pragma once
#include "game/track/track_piece.h"

namespace Krell {

class TrackMovable;

class TrackPlaceable : public Component {
    TYPE(TrackPlaceable)
public:
    void Banish() { Owner().SetActive(false); } // it stays with its segment and leaves with it
    virtual void Despawn();                     // derived classes put it back into its pool

    // Takes over how the template's object moves. Without one this one stands still.
    void CopyMovability(const TrackMovable* source);
    // The template's lane; Any becomes the lane on whose side of the middle the object stands.
    void SetLaneLike(const TrackPlaceable& source);
    // Hangs it below the grapple beam, at m_grapnelAngle.
    void UpdateHangPosition(float hangDistance);
    void RotateIfNeeded(); // along m_spline, for the kinds that lie flat on the track

    // For tools that prepare templates.
    void RemoveModel(); // all children, colliders and bodies
    Routine DelayedDestroy();

    Ref<TrackMovable> m_movable;
    TrackPiece::Lane m_lane = TrackPiece::Lane::Any;
    bool m_laneValid = false; // its user keeps the lane up to date
    float m_grapnelAngle = 0; // degrees about the track's forward axis
    Vector3 m_grapnelAnchorPoint;
    Ref<BaseSpline> m_spline; // that its user has put it on

    void OnCreate() override;

protected:
    virtual bool LiesOnSpline() const { return false; }
};

} // namespace Krell
