// TrackSegment: one stretch of a track: up to three lanes, what stands on them, and where the next stretch begins.
//
// Segments are pooled. Each use is assembled from a template segment: the zone's pieces and obstacles are drawn by
// chance among those that fit, objects are made by their kinds.
#pragma once
#include "game/track/track.h"
#include "game/track/track_obstacle.h"

namespace Krell {

class TemplateSegment;
class TrackObject;
class TrackSection;

class TrackSegment : public Component {
    TYPE(TrackSegment)
public:
    enum class Type {
        Normal,
        TurnLeft,
        TurnRight,
        ForkLeft,
        ForkRight,
        ForkSplit,
        Fork3,
        Tunnel,
        Rail,
        Energy,     // below the grapple beam
        VariableGap // as long as a jump at the present speed
    };
    static constexpr int LanesPerSegment = 3;

    static bool IsFork(Type type) { return type >= Type::ForkLeft && type <= Type::Fork3; }
    bool IsFork() const { return IsFork(m_type); }

    // --- building; `blocking` waits for nothing, else each piece, obstacle and object takes a physics step
    // With restrictGaps gaps are built as straight pieces: somebody may land here.
    Routine SetSegmentLike(Ref<TemplateSegment> source, bool restrictGaps, bool blocking);
    void GenerateEndPoints(); // to be called whenever the segment was moved
    // An obstacle that no template names. None when the zone has nothing that fits.
    Ref<TrackObstacle> AddObstacleByParametersOnRuntime(TrackObstacle::Type type, TrackObstacle::Placement placement,
                                                        TrackPiece::Lane lane, Vector3 localPosition,
                                                        const TrackPiece& templatePiece);
    void Despawn(); // with all that belongs to it

    // --- questions
    Ref<Track> GetTrack() const; // it lies on; none in the pool
    Ref<TrackPiece> GetPiece(TrackPiece::Lane lane) const { return m_pieces.at(size_t(lane)); } // Left, Middle or Right
    const LightweightTransform& EndPoint(TrackPiece::Lane lane) const { return m_endPoints.at(size_t(lane)); }
    Ref<TrackPiece> FindNearestPiece(Vector3 position) const;
    // How many levels the previous segment's lane ends above this one's start. None where either has no piece.
    std::optional<int> DiffLevelWithPrevious(const TrackSegment& previous, int laneIndex) const;
    // The first object that leads to that track: a spring to the rails, the power-up of the grapple beam. See
    // SideTrackEntrance.
    Ref<TrackObject> FindEntranceTo(Track::Type track) const;

    // --- what stands on it
    void DeactivatePlaceables();
    // Those between two distances along the segment's forward axis, counted from the world's origin.
    void RemovePlaceables(float restrictionsStart, float restrictionsEnd);
    // For what moves on to another segment; it keeps its place in the world.
    static void TransferPlaceable(TrackSegment& from, TrackSegment& to, TrackPlaceable& placeable);

    int SegmentNumber = 0; // within its track
    Ref<TrackSection> Section;
    Type m_type = Type::Normal;
    std::array<Ref<TrackPiece>, 3> m_pieces;         // by lane; none: nothing to run on
    std::array<LightweightTransform, 3> m_endPoints; // in the world
    std::vector<Ref<TrackObstacle>> m_obstacles;
    std::vector<Ref<TrackObject>> m_objects;
    std::array<bool, 3> m_goingToTunnel{};
    bool m_suppressScoring = false;

private:
    void PlacePiece(const TemplateSegment& source, int lane, bool restrictGaps);
    void PlaceObstacle(const TemplateSegment& source, const TrackObstacle& wanted);
    void PlaceObject(const TemplateSegment& source, SceneObject& wanted);
    void FinishObject(const TemplateSegment& source, SceneObject& wanted, TrackObject& object);
    void FindEndsOfEmptyLanes(const TemplateSegment& source);
    Ref<TrackObstacle> AddObstacle(TrackObstacle::Type type, TrackObstacle::Placement placement, TrackPiece::Lane lane,
                                   Vector3 localPosition, Quaternion localRotation, const TrackPiece& templatePiece);

    std::array<LightweightTransform, 3> m_emptyLaneEnds; // of lanes without a piece, relative to the segment
};
ENUM(TrackSegment::Type, Normal, TurnLeft, TurnRight, ForkLeft, ForkRight, ForkSplit, Fork3, Tunnel, Rail, Energy,
     VariableGap)

} // namespace Krell
