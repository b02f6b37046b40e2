// SceneObject: a named place in a scene with components and children. Placement, hierarchy, search.
//
// Axes: +x right, +y up, +z forward. Scenes own their root objects, objects their children and components; everybody
// else holds a Ref. Functions that find something return a Ref, which is none when there is nothing.
#pragma once
#include "engine/maths/matrix.h"
#include "engine/maths/quaternion.h"
#include "engine/maths/vector.h"
#include "engine/objects/rect_placement.h"
#include "engine/reflect/declare.h"

namespace engine {

class Component;
class Scene;

namespace detail {
inline uint32_t g_moves[kMaxObjects]; // by slot, close together for those who watch many objects
}

class SceneObject final : public Object {
    TYPE(SceneObject)
public:
    // Active and alive at once. With neither parent nor scene it stands in the scene that was loaded first, and
    // outlives all others.
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    static SceneObject& Create(std::string name, Scene& scene);
    SceneObject(); // for loaders and templates; not in any scene
    ~SceneObject() override;

    const std::string& Name() const { return m_name; }
    void SetName(std::string_view name) { m_name = name; } // pooled objects get new ones without new memory
    const std::string& Tag() const { return m_tag; }
    void SetTag(std::string tag) { m_tag = std::move(tag); }
    int Layer() const { return m_layer; } // 0 to 31
    void SetLayer(int layer) { m_layer = uint8_t(layer); }
    void SetLayerBelow(int layer); // on this object and everything below

    // --- active
    bool IsActiveSelf() const { return m_activeSelf; } // the own flag
    bool IsActive() const { return m_active; }         // and every parent's; never true in a template
    void SetActive(bool active); // runs OnCreate and OnEnable, or OnDisable, of what it concerns inside the call

    // --- hierarchy
    Ref<SceneObject> Parent() const { return m_parent; }
    void SetParent(SceneObject* parent, bool keepWorldPlacement = true);
    int ChildCount() const { return int(m_children.size()); }
    Ref<SceneObject> Child(int index) const; // none beyond the ends
    const std::vector<std::unique_ptr<SceneObject>>& Children() const { return m_children; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);                         // cut to what there is
    bool IsBelow(const SceneObject& other) const;            // itself counts
    Ref<SceneObject> FindChild(std::string_view path) const; // "Arm/Hand": direct children by exact name
    Ref<SceneObject> FindBelow(std::string_view name) const; // depth first, itself excluded
    std::vector<Ref<SceneObject>> ChildrenWithTag(std::string_view tag) const;
    SceneObject& Root();
    Ref<Scene> GetScene() const;
    std::string Path() const; // "Root/Arm/Hand", for messages

    // --- components
    template<class T> T& Add(); // include component.h
    Component& Add(const TypeInfo& type);
    Component* Add(std::string_view typeName); // none and a logged error for an unknown name
    const std::vector<std::unique_ptr<Component>>& Components() const { return m_components; }

    // T: a component class, a base of some, or an interface. In component order.
    template<class T> Ref<T> Get() const;
    template<class T> std::vector<Ref<T>> GetAll() const;
    // This object first, then depth first in the order of children; inactive objects only when asked.
    template<class T> Ref<T> GetBelow(bool inactiveToo = false) const;
    template<class T> std::vector<Ref<T>> GetAllBelow(bool inactiveToo = false) const;
    template<class T> Ref<T> GetAbove() const;                                     // this object included
    template<class T, class F> void VisitBelow(bool inactiveToo, F&& visit) const; // visit(T&) → false stops

