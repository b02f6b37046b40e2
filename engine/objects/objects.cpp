#include "engine/objects/objects.h"
#include "engine/app/session.h"
#include "engine/log/guard.h"
#include "engine/objects/describe.h"
#include "engine/objects/destroyed_signal.h"
#include "engine/objects/world.h"
#include <deque>

namespace engine {

DESCRIBE(Scene) { READONLY(Name, Name) }
DESCRIBE(Template, AssetObject) {}

std::string DescribeObject(const Object* object)
{
    if (!object) return "none";
    if (auto* scene = dynamic_cast<const SceneObject*>(object)) return scene->Path();
    std::string name(object->GetType().Name());
    auto* component = dynamic_cast<const Component*>(object);
    return component ? component->Owner().Path() + ":" + name : name;
}

// --- destroy ---------------------------------------------------------------------------------------------------------

void Destroy(SceneObject& object) { World::Get().MarkForDestruction(object); }
void Destroy(Component& component) { World::Get().MarkForDestruction(component); }
void DestroyNow(SceneObject& object) { World::Get().DestroyNow(object); }
void DestroyNow(Component& component) { World::Get().DestroyNow(component); }

static Session<std::deque<std::function<void(uint64_t)>>> s_destroyed; // stays in place while a listener adds others

void Objects::OnDestroyed(std::function<void(uint64_t)> listener) { s_destroyed->push_back(std::move(listener)); }
void TellDestroyed(uint64_t id)
{
    if (!s_destroyed.IsMade()) return;
    for (size_t i = 0; i < s_destroyed->size(); ++i)
        Guard("a listener of destructions", [&] { (*s_destroyed)[i](id); });
}

// --- find ------------------------------------------------------------------------------------------------------------

Ref<SceneObject> Objects::FindObject(std::string_view path)
{
    if (path.starts_with('/')) path.remove_prefix(1);
    auto slash = path.find('/');
    for (auto& scene : Scenes::All())
        for (auto& root : scene->Roots()) {
            if (!root->IsActive() || root->Name() != path.substr(0, slash)) continue;
            auto found = slash == path.npos ? Ref<SceneObject>(root.get()) : root->FindChild(path.substr(slash + 1));
            if (found && found->IsActive()) return found;
        }
    return nullptr;
}

size_t Objects::Count() { return World::Get().objectCount; }

// --- messages --------------------------------------------------------------------------------------------------------

int Send(SceneObject& object, std::string_view name, std::span<const Value> arguments)
{
    int answered = 0;
    for (size_t i = 0; i < object.Components().size() && object.IsActive(); ++i) {
        Component& component = *object.Components()[i];
        if (!component.WasCreated()) continue;
        auto* method = component.GetType().FindMethod(name, int(arguments.size()));
        if (!method) continue;
        ++answered;
        if (method->Call(component, arguments) != CallResult::Ok)
            throw std::invalid_argument("The message \"" + std::string(name) + "\" carries an argument that " +
                                        component.GetType().FullName() + " does not take.");
    }
    return answered;
}

int SendBelow(SceneObject& object, std::string_view name, std::span<const Value> arguments)
{
    if (!object.IsActive()) return 0;
    int answered = Send(object, name, arguments);
    for (size_t i = 0; i < object.Children().size(); ++i) answered += SendBelow(*object.Children()[i], name, arguments);
    return answered;
}

int SendAbove(SceneObject& object, std::string_view name, std::span<const Value> arguments)
{
    int answered = 0;
    for (Ref<SceneObject> at = &object; at; at = at->Parent()) answered += Send(*at, name, arguments);
    return answered;
}

void CallLater(Component& component, std::string_view name, double seconds)
{
    auto* method = component.GetType().FindMethod(name, 0);
    if (!method)
        Log::Write(LogType::Error, "There is no method \"" + std::string(name) + "\" without parameters to call later.",
                   &component);
    else
        World::Get().CallLater(component, *method, seconds);
}
void CancelLater(Component& component, std::string_view method) { World::Get().CancelLater(component, method); }

// --- scenes ----------------------------------------------------------------------------------------------------------

namespace Scenes {
Ref<Scene> Load(std::string_view name) { return World::Get().Load(name); }
Ref<Scene> LoadNeeded(std::string_view name) { return World::Get().LoadNeeded(name); }
bool Exists(std::string_view name) { return World::Get().source && World::Get().source->Has(name); }
void Unload(Ref<Scene> scene)
{
    if (scene) World::Get().Unload(*scene);
}
Ref<Scene> Find(std::string_view name)
{
    for (auto& scene : All())
        if (scene->Name() == name && scene->IsLoaded()) return scene;
    return nullptr;
}
void Unload(std::string_view name) { Unload(Find(name)); }
std::vector<Ref<Scene>> All() { return World::Get().LivingScenes(); }
std::vector<Ref<Scene>> Loading() { return World::Get().PendingScenes(); }
void KeepAcrossLoads(SceneObject& object) { World::Get().Keep(object.Root()); }
} // namespace Scenes

void SetSceneSource(SceneSource* source) { World::Get().source = source; }

} // namespace engine
