// Track: one of the three tracks of a run. It holds its segments in running order, grows at the end and shrinks at the
// front, and knows what is near a place on it.
//
// Its generator decides what comes next, the tracks manager when. A segment joins the list once it is assembled, so
// nobody ever meets half of one.
#pragma once
#include "game/track/track_piece.h"
#include "game/util/bit_flags32.h"

namespace Krell {

class TemplateSection;
class TemplateSegment;
class TrackObject;
class TrackObstacle;
class TrackSection;
class TrackSegment;

class Track : public Component {
    TYPE(Track)
public:
    enum class Type { Main, Rails, Grapnel };
    static constexpr int kTypes = 3;

    // --- segments
    Ref<TrackSegment> GetNextSegment(const Ref<TrackSegment>& currentSegment) const; // the first for one of elsewhere
    Ref<TrackSegment> GetPreviousSegment(const Ref<TrackSegment>& currentSegment) const;
    Ref<TrackSegment> GetFirstSegment() const { return m_segments.empty() ? nullptr : m_segments.front(); }
    Ref<TrackSegment> GetLastSegment() const { return m_segments.empty() ? nullptr : m_segments.back(); }
    Ref<TrackSegment> FindNearestSegment(Vector3 position) const; // by its origin
    int IndexOf(const Ref<TrackSegment>& segment) const;          // -1 when it is not here

    // --- growing: StartSection, then one call for each of its template segments
    void StartSection(std::string_view name, TrackPiece::Lane lane);
    // Behind the last segment's end in that lane. See TrackSegment::SetSegmentLike for the two flags.
    Routine CreateNextSegmentLike(Ref<TemplateSection> section, Ref<TemplateSegment> source, TrackPiece::Lane lane,
                                  bool restrictGaps, bool blocking);

    // --- shrinking
    void DespawnSegmentAtIndex(int index);
    void Clear();                      // numbers begin again at 0
    void MoveBy(const Matrix4& reset); // all that lies on it, when the world moves back to its origin
    void DespawnEverythingBeforeTunnel();
    // Takes tunnel segments off the end, as long as so many remain (counted behind the start segment when it is here).
    void RemoveTunnelSegmentsUntil(int remaining, const Ref<TrackSegment>& startSegment);

    // --- what is near. All look at the current segment and its two neighbours. Lane Any: all lanes. In front and back
    // are told apart along the world's z axis.
    void GetObjectsNear(const Ref<TrackSegment>& currentSegment, Vector3 charPosition, float distance,
                        TrackPiece::Lane lane, bool inFront, bool inBack, std::vector<Ref<TrackObject>>& objects) const;
    void GetObstaclesNear(const Ref<TrackSegment>& currentSegment, Vector3 charPosition, float distance,
                          TrackPiece::Lane lane, bool inFront, bool inBack,
                          std::vector<Ref<TrackObstacle>>& obstacles) const;
    Ref<TrackObject> GetNearestObject(const Ref<TrackSegment>& currentSegment, Vector3 charPosition, float distance,
                                      TrackPiece::Lane lane, bool inFront, bool inBack) const;
    // Of the kinds whose TrackObstacle::Type is set in typeFlags; heights don't count for the distance.
    Ref<TrackObstacle> GetNearestObstacle(const Ref<TrackSegment>& currentSegment, Vector3 charPosition, float distance,
                                          TrackPiece::Lane lane, BitFlags32 typeFlags, float& closestDistance) const
    {
        return GetNearestObstacleInArc(currentSegment, charPosition, {}, 0, distance, lane, typeFlags, closestDistance);
    }
    // At most arcAngle degrees off the direction; a zero direction takes all.
    Ref<TrackObstacle> GetNearestObstacleInArc(const Ref<TrackSegment>& currentSegment, Vector3 charPosition,
                                               Vector3 arcDir, float arcAngle, float distance, TrackPiece::Lane lane,
                                               BitFlags32 typeFlags, float& closestDistance) const;

    // Clears the place where somebody will land, or his lane, of all that is dangerous.
    void BanishPlaceablesAround(const Ref<TrackSegment>& segment, Vector3 position, float distance, bool inFront,
                                bool inBack, TrackPiece::Lane lane = TrackPiece::Lane::Any);
    void HideObjectsWhenLungeing(bool revealing); // false hides what would end a lunge

    void OnCreate() override;

    std::vector<Ref<TrackSection>> m_sections; // the last one takes new segments
    std::vector<Ref<TrackSegment>> m_segments; // oldest first
    int m_trackLength = 0;                     // segments made since the last Clear; the next one's number
    Type m_trackType = Type::Main;
    Asset<Template> m_startDecorator, m_endDecorator; // shown where a fresh track begins, and at its newest end

private:
    Ref<TrackSegment> SpawnSegment(const TemplateSection& section, const TemplateSegment& source);
    void PlaceAtEnd(SceneObject& object, TrackPiece::Lane lane) const; // at the own place while the track is empty
    Routine AddDecorations(Ref<TrackSegment> segment, bool blocking);
    static bool AddDecoration(TrackSegment& previous, TrackSegment& segment, int lane);
    std::array<Ref<TrackSegment>, 3> Around(const Ref<TrackSegment>& segment) const;

    Ref<SceneObject> m_start, m_end; // the decorators' copies
    std::string m_newName;           // kept for its memory
};
ENUM(Track::Type, Main, Rails, Grapnel)

} // namespace Krell
