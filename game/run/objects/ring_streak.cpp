#include "game/run/objects/ring_streak.h"
#include "game/profile/progression/player_stats.h"
#include "game/track/track_section.h"

namespace Krell {

DESCRIBE(LightWeightRingStreak, Component)
{
    MEMBERS(m_ringPoints, m_endPointOffset, m_ownerSpring, m_isGrapnelStreak, m_beamStartAngle, m_beamEndAngle)
}

static const ObjectKindOf<LightWeightRingStreak>
    s_kind({.spawn = &LightWeightRingStreak::Spawn,
            .despawn = &LightWeightRingStreak::Despawn,
            .onSegmentBuilt = &LightWeightRingStreak::FixUp,
            .onSegmentsMoved = &LightWeightRingStreak::UpdateRingPositions});

Ref<LightWeightRingStreak> LightWeightRingStreak::Spawn(LightWeightRingStreak& source, const ObjectPlacement& placement)
{
    auto streak = placement.SpawnLike(source, "Ring Streak");
    if (!streak) return nullptr;
    if (auto object = streak->Get<TrackObject>()) object->OnSpawned(source.Owner(), placement.section);
    return streak;
}

int LightWeightRingStreak::GetNumOfActiveRings() const
{
    return int(std::ranges::count_if(m_ringPoints, &Ring::m_active));
}

void LightWeightRingStreak::Despawn(LightWeightRingStreak& streak)
{
    auto stats = PlayerStats::Instance();
    if (stats) stats->IncreaseStatBy(GenericPlayerStat::RingsMissedAprox, streak.GetNumOfActiveRings());
}

void LightWeightRingStreak::FixUp(std::vector<Ref<TrackObject>>& objects, TrackSection& section)
{
    std::erase_if(objects, [&](auto& object) {
        if (!object || !object->template Get<LightWeightRingStreak>()) return false;
        section.AddObject(*object, true);
        return true;
    });
}

void LightWeightRingStreak::UpdateRingPositions(TrackSection& section)
{
    for (auto& object : section.m_objects)
        if (auto streak = object ? object->Get<LightWeightRingStreak>() : nullptr) streak->SetRingPositions();
}

void LightWeightRingStreak::SetRingPositions()
{
    constexpr float kAboveTrack = 0.4f;
    for (auto& ring : m_ringPoints) ring.m_position = Owner().PointToWorld(ring.m_offset) + ring.m_up * kAboveTrack;
}

} // namespace Krell
