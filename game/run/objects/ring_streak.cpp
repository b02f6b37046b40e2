#include "game/run/objects/ring_streak.h"
#include "engine/app/time.h"
#include "game/profile/progression/player_stats.h"
#include "game/track/track_section.h"

namespace Krell {

DESCRIBE(LightWeightRingStreak, Component)
{
    MEMBERS(m_ringPoints, m_endPointOffset, m_ownerSpring, m_isGrapnelStreak, m_beamStartAngle, m_beamEndAngle)
}
DESCRIBE(RingDrawing, Renderer) { MEMBERS(m_ring) }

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

void RingDrawing::AddTo(FramePicture& frame)
{
    auto streak = Get<LightWeightRingStreak>();
    if (!streak || !m_ring) return;
    constexpr float kTurn = 160, kTurnFromOneToNext = 12; // degrees, the first one a second
    float angle = float(std::fmod(Time::Elapsed() * kTurn, 360));
    for (auto& ring : streak->m_ringPoints) {
        angle += kTurnFromOneToNext;
        if (!ring.m_active) continue;
        auto place = Matrix4::TRS(ring.m_position, Owner().Rotation() * Quaternion::Euler(0, angle, 0), {1, 1, 1});
        frame.meshes.push_back({m_ring.Get(), MaterialOrPlain(), place, Colour(),
                                Owner().Layer(), order, nullptr, true});
    }
}

} // namespace Krell
