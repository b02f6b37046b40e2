// Placement and hierarchy of scene objects, rectangles of the canvas, the screen, layer masks.
#pragma once
#include "engine/device/device.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "game/namespaces.h"
#include <algorithm>

namespace Ostrel {

namespace TransformUtils {
inline constexpr std::string_view PathSeparator = "/";

void ResetTransformToIdentity(SceneObject& object); // its place below the parent
void CopyLocalTransform(SceneObject& transformTo, const SceneObject& transformFrom);
void ParentAndRetainLocalTransform(SceneObject& child, SceneObject* parent);
bool HasZeroScale(const SceneObject& object); // or any object above it
// At any depth; nobody is its own parent. None counts as the parent of everything.
bool IsParentOf(Ref<const SceneObject> parent, Ref<const SceneObject> child);

template<class T> void GetImmediateChildrenOfType(const SceneObject& object, std::vector<Ref<T>>& children)
{
    children.clear();
    for (auto& child : object.Children())
        if (auto found = child->Get<T>()) children.push_back(found);
}
// Moves the children that have a T to the front, in the order that `isBefore` gives their Ts.
template<class T, class F>
void SortImmediateChildrenOfType(SceneObject& object, F isBefore, std::vector<Ref<T>>& tempChildList)
{
    GetImmediateChildrenOfType(object, tempChildList);
    std::ranges::stable_sort(tempChildList, [&](auto& a, auto& b) { return isBefore(*a, *b); });
    for (size_t i = 0; i < tempChildList.size(); ++i) tempChildList[i]->Owner().SetSiblingIndex(int(i));
}

std::string GetParentsSceneHierarchy(const SceneObject& object); // "A/B/" for C below B below A
std::string GetSceneHierarchy(const SceneObject& object);        // "A/B/C"

// Holds the rectangles of the object and of all below it, each taken in its own space; empty without a rectangle.
Rect CalculateBoundingRect(const SceneObject& object);
// The part of the screen that the object's rectangle covers; empty without a rectangle or a camera.
Rect CalculateScreenRect(const SceneObject& object, const Camera* camera);
} // namespace TransformUtils

namespace RectTransformExtensions {
// In order; none for a child that has no rectangle.
void GetImmediateChildren(const SceneObject& object, std::vector<Ref<SceneObject>>& children);
void ResetToFullscreen(SceneObject& object); // fills its parent
// The point of the border in that direction, in the rectangle's own space; its centre for no direction.
Vector3 GetPointOnRectEdge(const SceneObject& object, Vector2 localDirection);
} // namespace RectTransformExtensions

namespace CanvasScalerExtensions {
float GetInvertedScaleFactor(const CanvasScaler* scaler); // canvas units in a pixel; -1 when there is no telling
}

namespace ScreenExtensions {
inline constexpr float SwitchDPI = 237;
inline float DPI() { return Device().dpi; }
} // namespace ScreenExtensions

namespace ScreenOrientationExtensions {
constexpr bool IsLandscape(ScreenOrientation orientation)
{
    return orientation == ScreenOrientation::LandscapeLeft || orientation == ScreenOrientation::LandscapeRight;
}
} // namespace ScreenOrientationExtensions

namespace ScrollRectExtensions {
void ResetScroll(ScrollView* view); // to the left and to the top, where it can scroll
}

namespace LayerMaskExtensions { // a mask has one bit for each of 32 layers
constexpr uint32_t Bit(int layer) { return 1u << (layer & 31); }
constexpr void AddLayer(uint32_t& mask, int layer) { mask |= Bit(layer); }
constexpr void RemoveLayer(uint32_t& mask, int layer) { mask &= ~Bit(layer); }
constexpr bool IncludesLayer(uint32_t mask, int layer) { return mask & Bit(layer); }
inline bool IncludesLayer(uint32_t mask, const SceneObject& object) { return IncludesLayer(mask, object.Layer()); }
} // namespace LayerMaskExtensions

namespace PhysicsUtilities {
// Of the objects under a point of the screen the one whose collider stands nearest to the camera; with a tag only such.
// The layer "Ignore Raycast" is left out.
Ref<SceneObject> ProjectScreenPointToSceneObject(const Camera& camera, Vector2 position, std::string_view tag = {});
} // namespace PhysicsUtilities

} // namespace Ostrel
