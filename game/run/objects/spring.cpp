#include "game/run/objects/spring.h"
#include "game/track/tracks_manager.h"

namespace Krell {

DESCRIBE(Spring, Component)
{
    MEMBERS(m_type, m_targetLevel, m_numSegmentsToSpawn, m_sectionToSpawn, m_directionalTarget)
}

static Session<std::vector<Ref<Spring>>> s_springList;

static bool IsHiddenWhileLunging(const Spring& spring) { return spring.m_targetLevel != Track::Type::Main; }
static const ObjectKindOf<Spring> s_kind({.spawn = &Spring::Spawn,
                                          .despawn = &Spring::Despawn,
                                          .isHiddenWhileLunging = &IsHiddenWhileLunging,
                                          .onSegmentBuilt = &Spring::FixUp});

Ref<Spring> Spring::Spawn(Spring& source, const ObjectPlacement& placement)
{
    auto spring = placement.SpawnLike(source, "Spring");
    if (!spring) return nullptr;
    if (auto object = spring->Get<TrackObject>()) object->OnSpawned(source.Owner(), placement.section);
    s_springList->push_back(spring);
    return spring;
}

void Spring::Despawn(Spring& spring) { std::erase(*s_springList, &spring); }

void Spring::FixUp(std::vector<Ref<TrackObject>>& objects, TrackSection& section)
{
    for (auto& spring : *s_springList) {
        auto own = spring ? spring->Get<TrackObject>() : nullptr;
        if (!own || own->FixedUp || spring->m_type != Type::Directional || own->Section != &section) continue;
        for (auto& object : objects)
            if (object && object->Source && object->Source == spring->m_directionalTarget) {
                spring->m_directionalTarget = &object->Owner();
                own->FixedUp = true;
                break;
            }
    }
}

std::optional<Track::Type> Spring::LeadsTo() const
{
    return m_type == Type::Arcing ? std::optional(m_targetLevel) : std::nullopt;
}

Ref<TemplateSection> Spring::SectionToSpawn() const
{
    return m_sectionToSpawn ? m_sectionToSpawn->Get<TemplateSection>() : nullptr;
}

LightweightTransform Spring::GetEndOfSpringBounce() const
{
    auto manager = TracksManager::Instance();
    Vector3 way = manager ? manager->GetRelativePointToSpawnRails() : Vector3();
    return {{0, way.y, Owner().Position().z + way.z}, Owner().Rotation()};
}

} // namespace Krell
