// TemplatePool<T>: a fixed number of copies of one template, handed out as their component T.
//
//     class RingPool : public TemplatePool<Ring> { TYPE(RingPool) };
//     DESCRIBE(RingPool, TemplatePoolBase) {}
//     auto ring = pool.SpawnInstance(place, rotation);      // ring.Instance is none when all are in use
//     pool.DespawnInstance(ring);
//
// All copies are made when the pool is created. They are shown and hidden by moving them below an active or an inactive
// holder, in buckets of 50; their own active flags belong to the game. What is despawned stays in sight to the end of
// the frame. Pools that are placed by name in the scenes are another thing: see game/foundation/template_pool.h.
#pragma once
#include "game/core/generics.h"
#include "game/core/process_manager.h"

namespace Ostrel {

enum class ObjectUpdateType { Enable, Disable };
using UpdateSpawnedObjectCallback = std::function<void(ObjectUpdateType)>; // handed on to Spawned

// An asset whose identity names a kind of pool.
class TemplatePoolType : public AssetObject {
    TYPE(TemplatePoolType)
};

class ITemplatePool {
public:
    virtual ~ITemplatePool() = default;
    virtual Asset<TemplatePoolType> ObjectPoolType() const = 0;
    virtual std::string Name() const = 0;
    virtual bool HasOverflowed() const = 0;
    virtual int UsedObjects() const = 0;
    virtual int MaxObjects() const = 0;
    virtual int MaxUsedObjects() const = 0;
};

class TemplatePoolManager;

class TemplatePoolBase : public Component, public ITemplatePool {
    TYPE(TemplatePoolBase)
public:
    static constexpr int BucketSize = 50;

    Asset<TemplatePoolType> ObjectPoolType() const override { return m_objectPoolType; }
    std::string Name() const override { return Owner().Name(); }
    bool HasOverflowed() const override { return m_hasOverflowed; }
    void MarkOverflow() { m_hasOverflowed = true; } // for whoever got none and minds; stays set
    int FreeObjects() const { return int(m_freeInactiveObjects.size() + m_freeActiveObjects.size()); }
    int UsedObjects() const override { return m_maxObjects - FreeObjects(); }
    int MaxObjects() const override { return m_maxObjects; }
    int MaxUsedObjects() const override { return m_maxUsedObjects; } // the most there ever were at once
    bool HasFreeInstance() const { return FreeObjects() > 0; }

    void OnCreate() override;
    void OnAfterFrame() override; // parks what was despawned in this frame
    void OnDestroy() override;

protected:
    virtual Ref<Component> FindComponent(const SceneObject& copy) const = 0;

    int TakeFree(Vector3 position, Quaternion rotation, Vector3 scale); // -1: none left
    bool GiveBack(int index);                                           // false when the pool does not lend it out
    bool GiveBackAtOnce(int index);
    void MoveTo(int index, bool active);
    const Ref<Component>& Object(int index) const { return m_objects[size_t(index)]; }
    bool Owns(int index, const Component* instance) const;

private:
    void Initialise();
    Ref<SceneObject> MakeHolder(const std::string& name, SceneObject& parent, bool active);

    Asset<TemplatePoolType> m_objectPoolType;
    Asset<Template> m_template;
    int m_maxObjects = 10;

    bool m_hasOverflowed = false;
    int m_maxUsedObjects = 0;
    std::vector<int> m_freeInactiveObjects, m_freeActiveObjects; // places in m_objects; the last is taken first
    std::vector<uint8_t> m_isUsed;
    std::vector<Ref<Component>> m_objects;
    std::vector<Ref<SceneObject>> m_inactiveBuckets, m_activeBuckets;
    bool m_poolDestroyed = false;
    Ref<TemplatePoolManager> m_templatePoolManager;
};

template<class T> class TemplatePool : public TemplatePoolBase {
public:
    PooledTemplate<T> SpawnInstance(Vector3 position, Quaternion rotation, Vector3 scale = {1, 1, 1},
                                    float scaleMod = 1, UpdateSpawnedObjectCallback callback = {})
    {
        int index = TakeFree(position, rotation, scale * scaleMod);
        if (index < 0) return {};
        PooledTemplate<T> pooled{Object(index).template As<T>(), index};
        if (SpawnDespawnCallbackEnabled) Spawned(pooled, callback);
        return pooled;
    }
    // An empty result, and one that was given back already, are ignored.
    void DespawnInstance(const PooledTemplate<T>& pooled)
    {
        if (Owns(pooled) && GiveBack(pooled.Index) && SpawnDespawnCallbackEnabled) Despawned(pooled);
    }
    // For an instance whose surroundings are being unloaded: out of sight at once.
    void OnTeardownDespawnInstance(const PooledTemplate<T>& pooled)
    {
        if (Owns(pooled) && GiveBackAtOnce(pooled.Index) && SpawnDespawnCallbackEnabled) Despawned(pooled);
    }
    void MakeActive(const PooledTemplate<T>& pooled)
    {
        if (Owns(pooled)) MoveTo(pooled.Index, true);
    }
    void MakeInactive(const PooledTemplate<T>& pooled)
    {
        if (Owns(pooled)) MoveTo(pooled.Index, false);
    }

protected:
    // What it leaves in the result is returned.
    virtual void Spawned(PooledTemplate<T>&, const UpdateSpawnedObjectCallback&) {}
    virtual void Despawned(const PooledTemplate<T>&) {}
    bool SpawnDespawnCallbackEnabled = false; // whether the two are called

private:
    bool Owns(const PooledTemplate<T>& pooled) const
    {
        return TemplatePoolBase::Owns(pooled.Index, pooled.Instance.Get());
    }
    Ref<Component> FindComponent(const SceneObject& copy) const override { return copy.Get<T>(); }
};

// Knows the living pools. F8 switches the report on and off.
class TemplatePoolManager : public Component, public ISystem {
    TYPE(TemplatePoolManager)
public:
    void RegisterPool(Ref<ITemplatePool> pool) { m_pools.push_back(pool); }
    void UnregisterPool(Ref<ITemplatePool> pool);
    Ref<ITemplatePool> GetPoolByType(const Asset<TemplatePoolType>& type) const; // the first registered

    bool GUIEnabled() const { return m_guiEnabled; }
    void SetGUIEnabled(bool enabled) { m_guiEnabled = enabled; }
    const std::string& Info() const { return m_info; } // a line for each pool, made anew each frame while switched on

    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    bool m_guiEnabled = false;
    std::string m_info;
    std::vector<Ref<ITemplatePool>> m_pools;
};

} // namespace Ostrel
