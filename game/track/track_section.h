// TrackSection: the segments built from one template section, and the objects that span several of them.
#pragma once
#include "game/track/track_segment.h"

namespace Krell {

class TrackSection : public Component {
    TYPE(TrackSection)
public:
    void OnSpawn() {}
    void OnDespawn(); // its objects go back to their pools; the section's own object is the track's business
    void AddObject(TrackObject& trackObject, bool takeOwnership); // once only; with ownership it hangs on the section
    void OnSegmentsMoved(); // to be called whenever segments were added or the world has moved

    std::vector<Ref<TrackSegment>> m_segments;
    std::vector<Ref<TrackObject>> m_objects;
};

} // namespace Krell
