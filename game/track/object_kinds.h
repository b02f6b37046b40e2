// What the run's side tells the track about its objects. The track knows springs, rings and enemies only through this.
//
//     static const ObjectKindOf<Spring> s_kind({.spawn = &Spring::Spawn, .despawn = &Spring::Despawn});
//
// beside the class. A kind's component stands on an object that also has a TrackObject, both in the templates and in
// the object pool from which Spawn takes the new one. Spawn parents that to the segment and sets what is the kind's
// own; place, lane and movement are then copied from the template's object.
#pragma once
#include "engine/objects/template_builder.h"
#include "game/foundation/template_pool.h"
#include "game/track/template_section.h"
#include "game/track/track_object.h"

namespace Krell {

struct ObjectPlacement {
    zrTemplatePool& pools; // of objects
    TrackSegment& segment; // the new object's parent; on its track, but not yet among the track's segments
    Ref<TrackSection> section;
    bool isMainTrack;

    SceneObject& Parent() const { return segment.Owner(); }
    // An object of that pool below the segment, at its origin. None and an error when there is no such pool.
    Ref<SceneObject> SpawnObject(std::string_view pool) const;
    template<class T> Ref<T> Spawn(std::string_view pool) const
    {
        auto object = SpawnObject(pool);
        return object ? object->Get<T>() : nullptr;
    }
    // With all fields that content sets as they are in the template.
    template<class T> Ref<T> SpawnLike(const T& source, std::string_view pool) const
    {
        auto made = Spawn<T>(pool);
        if (made) TemplateBuilder::CopyFields(source, *made);
        return made;
    }
};

class ObjectKind {
public:
    // Of the first component that has one; none is found on plain objects. `component` is set with it.
    static const ObjectKind* Of(const SceneObject& object, Component** component = nullptr);
    template<class F> static void ForEach(F&& visit) // visit(const ObjectKind&)
    {
        for (auto* kind = s_first; kind; kind = kind->m_next) visit(*kind);
    }

    virtual Component* Spawn(Component& source, const ObjectPlacement& placement) const = 0; // none: nothing shows up
    virtual void Despawn(Component& component) const = 0;
    virtual bool IsHiddenWhileLunging(const Component& component) const = 0;
    virtual bool ActivatedByDistance(Component& component) const = 0; // false: it starts to move at once
    virtual void OnSegmentBuilt(std::vector<Ref<TrackObject>>& objects, TrackSection& section) const = 0;
    virtual void OnSegmentsMoved(TrackSection& section) const = 0;

    const bool isDangerous, liesOnSpline;

protected:
    ObjectKind(const TypeInfo& (*type)(), bool isDangerous, bool liesOnSpline);
    ~ObjectKind() = default;

private:
    const TypeInfo& (*m_type)();
    const ObjectKind* m_next;
    static inline constinit const ObjectKind* s_first = nullptr;
};

// All but spawn may be left out.
template<class T> struct ObjectKindCalls {
    Ref<T> (*spawn)(T& source, const ObjectPlacement& placement) = nullptr; // none: nothing shows up
    void (*despawn)(T&) = nullptr;                                          // before its object goes back to the pool
    bool (*isHiddenWhileLunging)(const T&) = nullptr;
    // The runner has come near. The object starts to move once somebody confirms it, see TrackMovable.
    void (*activatedByDistance)(T&) = nullptr;
    // Once for each new segment: its objects, which may be moved to the section, and the section that it belongs to.
    void (*onSegmentBuilt)(std::vector<Ref<TrackObject>>& objects, TrackSection& section) = nullptr;
    // Segments of the section were placed or moved.
    void (*onSegmentsMoved)(TrackSection& section) = nullptr;
    bool isDangerous = false;  // cleared away from where a runner lands
    bool liesOnSpline = false; // turned along the spline that it is put on
};

template<class T> class ObjectKindOf final : public ObjectKind {
public:
    explicit ObjectKindOf(ObjectKindCalls<T> calls)
        : ObjectKind(&TypeOf<T>, calls.isDangerous, calls.liesOnSpline), m_calls(calls)
    {}
    Component* Spawn(Component& source, const ObjectPlacement& placement) const override
    {
        return m_calls.spawn(static_cast<T&>(source), placement).Get();
    }
    void Despawn(Component& component) const override
    {
        if (m_calls.despawn) m_calls.despawn(static_cast<T&>(component));
    }
    bool IsHiddenWhileLunging(const Component& component) const override
    {
        return m_calls.isHiddenWhileLunging && m_calls.isHiddenWhileLunging(static_cast<const T&>(component));
    }
    bool ActivatedByDistance(Component& component) const override
    {
        if (m_calls.activatedByDistance) m_calls.activatedByDistance(static_cast<T&>(component));
        return m_calls.activatedByDistance != nullptr;
    }
    void OnSegmentBuilt(std::vector<Ref<TrackObject>>& objects, TrackSection& section) const override
    {
        if (m_calls.onSegmentBuilt) m_calls.onSegmentBuilt(objects, section);
    }
    void OnSegmentsMoved(TrackSection& section) const override
    {
        if (m_calls.onSegmentsMoved) m_calls.onSegmentsMoved(section);
    }

private:
    ObjectKindCalls<T> m_calls;
};

// An interface of kinds that take the runner to a side track: the spring to the rails, the power-up of the grapple
// beam.
class SideTrackEntrance {
public:
    virtual std::optional<Track::Type> LeadsTo() const = 0; // none: it stays on its own track
    // For rails: how long they are, the section that they begin with, and where the spring lets go of the runner.
    virtual int NumSegmentsToSpawn() const { return 1; }
    virtual Ref<TemplateSection> SectionToSpawn() const { return nullptr; }
    virtual LightweightTransform GetEndOfSpringBounce() const { return {}; }

protected:
    ~SideTrackEntrance() = default;
};

} // namespace Krell
