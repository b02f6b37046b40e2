/*
 * Lends out copies by their index, which is either marked as used or waits on one of two free
 * lists. Spawning takes an index off a list and despawning puts it on the active one, where the
 * copy stays below its active holder until OnAfterFrame parks it or a new spawn takes it again.
 * Each pool enters itself with the manager, which finds pools by type and writes the usage report.
 */
#include "game/util/component_pool.h"
#include "engine/base/format.h"
#include "engine/input/input.h"

namespace Ostrel {

DESCRIBE(TemplatePoolType, AssetObject) {}
DESCRIBE(TemplatePoolBase, Component, ITemplatePool) { MEMBERS(m_objectPoolType, m_template, m_maxObjects) }
DESCRIBE(TemplatePoolManager, Component, ISystem) {}

// --- the pool -------------------------------------------------------------------------------------------------------

void TemplatePoolBase::OnCreate()
{
    // The holders must exist before the loop, since MoveTo looks up a copy's bucket. Indices are
    // pushed in ascending order and taken from the back, so of 10 copies number 9 is lent first.
    Initialise();
    for (int i = 0; i < m_maxObjects; ++i) {
        auto& copy = Copy(m_template->Root(), Vector3(), Quaternion());
        m_objects.push_back(FindComponent(copy));
        MoveTo(i, false);
        m_freeInactiveObjects.push_back(i);
    }
}

void TemplatePoolBase::Initialise()
{
    std::string type = m_objectPoolType ? m_objectPoolType->Name() : "";
    m_isUsed.assign(size_t(m_maxObjects), false);
    auto inactive = MakeHolder(type + "_InactiveObjects", Owner(), false);
    auto active = MakeHolder(type + "_ActiveObjects", Owner(), true);
    // Rounds up: 120 objects get three buckets, for the indices 0 to 49, 50 to 99 and 100 to 119.
    for (int b = 0; b * BucketSize < m_maxObjects; ++b) {
        m_inactiveBuckets.push_back(MakeHolder(Format("{0}_InactiveObjects_{1}", type, b), *inactive, false));
        m_activeBuckets.push_back(MakeHolder(Format("{0}_ActiveObjects_{1}", type, b), *active, true));
    }
    ProcessManager::GetSystemRef<TemplatePoolManager>()->InvokeOnValid(
        [self = Ref<TemplatePoolBase>(this)](Ref<TemplatePoolManager> manager) {
            // The pool may be gone by the time the manager is valid.
            if (!self) return;
            self->m_templatePoolManager = manager;
            manager->RegisterPool(self);
        });
}
Ref<SceneObject> TemplatePoolBase::MakeHolder(const std::string& name, SceneObject& parent, bool active)
{
    auto& holder = SceneObject::Create(name, &parent);
    holder.SetActive(active);
    return &holder;
}

void TemplatePoolBase::OnDestroy()
{
    // From here on Owns refuses every instance, so nothing can be given back while the copies are
    // being destroyed.
    m_poolDestroyed = true;
    for (auto& object : m_objects)
        if (object) Destroy(object->Owner());
    if (m_templatePoolManager) m_templatePoolManager->UnregisterPool(Ref<ITemplatePool>(this));
}

void TemplatePoolBase::MoveTo(int index, bool active)
{
    auto& bucket = (active ? m_activeBuckets : m_inactiveBuckets)[size_t(index / BucketSize)];
    if (bucket && Object(index)) Object(index)->Owner().SetParent(bucket.Get());
}

int TemplatePoolBase::TakeFree(Vector3 position, Quaternion rotation, Vector3 scale)
{
    // Copies despawned in this frame come first, because they still hang below an active bucket
    // and need no move.
    auto& free = m_freeActiveObjects.empty() ? m_freeInactiveObjects : m_freeActiveObjects;
    if (free.empty()) return -1;
    int index = free.back();
    free.pop_back();
    m_isUsed[size_t(index)] = true;
    // Compares the lists themselves, as the pop may just have emptied the one that was chosen.
    if (&free == &m_freeInactiveObjects) MoveTo(index, true);
    if (auto& object = Object(index)) {
        object->Owner().SetPositionAndRotation(position, rotation);
        object->Owner().SetLocalScale(scale);
    }
    m_maxUsedObjects = std::max(m_maxUsedObjects, UsedObjects());
    return index;
}

bool TemplatePoolBase::Owns(int index, const Component* instance) const
{
    return !m_poolDestroyed && instance && index >= 0 && size_t(index) < m_objects.size() && Object(index) == instance;
}
bool TemplatePoolBase::GiveBack(int index)
{
    // Clearing the mark and testing its old value in one step keeps an index from entering the
    // free lists twice.
    if (!std::exchange(m_isUsed[size_t(index)], false)) return false;
    m_freeActiveObjects.push_back(index);
    return true;
}
bool TemplatePoolBase::GiveBackAtOnce(int index)
{
    if (!std::exchange(m_isUsed[size_t(index)], false)) return false;
    m_freeInactiveObjects.push_back(index);
    // With the holder gone the index is free again, but the caller gets false and so skips
    // Despawned.
    if (!m_inactiveBuckets[size_t(index / BucketSize)]) return false;
    MoveTo(index, false);
    return true;
}

void TemplatePoolBase::OnAfterFrame()
{
    while (!m_freeActiveObjects.empty()) {
        int index = m_freeActiveObjects.back();
        m_freeActiveObjects.pop_back();
        m_freeInactiveObjects.push_back(index);
        MoveTo(index, false);
    }
}

// --- the manager ----------------------------------------------------------------------------------------------------

void TemplatePoolManager::OnCreate() { ProcessManager::RegisterSystem(Ref<ISystem>(this)); }
void TemplatePoolManager::OnDestroy() { ProcessManager::UnregisterSystem(Ref<ISystem>(this)); }

void TemplatePoolManager::UnregisterPool(Ref<ITemplatePool> pool)
{
    auto found = std::ranges::find(m_pools, pool);
    if (found != m_pools.end()) m_pools.erase(found);
}
Ref<ITemplatePool> TemplatePoolManager::GetPoolByType(const Asset<TemplatePoolType>& type) const
{
    for (auto& pool : m_pools)
        if (pool && pool->ObjectPoolType() == type) return pool;
    return nullptr;
}

void TemplatePoolManager::OnFrame()
{
    if (Input::WentDown(Key::F8)) m_guiEnabled = !m_guiEnabled;
    // Cleared before the test, so that switching the report off also empties it.
    m_info.clear();
    if (!m_guiEnabled) return;
    for (auto& pool : m_pools) {
        if (!pool) continue;
        auto type = pool->ObjectPoolType();
        // Cut to whole percent: 2 of 3 in use shows 66. A pool of size 0 shows 0 instead of
        // dividing by it.
        int percent = pool->MaxObjects() ? int(float(pool->UsedObjects()) / float(pool->MaxObjects()) * 100) : 0;
        m_info += Format("{0} - {1} - {2}/{3} - {4}% - MaxUsed {5} {6}\n", type ? type->Name() : "", pool->Name(),
                         pool->UsedObjects(), pool->MaxObjects(), percent, pool->MaxUsedObjects(),
                         pool->HasOverflowed() ? "[Overflowed]" : "");
    }
}

} // namespace Ostrel
