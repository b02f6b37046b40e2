// What one does with scene objects: copy, destroy, find, send messages. Includes everything a component's source needs.
#pragma once
#include "engine/log/log.h"
#include "engine/objects/component.h"
#include "engine/objects/scenes.h"
#include "engine/objects/template.h"
#include "engine/routines/routine.h"

namespace engine {

// --- copy ------------------------------------------------------------------------------------------------------------
// A deep copy of objects, components and declared fields with their present values. References inside the copied tree
// point to the copies, others and assets stay. It keeps its local placement, is active as the source is, and is called
// after it with "(Clone)". OnCreate and OnEnable run inside the call. Without a parent it stands in the source's scene;
// the copy of a template in the one that was loaded first.
SceneObject& Copy(const SceneObject& source, SceneObject* parent = nullptr);
SceneObject& Copy(const SceneObject& source, Vector3 position, Quaternion rotation, SceneObject* parent = nullptr);
inline SceneObject& Copy(const Asset<Template>& source, SceneObject* parent = nullptr)
{
    return Copy(source->Root(), parent);
}
// Copies the whole object of the component and returns the component's counterpart.
Component& CopyWith(const Component& source, SceneObject* parent = nullptr);
template<class T>
requires std::is_base_of_v<Component, T> T& Copy(const T& source, SceneObject* parent = nullptr)
{
    return static_cast<T&>(CopyWith(source, parent));
}
// Adds a component of the same class with the same declared fields.
Component& CopyComponent(const Component& source, SceneObject& target);

// --- destroy ---------------------------------------------------------------------------------------------------------
// At the end of the frame. Until then nothing changes: the object works, is found, and every Ref to it holds.
void Destroy(SceneObject& object);
void Destroy(Component& component);
template<class T> void Destroy(const Ref<T>& target) // none is fine
{
    if (target) Destroy(*target);
}
// Inside the call; only the memory waits for the end of the frame.
void DestroyNow(SceneObject& object);
void DestroyNow(Component& component);

// --- find ------------------------------------------------------------------------------------------------------------
// In loaded scenes, in order of loading, roots and children in order.
namespace Objects {
template<class T> std::vector<Ref<T>> FindAll(bool inactiveToo = false)
{
    std::vector<Ref<T>> all;
    for (auto& scene : Scenes::All())
        for (size_t i = 0; i < scene->Roots().size(); ++i)
            scene->Roots()[i]->VisitBelow<T>(inactiveToo, [&](T& found) {
                all.push_back(&found);
                return true;
            });
    return all;
}
template<class T> Ref<T> FindFirst(bool inactiveToo = false)
{
    for (auto& scene : Scenes::All())
        for (auto& root : scene->Roots())
            if (auto found = root->GetBelow<T>(inactiveToo)) return found;
    return nullptr;
}
Ref<SceneObject> FindObject(std::string_view path); // "/Root/Child" or a root's name; active objects only

// The number of every object that was destroyed, told right after its OnDestroy. The listener is called for plain
// objects, too. It lives as long as the engine.
void OnDestroyed(std::function<void(uint64_t id)> listener);
size_t Count(); // living scene objects, templates excluded
} // namespace Objects

// --- messages --------------------------------------------------------------------------------------------------------
// Calls the method of that name with that number of parameters on every created component of active objects. That
// nobody has it is no error; an argument that does not fit is.
int Send(SceneObject& object, std::string_view method, std::span<const Value> arguments = {});
int SendBelow(SceneObject& object, std::string_view method, std::span<const Value> arguments = {});
int SendAbove(SceneObject& object, std::string_view method, std::span<const Value> arguments = {});

// Calls a method without parameters after scaled seconds; goes on while the object is inactive and ends with it.
void CallLater(Component& component, std::string_view method, double seconds);
void CancelLater(Component& component, std::string_view method = {}); // all when no name is given

} // namespace engine
