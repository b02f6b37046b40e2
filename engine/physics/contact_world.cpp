#include "engine/physics/contact_world.h"
#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "engine/app/time.h"
#include "engine/objects/world.h"

namespace engine {

static Session<ContactWorld> s_world;
ContactWorld& ContactWorld::Get() { return *s_world; }

// --- who takes part --------------------------------------------------------------------------------------------------

void ContactWorld::Add(Collider& collider)
{
    collider.m_number = ++m_number;
    int last = int(collider.m_own.size()) - 1;
    m_watches.push_back({.slot = collider.Owner().ObjectSlot(),
                         .moves = collider.Owner().MoveCount() - 1, // whatever it is: the shape is not known yet
                         .centre = &collider.centre,
                         .own = collider.m_own.data(),
                         .second = std::min(1, last),
                         .third = last});
    m_bounds.emplace_back();
    m_entries.push_back({&collider, &collider.Owner(), collider.m_number});
    m_hasNew = true;
}

void ContactWorld::Remove(Collider& collider)
{
    if (Entry* entry = Find(collider.m_number)) entry->collider = nullptr;
    collider.m_number = 0;
    m_hasLeavers = true;
}

void ContactWorld::Add(Body& body)
{
    m_bodies.push_back(&body);
    FindBodiesBelow(body.Owner());
}
void ContactWorld::Remove(Body& body)
{
    std::erase(m_bodies, &body);
    FindBodiesBelow(body.Owner());
}
// Colliders look for their body when their shape is computed.
void ContactWorld::FindBodiesBelow(const SceneObject& object)
{
    for (size_t i = 0; i < m_entries.size(); ++i)
        if (m_entries[i].collider && m_entries[i].owner->IsBelow(object)) --m_watches[i].moves;
}

ContactWorld::Entry* ContactWorld::Find(uint64_t number)
{
    auto entry = std::ranges::lower_bound(m_entries, number, {}, &Entry::number);
    return entry != m_entries.end() && entry->number == number && entry->collider ? &*entry : nullptr;
}

void ContactWorld::Settle()
{
    if (m_hasLeavers) {
        size_t kept = 0;
        for (size_t i = 0; i < m_entries.size(); ++i) {
            if (!m_entries[i].collider) continue;
            m_watches[kept] = m_watches[i];
            m_bounds[kept] = m_bounds[i];
            m_entries[kept++] = m_entries[i];
        }
        m_watches.resize(kept);
        m_bounds.resize(kept);
        m_entries.erase(m_entries.begin() + kept, m_entries.end());
        m_hasLeavers = false;
    }
    for (size_t i = 0; i < m_watches.size(); ++i) {
        Watch& watch = m_watches[i];
        // One sum instead of six comparisons: with some hundred colliders this line is most of a step's cost.
        float change =
            (*watch.centre - watch.seenCentre).SquaredLength() + (watch.Own() - watch.seenOwn).SquaredLength();
        if (watch.moves == detail::g_moves[watch.slot] && change == 0) continue;
        Entry& entry = m_entries[i];
        entry.shape = entry.collider->WorldShape();
        entry.body = entry.collider->GetBody().Get();
        Vector3 reach = entry.shape.Reach();
        m_bounds[i] = {entry.shape.centre - reach, entry.shape.centre + reach};
        watch.moves = detail::g_moves[watch.slot]; // read after the placement: the next move counts again
        watch.seenCentre = *watch.centre;
        watch.seenOwn = watch.Own();
    }
}

// --- bodies ----------------------------------------------------------------------------------------------------------

void ContactWorld::BeginStep()
{
    for (Body* body : m_bodies) body->BeginStep();
}
void ContactWorld::MoveBodies()
{
    for (Body* body : m_bodies) body->EndStep();
}
void ContactWorld::ShowBodies()
{
    for (Body* body : m_bodies) body->ShowBetween(Time::StepShare());
}

// --- contacts --------------------------------------------------------------------------------------------------------

// An object listens from the start of a component with one of the hooks on. When that is disabled later its contacts go
// on, unheard, so that enabling it again begins nothing.
void ContactWorld::FindListeners()
{
    m_listenersBefore.swap(m_listeners);
    m_listeners.clear();
    World::Get().ForEach(HookContact, "contacts",
                         [this](Component& component) { m_listeners.push_back(&component.Owner()); });
    if (!m_hasNew && m_listeners == m_listenersBefore) return;
    m_hasNew = false;
    for (Entry& entry : m_entries)
        entry.listens = entry.listens || std::ranges::find(m_listeners, entry.owner) != m_listeners.end();
}

void ContactWorld::FindContacts()
{
    m_before.swap(m_contacts);
    m_contacts.clear();
    for (size_t i = 0; i < m_entries.size(); ++i) {
        const Entry& listener = m_entries[i];
        if (!listener.listens) continue;
        const Bounds mine = m_bounds[i];
        for (size_t j = 0; j < m_bounds.size(); ++j) {
            const Bounds& other = m_bounds[j];
            if (other.min.z > mine.max.z || other.max.z < mine.min.z || other.min.x > mine.max.x ||
                other.max.x < mine.min.x || other.min.y > mine.max.y || other.max.y < mine.min.y)
                continue;
            const Entry& met = m_entries[j];
            if (met.owner == listener.owner || (met.body && met.body == listener.body)) continue;
            if (Overlap(listener.shape, met.shape)) m_contacts.push_back({listener.number, met.number});
        }
    }
}

// Both lists are sorted, since the entries are.
void ContactWorld::CompareContacts()
{
    m_events.clear();
    auto note = [this](const Contact& contact, bool begins) {
        Entry *listener = Find(contact.listener), *other = Find(contact.other);
        if (listener && other) m_events.push_back({contact, listener->collider, other->collider, begins});
    };
    auto old = m_before.begin();
    for (auto& contact : m_contacts) {
        while (old != m_before.end() && *old < contact) ++old;
        if (old == m_before.end() || *old != contact) note(contact, true);
    }
    size_t begun = m_events.size();
    auto now = m_contacts.begin();
    for (auto& contact : m_before) {
        while (now != m_contacts.end() && *now < contact) ++now;
        if (now == m_contacts.end() || *now != contact) note(contact, false);
    }
    std::rotate(m_events.begin(), m_events.begin() + begun, m_events.end()); // ends first
}

// What earlier handlers of this step have switched off, even for a moment, is not told any more. Destroyed colliders
// keep their memory to the end of the frame.
void ContactWorld::Deliver(const Event& event)
{
    auto holds = [&] {
        return event.listener->m_number == event.contact.listener && event.other->m_number == event.contact.other;
    };
    if (!holds()) return;
    m_told.clear();
    for (auto& component : event.listener->Owner().Components())
        if (component->WasStarted() && component->Overrides(HookContact)) m_told.push_back(component.get());
    for (auto& component : m_told) {
        if (!holds()) return;
        if (!component || !component->IsActiveAndEnabled()) continue;
        Guard(component->GetType().Name(), [&] {
            if (event.begins)
                component->OnContactBegin(*event.other);
            else
                component->OnContactEnd(*event.other);
        });
    }
}

void ContactWorld::TellContacts()
{
    FindListeners();
    Settle();
    FindContacts();
    CompareContacts();
    for (size_t i = 0; i < m_events.size(); ++i) Deliver(m_events[i]);
}

// --- rays ------------------------------------------------------------------------------------------------------------

size_t ContactWorld::CastRay(const Ray& ray, std::span<RayHit> hits, float length, uint32_t layers)
{
    Settle();
    size_t count = 0;
    for (const Entry& entry : m_entries) {
        if (!(layers >> entry.owner->Layer() & 1)) continue;
        auto distance = Distance(ray, entry.shape, length);
        if (!distance) continue;
        size_t place = count;
        while (place > 0 && hits[place - 1].distance > *distance) --place;
        if (place == hits.size()) continue;
        if (count < hits.size()) ++count;
        std::move_backward(hits.begin() + place, hits.begin() + count - 1, hits.begin() + count);
        hits[place] = {entry.collider, ray.At(*distance), *distance};
    }
    return count;
}

std::optional<RayHit> Physics::CastRay(const Ray& ray, Collider& collider, float length)
{
    auto distance = Distance(ray, collider.WorldShape(), length);
    if (!distance) return {};
    return RayHit{&collider, ray.At(*distance), *distance};
}
size_t Physics::CastRay(const Ray& ray, std::span<RayHit> hits, float length, uint32_t layers)
{
    return ContactWorld::Get().CastRay(ray, hits, length, layers);
}

static const FramePart s_parts[] = {
    {Phase::Step, "bodies", [] { ContactWorld::Get().BeginStep(); }, -100}, // before the hooks
    {Phase::StepMoves, "bodies", [] { ContactWorld::Get().MoveBodies(); }},
    {Phase::StepContacts, "contacts", [] { ContactWorld::Get().TellContacts(); }},
    {Phase::StepsDone, "bodies", [] { ContactWorld::Get().ShowBodies(); }},
};

} // namespace engine
