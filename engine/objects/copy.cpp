// Copying scene objects: first the tree with all field values, then every handle that points into the original is
// turned to the copy.
#include "engine/objects/objects.h"
#include "engine/objects/template_builder.h"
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
} // namespace

static std::unique_ptr<SceneObject> CopyWhole(const SceneObject& source)
{
    static Copies copies; // free again before any hook runs, so that hooks may copy, too
    copies.Clear();
    auto tree = TemplateBuilder::CopyTree(source, [](Object& original, Object& copy) { copies.Add(original, copy); });
    for (auto& [original, copy] : copies.Pairs())
        for (auto* field : copy->GetType().Fields())
            if (field->use == Field::Authored && field->type->remap) field->type->remap(field->At(copy), copies);
    return tree;
}
std::unique_ptr<SceneObject> TemplateBuilder::CopyTree(const SceneObject& source) { return CopyWhole(source); }

static SceneObject& CopyInto(const SceneObject& source, SceneObject* parent,
                             const std::pair<Vector3, Quaternion>* place)
{
    auto copy = CopyWhole(source);
    SceneObject& result = *copy;
    result.SetName(source.Name() + "(Clone)");
    if (place) {
        // Placed in the world first, then parented.
        result.SetLocalRotation(parent ? parent->Rotation().Inverse() * place->second : place->second);
        result.SetLocalPosition(parent ? parent->PointToLocal(place->first) : place->first);
    }
    World::Get().Attach(std::move(copy), parent, source.GetScene().Get());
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
        TemplateBuilder::CopyFields(source, copy);
        TemplateBuilder::SetEnabled(copy, source.IsEnabled());
    });
}

} // namespace engine
