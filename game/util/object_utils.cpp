/*
 * Walks and rearranges the tree of scene objects. The searches share one recursive helper and
 * differ only in their test, while the other functions go through children by index or by
 * recursion. Where a step can change the list of children being walked, the order of the loop
 * matters.
 */
#include "game/util/object_utils.h"
#include "engine/app/app.h"

namespace Ostrel::ObjectUtils {

template<class F> static Ref<SceneObject> FindBelow(SceneObject& source, F matches)
{
    if (matches(source)) return &source;
    // A whole branch is searched before the next sibling, so a match deep below the first child
    // wins over the second child itself.
    for (auto& child : source.Children())
        if (auto found = FindBelow(*child, matches)) return found;
    return nullptr;
}
Ref<SceneObject> FindInChildren(SceneObject& source, std::string_view name)
{
    return FindBelow(source, [&](auto& object) { return object.Name() == name; });
}
Ref<SceneObject> FindTagInChildren(SceneObject& source, std::string_view tag)
{
    return FindBelow(source, [&](auto& object) { return object.Tag() == tag; });
}
std::string GetSceneObjectPath(const SceneObject& object, std::string_view separator)
{
    auto parent = object.Parent();
    return parent ? GetSceneObjectPath(*parent, separator) + std::string(separator) + object.Name() : object.Name();
}

void AddMeshFilterAndRenderer(SceneObject& object, Asset<Mesh> mesh, Asset<Material> material, int sortOrder)
{
    auto& renderer = object.Add<MeshRenderer>();
    renderer.mesh = std::move(mesh);
    renderer.material = std::move(material);
    renderer.castsShadow = false;
    renderer.order = sortOrder;
}

// --- arranging -------------------------------------------------------------------------------------------------------

void SetLayerRecursively(SceneObject& object, std::string_view layerName)
{
    int layer = layerName.empty() ? -1 : App::LayerByName(layerName);
    if (layer >= 0 && layer < 32) object.SetLayerBelow(layer);
}
void SetChildrenActive(SceneObject& object, bool active)
{
    // The count is taken once, so children added while switching are not visited, and the check on
    // each child covers a list that has become shorter.
    int count = object.ChildCount();
    for (int i = 0; i < count; ++i)
        if (auto child = object.Child(i)) child->SetActive(active);
}
void DestroyChildren(SceneObject& object)
{
    // Going backwards keeps the indices still to come valid even as children leave the list.
    for (int i = object.ChildCount() - 1; i >= 0; --i) Destroy(object.Child(i));
}
void SortChildrenByName(SceneObject& container)
{
    // Collected first, because SetSiblingIndex reorders the very list that Children() walks.
    // Children of equal name keep their order.
    std::vector<SceneObject*> children;
    for (auto& child : container.Children()) children.push_back(child.get());
    std::ranges::stable_sort(children, {}, &SceneObject::Name);
    // Filling the places from the front means that a later move shifts only children not yet
    // placed.
    for (size_t i = 0; i < children.size(); ++i) children[i]->SetSiblingIndex(int(i));
}

int SceneObjectsHierarchySort(const SceneObject& first, const SceneObject& second)
{
    // From the scene down to the object: the place among the siblings. A parent comes before all below it.
    auto place = [](const SceneObject& object) {
        // The second child of the third root in the first scene gives {0, 2, 1}. Its parent gives
        // {0, 2}, a prefix, which compares as smaller.
        std::vector<int> indices;
        for (Ref<const SceneObject> at = &object; at; at = at->Parent()) indices.push_back(at->SiblingIndex());
        auto scenes = Scenes::All();
        // An object whose scene is not in the list gets the index past the last scene and sorts
        // behind the others.
        indices.push_back(int(std::ranges::find(scenes, object.GetScene()) - scenes.begin()));
        std::ranges::reverse(indices);
        return indices;
    };
    auto order = place(first) <=> place(second);
    return order < 0 ? -1 : order > 0 ? 1 : 0;
}

void ActionForEachChildAtDepth(SceneObject& parent, const std::function<void(SceneObject&)>& callback, int targetDepth,
                               bool ignoreIfParentInactive, int currentDepth)
{
    for (int i = 0; i < parent.ChildCount(); ++i) {
        SceneObject& child = *parent.Child(i);
        // With currentDepth 0, a targetDepth of 0 means the direct children and 1 their children.
        // The activity test applies only to objects passed through on the way down: an inactive
        // one at the target depth still reaches the callback.
        if (currentDepth == targetDepth)
            callback(child);
        else if (!ignoreIfParentInactive || child.IsActiveSelf())
            ActionForEachChildAtDepth(child, callback, targetDepth, ignoreIfParentInactive, currentDepth + 1);
    }
}
void GetAllChildren_LeafFirst(SceneObject& parent, std::vector<Ref<SceneObject>>& children)
{
    // Appends without clearing the vector and leaves out `parent` itself. A with children A1 and
    // A2, followed by B, gives A1, A2, A, B.
    for (auto& child : parent.Children()) {
        GetAllChildren_LeafFirst(*child, children);
        children.push_back(child.get());
    }
}

} // namespace Ostrel::ObjectUtils
