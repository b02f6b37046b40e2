// EventSegments: how well a global event's players do. Each segment holds the best players, so many percent of all; the
// best segment comes first.
#pragma once
#include "game/namespaces.h"
#include <cstdint>
#include <string>
#include <vector>

namespace VJVazTypes {
struct EventSegmentEntry;
}

namespace Krell {

class QXPropertyList;

class EventSegments {
public:
    int GetNumEntries() const { return int(m_segments.size()); }
    bool IsEmpty() const { return m_segments.empty(); }
    int64_t GetMinScore(int index) const;
    float GetPercentage(int index) const;
    int CalcSegment(int64_t score) const;      // the number of segments: below them all
    float CalcPercentage(int64_t score) const; // of all players that are as good; between two segments in proportion

    static EventSegments CreateFromServerData(const std::vector<VJVazTypes::EventSegmentEntry>& from);
    static void OnPropertyStoreSave(const EventSegments& segments, QXPropertyList& list, const std::string& prefix);
    static EventSegments OnPropertyStoreLoad(const QXPropertyList& list, const std::string& prefix);

private:
    struct Segment {
        float percentage = 0;
        int64_t minScore = 0;
    };
    std::vector<Segment> m_segments;
};

} // namespace Krell
