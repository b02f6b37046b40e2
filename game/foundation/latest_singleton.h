// Singleton<T>: a component of which the one made last is the Instance. Not for managers: they use
// Ostrel::SceneSingleton, where the first one stays (game/core/scene_singleton.h).
#pragma once
#include "engine/app/session.h"
#include "game/namespaces.h"

namespace Krell {

template<class T> class Singleton : public Component {
public:
    static Ref<T> Instance() { return (*s_instance).template As<T>(); }
    static Wait WaitOnInstance()
    {
        return Until([] { return bool(Instance()); });
    }

protected:
    Singleton() { s_instance = Ref<Component>(this); }

private:
    static inline Session<Ref<Component>> s_instance;
};

} // namespace Krell
