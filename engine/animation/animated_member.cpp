#include "engine/animation/animated_member.h"
#include "engine/animation/playback.h"
#include "engine/maths/colour.h"
#include "engine/maths/scalar.h"

namespace engine {

// --- kinds of members ------------------------------------------------------------------------------------------------

struct AnimatedMember::Channel {
    int count; // of numbers
    Numbers (*read)(const void* at);
    void (*write)(void* at, const Numbers& numbers);
    bool isAngle = false, needsRect = false, isWhole = false;
};

struct AnimatedMember::ObjectChannels { // `at` is the scene object
    static SceneObject& Object(const void* at)
    {
        return *const_cast<SceneObject*>(static_cast<const SceneObject*>(at));
    }
    static Numbers From(Vector3 v) { return {{v.x, v.y, v.z}}; }
    static Numbers From(Vector2 v) { return {{v.x, v.y}}; }
    static Vector3 Vector(const Numbers& n) { return {n.at[0], n.at[1], n.at[2]}; }
    static Vector2 Pair(const Numbers& n) { return {n.at[0], n.at[1]}; }

    static const Channel* Find(std::string_view member)
    {
        static const std::pair<std::string_view, Channel> channels[] = {
            {"position",
             {3, [](const void* at) { return From(Object(at).LocalPosition()); },
              [](void* at, const Numbers& n) { Object(at).SetLocalPosition(Vector(n)); }}},
            {"rotation",
             {3, [](const void* at) { return From(Object(at).LocalEulerAngles()); },
              [](void* at, const Numbers& n) { Object(at).SetLocalEulerAngles(Vector(n)); }, true}},
            {"scale",
             {3, [](const void* at) { return From(Object(at).LocalScale()); },
              [](void* at, const Numbers& n) { Object(at).SetLocalScale(Vector(n)); }}},
            {"active",
             {1, [](const void* at) { return Numbers{{float(Object(at).IsActiveSelf())}}; },
              [](void* at, const Numbers& n) { Object(at).SetActive(n.at[0] >= 0.5f); }}},
            {"rect.position",
             {2, [](const void* at) { return From(Object(at).GetRect()->AnchoredPosition()); },
              [](void* at, const Numbers& n) { Object(at).GetRect()->SetAnchoredPosition(Pair(n)); }, false, true}},
            {"rect.size",
             {2, [](const void* at) { return From(Object(at).GetRect()->Size()); },
              [](void* at, const Numbers& n) { Object(at).GetRect()->SetSize(Pair(n)); }, false, true}},
            {"rect.pivot",
             {2, [](const void* at) { return From(Object(at).GetRect()->Pivot()); },
              [](void* at, const Numbers& n) { Object(at).GetRect()->SetPivot(Pair(n)); }, false, true}},
            {"rect.anchorMin",
             {2, [](const void* at) { return From(Object(at).GetRect()->AnchorMin()); },
              [](void* at, const Numbers& n) {
                  auto* rect = Object(at).GetRect();
                  rect->SetAnchors(Pair(n), rect->AnchorMax());
              },
              false, true}},
            {"rect.anchorMax",
             {2, [](const void* at) { return From(Object(at).GetRect()->AnchorMax()); },
              [](void* at, const Numbers& n) {
                  auto* rect = Object(at).GetRect();
                  rect->SetAnchors(rect->AnchorMin(), Pair(n));
              },
              false, true}},
        };
        for (auto& [name, channel] : channels)
            if (name == member) return &channel;
        return nullptr;
    }
};

struct AnimatedMember::ValueChannels { // `at` is the value
    template<class T> static Channel Single()
    {
        return {1,
                [](const void* at) { return Numbers{{float(*static_cast<const T*>(at))}}; },
                [](void* at, const Numbers& n) { *static_cast<T*>(at) = T(n.at[0]); },
                false,
                false,
                std::is_integral_v<T>};
    }
    template<class T> static Channel Packed() // nothing but floats
    {
        static_assert(sizeof(T) % sizeof(float) == 0 && sizeof(T) <= sizeof(Numbers));
        return {sizeof(T) / sizeof(float),
                [](const void* at) {
                    Numbers numbers;
                    std::memcpy(numbers.at, at, sizeof(T));
                    return numbers;
                },
                [](void* at, const Numbers& n) { std::memcpy(at, n.at, sizeof(T)); }};
    }
    static const Channel* Find(const ValueType& type)
    {
        static const std::pair<const ValueType*, Channel> channels[] = {
            {&ValueTypeOf<float>(), Single<float>()},     {&ValueTypeOf<double>(), Single<double>()},
            {&ValueTypeOf<int>(), Single<int>()},         {&ValueTypeOf<bool>(), Single<bool>()},
            {&ValueTypeOf<Vector2>(), Packed<Vector2>()}, {&ValueTypeOf<Vector3>(), Packed<Vector3>()},
            {&ValueTypeOf<Vector4>(), Packed<Vector4>()}, {&ValueTypeOf<Colour>(), Packed<Colour>()},
        };
        for (auto& [known, channel] : channels)
            if (known == &type) return &channel;
        return nullptr;
    }
};

// --- one member ------------------------------------------------------------------------------------------------------

AnimatedMember AnimatedMember::Find(SceneObject& owner, std::string_view componentType, std::string_view member,
                                    std::string& why)
{
    AnimatedMember found;
    found.m_owner = &owner;
    auto refuse = [&](const char* reason) {
        why = reason;
        return AnimatedMember();
    };
    if (componentType.empty()) {
        found.m_channel = ObjectChannels::Find(member);
        if (!found.m_channel) return refuse("an object has no member that a clip can change");
        if (found.m_channel->needsRect && !owner.GetRect()) return refuse("the object has no rect");
        found.m_object = &owner;
        return found;
    }
    auto* type = Types::Find(componentType);
    if (!type) return refuse("there is no such component type");
    for (auto& component : owner.Components())
        if (!found.m_object && component->GetType().Is(*type)) found.m_object = component.get();
    if (!found.m_object) return {};
    found.m_field = found.m_object->GetType().FindField(member);
    if (!found.m_field) return refuse("the component has no such member");
    found.m_channel = found.m_field->IsWritable() ? ValueChannels::Find(*found.m_field->type) : nullptr;
    return found.m_channel ? found : refuse("clips change only numbers, flags, vectors and colours");
}

int AnimatedMember::Count() const { return m_channel ? m_channel->count : 0; }

// Stored members are used in place, properties through a copy, which is set when `use` says that it was changed.
template<class F> bool AnimatedMember::Access(F&& use) const
{
    Object* object = m_object.Get();
    if (!object) return false;
    if (!m_field) return use(static_cast<void*>(m_owner)), true;
    if (m_field->IsStored()) return use(m_field->At(object)), true;
    Value copy = m_field->Get(*object);
    if (copy.IsNone()) return false;
    if (use(const_cast<void*>(copy.Data()))) m_field->Set(*object, copy);
    return true;
}

std::optional<AnimatedMember::Numbers> AnimatedMember::Read() const
{
    Numbers numbers;
    bool isThere = Access([&](const void* at) {
        numbers = m_channel->read(at);
        return false;
    });
    return isThere ? std::optional(numbers) : std::nullopt;
}

void AnimatedMember::Write(const Numbers& numbers) const
{
    Access([&](void* at) {
        if (numbers == m_channel->read(at)) return false;
        Playback::Get().NoteWritten(*m_owner);
        m_channel->write(at, numbers);
        return true;
    });
}

AnimatedMember::Numbers AnimatedMember::Blend(const Numbers& from, const Numbers& to, float weight, bool isFlag) const
{
    Numbers result = weight >= (isFlag ? 0.5f : 1.f) ? to : from;
    for (int i = 0; i < m_channel->count; ++i) {
        if (!isFlag && weight < 1)
            result.at[i] += (m_channel->isAngle ? DeltaAngle(from.at[i], to.at[i]) : to.at[i] - from.at[i]) * weight;
        if (m_channel->isWhole) result.at[i] = std::round(result.at[i]);
    }
    return result;
}

} // namespace engine
