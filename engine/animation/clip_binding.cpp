#include "engine/animation/clip_binding.h"
#include "engine/animation/playback.h"
#include "engine/log/log.h"
#include "engine/maths/colour.h"
#include "engine/maths/scalar.h"

namespace engine {

// --- members as numbers ----------------------------------------------------------------------------------------------

struct ClipBinding::Channel {
    int count; // of numbers
    Numbers (*read)(const void* at);
    void (*write)(void* at, const Numbers& numbers);
    bool isAngle = false, needsRect = false, isWhole = false;
};

struct ClipBinding::ObjectChannels { // `at` is the scene object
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

struct ClipBinding::ValueChannels { // `at` is the value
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

// --- targets ---------------------------------------------------------------------------------------------------------

ClipBinding::ClipBinding(SceneObject& root, Asset<Clip> clip) : m_root(&root), m_clip(std::move(clip))
{
    m_targets.reserve(m_clip->tracks.size());
    for (auto& track : m_clip->tracks) m_targets.push_back({&track});
    FindTargets();
}

void ClipBinding::FindTargets()
{
    for (auto& target : m_targets)
        if (!target.object && !target.isRefused) Find(target);
}

void ClipBinding::Find(Target& target)
{
    std::string_view text = target.track->target;
    auto colon = text.find(':');
    auto path = text.substr(0, colon);
    SceneObject* owner = path.empty() ? m_root.Get() : m_root->FindChild(path).Get();
    if (!owner) return;
    target.owner = owner;
    const std::string& member = target.track->member;
    if (colon == text.npos) {
        target.channel = ObjectChannels::Find(member);
        if (!target.channel) return Refuse(target, "an object has no member that a clip can change");
        if (target.channel->needsRect && !owner->GetRect()) return Refuse(target, "the object has no rect");
        target.object = owner;
    } else {
        auto* type = Types::Find(text.substr(colon + 1));
        if (!type) return Refuse(target, "there is no such component type");
        for (auto& component : owner->Components())
            if (!target.object && component->GetType().Is(*type)) target.object = component.get();
        if (!target.object) return;
        target.field = target.object->GetType().FindField(member);
        if (!target.field) return Refuse(target, "the component has no such member");
        target.channel = target.field->IsWritable() ? ValueChannels::Find(*target.field->type) : nullptr;
        if (!target.channel) return Refuse(target, "clips change only numbers, flags, vectors and colours");
    }
    if (size_t(target.channel->count) != target.track->curves.size())
        Refuse(target, "the member has " + std::to_string(target.channel->count) + " numbers, the keys have " +
                           std::to_string(target.track->curves.size()));
}

void ClipBinding::Refuse(Target& target, const std::string& why)
{
    target.isRefused = true;
    target.object = nullptr;
    Log::Error("Clip " + m_clip->Name() + " can't change \"" + target.track->target + "\" " + target.track->member +
               " below " + m_root->Path() + ": " + why + ".");
}

// --- values ----------------------------------------------------------------------------------------------------------

static float Evaluate(const ClipTrack& track, int number, double time)
{
    const Curve& curve = track.curves[number];
    if (!track.isFlag) return curve.Evaluate(float(time));
    float value = curve.Keys().front().value;
    for (auto& key : curve.Keys())
        if (key.time <= time) value = key.value;
    return value;
}

void ClipBinding::Write(double time, float weight)
{
    for (auto& target : m_targets) {
        Object* object = target.object.Get();
        if (!object) continue;
        const Channel& channel = *target.channel;
        // Stored members are written in place, properties through a copy.
        Value copy;
        void* at = target.owner;
        if (target.field && target.field->IsStored())
            at = target.field->At(object);
        else if (target.field) {
            copy = target.field->Get(*object);
            if (copy.IsNone()) continue;
            at = const_cast<void*>(copy.Data());
        }
        Numbers now = channel.read(at), wanted;
        for (int i = 0; i < channel.count; ++i) {
            float value = Evaluate(*target.track, i, time), change = value - now.at[i];
            if (channel.isAngle) change = DeltaAngle(now.at[i], value);
            wanted.at[i] = weight >= 1            ? value
                           : target.track->isFlag ? (weight < 0.5f ? now.at[i] : value)
                                                  : now.at[i] + change * weight;
            if (channel.isWhole) wanted.at[i] = std::round(wanted.at[i]);
        }
        if (wanted == now) continue;
        Playback::Get().NoteWritten(*target.owner);
        channel.write(at, wanted);
        if (!copy.IsNone()) target.field->Set(*object, copy);
    }
}

} // namespace engine
