// For pages whose parts may be missing from their scene: each does nothing then.
#pragma once
#include "engine/objects/scene_object.h"
#include "engine/ui/text.h"
#include "game/ui/effects/mesh_effects.h"
#include "game/ui/property_reference.h"

namespace Krell {

namespace SceneObjectUtility {
inline void SafeSetActive(const Ref<SceneObject>& object, bool active)
{
    if (object) object->SetActive(active);
}
// The object that it stands on.
template<class T> void SafeSetActive(const Ref<T>& component, bool active)
{
    if (component) component->Owner().SetActive(active);
}
} // namespace SceneObjectUtility
using SceneObjectUtility::SafeSetActive;

inline void Write(const Ref<Text>& label, std::string text)
{
    if (label) label->text = std::move(text);
}
inline void Write(const PropertyReference& target, const Value& value)
{
    if (target.IsValid()) target.Set(value);
}
template<class T> void Paint(const Ref<T>& graphic, Colour colour)
{
    if (graphic) graphic->colour = colour;
}
inline void Paint(const Ref<Ostrel::UI::Gradient>& gradient, Colour start, Colour end)
{
    if (gradient) gradient->SetColours(start, end);
}

} // namespace Krell
