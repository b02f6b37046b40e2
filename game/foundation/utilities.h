// Utilities: what the game's subsystems share and what belongs to none of them. What it takes over by `using` are
// second names: say ObjectUtils, TimeUtils and TransformUtils. The searches written out here leave inactive objects
// out.
#pragma once
#include "engine/app/random.h"
#include "game/util/coroutine_utils.h"
#include "game/util/object_utils.h"
#include "game/util/time_utils.h"
#include "game/util/transform_utils.h"

namespace Krell::Utilities {

using ObjectUtils::EnsureComponent;
using ObjectUtils::FindInChildren;
using ObjectUtils::FindObjectsOfTypeAll;
using ObjectUtils::FindTagInChildren;
using ObjectUtils::GetComponentInChildren; // inactive ones, too
using ObjectUtils::GetComponentInParent;
using ObjectUtils::GetComponentsInChildrenNonRecursive;
using ObjectUtils::GetSceneObjectPath;
using ObjectUtils::SetLayerRecursively;
using TimeUtils::FromUnixTime; // in milliseconds, as ToUnixTime
using TimeUtils::ToUnixTime;
using TransformUtils::HasZeroScale;
using TransformUtils::ParentAndRetainLocalTransform;
using TransformUtils::ResetTransformToIdentity;

template<class T> Ref<T> FindObjectOfType() { return Objects::FindFirst<T>(); }
template<class T> std::vector<Ref<T>> FindObjectsOfType() { return Objects::FindAll<T>(); }
template<class T> Ref<T> GetComponentInSelfOrChildren(const SceneObject& object)
{
    auto own = object.Get<T>();
    return own ? own : object.GetBelow<T>();
}
template<class T> Ref<T> FindComponentInTree(const SceneObject& object) // itself, below, then the nearest above
{
    auto found = GetComponentInSelfOrChildren<T>(object);
    return found ? found : GetComponentInParent<T>(object);
}
template<class T> Ref<T> FindComponentInTree(const Component& component)
{
    return FindComponentInTree<T>(component.Owner());
}

constexpr int CalculateFreeAmount(int price, int reward, int conversion) { return reward - price * conversion; }
inline bool GetIsLandscape() { return Device().screenWidth > Device().screenHeight; }
std::string FormatVariableName(std::string_view name); // "m_maxSpeed" gives "Max Speed"

Routine UnloadUnusedAssetsNextFrame(); // after the next physics step
inline Routine WaitForRealSeconds(float seconds) { return CoroutineUtils::WaitForRealSeconds(seconds); }

// Both see declared members alone; what they refer to is shared.
void ShallowCopyFields(const Object& source, Object& destination, const TypeInfo& type);
// Every field that the source has and T has, too.
template<class T> void ShallowCopy_Slow(const Object& source, T& destination)
{
    ShallowCopyFields(source, destination, TypeOf<T>());
}
// What the source's own class declares, without its bases. The destination is of that class.
void DeepCopy_Slow(const Object& source, Object& destination);

template<class L> void Shuffle(L& list) { Random::Shuffle(list); }

} // namespace Krell::Utilities