    // --- placement in the world
    Vector3 Position() const { return WorldPlace().position; }
    Quaternion Rotation() const { return WorldPlace().rotation; }
    Vector3 EulerAngles() const { return Rotation().EulerAngles(); } // degrees, 0 to 360
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetEulerAngles(Vector3 degrees) { SetRotation(Quaternion::Euler(degrees)); }
    void SetPositionAndRotation(Vector3 position, Quaternion rotation);
    Vector3 WorldScale() const; // exact only without shear
    Vector3 Right() const { return Rotation() * Vector3(1, 0, 0); }
    Vector3 Up() const { return Rotation() * Vector3(0, 1, 0); }
    Vector3 Forward() const { return Rotation() * Vector3(0, 0, 1); }
    // --- placement below the parent
    Vector3 LocalPosition() const;
    Quaternion LocalRotation() const { return m_localRotation; }
    Vector3 LocalEulerAngles() const { return m_localRotation.EulerAngles(); }
    Vector3 LocalScale() const { return m_localScale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
    void SetLocalScale(Vector3 scale);

    const Matrix4& LocalToWorld() const { return WorldPlace().matrix; }
    Matrix4 WorldToLocal() const { return LocalToWorld().Inverse(); }
    Vector3 PointToWorld(Vector3 local) const { return LocalToWorld().MultiplyPoint(local); }
    Vector3 PointToLocal(Vector3 world) const { return WorldToLocal().MultiplyPoint(world); }
    Vector3 DirectionToWorld(Vector3 local) const { return Rotation() * local; }
    Vector3 DirectionToLocal(Vector3 world) const { return Rotation().Inverse() * world; }
    // Grows with every change of the world placement: for those who keep something computed from it.
    uint32_t PlacementVersion() const { return WorldPlace().version; }
    // The same without finding the placement: differs when it has changed since it was last read.
    uint32_t MoveCount() const { return detail::g_moves[ObjectSlot()]; }

    // A rectangle of the canvas; none on ordinary objects. See rect_placement.h.
    RectPlacement* GetRect() const { return m_rect.get(); }
    RectPlacement& MakeRect();

private:
    friend class World;
    friend class Scene;
    friend class RectPlacement;
    friend class TemplateBuilder;

    struct Place {
        Matrix4 matrix;
        Quaternion rotation;
        Vector3 position;
        uint32_t version = 0;
    };
    const Place& WorldPlace() const
    {
        if (!m_placed) UpdatePlace();
        return m_place;
    }
    void UpdatePlace() const;
    void Moved() const; // the world placement of this object and everything below has to be found anew
    std::vector<std::unique_ptr<SceneObject>>& Siblings();

    std::string m_name, m_tag;
    SceneObject* m_parent = nullptr;
    Scene* m_scene = nullptr; // of roots and everything below; none in templates
    std::vector<std::unique_ptr<SceneObject>> m_children;
    std::vector<std::unique_ptr<Component>> m_components;
    std::unique_ptr<RectPlacement> m_rect;

    Vector3 m_localPosition;
    Quaternion m_localRotation;
    Vector3 m_localScale{1, 1, 1};
    mutable Place m_place;
    mutable bool m_placed = false;
    bool m_activeSelf = true, m_active = false, m_doomed = false;
    uint8_t m_layer = 0;
};

namespace detail {
// The object as a T. Registered classes are told apart by their type, interfaces by the compiler.
template<class T> T* CastObject(Object& object)
{
    if constexpr (requires { typename T::Self; }) {
        return object.GetType().Is(T::StaticType()) ? static_cast<T*>(&object) : nullptr;
    } else
        return dynamic_cast<T*>(&object);
}
Object& AsObject(Component& component);
} // namespace detail

template<class T> Ref<T> SceneObject::Get() const
{
    for (auto& component : m_components)
        if (T* found = detail::CastObject<T>(detail::AsObject(*component))) return found;
    return nullptr;
}
template<class T> std::vector<Ref<T>> SceneObject::GetAll() const
{
    std::vector<Ref<T>> all;
    for (auto& component : m_components)
        if (T* found = detail::CastObject<T>(detail::AsObject(*component))) all.push_back(found);
    return all;
}
template<class T, class F> void SceneObject::VisitBelow(bool inactiveToo, F&& visit) const
{
    bool goOn = true;
    auto walk = [&](auto& self, const SceneObject& object) -> void {
        if (!inactiveToo && !object.IsActive()) return;
        for (size_t i = 0; goOn && i < object.m_components.size(); ++i)
            if (T* found = detail::CastObject<T>(detail::AsObject(*object.m_components[i]))) goOn = visit(*found);
        for (size_t i = 0; goOn && i < object.m_children.size(); ++i) self(self, *object.m_children[i]);
    };
    walk(walk, *this);
}
template<class T> Ref<T> SceneObject::GetBelow(bool inactiveToo) const
{
    Ref<T> first;
    VisitBelow<T>(inactiveToo, [&](T& found) {
        first = &found;
        return false;
    });
    return first;
}
template<class T> std::vector<Ref<T>> SceneObject::GetAllBelow(bool inactiveToo) const
{
    std::vector<Ref<T>> all;
    VisitBelow<T>(inactiveToo, [&](T& found) {
        all.push_back(&found);
        return true;
    });
    return all;
}
template<class T> Ref<T> SceneObject::GetAbove() const
{
    for (auto* object = this; object; object = object->m_parent)
        if (auto found = object->Get<T>()) return found;
    return nullptr;
}

} // namespace engine
