// Spring: throws the runner to another place of the main track, or up to the rails track that it brings along.
// A directional one can also carry an object to a target.
#pragma once
#include "engine/maths/curve.h"
#include "game/track/object_kinds.h"
#include "game/util/visitor.h"

namespace Krell {

class Spring : public Component, public Visitable, public SideTrackEntrance {
    TYPE(Spring)
public:
    enum class Type { Arcing, Directional };

    static Ref<Spring> Spawn(Spring& source, const ObjectPlacement& placement);
    static void Despawn(Spring& spring);
    // Finds the targets of directional springs among the new objects of their section.
    static void FixUp(std::vector<Ref<TrackObject>>& objects, TrackSection& section);

    std::optional<Track::Type> LeadsTo() const override;
    int NumSegmentsToSpawn() const override { return m_numSegmentsToSpawn; }
    Ref<TemplateSection> SectionToSpawn() const override;
    LightweightTransform GetEndOfSpringBounce() const override; // where the rails track begins

    // Carries it to the target; at the end it gets the message "DirectionalSpringTraversalFinished".
    void BounceObject(SceneObject& object);
    void Reset() { m_directionalBounceTarget = nullptr; } // the runner has touched another one
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

    Type m_type = Type::Directional;
    Track::Type m_targetLevel = Track::Type::Main;
    int m_numSegmentsToSpawn = 1;         // of the rails track
    Asset<Template> m_sectionToSpawn;     // that it begins with; none: any
    Ref<SceneObject> m_directionalTarget; // in the template an object beside it, on the track that object's copy
    Curve m_travelPattern;                // speed there by time, units a second

    void OnFrame() override;

private:
    void DrawDirection() const;
    Ref<SceneObject> m_directionalBounceTarget; // who is being carried
    Vector3 m_directionalBounceDirection;
    float m_directionalBounceTime = 0; // seconds
};
ENUM(Spring::Type, Arcing, Directional)

} // namespace Krell
