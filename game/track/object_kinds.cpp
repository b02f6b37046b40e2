#include "game/track/object_kinds.h"

namespace Krell {

ObjectKind::ObjectKind(const TypeInfo& (*type)(), bool isDangerous, bool liesOnSpline)
    : isDangerous(isDangerous), liesOnSpline(liesOnSpline), m_type(type), m_next(s_first)
{
    s_first = this;
}

const ObjectKind* ObjectKind::Of(const SceneObject& object, Component** component)
{
    for (auto& candidate : object.Components())
        for (auto* kind = s_first; kind; kind = kind->m_next)
            if (candidate->GetType().Is(kind->m_type())) {
                if (component) *component = candidate.get();
                return kind;
            }
    return nullptr;
}

Ref<SceneObject> ObjectPlacement::SpawnObject(std::string_view name) const
{
    auto pool = pools.GetPool(name);
    auto object = pool ? pools.Spawn(*pool) : nullptr;
    if (!object) {
        Log::Error("There is no object in the pool \"" + std::string(name) + "\"");
        return nullptr;
    }
    object->SetParent(&Parent(), false);
    object->SetLocalPosition({});
    object->SetLocalRotation({});
    return object;
}

} // namespace Krell
