#include "engine/animation/animator.h"
#include "engine/animation/playback.h"
#include "engine/log/log.h"

namespace engine {

DESCRIBE(Animator, Component)
{
    MEMBERS(controller, unscaled, speed, warnings)
    OVERLOAD(Play, void(std::string_view))
    OVERLOAD(SetTrigger, void(std::string_view))
}

int Animator::Hash(std::string_view name)
{
    uint32_t hash = 2166136261u;
    for (unsigned char c : name) hash = (hash ^ c) * 16777619u;
    return int(hash);
}

void Animator::OnEnable() { Playback::Get().animators.Add(*this); }
void Animator::OnDisable()
{
    Playback::Get().animators.Remove(*this);
    if (!Owner().IsActive()) m_hasBegun = false;
}

void Animator::SetController(Asset<AnimatorController> newController)
{
    controller = std::move(newController);
    m_hasBegun = false;
}

void Animator::Begin()
{
    m_hasBegun = true;
    m_values.clear();
    m_requests.clear();
    if (!controller) return m_layers.clear();
    for (auto& parameter : controller->Parameters()) m_values.push_back(parameter.value);
    // What had been moved before this beginning is given back by the first layer. Lists keep their memory: what is
    // pooled begins again and again.
    for (size_t i = 1; i < m_layers.size(); ++i) {
        auto& left = m_layers[i].moved;
        m_layers[0].moved.insert(m_layers[0].moved.end(), left.begin(), left.end());
        left.clear();
    }
    m_layers.resize(controller->layers.size());
    for (auto& layer : m_layers) layer = {.moved = std::move(layer.moved)};
    if (!m_bindings.empty()) return;
    // What the clips need is asked for now, and not in the middle of the game.
    for (size_t i = 0; i < m_layers.size(); ++i) {
        size_t most = 0;
        for (auto& state : controller->layers[i].states)
            if (state.clip) most = std::max(most, Bind(state.clip).Targets().size());
        m_layers[i].moved.reserve(2 * most); // those of the state before find their way back meanwhile
        m_writes.reserve(m_writes.capacity() + 2 * most);
    }
}

// --- parameters ------------------------------------------------------------------------------------------------------

int Animator::FindParameter(int hash)
{
    if (!m_hasBegun) Begin();
    int place = controller ? controller->FindParameter(hash) : -1;
    if (place < 0 && warnings)
        Log::Write(LogType::Warning,
                   "An unknown parameter of the animator was used (hash " + std::to_string(hash) + ").", this);
    return place;
}
void Animator::Set(int parameter, double value)
{
    if (int place = FindParameter(parameter); place >= 0) m_values[place] = value;
}
double Animator::Read(int parameter)
{
    int place = FindParameter(parameter);
    return place >= 0 ? m_values[place] : 0;
}

// --- states ----------------------------------------------------------------------------------------------------------

void Animator::Play(std::string_view state, int layer, float share)
{
    if (!m_hasBegun) Begin();
    int first = std::max(layer, 0), last = layer < 0 ? int(m_layers.size()) : std::min(layer + 1, int(m_layers.size()));
    for (int i = first; i < last; ++i)
        if (int found = controller->layers[i].FindState(state); found >= 0) {
            std::erase_if(m_requests, [i](auto& request) { return request.layer == i; });
            m_requests.push_back({i, found, share});
            return;
        }
    if (warnings) Log::Write(LogType::Warning, "The animator has no state \"" + std::string(state) + "\".", this);
}

std::string_view Animator::CurrentState(int layer) const
{
    if (!m_hasBegun || layer < 0 || layer >= int(m_layers.size()) || m_layers[layer].state < 0) return {};
    return StateOf(layer, m_layers[layer].state).name;
}

std::vector<Asset<Clip>> Animator::Clips() const
{
    std::vector<Asset<Clip>> clips;
    if (!controller) return clips;
    for (auto& layer : controller->layers)
        for (auto& state : layer.states)
            if (state.clip && std::ranges::find(clips, state.clip) == clips.end()) clips.push_back(state.clip);
    return clips;
}
Asset<Clip> Animator::FindClip(std::string_view name) const
{
    for (auto& clip : Clips())
        if (clip->Name() == name || clip->ShortName() == name) return clip;
    return nullptr;
}

void Animator::Enter(int layer, int state, float blend, double time)
{
    auto& playback = Playback::Get();
    Layer& now = m_layers[layer];
    if (now.state >= 0)
        for (auto& hook : StateOf(layer, now.state).hooks) playback.Add(controller, *hook, false);
    LetGo(now);
    now.blend = now.blendLeft = blend;
    now.state = state;
    now.clock = {time};
    now.hasEnded = now.isSettled = false;
    auto& next = StateOf(layer, state);
    if (next.clip) TakeOver(now, next.clip);
    for (auto& hook : next.hooks) playback.Add(controller, *hook, true);
}

// All that the layer moves begins its way back from where it stands.
void Animator::LetGo(Layer& layer)
{
    std::erase_if(layer.moved, [](Moved& moved) {
        auto now = moved.member.Read();
        if (!now) return true;
        if (*now != moved.written) moved.before = *now; // the game has set it since
        moved.from = moved.written = *now;
        moved.track = nullptr;
        return false;
    });
}

void Animator::TakeOver(Layer& layer, const Asset<Clip>& clip)
{
    auto& binding = Bind(clip);
    binding.FindTargets();
    for (auto& target : binding.Targets()) {
        if (!target.member) continue;
        auto moved = std::ranges::find(layer.moved, target.member, &Moved::member);
        if (moved != layer.moved.end())
            moved->track = target.track;
        else if (auto now = target.member.Read())
            layer.moved.push_back({target.member, target.track, *now, *now, *now});
    }
}

bool Animator::TakeTransition(int layer)
{
    Layer& now = m_layers[layer];
    auto take = [&](const std::vector<AnimatorTransition>& transitions, bool any) {
        for (auto& transition : transitions) {
            bool usesTrigger = false, holds = !transition.afterClip || now.hasEnded;
            for (auto& condition : transition.conditions) {
                holds = holds && condition.Holds(m_values[condition.parameter]);
                usesTrigger |= controller->Parameters()[condition.parameter].kind == AnimatorParameter::Trigger;
            }
            // A flag that stays set would begin the same state again and again.
            if (!holds || (any && !usesTrigger && transition.target == now.state)) continue;
            for (auto& condition : transition.conditions)
                if (controller->Parameters()[condition.parameter].kind == AnimatorParameter::Trigger)
                    m_values[condition.parameter] = 0;
            auto &old = StateOf(layer, now.state).clip, &next = StateOf(layer, transition.target).clip;
            bool inStep = transition.inStep && old && next && old->length > 0;
            Enter(layer, transition.target, transition.blend, inStep ? now.clock.time / old->length * next->length : 0);
            return true;
        }
        return false;
    };
    return take(controller->layers[layer].any, true) || take(StateOf(layer, now.state).transitions, false);
}

double Animator::PaceOf(const AnimatorState& state) const
{
    if (state.placeParameter >= 0) return 0;
    return state.speed * speed * (state.speedParameter >= 0 ? m_values[state.speedParameter] : 1);
}

// A long frame goes through as many states as it takes, each from where the one before came to its end.
void Animator::AdvanceLayer(int layer, double seconds)
{
    Layer& now = m_layers[layer];
    if (now.state < 0) Enter(layer, 0, 0, 0);
    constexpr int kMostChanges = 32; // in one frame: a ring of states without clips has no end
    for (int changes = 0; changes < kMostChanges;) {
        if (TakeTransition(layer)) {
            ++changes;
            continue;
        }
        auto& state = StateOf(layer, now.state);
        if (!state.clip) {
            if (now.hasEnded) return;
            now.hasEnded = true;
            continue;
        }
        if (seconds <= 0 && !now.clock.isFresh) return;
        double pace = std::max(0.0, PaceOf(state)), way = seconds * pace;
        double toEnd = state.clip->length - now.clock.time;
        bool waits = std::ranges::any_of(state.transitions, &AnimatorTransition::afterClip) ||
                     std::ranges::any_of(controller->layers[layer].any, &AnimatorTransition::afterClip);
        bool stopsAtEnd = waits && toEnd > 0 && toEnd < way;
        now.hasEnded = AdvanceClip(*state.clip, now.clock, stopsAtEnd ? toEnd : way,
                                   [&](const ClipEvent& event) { Playback::Get().Add(state.clip, event); });
        seconds = stopsAtEnd ? seconds - toEnd / pace : 0;
    }
}

void Animator::PrepareWrites(int index, double seconds)
{
    Layer& layer = m_layers[index];
    layer.blendLeft = std::max(0.f, layer.blendLeft - float(seconds));
    float weight = layer.blendLeft > 0 ? 1 - layer.blendLeft / layer.blend : 1;
    auto& state = StateOf(index, layer.state);
    auto& clip = state.clip;
    if (clip && state.placeParameter >= 0) {
        layer.clock.time = clip->length * std::clamp((m_values[state.placeParameter] + 1) / 2, 0.0, 1.0);
        layer.isSettled = false;
    }
    if (clip && Bind(clip).FindTargets()) { // parts that came later
        TakeOver(layer, clip);
        layer.isSettled = false;
    }
    if (layer.isSettled) return;
    for (size_t place = 0; place < layer.moved.size(); ++place) {
        auto& moved = layer.moved[place];
        Numbers goal = moved.before;
        if (moved.track)
            goal = ClipBinding::Evaluate(*moved.track, layer.clock.time);
        else if (index > 0) // back to what the layers below make of it
            for (auto& write : m_writes)
                if (write.layer < index && write.member == moved.member) goal = write.value;
        bool isFlag = moved.track && moved.track->isFlag;
        m_writes.push_back({moved.member, moved.member.Blend(moved.from, goal, weight, isFlag), index, place});
    }
    layer.isSettled = weight == 1 && (!clip || (layer.hasEnded && !clip->loop));
}

void Animator::Write(const MemberWrite& write)
{
    write.member.Write(write.value);
    auto now = write.member.Read();
    if (!now || write.layer >= int(m_layers.size())) return; // the game has begun anew meanwhile
    auto& moved = m_layers[write.layer].moved;
    if (write.place < moved.size() && moved[write.place].member == write.member) moved[write.place].written = *now;
    for (int below = 0; below < write.layer; ++below)
        for (auto& same : m_layers[below].moved)
            if (same.member == write.member) same.written = *now;
}

ClipBinding& Animator::Bind(const Asset<Clip>& clip)
{
    for (auto& binding : m_bindings)
        if (binding->GetClip() == clip) return *binding;
    return *m_bindings.emplace_back(std::make_unique<ClipBinding>(Owner(), clip));
}

void Animator::Advance(double seconds)
{
    if (!m_hasBegun) Begin();
    for (auto& request : m_requests) {
        auto& clip = StateOf(request.layer, request.state).clip;
        Enter(request.layer, request.state, 0, clip ? request.share * clip->length : 0);
    }
    m_requests.clear();
    m_writes.clear();
    for (int i = 0; i < int(m_layers.size()); ++i) {
        AdvanceLayer(i, seconds);
        PrepareWrites(i, seconds);
    }
    // From here on code of the game runs: it may replace the controller or switch this off.
    for (auto& write : m_writes)
        if (IsActiveAndEnabled()) Write(write);
    for (auto& layer : m_layers)
        if (layer.blendLeft <= 0) std::erase_if(layer.moved, [](auto& moved) { return !moved.track; });
    Playback::Get().Tell(*this);
}

} // namespace engine
