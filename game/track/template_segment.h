// TemplateSegment: a designer's plan of one segment: what lies on each lane, and what stands on it.
//
// Pieces, obstacles and objects are children of the template's object and keep their place relative to it. Pieces and
// obstacles name a kind, for which the zone has its own looks; objects are what they are.
#pragma once
#include "game/track/track_segment.h"

namespace Krell {

class TemplateSegment : public Component {
    TYPE(TemplateSegment)
public:
    bool IsFork() const { return TrackSegment::IsFork(m_type); }
    Ref<TrackPiece> GetPiece(TrackPiece::Lane lane) const { return m_pieces.at(size_t(lane)); }

    TrackSegment::Type m_type = TrackSegment::Type::Normal;
    bool m_suppressScoring = false;          // the distance run on it doesn't count
    std::array<Ref<TrackPiece>, 3> m_pieces; // by lane; none: nothing to run on
    // Where the lanes without a piece end, relative to the segment.
    std::array<Vector3, 3> m_endPositions;
    std::array<Quaternion, 3> m_endRotations;
    std::vector<Ref<SceneObject>> m_obstacles; // each with a TrackObstacle
    std::vector<Ref<SceneObject>> m_objects;   // each with a TrackObject and the component of its kind
    std::array<bool, 3> m_goingToTunnels{};    // lanes that lead into a tunnel
};

} // namespace Krell
