// ContactWorld: the engine's side of colliders and bodies. Runs the physics phases of the frame.
#pragma once
#include "engine/physics/body.h"
#include "engine/physics/physics.h"

namespace engine {

class ContactWorld {
public:
    static ContactWorld& Get();
    void Add(Collider& collider);
    void Remove(Collider& collider);
    void Add(Body& body);
    void Remove(Body& body);

    void BeginStep();
    void MoveBodies();
    void TellContacts();
    void ShowBodies();
    size_t CastRay(const Ray& ray, std::span<RayHit> hits, float length, uint32_t layers);

private:
    // One of each for every collider, in order of switching on, which is the order of everything that is told. Apart,
    // because the search runs over the first two in each step.
    struct Watch {
        uint32_t slot, moves = 0; // of the object, see SceneObject::MoveCount
        const Vector3* centre;
        const float* own; // the numbers of the collider's class: one, two or three
        int second, third;
        Vector3 seenCentre, seenOwn;
        Vector3 Own() const { return {own[0], own[second], own[third]}; }
    };
    struct Bounds { // upright, around the shape
        Vector3 min{1, 1, 1}, max{-1, -1, -1};
    };
    struct Entry {
        Collider* collider; // none: has left
        SceneObject* owner;
        uint64_t number;
        bool listens = false;
        Body* body = nullptr;
        Shape shape;
    };
    struct Contact { // one that listens, and what it has met
        uint64_t listener, other;
        auto operator<=>(const Contact&) const = default;
    };
    struct Event {
        Contact contact;
        Collider *listener, *other;
        bool begins;
    };
    void FindBodiesBelow(const SceneObject& object);
    void Settle(); // drops who has left, computes the shapes that have changed
    void FindListeners();
    void FindContacts();
    void CompareContacts();
    Entry* Find(uint64_t number);
    void Deliver(const Event& event);

    std::vector<Watch> m_watches;
    std::vector<Bounds> m_bounds;
    std::vector<Entry> m_entries;
    std::vector<Body*> m_bodies;
    std::vector<SceneObject*> m_listeners, m_listenersBefore;
    std::vector<Contact> m_contacts, m_before;
    std::vector<Event> m_events;
    std::vector<Ref<Component>> m_told;
    uint64_t m_number = 0;
    bool m_hasLeavers = false, m_hasNew = false;
};

} // namespace engine
