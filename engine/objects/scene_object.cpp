#include "engine/objects/scene_object.h"
#include "engine/log/log.h"
#include "engine/objects/component.h"
#include "engine/objects/describe.h"
#include "engine/objects/world.h"

namespace engine {

DESCRIBE(SceneObject)
{
    PROPERTY(name, Name, SetName)
    READONLY(activeInHierarchy, IsActive)
    MEMBERS(SetActive)
}

Object& detail::AsObject(Component& component) { return component; }

SceneObject::SceneObject() { ++World::Get().objectCount; }
SceneObject::~SceneObject() { --World::Get().objectCount; }

SceneObject& SceneObject::Create(std::string name, SceneObject* parent)
{
    auto object = std::make_unique<SceneObject>();
    SceneObject& created = *object;
    created.m_name = std::move(name);
    if (parent) created.m_layer = parent->m_layer;
    World::Get().Attach(std::move(object), parent);
    return created;
}

SceneObject& SceneObject::Create(std::string name, Scene& scene)
{
    auto object = std::make_unique<SceneObject>();
    SceneObject& created = *object;
    created.m_name = std::move(name);
    World::Get().Attach(std::move(object), nullptr, &scene);
    return created;
}

void SceneObject::SetLayerBelow(int layer)
{
    SetLayer(layer);
    for (auto& child : m_children) child->SetLayerBelow(layer);
}

void SceneObject::SetActive(bool active)
{
    if (m_activeSelf == active || World::Get().IsDying(*this)) return;
    m_activeSelf = active;
    World::Get().Refresh(*this);
}

// --- hierarchy -------------------------------------------------------------------------------------------------------

Ref<Scene> SceneObject::GetScene() const
{
    auto* root = this;
    while (root->m_parent) root = root->m_parent;
    return root->m_scene;
}

std::vector<std::unique_ptr<SceneObject>>& SceneObject::Siblings()
{
    return m_parent ? m_parent->m_children : m_scene->m_roots;
}

void SceneObject::SetParent(SceneObject* parent, bool keepWorldPlacement)
{
    if (parent == m_parent || IsDestroyed()) return;
    if (parent && parent->IsBelow(*this)) {
        Log::Write(LogType::Error, "An object can't become the child of what stands below it.", this);
        return;
    }
    if (!m_parent && !m_scene) {
        Log::Write(LogType::Error, "The root of a template can't be moved.", this);
        return;
    }
    Vector3 position = Position(), scale = WorldScale();
    Quaternion rotation = Rotation();
    auto scene = GetScene();
    auto self = World::Get().Detach(*this);
    m_scene = parent ? nullptr : scene.Get();
    m_parent = parent;
    Moved();
    if (keepWorldPlacement) {
        Vector3 above = parent ? parent->WorldScale() : Vector3(1, 1, 1);
        auto share = [](float own, float parents) { return parents == 0 ? own : own / parents; };
        m_localScale = {share(scale.x, above.x), share(scale.y, above.y), share(scale.z, above.z)};
        SetPositionAndRotation(position, rotation);
    }
    World::Get().Attach(std::move(self), parent);
}

Ref<SceneObject> SceneObject::Child(int index) const
{
    return index >= 0 && index < ChildCount() ? m_children[index].get() : nullptr;
}

int SceneObject::SiblingIndex() const
{
    if (!m_parent && !m_scene) return 0;
    auto& siblings = const_cast<SceneObject*>(this)->Siblings();
    for (size_t i = 0; i < siblings.size(); ++i)
        if (siblings[i].get() == this) return int(i);
    return 0;
}

void SceneObject::SetSiblingIndex(int index)
{
    if (!m_parent && !m_scene) return;
    auto& siblings = Siblings();
    int from = SiblingIndex(), to = std::clamp(index, 0, int(siblings.size()) - 1);
    if (from == to) return;
    ++World::Get().canvasVersion;
    if (from < to)
        std::rotate(siblings.begin() + from, siblings.begin() + from + 1, siblings.begin() + to + 1);
    else
        std::rotate(siblings.begin() + to, siblings.begin() + from, siblings.begin() + from + 1);
}

bool SceneObject::IsBelow(const SceneObject& other) const
{
    for (auto* object = this; object; object = object->m_parent)
        if (object == &other) return true;
    return false;
}

Ref<SceneObject> SceneObject::FindChild(std::string_view path) const
{
    auto slash = path.find('/');
    auto name = path.substr(0, slash);
    for (auto& child : m_children) {
        if (child->m_name != name) continue;
        if (slash == path.npos) return child.get();
        if (auto found = child->FindChild(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

Ref<SceneObject> SceneObject::FindBelow(std::string_view name) const
{
    for (auto& child : m_children) {
        if (child->m_name == name) return child.get();
        if (auto found = child->FindBelow(name)) return found;
    }
    return nullptr;
}

std::vector<Ref<SceneObject>> SceneObject::ChildrenWithTag(std::string_view tag) const
{
    std::vector<Ref<SceneObject>> found;
    for (auto& child : m_children)
        if (child->m_tag == tag) found.push_back(child.get());
    return found;
}

SceneObject& SceneObject::Root()
{
    auto* root = this;
    while (root->m_parent) root = root->m_parent;
    return *root;
}

std::string SceneObject::Path() const { return m_parent ? m_parent->Path() + "/" + m_name : m_name; }

// --- components ------------------------------------------------------------------------------------------------------

Component& SceneObject::Add(const TypeInfo& type) { return World::Get().AddComponent(*this, type); }

Component* SceneObject::Add(std::string_view typeName)
{
    auto* type = Types::Find(typeName);
    if (type && type->create && type->Is(TypeOf<Component>())) return &Add(*type);
    Log::Write(LogType::Error, "There is no component type \"" + std::string(typeName) + "\" to add.", this);
    return nullptr;
}

// --- placement -------------------------------------------------------------------------------------------------------

void SceneObject::UpdatePlace() const
{
    Matrix4 local = Matrix4::TRS(LocalPosition(), m_localRotation, m_localScale);
    if (m_parent) {
        auto& above = m_parent->WorldPlace();
        m_place.matrix = above.matrix * local;
        m_place.rotation = above.rotation * m_localRotation;
    } else {
        m_place.matrix = local;
        m_place.rotation = m_localRotation;
    }
    m_place.position = m_place.matrix.MultiplyPoint({0, 0, 0});
    ++m_place.version;
    m_placed = true;
}

// Whoever is placed has placed parents: below an object that waits to be placed all the others wait, too.
void SceneObject::Moved() const
{
    if (!m_placed) return;
    m_placed = false;
    ++detail::g_moves[ObjectSlot()];
    if (m_rect) ++World::Get().rectVersion;
    for (auto& child : m_children) child->Moved();
}

Vector3 SceneObject::LocalPosition() const
{
    if (!m_rect) return m_localPosition;
    Vector2 point = m_rect->AnchorPoint() + m_rect->m_position;
    return {point.x, point.y, m_localPosition.z};
}

void SceneObject::SetLocalPosition(Vector3 position)
{
    m_localPosition = position;
    if (m_rect) m_rect->m_position = Vector2(position.x, position.y) - m_rect->AnchorPoint();
    Moved();
}
void SceneObject::SetLocalRotation(Quaternion rotation)
{
    m_localRotation = rotation;
    Moved();
}
void SceneObject::SetLocalScale(Vector3 scale)
{
    m_localScale = scale;
    Moved();
}
void SceneObject::SetPosition(Vector3 position)
{
    SetLocalPosition(m_parent ? m_parent->PointToLocal(position) : position);
}
void SceneObject::SetRotation(Quaternion rotation)
{
    SetLocalRotation(m_parent ? m_parent->Rotation().Inverse() * rotation : rotation);
}
void SceneObject::SetPositionAndRotation(Vector3 position, Quaternion rotation)
{
    SetPosition(position);
    SetRotation(rotation);
}
Vector3 SceneObject::WorldScale() const
{
    Vector3 scale = m_localScale;
    for (auto* object = m_parent; object; object = object->m_parent) {
        scale.x *= object->m_localScale.x;
        scale.y *= object->m_localScale.y;
        scale.z *= object->m_localScale.z;
    }
    return scale;
}

RectPlacement& SceneObject::MakeRect()
{
    if (!m_rect) {
        m_rect = std::make_unique<RectPlacement>(*this);
        ++World::Get().canvasVersion;
        Moved();
    }
    return *m_rect;
}

} // namespace engine
