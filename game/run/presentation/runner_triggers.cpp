#include "game/run/presentation/runner_triggers.h"
#include "engine/app/time.h"
#include "game/run/lungeing.h"
#include "game/views/flow_view.h"

namespace Krell {

DESCRIBE(RunnerTriggers, Component) {}

using Velox::Player::MainTrackMovementController;

static const std::pair<std::string_view, RunnerTriggers::Question> kModes[] = {
    {"Alive", [](const Character&) { return true; }},
    {"Air", [](const Character& c) { return c.isInAir(); }},
    {"Beam", [](const Character& c) { return c.isOnGrapnel(); }},
    {"Death", [](const Character& c) { return c.IsDead(); }},
    {"LaneChange", [](const Character& c) { return c.IsChangingLanes(); }},
    {"Lunge", [](const Character&) { return Lungeing::Instance() && Lungeing::Instance()->IsLungeing(); }},
    {"Fast", [](const Character& c) { return !c.IsDead() && c.CurrentActualSpeed() > 23; }}, // units a second
    {"Magnet",
     [](const Character& c) {
         return !c.IsDead() && !c.m_MainTrackMovementController->IsResurrecting() && c.IsInMagnetMode();
     }},
    {"Shield", [](const Character& c) { return c.IsInShieldMode(); }},
    // At the beam's end the movement machine wakes up in the state in which it fell asleep.
    {"JumpingToGrapnel",
     [](const Character& c) {
         auto& movement = *c.m_MainTrackMovementController;
         return movement.Enabled && movement.IsJumpingToGrapnel() && !movement.IsAboutToChangeState();
     }},
    {"Hit", [](const Character& c) { return c.m_invincibility.Invincible() && !c.m_invincibility.JustRespawned; }},
};

void RunnerTriggers::OnStart()
{
    constexpr std::string_view kAfter = "After ";
    m_character = GetAbove<Character>();
    for (auto& child : Owner().Children()) {
        std::string_view name = child->Name();
        Trigger trigger{.object = child.get(), .isAfterwards = name.starts_with(kAfter)};
        if (trigger.isAfterwards) name.remove_prefix(kAfter.size());
        auto mode = std::ranges::find(kModes, name, [](auto& m) { return m.first; });
        auto state = ValueOf<MainTrackMovementController::State>(name);
        if (mode != std::end(kModes))
            trigger.question = mode->second;
        else if (state)
            trigger.state = *state;
        else
            throw std::logic_error("A runner is never in a state or mode " + std::string(name));
        m_triggers.push_back(trigger);
    }
}

bool RunnerTriggers::Holds(const Trigger& trigger) const
{
    if (!m_character || !m_character->IsAlive || m_character->Hibernate) return false;
    if (trigger.question) return trigger.question(*m_character);
    auto& movement = *m_character->m_MainTrackMovementController;
    return movement.Enabled && movement.CurrentState() == trigger.state;
}

void RunnerTriggers::OnFrame()
{
    constexpr float kMoment = 0.25f; // seconds
    // What he does behind the menus is neither heard nor seen.
    const bool isRun = !FlowView::IsBehindMenus();
    for (auto& trigger : m_triggers) {
        bool held = std::exchange(trigger.holds, isRun && Holds(trigger));
        trigger.secondsLeft = held && !trigger.holds && isRun ? kMoment : trigger.secondsLeft - Time::Delta();
        bool active = trigger.isAfterwards ? !trigger.holds && trigger.secondsLeft > 0 : trigger.holds;
        if (trigger.object && trigger.object->IsActiveSelf() != active) trigger.object->SetActive(active);
    }
}

} // namespace Krell
