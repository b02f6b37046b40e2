// ObjectPool<T>: ready objects of a plain class, for what is made and dropped all the time. One pool for each class,
// for the life of the process, usable from every thread.
//
//     ObjectPool<Event>::InitialisePool(20);      // first, once
//     Event* event = ObjectPool<Event>::Spawn();  // as its last user left it; a new one when none is free
//     ObjectPool<Event>::Despawn(event);          // may be handed out again at once
#pragma once
#include <list>
#include <mutex>
#include <stdexcept>
#include <unordered_map>

namespace Ostrel {

template<class T> class ObjectPool {
public:
    // A second call does nothing, whatever its size.
    static void InitialisePool(int poolSize)
    {
        std::lock_guard lock(s_lockObject);
        if (!s_objectPool) s_objectPool = new ObjectPool(poolSize);
    }
    static bool IsInitialised()
    {
        std::lock_guard lock(s_lockObject);
        return s_objectPool;
    }
    static int UsedObjectCount()
    {
        std::lock_guard lock(s_lockObject);
        return s_objectPool ? int(s_objectPool->m_usedObjects.size()) : 0;
    }

    static T* Spawn()
    {
        std::lock_guard lock(s_lockObject);
        auto& pool = Pool();
        if (pool.m_freeObjects.empty()) pool.MakeObject();
        auto object = std::prev(pool.m_freeObjects.end());
        pool.m_usedObjects.splice(pool.m_usedObjects.end(), pool.m_freeObjects, object);
        object->isUsed = true;
        return &object->value;
    }
    // None, an object that is free already, and one that never came from here are ignored.
    static void Despawn(const T* objectToDespawn)
    {
        if (!objectToDespawn) return;
        std::lock_guard lock(s_lockObject);
        auto& pool = Pool();
        auto found = pool.m_allObjects.find(objectToDespawn);
        if (found == pool.m_allObjects.end() || !found->second->isUsed) return;
        found->second->isUsed = false;
        pool.m_freeObjects.splice(pool.m_freeObjects.end(), pool.m_usedObjects, found->second);
    }
    static void DespawnAndNullify(T*& objectToDespawn)
    {
        Despawn(objectToDespawn);
        objectToDespawn = nullptr;
    }
    static void DespawnEntirePool()
    {
        std::lock_guard lock(s_lockObject);
        if (!s_objectPool) return;
        for (auto& object : s_objectPool->m_usedObjects) object.isUsed = false;
        s_objectPool->m_freeObjects.splice(s_objectPool->m_freeObjects.end(), s_objectPool->m_usedObjects);
    }

private:
    struct Entry {
        T value{};
        bool isUsed = false;
    };
    using Entries = std::list<Entry>; // moving an entry from list to list leaves it in its place in memory

    static ObjectPool& Pool()
    {
        if (!s_objectPool) throw std::logic_error("This class has no pool yet. Call InitialisePool first.");
        return *s_objectPool;
    }
    explicit ObjectPool(int count)
    {
        for (int i = 0; i < count; ++i) MakeObject();
    }
    void MakeObject()
    {
        auto entry = m_freeObjects.emplace(m_freeObjects.end());
        m_allObjects.emplace(&entry->value, entry);
    }

    Entries m_freeObjects; // the last one is handed out next
    Entries m_usedObjects; // in the order of their hand-out
    std::unordered_map<const T*, typename Entries::iterator> m_allObjects;

    static inline std::mutex s_lockObject;
    static inline ObjectPool* s_objectPool = nullptr; // never destroyed: static objects may still give theirs back
};

} // namespace Ostrel
