/*
 * Decides which component of a singleton type may stay. Enter registers the first one and stores
 * it in the type's `instance`; a later one is logged with the whereabouts of both and its object
 * destroyed. Leave undoes the registration.
 */
#include "game/core/scene_singleton.h"
#include "engine/objects/describe.h"
#include "game/core/output.h"

namespace Ostrel {

DESCRIBE(SingletonComponent, Component, ISystem) {}

static std::string Whereabouts(const Component* component, const char* parentLabel)
{
    if (!component) return "none";
    auto& object = component->Owner();
    auto parent = object.Parent();
    auto scene = object.GetScene();
    return object.Name() + ", " + DescribeObject(&object) + ", " + parentLabel + (parent ? parent->Name() : "null") +
           ", found in scene: " + (scene ? scene->Name() : "");
}

void SingletonComponent::Enter(const std::string& typeName, Ref<Component>& instance)
{
    // The type name is the key, so it must be the one the system is registered under.
    if (ProcessManager::IsSystemNull(typeName)) {
        ProcessManager::RegisterSystem(Ref<ISystem>(this));
        instance = this;
        return;
    }
    QXOutput::LogError("Duplicate singletons found of type: " + typeName +
                       ",\nExisting object: " + Whereabouts(instance.Get(), "existing object parent: ") +
                       "\n New object : " + Whereabouts(this, "new object parent: "));
    QXOutput::LogError("Destroying New Object: " + Owner().Name());
    Destroy(Owner());
}

void SingletonComponent::Leave(Ref<Component>& instance)
{
    // A rejected duplicate ends here too and must leave the first one registered.
    if (instance != this) return;
    ProcessManager::UnregisterSystem(Ref<ISystem>(this));
    instance = nullptr;
}

} // namespace Ostrel
