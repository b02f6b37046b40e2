#include "game/run/objects/ring_streak.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/objects/ring_render.h"
#include "game/runner/team/current_runner.h"
#include "game/runner/team/team.h"
#include "game/track/track_section.h"
#include "game/views/flow_view.h"

namespace Krell {

DESCRIBE(LightWeightRingStreak, Component)
{
    MEMBERS(m_ringPoints, m_endPointOffset, m_ownerSpring, m_isGrapnelStreak, m_beamStartAngle, m_beamEndAngle)
    PRIVATE_MEMBERS(Event_ResetToOrigin)
    ORDER(20) // behind the runners and magnets
}

static const ObjectKindOf<LightWeightRingStreak>
    s_streakKind({.spawn = &LightWeightRingStreak::Spawn,
            .despawn = &LightWeightRingStreak::Despawn,
            .onSegmentBuilt = &LightWeightRingStreak::FixUp,
            .onSegmentsMoved = &LightWeightRingStreak::UpdateRingPositions});

static Session<std::vector<Ref<LightWeightRingStreak>>> s_streakList; // those on a track

// --- life ------------------------------------------------------------------------------------------------------------

void LightWeightRingStreak::OnCreate()
{
    constexpr size_t kMost = 24; // a pooled one carries longer and longer rows otherwise
    m_ringPoints.reserve(kMost);
    QXEventDispatch::RegisterInterest("ResetToOrigin", this);
}
void LightWeightRingStreak::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    std::erase(*s_streakList, this);
}

Ref<LightWeightRingStreak> LightWeightRingStreak::Spawn(LightWeightRingStreak& source, const ObjectPlacement& placement)
{
    auto streak = placement.SpawnLike(source, "Ring Streak");
    if (!streak) return nullptr;
    for (auto& ring : streak->m_ringPoints) {
        ring.Active = true;
        ring.m_magnetized = false;
    }
    streak->m_ringsActive = !streak->m_ringPoints.empty();
    streak->m_isLaidOut = false;
    if (auto object = streak->Get<TrackObject>()) object->OnSpawned(source.Owner(), placement.section);
    s_streakList->push_back(streak);
    return streak;
}

int LightWeightRingStreak::GetNumOfActiveRings() const
{
    return int(std::ranges::count_if(m_ringPoints, &Ring::Active));
}

void LightWeightRingStreak::Despawn(LightWeightRingStreak& streak)
{
    auto stats = PlayerStats::Instance();
    if (stats) stats->IncreaseStatBy(GenericPlayerStat::RingsMissedAprox, streak.GetNumOfActiveRings());
    std::erase(*s_streakList, &streak);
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

// Their section has been moved and has laid them out again; only those on their way to the runner came from elsewhere.
void LightWeightRingStreak::Event_ResetToOrigin(Matrix4 reset)
{
    for (auto& ring : m_ringPoints) ring.m_originalPosition = reset.MultiplyPoint(ring.m_originalPosition);
}

void LightWeightRingStreak::OnFrame()
{
    auto runner = CurrentRunner();
    if (!m_ringsActive || !runner || !FlowView::Current().IsRunInProgress()) return;
    float reach = Velox::Rings::Settings::Get().StreakCullDistance();
    Vector3 place = runner->CurrentPosition(), before = runner->PreviousPosition();
    auto isNear = [&](Vector3 position) { return (position - place).SquaredLength() <= reach * reach; };
    if (!isNear(Owner().Position())) return;
    if (!m_isLaidOut) SetRingPositions();
    if (!m_isLaidOut) return;
    m_ringsActive = false;
    for (auto& ring : m_ringPoints) {
        if (!ring.Active) continue;
        m_ringsActive = true;
        if (ring.m_magnetized) ring.MoveToRunner(place, Time::Delta());
        if (isNear(ring.m_position) && !ring.CheckCollection(before, place)) Velox::Rings::Render::AddRing(ring);
    }
}

// --- magnets ---------------------------------------------------------------------------------------------------------

bool LightWeightRingStreak::IsRingTypeAttracted(Ring::Type type, Magnetizer::MagneticObject attracted)
{
    return attracted == Magnetizer::MagneticObject::All || type == Ring::Type::Gold;
}

template<class F> static void Magnetize(Vector3 runner, float distance, float seconds, F&& isAttracted)
{
    for (auto& streak : *s_streakList)
        for (auto& ring : streak->m_ringPoints)
            if (ring.Active && !ring.m_magnetized && (ring.m_position - runner).SquaredLength() < distance * distance &&
                isAttracted(ring))
                ring.Magnetize(seconds);
}

void LightWeightRingStreak::MagnetizeRingsAtDistanceFromCharacter(Vector3 runner, float distance, float seconds,
                                                                  Magnetizer::MagneticObject attracted)
{
    Magnetize(runner, distance, seconds,
              [&](const Ring& ring) { return IsRingTypeAttracted(ring.RingType(), attracted); });
}

void LightWeightRingStreak::MagnetizeRingsAheadAndBehindAtDistanceFromCharacter(Magnetizer::MagneticObject attracted,
                                                                                Vector3 runner, float distance,
                                                                                float seconds, Vector3 forward,
                                                                                float width)
{
    Vector3 side = Cross(forward, {0, 1, 0}).Normalised();
    Magnetize(runner, distance, seconds, [&](const Ring& ring) {
        return std::abs(Dot(side, runner - ring.m_position)) <= width &&
               IsRingTypeAttracted(ring.RingType(), attracted);
    });
}

} // namespace Krell
