#include "game/foundation/template_pool.h"
#include "engine/app/time.h"
#include "engine/base/text.h"
#include "engine/content/resources.h"
#include "game/core/output.h"

namespace Krell {

DESCRIBE(zrTemplatePool, Component) { MEMBERS(m_poolProperties, m_initialisationPoint) }

using Behaviour = zrTemplatePool::PoolProperties::Behaviour;

// Pools can be added from the first OnStart of others, so the lists stand from creation on.
void zrTemplatePool::OnCreate()
{
    for (auto& properties : m_poolProperties) {
        m_pools.push_back(std::make_shared<Pool>());
        m_pools.back()->properties = properties;
    }
    if (m_initialisationPoint == InitialisationPoint::SceneLoaded) InitialisePool();
    m_timeLastFrame = Time::Real();
}

void zrTemplatePool::OnFrame()
{
    constexpr double kMaximumDelta = 1;
    double now = Time::Real();
    m_independentDelta = float(std::clamp(now - m_timeLastFrame, 0.0, kMaximumDelta));
    m_timeLastFrame = now;
}

// --- pools -----------------------------------------------------------------------------------------------------------

zrTemplatePool::Pool* zrTemplatePool::Find(PoolIdentifier id)
{
    bool known = id.Index >= 0 && id.Index < int(m_pools.size()) && !m_pools[size_t(id.Index)]->deleted;
    return known ? m_pools[size_t(id.Index)].get() : nullptr;
}

zrTemplatePool::PoolIdentifier zrTemplatePool::AddPool(PoolProperties properties)
{
    PoolIdentifier id{int(m_pools.size())};
    m_pools.push_back(std::make_shared<Pool>());
    m_pools.back()->properties = std::move(properties);
    InitialisePool(id);
    return id;
}

std::optional<zrTemplatePool::PoolIdentifier> zrTemplatePool::GetPool(std::string_view poolName) const
{
    for (size_t i = 0; i < m_pools.size(); ++i)
        if (!m_pools[i]->deleted && EqualIgnoringCase(m_pools[i]->properties.m_poolName, poolName))
            return PoolIdentifier{int(i)};
    return std::nullopt;
}

void zrTemplatePool::InitialisePool(PoolIdentifier id)
{
    Pool* pool = Find(id);
    if (!pool || pool->initialised) return;
    auto& properties = pool->properties;
    if (properties.m_poolSource == Source::Resource && !properties.m_resourceName.empty())
        properties.m_template = Resources::Load<Template>(properties.m_resourceName);
    if (!properties.m_template) return;
    pool->instances.reserve(size_t(std::max(properties.m_initialSize, 0)));
    for (int i = 0; i < properties.m_initialSize; ++i) AddInstance(*pool, id.Index);
    if (properties.Has(Behaviour::ActiveForOneFrame))
        for (auto& instance : pool->instances) {
            instance.object->SetActive(true);
            if (!properties.m_keepObjectsEnabled) StartRoutine(DeactivateNextFrame(instance.object));
        }
    pool->initialised = true;
}

Routine zrTemplatePool::DeactivateNextFrame(Ref<SceneObject> instance)
{
    co_await NextFrame();
    if (instance && GetState(instance) != SpawnState::Spawned) instance->SetActive(false);
}

bool zrTemplatePool::IsTemplatePoolPrepared(PoolIdentifier id)
{
    if (m_initialisationPoint == InitialisationPoint::OnFirstUse) InitialisePool(id);
    Pool* pool = Find(id);
    return pool && pool->initialised;
}

bool zrTemplatePool::AreAllTemplatePoolsPrepared()
{
    for (int i = 0; i < int(m_pools.size()); ++i)
        if (!m_pools[size_t(i)]->deleted && !IsTemplatePoolPrepared({i})) return false;
    return true;
}

void zrTemplatePool::ResetPool(PoolIdentifier id)
{
    Pool* pool = Find(id);
    if (!pool || !pool->initialised) return;
    DropDestroyed(*pool);
    if (pool->spawned) return;
    while (!pool->instances.empty()) Remove(*pool, int(pool->instances.size()) - 1);
    if (pool->properties.m_poolSource == Source::Resource) {
        pool->properties.m_template = nullptr;
        if (pool->properties.Has(Behaviour::UnloadAssets)) Resources::ReleaseUnused();
    }
    pool->initialised = false;
}

void zrTemplatePool::DeletePool(PoolIdentifier id)
{
    Pool* pool = Find(id);
    if (!pool) return;
    if (pool->properties.m_template)
        if (auto child = Owner().FindChild(pool->properties.m_template->Root().Name())) Destroy(child);
    DespawnPool(id);
    while (!pool->instances.empty()) Remove(*pool, int(pool->instances.size()) - 1);
    pool->deleted = true;
    pool->properties = {};
    // Zones come and go for hours, their newest pools first.
    while (!m_pools.empty() && m_pools.back()->deleted) m_pools.pop_back();
}

void zrTemplatePool::InitialisePool()
{
    for (int i = 0; i < int(m_pools.size()); ++i) InitialisePool({i});
}
void zrTemplatePool::DespawnPool()
{
    for (int i = 0; i < int(m_pools.size()); ++i) DespawnPool({i});
}
void zrTemplatePool::CullPool()
{
    for (int i = 0; i < int(m_pools.size()); ++i) CullPool({i});
}
void zrTemplatePool::ResetPool()
{
    for (int i = 0; i < int(m_pools.size()); ++i) ResetPool({i});
}

void zrTemplatePool::DespawnPool(PoolIdentifier id)
{
    Pool* pool = Find(id);
    if (!pool) return;
    std::vector<Ref<SceneObject>> spawned; // despawning may cull and so change the list
    for (auto& instance : pool->instances)
        if (instance.spawned) spawned.push_back(instance.object);
    for (auto& instance : spawned) Despawn(instance);
}

int zrTemplatePool::InstanceCount(PoolIdentifier id) const { return Find(id) ? int(Find(id)->instances.size()) : 0; }
int zrTemplatePool::SpawnedCount(PoolIdentifier id) const { return Find(id) ? Find(id)->spawned : 0; }

// --- instances -------------------------------------------------------------------------------------------------------

int zrTemplatePool::AddInstance(Pool& pool, int index)
{
    SceneObject& object = Copy(pool.properties.m_template, &Owner());
    object.SetActive(pool.properties.m_keepObjectsEnabled);
    object.SetName(pool.properties.m_poolName + " (via '" + Owner().Name() + "')");
    pool.instances.push_back({&object});
    int position = int(pool.instances.size()) - 1;
    m_objectLookup[object.Id()] = {index, position};
    return position;
}

// Somebody may have destroyed an instance, or the parent it stood under: it leaves the lists on sight.
void zrTemplatePool::DropDestroyed(Pool& pool)
{
    for (int i = int(pool.instances.size()) - 1; i >= 0; --i)
        if (!pool.instances[size_t(i)].object) Remove(pool, i);
}

void zrTemplatePool::Remove(Pool& pool, int position)
{
    Instance gone = pool.instances[size_t(position)];
    pool.spawned -= gone.spawned;
    m_objectLookup.erase(gone.object.Id());
    pool.instances.erase(pool.instances.begin() + position);
    for (size_t i = size_t(position); i < pool.instances.size(); ++i)
        m_objectLookup.at(pool.instances[i].object.Id()).position = int(i);
    if (gone.object) Destroy(gone.object);
}

const zrTemplatePool::Place* zrTemplatePool::FindPlace(const Ref<SceneObject>& instance) const
{
    if (!instance) return nullptr;
    auto found = m_objectLookup.find(instance.Id());
    return found == m_objectLookup.end() ? nullptr : &found->second;
}

void zrTemplatePool::MarkSpawned(Pool& pool, Instance& instance)
{
    pool.spawned += !instance.spawned;
    instance.spawned = true;
    instance.change = ++m_lastChange;
    instance.object->SetActive(true);
}

int zrTemplatePool::FindFree(const Pool& pool) const
{
    if (pool.spawned == int(pool.instances.size())) return -1;
    auto free = std::find_if(pool.instances.begin(), pool.instances.end(), [](auto& i) { return !i.spawned; });
    return int(free - pool.instances.begin());
}

Ref<SceneObject> zrTemplatePool::Spawn(PoolIdentifier id)
{
    if (!IsTemplatePoolPrepared(id)) return nullptr;
    Pool& pool = *Find(id);
    int position = FindFree(pool);
    if (position >= 0 && !pool.instances[size_t(position)].object) {
        DropDestroyed(pool);
        position = FindFree(pool);
    }
    if (position < 0) {
        auto isFull = [&pool] {
            int size = int(pool.instances.size());
            return size >= kMostInstances ||
                   (size >= pool.properties.m_maximumSize && !pool.properties.Has(Behaviour::ExpandIfFull));
        };
        if (isFull() || pool.instances.size() >= pool.nextCheck) {
            DropDestroyed(pool);
            pool.nextCheck = std::max(2 * pool.instances.size(), size_t(std::max(pool.properties.m_maximumSize, 1)));
        }
        if (!isFull())
            position = AddInstance(pool, id.Index);
        else {
            if (!pool.properties.Has(Behaviour::CycleUsed) || pool.instances.empty()) return nullptr;
            auto oldest = std::min_element(pool.instances.begin(), pool.instances.end(),
                                           [](auto& a, auto& b) { return a.change < b.change; });
            position = int(oldest - pool.instances.begin());
        }
    }
    Ref<SceneObject> object = pool.instances[size_t(position)].object;
    MarkSpawned(pool, pool.instances[size_t(position)]);
    return object;
}

bool zrTemplatePool::Despawn(const Ref<SceneObject>& instance, float delay)
{
    auto* place = FindPlace(instance);
    if (!place) return false;
    Pool& pool = *m_pools[size_t(place->pool)];
    if (delay == 0)
        DespawnNow(*place);
    else
        StartRoutine(DespawnLater(instance, pool.instances[size_t(place->position)].change, delay,
                                  pool.properties.Has(Behaviour::IgnoreTimeScale)));
    return true;
}

bool zrTemplatePool::Despawn(PoolIdentifier id, const Ref<SceneObject>& instance, float delay)
{
    auto* place = FindPlace(instance);
    return place && place->pool == id.Index && IsTemplatePoolPrepared(id) && Despawn(instance, delay);
}

void zrTemplatePool::DespawnNow(Place place)
{
    Pool& pool = *m_pools[size_t(place.pool)];
    Instance& instance = pool.instances[size_t(place.position)];
    Ref<SceneObject> object = instance.object;
    pool.spawned -= instance.spawned;
    instance.spawned = false;
    instance.change = ++m_lastChange;
    if (!pool.properties.m_keepObjectsEnabled) object->SetActive(false);
    if (!pool.properties.Has(Behaviour::ExternalOwnership) && object) object->SetParent(&Owner());
    if (!pool.properties.Has(Behaviour::AutomaticCulling) || pool.culling || !IsCullingRequired(pool)) return;
    if (pool.properties.m_cullDelay != 0)
        StartRoutine(CullLater(place.pool));
    else
        CullExcessiveInstances(pool);
}

float zrTemplatePool::DelayDelta(bool ignoreTimeScale) const { return ignoreTimeScale ? m_independentDelta : Time::Delta(); }

// For the one who held the instance then: it may have another user by now.
Routine zrTemplatePool::DespawnLater(Ref<SceneObject> instance, uint64_t change, float delay, bool ignoreTimeScale)
{
    auto isStillHeld = [&] {
        auto* place = FindPlace(instance);
        return place && m_pools[size_t(place->pool)]->instances[size_t(place->position)].change == change;
    };
    for (float elapsed = 0; elapsed < delay; elapsed += DelayDelta(ignoreTimeScale)) {
        if (!isStillHeld()) co_return;
        co_await NextFrame();
    }
    if (isStillHeld()) DespawnNow(*FindPlace(instance));
}

zrTemplatePool::SpawnState zrTemplatePool::GetState(const Ref<SceneObject>& instance) const
{
    auto* place = FindPlace(instance);
    if (!place) return SpawnState::Unknown;
    return m_pools[size_t(place->pool)]->instances[size_t(place->position)].spawned ? SpawnState::Spawned
                                                                                     : SpawnState::Despawned;
}
zrTemplatePool::SpawnState zrTemplatePool::GetState(PoolIdentifier id, const Ref<SceneObject>& instance) const
{
    auto* place = FindPlace(instance);
    return place && place->pool == id.Index ? GetState(instance) : SpawnState::Unknown;
}

// --- culling ---------------------------------------------------------------------------------------------------------

bool zrTemplatePool::IsCullingRequired(const Pool& pool) const
{
    return int(pool.instances.size()) > pool.properties.m_cullSize && pool.spawned <= pool.properties.m_cullSize;
}

void zrTemplatePool::CullExcessiveInstances(Pool& pool)
{
    pool.culling = false;
    int excess = int(pool.instances.size()) - pool.properties.m_cullSize;
    for (int i = int(pool.instances.size()) - 1; i >= 0 && excess > 0; --i)
        if (!pool.instances[size_t(i)].spawned) {
            Remove(pool, i);
            --excess;
        }
}

void zrTemplatePool::CullPool(PoolIdentifier id)
{
    if (Pool* pool = Find(id); pool && IsCullingRequired(*pool)) CullExcessiveInstances(*pool);
}

Routine zrTemplatePool::CullLater(int index)
{
    auto kept = m_pools[size_t(index)]; // also when it is deleted meanwhile
    Pool& pool = *kept;
    pool.culling = true;
    bool ignoreTimeScale = pool.properties.Has(Behaviour::IgnoreTimeScale);
    for (float elapsed = 0; elapsed < pool.properties.m_cullDelay; elapsed += DelayDelta(ignoreTimeScale)) {
        if (!pool.culling) co_return;
        co_await NextFrame();
    }
    if (!pool.culling) co_return;
    pool.culling = false; // also when there is nothing left to do, or no later despawn would cull again
    if (IsCullingRequired(pool)) CullExcessiveInstances(pool);
}

} // namespace Krell
