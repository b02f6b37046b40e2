// World: the engine's side of the scene objects. The game never needs this header.
//
// It keeps, for every frame hook, the list of components that want it, and carries out creation, enabling, start and
// destruction by the rules told in component.h and objects.h.
#pragma once
#include "engine/log/guard.h"
#include "engine/objects/component.h"
#include "engine/objects/scenes.h"
#include <algorithm>

namespace engine {

class World {
public:
    static World& Get();

    // --- phases of the frame
    void BringScenesAlive();
    void StartPass();
    void RunHook(Hook hook, void (Component::*call)(), std::string_view name);
    void RunDelayedCalls();
    void DestroyMarked();
    void TellPause(bool paused);
    void TellFocus(bool focused);
    void TellQuit();
    void Clear(); // at the end of an engine: scenes in reverse order of loading, kept objects last

    // Calls visit(Component&) for every component that is enabled, active and started and overrides the hook. Such
    // lists stay as they were when the pass began: what is switched off meanwhile is skipped.
    template<class F> void ForEach(Hook hook, std::string_view name, F&& visit);

    // --- what objects and components ask for
    void Refresh(SceneObject& object);  // its active flag, or a parent's, has changed
    void Refresh(Component& component); // its enabled flag has changed
    // Without a parent it stands in the given scene; by default in the one that was loaded first.
    void Attach(std::unique_ptr<SceneObject> object, SceneObject* parent, Scene* scene = nullptr);
    std::unique_ptr<SceneObject> Detach(SceneObject& object);
    // `prepare` sets fields before OnCreate runs.
    Component& AddComponent(SceneObject& object, const TypeInfo& type,
                            const std::function<void(Component&)>& prepare = nullptr);
    void MarkForDestruction(SceneObject& object);
    void MarkForDestruction(Component& component);
    void DestroyNow(SceneObject& object);
    void DestroyNow(Component& component);
    void CallLater(Component& component, const Method& method, double seconds);
    void CancelLater(Component& component, std::string_view method);

    Ref<Scene> Load(std::string_view name);
    Ref<Scene> LoadNeeded(std::string_view name);
    void Unload(Scene& scene);
    void Keep(SceneObject& root);
    std::vector<Ref<Scene>> LivingScenes() const;
    std::vector<Ref<Scene>> PendingScenes() const;
    Scene& KeptScene();
    Scene& DefaultScene();
    SceneSource* source = nullptr;
    size_t objectCount = 0;
    // For the canvas, which keeps lists of what stands on it. The first grows whenever an object with a rectangle, or a
    // component on one, is added, removed, moved within the hierarchy or switched; the second with every change of such
    // an object's placement.
    uint32_t canvasVersion = 0, rectVersion = 0;
    void TellRectChanges(); // calls OnRectChanged where a rectangle differs from what was told last

    // Its hooks say farewell right now, so nothing may switch it on again.
    bool IsDying(const Object& object) const { return std::ranges::find(m_dying, &object) != m_dying.end(); }

private:
    struct Entry {
        uint64_t key;         // the type's order, then the order of creation
        Component* component; // none: has left
    };
    struct PassList {
        std::vector<Entry> entries, added;
        bool hasLeavers = false;
        void Settle(); // takes in the added, drops those who left
    };
    static uint64_t KeyOf(const Component& component);
    static int IndexOf(Hook hook) { return __builtin_ctz(hook); }
    void EnterLists(Component& component);
    void LeaveLists(Component& component);
    void Create(Component& component);
    void GoLive(Component& component);
    void GoDead(Component& component);
    void CollectComponents(SceneObject& object, bool activeOnly);
    void SetActiveFlags(SceneObject& object, bool active);
    void StopObjectRoutines(SceneObject& object); // those hosted on scene objects themselves
    bool IsDoomed(const Component& component) const;
    bool SayFarewell(SceneObject& object);
    void Bury(Scene& scene, bool lastFirst = false);
    void Tell(void (*call)(Component&));

    PassList m_lists[16];
    std::vector<Ref<Component>> m_toStart, m_starting;
    std::vector<Component*> m_scratch; // components of the trees that are being switched; used like a stack
    std::vector<const Object*> m_dying; // the innermost last
    std::vector<Ref<SceneObject>> m_doomedObjects;
    std::vector<Ref<Component>> m_doomedComponents;
    std::vector<std::unique_ptr<Object>> m_graveyard; // destroyed, memory valid to the end of the frame
    std::vector<std::unique_ptr<Scene>> m_scenes;     // in order of loading; pending ones at the end
    std::unique_ptr<Scene> m_kept;
    struct Delayed {
        double due;
        Ref<Component> component;
        const Method* method;
    };
    std::vector<Delayed> m_delayed;
    uint64_t m_number = 0;
};

template<class F> void World::ForEach(Hook hook, std::string_view name, F&& visit)
{
    PassList& list = m_lists[IndexOf(hook)];
    list.Settle();
    size_t count = list.entries.size(), i = 0;
    while (i < count)
        Guard(name, [&] {
            while (i < count)
                if (Component* component = list.entries[i++].component) visit(*component);
        });
}

} // namespace engine
