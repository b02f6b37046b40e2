// Builds object trees that are not alive yet: for the loader and for copies.
#pragma once
#include "engine/objects/component.h"

namespace engine {

class TemplateBuilder {
public:
    // The object as it is, with all below it; every pair of original and copy is told.
    template<class F> static std::unique_ptr<SceneObject> CopyTree(const SceneObject& source, F&& tell);
    static std::unique_ptr<SceneObject> CopyTree(const SceneObject& source); // with its handles turned to the copies

    static SceneObject& AddChild(SceneObject& parent, std::unique_ptr<SceneObject> child)
    {
        child->m_parent = &parent;
        child->Moved(); // it may have been placed while it stood alone
        parent.m_children.push_back(std::move(child));
        return *parent.m_children.back();
    }
    template<class F> static void RemoveChildren(SceneObject& parent, F&& goes) // goes(const SceneObject&) → bool
    {
        std::erase_if(parent.m_children, [&](auto& child) { return goes(*child); });
    }
    static Component& AddComponent(SceneObject& object, const TypeInfo& type)
    {
        auto* component = static_cast<Component*>(type.create());
        object.m_components.emplace_back(component);
        component->m_owner = &object;
        return *component;
    }
    static void SetEnabled(Component& component, bool enabled) { component.m_enabled = enabled; }
    static void SetActive(SceneObject& object, bool active) { object.m_activeSelf = active; }
    static void CopyFields(const Object& source, Object& target)
    {
        for (auto* field : source.GetType().Fields())
            if (field->use == Field::Authored) field->type->assign(field->At(&target), field->At(&source));
    }
};

template<class F> std::unique_ptr<SceneObject> TemplateBuilder::CopyTree(const SceneObject& source, F&& tell)
{
    auto object = std::make_unique<SceneObject>();
    tell(const_cast<SceneObject&>(source), *object);
    object->m_name = source.m_name;
    object->m_tag = source.m_tag;
    object->m_layer = source.m_layer;
    object->m_activeSelf = source.m_activeSelf;
    object->m_localPosition = source.m_localPosition;
    object->m_localRotation = source.m_localRotation;
    object->m_localScale = source.m_localScale;
    if (source.m_rect) object->MakeRect().CopyFrom(*source.m_rect);
    object->m_components.reserve(source.m_components.size());
    for (auto& component : source.m_components) {
        Component& copy = AddComponent(*object, component->GetType());
        copy.m_enabled = component->m_enabled;
        tell(*component, copy);
        CopyFields(*component, copy);
    }
    object->m_children.reserve(source.m_children.size());
    for (auto& child : source.m_children) AddChild(*object, CopyTree(*child, tell));
    return object;
}

} // namespace engine
