#include "engine/animation/playback.h"
#include "engine/animation/animator.h"
#include "engine/animation/clip_player.h"
#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "engine/app/time.h"
#include "engine/content/scene_reader.h"
#include "engine/log/log.h"
#include "engine/objects/world.h"

namespace engine {

static Session<Playback> s_playback;
Playback& Playback::Get() { return *s_playback; }

void Playback::Advance()
{
    m_written.clear();
    m_hasHearers = false;
    World::Get().ForEach(HookAnimated, "OnAnimated", [this](Component&) { m_hasHearers = true; });
    auto advance = [this](auto& component) {
        m_due.clear();
        component.Advance(component.unscaled ? Time::UnscaledDelta() : Time::Delta());
    };
    animators.ForEach("animators", advance);
    players.ForEach("clip players", advance);
    if (m_written.empty()) return;
    std::ranges::sort(m_written);
    World::Get().ForEach(HookAnimated, "OnAnimated", [this](Component& component) {
        if (std::ranges::binary_search(m_written, &component.Owner())) component.OnAnimated();
    });
}

void Playback::NoteWritten(SceneObject& owner)
{
    if (m_hasHearers && (m_written.empty() || m_written.back() != &owner)) m_written.push_back(&owner);
}

void Playback::Tell(Component& component)
{
    Ref<Component> self = &component;
    for (size_t i = 0; i < m_due.size(); ++i) {
        if (!self || !self->Owner().IsActive()) break;
        Due& due = m_due[i];
        if (due.event)
            Call(self->Owner(), static_cast<Clip&>(*due.keeper), *due.event);
        else if (auto* animator = static_cast<Animator*>(self.Get()))
            Guard(due.hook->GetType().Name(), [&] {
                if (due.enters)
                    due.hook->OnStateEnter(*animator);
                else
                    due.hook->OnStateExit(*animator);
            });
    }
    m_due.clear();
}

// --- events ----------------------------------------------------------------------------------------------------------

// The event's value as the parameter wants it; none when it doesn't fit.
static Value ReadConstant(const ValueType* type, const Clip& clip, const ClipEvent& event)
{
    const Json& json = *event.value.json;
    if (!type) { // takes anything
        if (json.is_string()) return json.get<std::string>();
        if (json.is_boolean()) return json.get<bool>();
        if (json.is_number_integer()) return json.get<int>();
        return json.get<float>();
    }
    SceneReader reader(clip.Name()); // follows paths of assets, too
    std::vector<std::max_align_t> room(type->size / sizeof(std::max_align_t) + 1);
    type->construct(room.data());
    Value value;
    if (type->kind != Kind::Reference && reader.Read(*type, room.data(), json, event.call))
        value = {*type, room.data()};
    type->destroy(room.data());
    if (value.IsNone())
        Log::Error("Clip " + clip.Name() + ": the event " + event.call + " has a value that doesn't fit.");
    return value;
}

void Playback::Call(SceneObject& object, const Clip& clip, const ClipEvent& event)
{
    m_called.clear();
    for (auto& component : object.Components())
        if (component->WasCreated()) m_called.push_back(component.get());
    bool heard = false;
    for (auto& component : m_called) {
        if (!component) continue;
        auto& type = component->GetType();
        const Method* method = event.value.json ? type.FindMethod(event.call, 1) : nullptr;
        Value value;
        if (method)
            value = ReadConstant(method->parameters[0](), clip, event);
        else
            method = type.FindMethod(event.call, 0);
        if (!method) continue;
        heard = true;
        if (method->Count() == 1 && value.IsNone()) continue;
        Guard(type.Name(), [&] { method->Call(*component, {&value, size_t(method->Count())}); });
    }
    if (!heard && std::ranges::find(m_unheard, &event) == m_unheard.end()) {
        m_unheard.push_back(&event);
        Log::Write(LogType::Warning,
                   "Nobody on the object hears the event " + event.call + " of clip " + clip.Name() + ".", &object);
    }
}

static const FramePart s_part(Phase::Animation, "animation", [] { Playback::Get().Advance(); });

} // namespace engine
