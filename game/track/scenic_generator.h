// ScenicGenerator: the large pieces of scenery beside the main track. Each covers several segments; the next one is set
// up when the track has grown beyond the last.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/track/scenic_segment.h"
#include "game/track/template_section.h"

namespace Krell {

class ScenicGenerator : public SceneSingleton<ScenicGenerator> {
    TYPE(ScenicGenerator)
public:
    // --- placing
    // For a new last segment of the main track, which is filled so many segments ahead. Nothing when there still is
    // scenery for it.
    Routine TryBuildScenic(Ref<TrackSegment> segment, Ref<TemplateSection> section, int numSegmentsVisible, bool blocking);
    void DespawnAll();                 // the next segment gets new scenery
    void MoveBy(const Matrix4& reset); // when the world moves back to its origin
    const std::vector<Ref<ScenicSegment>>& Placed() const { return m_scenicTrack; } // oldest first

    // --- choice: each template of a kind once, by chance, before any comes again
    Ref<ScenicSegment> GetNextScenicSegment(ScenicSegment::Type type); // of another kind when there is none
    void GenerateCurrentSegments(bool changedZone, bool changeAll, std::optional<ScenicSegment::Type> type = {});
    void DespawnScenic(const Ref<ScenicSegment>& piece);
    void Unload(); // before the zone's pools go, and what is placed with them

    void OnCreate() override;

private:
    static ScenicSegment::Type TypeFor(const TrackSegment& segment, const TemplateSection& section);
    Ref<ScenicSegment> MakeRoom(int limit); // what was taken away first; it still stands

    std::vector<Ref<ScenicSegment>> m_scenicTrack;
    int m_nextScenicNeededSegmentNumber = 0;
    std::array<std::vector<Asset<Template>>, ScenicSegment::kTypes> m_currentZoneAvailableSegments;
    std::array<size_t, ScenicSegment::kTypes> m_currentSegmentIndex{};
    Connection m_zoneLoaded;
};

} // namespace Krell
