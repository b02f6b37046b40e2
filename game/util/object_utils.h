// ObjectUtils: finds, makes and arranges scene objects and their components.
//
// What finds something gives a Ref, none when there is nothing. Searches below an object begin with the object itself
// and go depth first.
#pragma once
#include "engine/content/resources.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh_renderer.h"
#include "game/namespaces.h"
#include <algorithm>

namespace Ostrel {

namespace ObjectUtils {

// --- everywhere ------------------------------------------------------------------------------------------------------
template<class T> Ref<T> FindObjectOfType(bool includeDisabled = false)
{
    return Objects::FindFirst<T>(includeDisabled);
}
template<class T> std::vector<Ref<T>> FindObjectsOfType(bool includeDisabled = false)
{
    return Objects::FindAll<T>(includeDisabled);
}
// Whatever the engine holds: components that are switched off or stand in loaded templates, and loaded assets.
template<class T> std::vector<Ref<T>> FindObjectsOfTypeAll()
{
    std::vector<Ref<T>> all;
    if constexpr (!std::is_base_of_v<AssetObject, T>) {
        all = Objects::FindAll<T>(true);
        for (auto& asset : Resources::Loaded())
            if (auto found = asset.template As<Template>())
                std::ranges::copy(found->Root().GetAllBelow<T>(true), std::back_inserter(all));
    } else
        for (auto& asset : Resources::Loaded())
            if (auto found = asset.template As<T>()) all.push_back(found.Get());
    return all;
}
template<class T> Ref<T> FindByName(std::string_view name) // a component by its object's name
{
    if (name.empty()) return nullptr;
    for (auto& found : FindObjectsOfTypeAll<T>()) {
        if constexpr (std::is_base_of_v<AssetObject, T>) {
            if (found->Name() == name) return found;
        } else if (found->Owner().Name() == name)
            return found;
    }
    return nullptr;
}
template<class T> Ref<T> FindByNameSafe(std::string_view name) { return FindByName<T>(name); }
template<class T> std::vector<Ref<T>> GetAllObjectsOfTypeFromScene(const Scene& scene, bool includeInactive)
{
    std::vector<Ref<T>> all;
    for (auto& root : scene.Roots()) std::ranges::copy(root->GetAllBelow<T>(includeInactive), std::back_inserter(all));
    return all;
}

// --- near an object --------------------------------------------------------------------------------------------------
template<class T> Ref<T> GetComponentInChildren(const SceneObject& source) { return source.GetBelow<T>(true); }
template<class T>
std::vector<Ref<T>> GetComponentsInChildrenNonRecursive(const SceneObject& source, bool includeInactive)
{
    std::vector<Ref<T>> all;
    for (auto& child : source.Children())
        if (includeInactive || child->IsActiveSelf())
            if (auto found = child->Get<T>()) all.push_back(found);
    return all;
}
template<class T> Ref<T> GetComponentInParent(const SceneObject& source) // the object itself doesn't count
{
    auto parent = source.Parent();
    return parent ? parent->GetAbove<T>() : nullptr;
}
template<class T> Ref<T> GetComponentInSelfOrChildren(const SceneObject& source)
{
    return GetComponentInChildren<T>(source);
}
template<class T> Ref<T> GetComponentInSelfOrParent(const SceneObject& source) { return source.GetAbove<T>(); }
// Itself and below, then the parents, nearest first, without their other children.
template<class T> Ref<T> FindComponentInTree(const SceneObject& source)
{
    auto found = GetComponentInSelfOrChildren<T>(source);
    return found ? found : GetComponentInParent<T>(source);
}
template<class T> Ref<T> FindComponentInTree(const Component& source) { return FindComponentInTree<T>(source.Owner()); }
// On the rectangles of a canvas that a ray has hit.
template<class T> Ref<T> FindComponentInRaycastHits(std::span<const RayHit> hits)
{
    for (auto& hit : hits)
        if (hit.collider && hit.collider->Owner().GetRect())
            if (auto found = hit.collider->template Get<T>()) return found;
    return nullptr;
}

Ref<SceneObject> FindInChildren(SceneObject& source, std::string_view name); // inactive ones, too
Ref<SceneObject> FindTagInChildren(SceneObject& source, std::string_view tag);
std::string GetSceneObjectPath(const SceneObject& object, std::string_view separator = "/"); // from the root down

// --- making ----------------------------------------------------------------------------------------------------------
// Below the parent, placed there as the template is.
inline SceneObject& SpawnTemplate(const SceneObject& source, SceneObject* parent) { return Copy(source, parent); }
inline SceneObject& SpawnTemplate(const SceneObject& source, Vector3 location, const Quaternion& rotation,
                                  SceneObject* parent)
{
    return Copy(source, location, rotation, parent);
}
template<std::derived_from<Component> T> T& SpawnTemplate(const T& source, SceneObject* parent)
{
    return Copy(source, parent);
}
template<std::derived_from<Component> T>
T& SpawnTemplate(const T& source, Vector3 location, const Quaternion& rotation, SceneObject* parent)
{
    auto& components = source.Owner().Components();
    auto index = std::ranges::find(components, &source, &std::unique_ptr<Component>::get) - components.begin();
    return static_cast<T&>(*Copy(source.Owner(), location, rotation, parent).Components()[size_t(index)]);
}
template<class T> bool EnsureComponent(SceneObject& object) // whether it had to be added
{
    if (object.Get<T>()) return false;
    object.Add<T>();
    return true;
}
template<class T> Ref<T> CopyComponent(const T& original, SceneObject& destination)
{
    return Ref<Component>(&engine::CopyComponent(original, destination)).As<T>();
}
// Drawn as it is: it casts no shadow.
void AddMeshFilterAndRenderer(SceneObject& object, Asset<Mesh> mesh, Asset<Material> material, int sortOrder);

// --- arranging -------------------------------------------------------------------------------------------------------
void SetLayerRecursively(SceneObject& object, std::string_view layerName); // an unknown name changes nothing
inline void SetLayerRecursively(SceneObject& object, int layerId) { object.SetLayerBelow(layerId); }
void SetChildrenActive(SceneObject& object, bool active);
void DestroyChildren(SceneObject& object); // at the end of the frame, the last first
void SortChildrenByName(SceneObject& container);
// Below 0, 0, above 0: by their scenes in order of loading, then as the hierarchy reads from top to bottom.
int SceneObjectsHierarchySort(const SceneObject& first, const SceneObject& second);
// The children of `parent` are at `currentDepth`.
void ActionForEachChildAtDepth(SceneObject& parent, const std::function<void(SceneObject&)>& callback, int targetDepth,
                               bool ignoreIfParentInactive = false, int currentDepth = 0);
void GetAllChildren_LeafFirst(SceneObject& parent, std::vector<Ref<SceneObject>>& children); // each behind all below it

} // namespace ObjectUtils

// For callers that rely on the component. Development builds don't check it either: the result may be none.
namespace SceneObjectExtensions {
template<class T> Ref<T> GetComponentWithAssert(const SceneObject& object) { return object.Get<T>(); }
template<class T> Ref<T> GetComponentInChildrenWithAssert(const SceneObject& object, bool includeInactive = false)
{
    return object.GetBelow<T>(includeInactive);
}
template<class T> Ref<T> GetComponentInParentWithAssert(const SceneObject& object) { return object.GetAbove<T>(); }
template<class T> T& GetOrAddComponent(SceneObject& object)
{
    auto found = object.Get<T>();
    return found ? *found : object.Add<T>();
}
} // namespace SceneObjectExtensions
namespace ComponentExtensions {
template<class T> Ref<T> GetComponentWithAssert(const Component& component) { return component.Get<T>(); }
template<class T> Ref<T> GetComponentInChildrenWithAssert(const Component& component, bool includeInactive = false)
{
    return component.GetBelow<T>(includeInactive);
}
template<class T> Ref<T> GetComponentInParentWithAssert(const Component& component) { return component.GetAbove<T>(); }
} // namespace ComponentExtensions

// Values to be shared and changed through a pointer.
template<class T> struct ValueObject final {
    T Value{};
};
using BoolObject = ValueObject<bool>;
using FloatObject = ValueObject<float>;
using IntObject = ValueObject<int>;
using Vector3Object = ValueObject<Vector3>;
struct QuaternionObject final {
    Quaternion Value{0, 0, 0, 0};
};

} // namespace Ostrel
