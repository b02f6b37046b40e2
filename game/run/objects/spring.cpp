#include "game/run/objects/spring.h"
#include "engine/render/frame_picture.h"
#include "game/foundation/game_clock.h"
#include "game/track/tracks_manager.h"

namespace Krell {

DESCRIBE(Spring, Component)
{
    MEMBERS(m_type, m_targetLevel, m_numSegmentsToSpawn, m_sectionToSpawn, m_directionalTarget, m_travelPattern)
}

static Session<std::vector<Ref<Spring>>> s_springList;

static bool IsHiddenWhileLunging(const Spring& spring) { return spring.m_targetLevel != Track::Type::Main; }
static const ObjectKindOf<Spring> s_springKind({.spawn = &Spring::Spawn,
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

void Spring::Despawn(Spring& spring)
{
    spring.Reset();
    std::erase(*s_springList, &spring);
}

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

// --- carrying somebody -----------------------------------------------------------------------------------------------

void Spring::BounceObject(SceneObject& object)
{
    if (m_type != Type::Directional || !m_directionalTarget) return;
    m_directionalBounceTime = 0;
    m_directionalBounceTarget = &object;
    m_directionalBounceDirection = (m_directionalTarget->Position() - object.Position()).Normalised();
}

void Spring::OnFrame()
{
    DrawDirection();
    if (!m_directionalBounceTarget || !m_directionalTarget) return;
    m_directionalBounceTime += TimeDelta::Independent();
    Vector3 place = m_directionalBounceTarget->Position(), target = m_directionalTarget->Position();
    Vector3 next =
        place + m_directionalBounceDirection * m_travelPattern.Evaluate(m_directionalBounceTime) * TimeDelta::Delta();
    if ((target - next).SquaredLength() < (target - place).SquaredLength())
        return m_directionalBounceTarget->SetPosition(next);
    Send(*std::exchange(m_directionalBounceTarget, nullptr), "DirectionalSpringTraversalFinished");
}

void Spring::DrawDirection() const
{
    auto own = Get<TrackObject>();
    if (m_type == Type::Directional && m_directionalTarget && own && own->FixedUp)
        Drawing::AddLine(Owner().Position(), m_directionalTarget->Position(), {1, 1, 1, 1});
}

// --- what the track asks ---------------------------------------------------------------------------------------------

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
