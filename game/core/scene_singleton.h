// SceneSingleton<T>: base of managers that stand in a scene and exist once. The first to be created is Instance and
// registered as a system; a second one is reported and its whole object destroyed.
//
//     class TracksManager : public SceneSingleton<TracksManager> {
//         TYPE(TracksManager)
//         void OnCreate() override { SceneSingleton::OnCreate(); ... }
//     };
//     DESCRIBE(TracksManager, SingletonComponent) { ... }
//
// Subclasses that override OnCreate or OnDestroy call the base's first. `Instance()` is none before its scene has
// loaded.
#pragma once
#include "engine/app/session.h"
#include "game/core/process_manager.h"

namespace Ostrel {

class SingletonComponent : public Component, public ISystem {
    TYPE(SingletonComponent)
protected:
    // The same for every type; `instance` is the type's own.
    void Enter(const std::string& typeName, Ref<Component>& instance);
    void Leave(Ref<Component>& instance);
};

template<class T> class SceneSingleton : public SingletonComponent {
public:
    static Ref<T> Instance()
    {
        Component* instance = s_instance->Get();
        return instance ? Ref<T>(static_cast<T*>(instance)) : Ref<T>();
    }
    static bool NotNull() { return bool(*s_instance); }
    static bool IsNull() { return !NotNull(); }
    static Wait WaitOnInstance()
    {
        return Until([] { return NotNull(); });
    }

    void OnCreate() override { Enter(FullNameOf<T>(), *s_instance); }
    void OnDestroy() override { Leave(*s_instance); }
    void DestroyInstance()
    {
        ProcessManager::UnregisterSystem(Ref<ISystem>(this));
        if (Component* instance = s_instance->Get()) DestroyNow(instance->Owner());
        *s_instance = nullptr;
    }

private:
    static inline Session<Ref<Component>> s_instance;
};

} // namespace Ostrel
