// Object: base of everything that has handles and a registered type. Scene objects and components, assets, and plain
// game classes that listen to events or have routines.
#pragma once
#include "engine/reflect/ref.h"

namespace engine {

class TypeInfo;
class Routine;
struct RoutineHandle;

class Object {
public:
    Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    // Ends the object's routines, makes every Ref to it read as none and tells Objects::OnDestroyed.
    virtual ~Object();

    virtual const TypeInfo& GetType() const = 0;
    uint32_t ObjectSlot() const { return m_slot; }
    uint64_t Id() const { return Ref<const Object>(this).Id(); }

    // Starts a routine that ends with this object; its first step runs inside this call. A component hosts its
    // routines on its scene object: they end when that is switched off. See engine/routines/routine.h.
    RoutineHandle StartRoutine(Routine routine);
    // Ends every routine that this object has started so far. One that calls it runs on to its next wait.
    void StopRoutines();

    // The moment of destruction: from here on every Ref reads as none, while the memory may live on to the end of the
    // frame. For owners that keep the memory for a while; the destructor does it otherwise.
    void MarkDestroyed();
    bool IsDestroyed() const { return detail::g_generation[m_slot] & 1u; }

#ifdef BUILD_DEVELOPMENT
    // Fills the memory first: a pointer that was kept too long fails at once instead of now and then.
    static void operator delete(void* at, size_t size);
    static void* operator new(size_t size); // its counterpart
    static void* operator new(size_t, void* at) { return at; }
#endif

protected:
    // False refuses new routines: the object is switched off.
    virtual bool CanHostRoutines() const { return true; }

private:
    friend class Scheduler;
    uint32_t m_slot;
    uint32_t m_firstRoutine = 0;        // hosted here, a list kept by the scheduler
    mutable bool m_ownsElsewhere = false; // a routine of this object was started on another host
};

template<class T> uint32_t Ref<T>::SlotOfInterface(const T* object)
{
    auto* base = dynamic_cast<const Object*>(object);
    return base ? base->ObjectSlot() : 0;
}

} // namespace engine
