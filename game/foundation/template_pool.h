// zrTemplatePool: named pools of reusable scene objects, each made from one template.
//
// Spawn hands out a free instance and activates it; Despawn takes it back, deactivated and parked under the pool object.
// Identifiers stay valid while other pools come and go; that of a deleted pool must not be used again.
#pragma once
#include "game/namespaces.h"

namespace Krell {

class zrTemplatePool : public Component {
    TYPE(zrTemplatePool)
public:
    struct PoolIdentifier {
        int Index = -1;
        bool operator==(const PoolIdentifier&) const = default;
    };
    enum class Source { Template, Resource };
    enum class InitialisationPoint { SceneLoaded, OnFirstUse, OnDemand };
    enum class SpawnState { Spawned, Despawned, Unknown };

    struct PoolProperties {
        enum class Behaviour {
            None = 0,
            CycleUsed = 1,          // full: the oldest spawned instance is used again
            ExternalOwnership = 2,  // despawned instances stay where they are
            ExpandIfFull = 4,       // grows past the maximum size
            UnloadAssets = 8,       // resetting also unloads unused assets
            AutomaticCulling = 16,  // despawning culls when there are too many
            Expanded = 32,          // no effect
            IgnoreTimeScale = 64,   // delays count real time
            ActiveForOneFrame = 128 // prepared instances are active for one frame
        };
        std::string m_poolName;
        Source m_poolSource = Source::Template;
        std::string m_resourceName;
        Asset<Template> m_template;
        int m_initialSize = 0, m_maximumSize = 0;
        Behaviour m_behaviour = Behaviour::None;
        int m_cullSize = 0;
        float m_cullDelay = 0; // seconds
        bool m_keepObjectsEnabled = false;

        bool Has(Behaviour flag) const { return int(m_behaviour) & int(flag); }
    };

    PoolIdentifier AddPool(PoolProperties properties); // and prepares it; once the component has been created
    std::optional<PoolIdentifier> GetPool(std::string_view poolName) const; // in any letter case

    Ref<SceneObject> Spawn(PoolIdentifier pool); // none when the pool is unprepared, or full and neither grows nor cycles
    // False for what this component did not make. A delay counts seconds; spawning the instance again cancels it.
    bool Despawn(const Ref<SceneObject>& instance, float despawnDelay = 0);
    bool Despawn(PoolIdentifier pool, const Ref<SceneObject>& instance, float despawnDelay = 0);
    SpawnState GetState(const Ref<SceneObject>& instance) const;
    SpawnState GetState(PoolIdentifier pool, const Ref<SceneObject>& instance) const;

    bool IsTemplatePoolPrepared(PoolIdentifier pool); // an OnFirstUse component prepares it now
    bool AreAllTemplatePoolsPrepared();
    void InitialisePool();
    void InitialisePool(PoolIdentifier pool);
    void DespawnPool();
    void DespawnPool(PoolIdentifier pool);
    void CullPool();
    void CullPool(PoolIdentifier pool);
    void ResetPool(); // back to unprepared, unless something is spawned
    void ResetPool(PoolIdentifier pool);
    void DeletePool(PoolIdentifier pool); // with all its instances

    int InstanceCount(PoolIdentifier pool) const;
    int SpawnedCount(PoolIdentifier pool) const;

    void OnCreate() override;
    void OnFrame() override;

private:
    struct Instance {
        Ref<SceneObject> object;
        uint64_t change = 0; // number of its last spawn or despawn: the lowest has waited longest
        bool spawned = false;
    };
    struct Pool {
        PoolProperties properties;
        std::vector<Instance> instances;
        int spawned = 0;
        size_t nextCheck = 0; // for instances that others have destroyed, at this size
        bool initialised = false, culling = false, deleted = false;
    };
    struct Place {
        int pool, position;
    };
    static constexpr int kMostInstances = 65536;

    Pool* Find(PoolIdentifier pool);
    const Pool* Find(PoolIdentifier pool) const { return const_cast<zrTemplatePool*>(this)->Find(pool); }
    const Place* FindPlace(const Ref<SceneObject>& instance) const;
    int AddInstance(Pool& pool, int index);
    void DropDestroyed(Pool& pool);
    int FindFree(const Pool& pool) const; // the lowest position, or -1
    void Remove(Pool& pool, int position);
    void MarkSpawned(Pool& pool, Instance& instance);
    void DespawnNow(Place place);
    bool IsCullingRequired(const Pool& pool) const;
    void CullExcessiveInstances(Pool& pool);
    Routine DespawnLater(Ref<SceneObject> instance, uint64_t change, float delay, bool ignoreTimeScale);
    Routine CullLater(int index);
    Routine DeactivateNextFrame(Ref<SceneObject> instance);
    float DelayDelta(bool ignoreTimeScale) const;

    std::vector<PoolProperties> m_poolProperties; // as authored
    InitialisationPoint m_initialisationPoint = InitialisationPoint::SceneLoaded;
    std::vector<std::shared_ptr<Pool>> m_pools; // a deleted pool keeps its number while there are later ones
    std::unordered_map<uint64_t, Place> m_objectLookup;
    uint64_t m_lastChange = 0;
    double m_timeLastFrame = 0;
    float m_independentDelta = 0;
};

ENUM(zrTemplatePool::Source, Template, Resource)
ENUM(zrTemplatePool::InitialisationPoint, SceneLoaded, OnFirstUse, OnDemand)
ENUM(zrTemplatePool::PoolProperties::Behaviour, None, CycleUsed, ExternalOwnership, ExpandIfFull, UnloadAssets,
     AutomaticCulling, Expanded, IgnoreTimeScale, ActiveForOneFrame)
RECORD(zrTemplatePool::PoolProperties, m_poolName, m_poolSource, m_resourceName, m_template, m_initialSize, m_maximumSize,
       m_behaviour, m_cullSize, m_cullDelay, m_keepObjectsEnabled)

} // namespace Krell
