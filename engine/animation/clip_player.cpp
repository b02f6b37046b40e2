#include "engine/animation/clip_player.h"
#include "engine/animation/playback.h"

namespace engine {

DESCRIBE(ClipState) { STATES(speed, weight, time) }
DESCRIBE(ClipPlayer, Component)
{
    MEMBERS(clip, clips, unscaled)
    OVERLOAD(Play, bool())
    OVERLOAD(Play, bool(std::string_view))
    OVERLOAD(Stop, void())
}

// What is pooled asks for its memory now, not when it is first seen.
void ClipPlayer::OnCreate()
{
    if (clip || !clips.empty()) Collect();
}
void ClipPlayer::OnEnable() { Playback::Get().players.Add(*this); }
void ClipPlayer::OnDisable() { Playback::Get().players.Remove(*this); }

// --- clips -----------------------------------------------------------------------------------------------------------

void ClipPlayer::Collect()
{
    if (m_isCollected) return;
    m_isCollected = true;
    for (auto& each : clips)
        if (each) Add(each);
    if (clip && !Find(clip->ShortName())) Add(clip);
}

void ClipPlayer::Add(Asset<Clip> added, std::string name)
{
    Collect();
    if (!added) return;
    if (name.empty()) name = added->ShortName();
    Remove(name);
    auto& state = *m_states.emplace_back(std::make_unique<ClipState>());
    state.m_name = std::move(name);
    state.m_clip = std::move(added);
    if (WasCreated()) Bind(state);
}

void ClipPlayer::Remove(std::string_view name)
{
    Collect();
    auto found = std::ranges::find(
        m_states, name, [](auto& state) -> auto& { return state->m_name; });
    if (found == m_states.end()) return;
    (*found)->MarkDestroyed();
    m_removed.push_back(std::move(*found));
    m_states.erase(found);
}

Ref<ClipState> ClipPlayer::Find(std::string_view name)
{
    Collect();
    for (auto& state : m_states)
        if (state->m_name == name) return state.get();
    return nullptr;
}

std::vector<Ref<ClipState>> ClipPlayer::States()
{
    Collect();
    std::vector<Ref<ClipState>> states;
    for (auto& state : m_states) states.push_back(state.get());
    return states;
}

// --- playing ---------------------------------------------------------------------------------------------------------

void ClipPlayer::Start(ClipState& state)
{
    if (state.m_isPlaying) return;
    state.m_isPlaying = true;
    state.m_isFresh = true;
}

bool ClipPlayer::Play()
{
    if (!clip) return false;
    Collect();
    for (auto& state : m_states)
        if (state->m_clip == clip) return Play(state->m_name);
    Add(clip);
    return Play(clip->ShortName());
}
bool ClipPlayer::Play(std::string_view name)
{
    auto playing = Find(name);
    if (!playing) return false;
    for (auto& state : m_states)
        if (state.get() != playing) Stop(state->m_name);
    playing->weight = playing->m_target = 1;
    playing->m_rate = 0;
    Start(*playing);
    return true;
}

void ClipPlayer::Stop()
{
    for (auto& state : m_states) Stop(state->m_name);
}
void ClipPlayer::Stop(std::string_view name)
{
    auto state = Find(name);
    if (!state || !state->m_isPlaying) return;
    state->m_isPlaying = false;
    state->time = 0;
}

void ClipPlayer::Rewind()
{
    for (auto& state : m_states) Rewind(state->m_name);
}
void ClipPlayer::Rewind(std::string_view name)
{
    auto state = Find(name);
    if (!state) return;
    state->time = 0;
    state->m_isFresh = true;
}

bool ClipPlayer::IsPlaying() const
{
    return std::ranges::any_of(m_states, [](auto& state) { return state->m_isPlaying; });
}
bool ClipPlayer::IsPlaying(std::string_view name)
{
    auto state = Find(name);
    return state && state->m_isPlaying;
}

void ClipPlayer::Blend(std::string_view name, float weight, float seconds)
{
    auto state = Find(name);
    if (!state) return;
    if (!state->m_isPlaying) state->weight = 0;
    Start(*state);
    state->m_target = weight;
    state->m_rate = seconds > 0 ? std::abs(weight - state->weight) / seconds : 0;
    if (seconds <= 0) state->weight = weight;
}

void ClipPlayer::Bind(ClipState& state)
{
    if (!state.m_binding) state.m_binding = std::make_unique<ClipBinding>(Owner(), state.m_clip);
}

void ClipPlayer::Advance(double seconds)
{
    m_removed.clear();
    // Written values may run code of the game, which may add and remove clips.
    for (size_t i = 0; i < m_states.size() && IsActiveAndEnabled(); ++i) {
        ClipState& state = *m_states[i];
        if (!state.m_isPlaying) continue;
        if (state.m_rate > 0) {
            state.weight = MoveTowards(state.weight, state.m_target, state.m_rate * float(seconds));
            if (state.weight == state.m_target) state.m_rate = 0;
        }
        ClipClock clock{state.time, state.m_isFresh};
        bool ended = AdvanceClip(*state.m_clip, clock, seconds * std::max(0.f, state.speed),
                                 [&](const ClipEvent& event) { Playback::Get().Add(state.m_clip, event); });
        ended = ended && !state.m_clip->loop;
        state.time = ended ? 0 : clock.time;
        state.m_isFresh = clock.isFresh;
        state.m_isPlaying = !ended;
        Bind(state);
        if (state.weight > 0) state.m_binding->Write(clock.time, state.weight);
    }
    Playback::Get().Tell(*this);
}

} // namespace engine
