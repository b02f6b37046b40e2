// Copying scene objects: first the tree with all field values, then every handle that points into the original is
// turned to the copy.
#include "engine/objects/objects.h"
#include "engine/objects/world.h"

namespace engine {

namespace {
// Where the copy of each object stands in the list: looked up by slot, so that no map has to be built.
uint32_t s_placeOf[detail::kMaxObjects];

class Copies final : public ObjectMap {
public:
    void Add(Object& original, Object& copy)
    {
        s_placeOf[original.ObjectSlot()] = uint32_t(m_pairs.size());
        m_pairs.push_back({&original, &copy});
    }
    Object* Find(Object* original) const override
    {
        uint32_t place = s_placeOf[original->ObjectSlot()];
        return place < m_pairs.size() && m_pairs[place].first == original ? m_pairs[place].second : nullptr;
    }
    void Clear() { m_pairs.clear(); }
    const std::vector<std::pair<Object*, Object*>>& Pairs() const { return m_pairs; }

private:
    std::vector<std::pair<Object*, Object*>> m_pairs;
};

void CopyFields(const Object& source, Object& target)
{
    for (auto* field : source.GetType().Fields())
        if (field->use == Field::Authored) field->type->assign(field->At(&target), field->At(&source));
}
} // namespace

// A friend of objects and components: it builds trees that are not alive yet.
class TemplateBuilder {
public:
    static std::unique_ptr<SceneObject> CopyTree(const SceneObject& source, Copies& copies)
    {
        auto object = std::make_unique<SceneObject>();
        copies.Add(const_cast<SceneObject&>(source), *object);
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
            auto* copy = static_cast<Component*>(component->GetType().create());
            object->m_components.emplace_back(copy);
            copy->m_owner = object.get();
            copy->m_enabled = component->m_enabled;
            copies.Add(*component, *copy);
            CopyFields(*component, *copy);
        }
        object->m_children.reserve(source.m_children.size());
        for (auto& child : source.m_children) {
            object->m_children.push_back(CopyTree(*child, copies));
            object->m_children.back()->m_parent = object.get();
        }
        return object;
    }

    static void TurnHandles(const Copies& copies)
    {
        for (auto& [original, copy] : copies.Pairs())
            for (auto* field : copy->GetType().Fields())
                if (field->type && field->type->remap && field->use == Field::Authored)
                    field->type->remap(field->At(copy), copies);
    }

    static void SetEnabled(Component& component, bool enabled) { component.m_enabled = enabled; }
};

static SceneObject& CopyInto(const SceneObject& source, SceneObject* parent, const std::pair<Vector3, Quaternion>* place)
{
    static Copies copies; // free again before any hook runs, so that hooks may copy, too
    copies.Clear();
    auto copy = TemplateBuilder::CopyTree(source, copies);
    TemplateBuilder::TurnHandles(copies);
    SceneObject& result = *copy;
    result.SetName(source.Name() + "(Clone)");
    if (place) {
        // Placed in the world first, then parented.
        result.SetLocalRotation(parent ? parent->Rotation().Inverse() * place->second : place->second);
        result.SetLocalPosition(parent ? parent->PointToLocal(place->first) : place->first);
    }
    World::Get().Attach(std::move(copy), parent);
    return result;
}

SceneObject& Copy(const SceneObject& source, SceneObject* parent) { return CopyInto(source, parent, nullptr); }

SceneObject& Copy(const SceneObject& source, Vector3 position, Quaternion rotation, SceneObject* parent)
{
    std::pair place(position, rotation);
    return CopyInto(source, parent, &place);
}

Component& CopyWith(const Component& source, SceneObject* parent)
{
    auto& siblings = source.Owner().Components();
    size_t index = 0;
    while (siblings[index].get() != &source) ++index;
    return *Copy(source.Owner(), parent).Components()[index];
}

Component& CopyComponent(const Component& source, SceneObject& target)
{
    return World::Get().AddComponent(target, source.GetType(), [&](Component& copy) {
        CopyFields(source, copy);
        TemplateBuilder::SetEnabled(copy, source.IsEnabled());
    });
}

} // namespace engine
