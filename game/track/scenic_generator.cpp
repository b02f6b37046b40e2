#include "game/track/scenic_generator.h"
#include "engine/app/random.h"
#include "game/track/reset_to_origin.h"
#include "game/track/track_resources_manager.h"

namespace Krell {

DESCRIBE(ScenicGenerator, SingletonComponent) {}

using Velox::Track::TrackResourcesManager;

void ScenicGenerator::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() != this) return;
    m_zoneLoaded = TrackResourcesManager::OnZoneLoaded([this](auto&) { GenerateCurrentSegments(true, true); });
}

// --- placing ---------------------------------------------------------------------------------------------------------

ScenicSegment::Type ScenicGenerator::TypeFor(const TrackSegment& segment, const TemplateSection& section)
{
    if (segment.SegmentNumber == 0) return ScenicSegment::Type::Start;
    auto fork = section.ContainsJuntion();
    return !fork                                    ? ScenicSegment::Type::Straight
           : *fork == TrackSegment::Type::ForkRight ? ScenicSegment::Type::TurnRight
           : *fork == TrackSegment::Type::ForkLeft  ? ScenicSegment::Type::TurnLeft
                                                    : ScenicSegment::Type::Fork;
}

Routine ScenicGenerator::TryBuildScenic(Ref<TrackSegment> segment, Ref<TemplateSection> section, int numSegmentsVisible,
                                        bool blocking)
{
    if (segment->SegmentNumber < m_nextScenicNeededSegmentNumber) co_return;
    auto type = TypeFor(*segment, *section);
    auto removed = MakeRoom(numSegmentsVisible + ScenicSegment::NumSegmentsStartScenicCovers);
    auto piece = removed && removed->m_type == type ? std::exchange(removed, nullptr) : GetNextScenicSegment(type);
    if (piece) {
        piece->Owner().SetPositionAndRotation(segment->Owner().Position(), segment->Owner().Rotation());
        m_scenicTrack.push_back(piece);
        piece->Owner().SetActive(true);
        m_nextScenicNeededSegmentNumber = segment->SegmentNumber + (type == ScenicSegment::Type::Start
                                                                        ? ScenicSegment::NumSegmentsStartScenicCovers
                                                                        : ScenicSegment::NumSegmentsForkScenicCovers);
    }
    if (!removed) co_return;
    if (!blocking) co_await StepOrFrozenFrame();
    DespawnScenic(removed);
}

Ref<ScenicSegment> ScenicGenerator::MakeRoom(int limit)
{
    std::erase(m_scenicTrack, nullptr);
    int total = 0;
    for (auto& piece : m_scenicTrack) total += piece->NumSegmentsCovered();
    Ref<ScenicSegment> first;
    while (total > limit) {
        auto oldest = m_scenicTrack.front();
        m_scenicTrack.erase(m_scenicTrack.begin());
        total -= oldest->NumSegmentsCovered();
        if (first)
            DespawnScenic(oldest);
        else
            first = oldest;
    }
    return first;
}

void ScenicGenerator::DespawnAll()
{
    for (auto& piece : m_scenicTrack) DespawnScenic(piece);
    m_scenicTrack.clear();
    m_nextScenicNeededSegmentNumber = 0;
}

void ScenicGenerator::DespawnScenic(const Ref<ScenicSegment>& piece)
{
    if (!piece) return; // gone with its zone
    piece->DeactivateScenic();
    TrackResourcesManager::TrackPools()->Despawn(&piece->Owner());
}

void ScenicGenerator::MoveBy(const Matrix4& reset)
{
    for (auto& piece : m_scenicTrack)
        if (piece) Krell::MoveBy(reset, piece->Owner());
}

void ScenicGenerator::Unload()
{
    m_scenicTrack.clear();
    for (auto& templates : m_currentZoneAvailableSegments) templates.clear();
}

// --- choice ----------------------------------------------------------------------------------------------------------

void ScenicGenerator::GenerateCurrentSegments(bool changedZone, bool changeAll, std::optional<ScenicSegment::Type> type)
{
    constexpr size_t kStraight = size_t(ScenicSegment::Type::Straight);
    if (changedZone) {
        for (auto& templates : m_currentZoneAvailableSegments) templates.clear();
        for (auto& source : TrackResourcesManager::Instance()->ZoneScenicPieces())
            if (auto scenic = source ? source->Get<ScenicSegment>() : nullptr)
                m_currentZoneAvailableSegments[size_t(scenic->m_type)].push_back(source);
        for (size_t i = 0; i < ScenicSegment::kTypes; ++i)
            if (m_currentZoneAvailableSegments[i].empty())
                Log::Error("The zone " + TrackResourcesManager::Instance()->CurrentZoneID() + " has no scenery \"" +
                           std::string(NameOf(ScenicSegment::Type(i))) + "\"; straight pieces take its place");
    }
    auto& straight = m_currentZoneAvailableSegments[kStraight];
    size_t used = m_currentSegmentIndex[kStraight];
    auto last = !changedZone && used > 0 && used <= straight.size() ? straight[used - 1] : nullptr;
    for (size_t i = 0; i < ScenicSegment::kTypes; ++i) {
        if (!changedZone && !changeAll && (!type || size_t(*type) != i)) continue;
        Random::Shuffle(m_currentZoneAvailableSegments[i]);
        m_currentSegmentIndex[i] = 0;
    }
    // The one that was just used doesn't follow itself.
    if (m_currentSegmentIndex[kStraight] == 0 && last && straight.front() == last)
        std::rotate(straight.begin(), straight.begin() + 1, straight.end());
}

Ref<ScenicSegment> ScenicGenerator::GetNextScenicSegment(ScenicSegment::Type type)
{
    auto& templates = m_currentZoneAvailableSegments[size_t(type)];
    if (templates.empty())
        return type == ScenicSegment::Type::Straight ? nullptr : GetNextScenicSegment(ScenicSegment::Type::Straight);
    size_t& next = m_currentSegmentIndex[size_t(type)];
    if (next >= templates.size()) GenerateCurrentSegments(false, false, type);
    auto object = TrackResourcesManager::Spawn(templates[next++]->Root());
    auto piece = object ? object->Get<ScenicSegment>() : nullptr;
    if (piece) piece->ActivateScenic();
    return piece;
}

} // namespace Krell
