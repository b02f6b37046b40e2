// Component: what gives a scene object its behaviour. The engine calls its hooks; one that a class doesn't override
// costs nothing.
//
// OnCreate    once, when the object is first active in its hierarchy, even when the component is disabled
// OnEnable    each time "enabled and active" becomes true; OnDisable when it ends
// OnStart     once, before the first of the hooks below, in the next start pass while enabled and active
// OnInput     each frame, before its steps: what the player has just done
// OnStep      each physics step            OnFrame       each frame
// OnAfterFrame after all OnFrame, routines and animation       OnGui   immediate-mode GUI, each frame
// OnDestroy   once, if OnCreate ran, with everything in the tree still reachable
//
// A tree comes alive as a whole: OnCreate of all components, parent first, in authored order; then OnEnable in the same
// order. An exception ends only that call; a component whose OnCreate failed is left disabled.
#pragma once
#include "engine/objects/scene_object.h"

namespace engine {

class Collider;
struct PointerEvent;

enum Hook : uint32_t {
    HookStart = 1 << 0,
    HookStep = 1 << 1,
    HookFrame = 1 << 2,
    HookAfterFrame = 1 << 3,
    HookGui = 1 << 4,
    HookContact = 1 << 5, // OnContactBegin or OnContactEnd
    HookPointer = 1 << 6, // OnPointerDown
    HookRect = 1 << 7,
    HookAnimated = 1 << 8,
    HookDrag = 1 << 9, // OnDragBegin, OnDrag or OnDragEnd
    HookInput = 1 << 10,
};

class Component : public Object {
    TYPE(Component)
public:
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnInput() {}
    virtual void OnStep() {}
    virtual void OnFrame() {}
    virtual void OnAfterFrame() {}
    virtual void OnGui() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

    virtual void OnPause(bool) {}
    virtual void OnFocus(bool) {}
    virtual void OnQuit() {}

    virtual void OnContactBegin(Collider&) {} // from the colliders of the own object only
    virtual void OnContactEnd(Collider&) {}

    virtual void OnPointerDown(PointerEvent&) {}
    virtual void OnDragBegin(PointerEvent&) {}
    virtual void OnDrag(PointerEvent&) {}
    virtual void OnDragEnd(PointerEvent&) {}
    virtual void OnRectChanged() {}   // the own rectangle has another size; told in the layout phase, first after OnStart
    virtual void OnAnimated() {}    // an animation has written values on this object

    SceneObject& Owner() const { return *m_owner; }
    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return m_live; } // between OnEnable and OnDisable
    bool WasCreated() const { return m_created; }
    bool WasStarted() const { return m_started; }
    bool Overrides(Hook hook) const { return m_hooks & hook; } // known once it was created

    // Shorthand for the own object.
    template<class T> Ref<T> Get() const { return m_owner->Get<T>(); }
    template<class T> Ref<T> GetBelow(bool inactiveToo = false) const { return m_owner->GetBelow<T>(inactiveToo); }
    template<class T> Ref<T> GetAbove() const { return m_owner->GetAbove<T>(); }

protected:
    bool CanHostRoutines() const override;

private:
    friend class SceneObject;
    friend class World;
    friend class TemplateBuilder; // sets fields before the component is alive

    SceneObject* m_owner = nullptr;
    uint64_t m_number = 0;   // order of creation
    uint32_t m_hooks = 0;    // of the type
    bool m_enabled = true;   // as authored or set
    bool m_created = false;  // OnCreate has run
    bool m_live = false;     // OnEnable has run, OnDisable not yet
    bool m_started = false;  // OnStart has run
    bool m_listed = false;   // in the lists of the passes
    bool m_doomed = false;   // marked for destruction
};

template<class T> T& SceneObject::Add() { return static_cast<T&>(Add(TypeOf<T>())); }

} // namespace engine
