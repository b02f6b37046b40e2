// TrackObject: stands beside the component of its kind (a spring, an enemy, a ring streak) and ties it to the track.
// What the kinds have to do is told in object_kinds.h.
#pragma once
#include "game/track/track_placeable.h"

namespace Krell {

class ObjectKind;
class TrackSection;

class TrackObject : public TrackPlaceable {
    TYPE(TrackObject)
public:
    void OnSpawned(SceneObject& source, Ref<TrackSection> section); // for kinds that must find each other in a section
    void Despawn() override;

    Ref<SceneObject> Source; // the template's object that it was made from
    Ref<TrackSection> Section;
    bool FixedUp = false; // what it refers to has been found among its section's objects

    void OnCreate() override;
    const ObjectKind* Kind() const { return m_kind; } // none when no component on the object has one
    Ref<Component> KindComponent() const { return m_kindComponent; }

protected:
    bool LiesOnSpline() const override;

private:
    const ObjectKind* m_kind = nullptr;
    Ref<Component> m_kindComponent;
};

} // namespace Krell
