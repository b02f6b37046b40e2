#include "game/runscreens/ftue/ftue_ui.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/state/player_state.h"
#include "game/runner/team/character_loader.h"
#include "game/runner/team/team.h"
#include "game/ui/overlay_system.h"

namespace Krell {

DESCRIBE(FTUEUIComponent, Component)
{
    MEMBERS(m_PhasesActiveOn, m_requiredCharacter, m_ActiveIfReplayingGameplayTutorial, m_inactiveWhileReplaying,
            m_onActivate, m_onDeactivate, m_onWaiting, UpdateActivation, ResetAndRevaluate)
    READONLY(CanBeReached, CanBeReached)
    PRIVATE_MEMBERS(Event_OnPhaseStart, Event_OnPhaseComplete, Event_PlayerStateLoadComplete)
}
DESCRIBE(FTUETutorialMessageCycler, Component)
{
    MEMBERS(m_mesageElements, m_index, m_firstIsForTheAir)
    PRIVATE_MEMBERS(Event_RewindTutorialMessage)
}

// --- FTUEUIComponent -------------------------------------------------------------------------------------------------

static CharacterDefines::Type Leader()
{
    constexpr int middle = 1;
    auto loader = CharacterLoader::Instance();
    if (loader && loader->SpecialLineUp()) return loader->GetSpecialSetupSlots()[middle];
    auto profile = PlayerState::Instance();
    return profile ? profile->GetCharacterSlot(middle) : CharacterDefines::Type::None;
}

bool FTUEUIComponent::ShouldBeActive() const
{
    auto& tutorial = TutorialView::Current();
    if (tutorial.IsReplayingTutorial() && (m_ActiveIfReplayingGameplayTutorial || m_inactiveWhileReplaying))
        return m_ActiveIfReplayingGameplayTutorial;
    return PlayerState::Instance() && tutorial.IsAnyPhaseActive(m_PhasesActiveOn) &&
           (m_requiredCharacter == CharacterDefines::Type::None || m_requiredCharacter == Leader());
}
bool FTUEUIComponent::IsWaiting() const
{
    auto& tutorial = TutorialView::Current();
    return PlayerState::Instance() && !tutorial.IsAnyPhaseActive(m_PhasesActiveOn) &&
           !tutorial.IsAnyPhaseComplete(m_PhasesActiveOn);
}

void FTUEUIComponent::OnEnable()
{
    for (auto* event : {"OnPhaseStart", "OnPhaseComplete"}) QXEventDispatch::RegisterInterest(event, this);
    QXEventDispatch::RegisterInterest("PlayerStateLoadComplete", this, QXEventDispatch::Priority::Lowest);
    UpdateActivation();
}

void FTUEUIComponent::Tell(bool active)
{
    m_active = active;
    (active ? m_onActivate : m_onDeactivate).Fire();
}
void FTUEUIComponent::UpdateActivation()
{
    bool active = ShouldBeActive();
    if (active != m_active)
        Tell(active);
    else if (IsWaiting())
        m_onWaiting.Fire();
}
void FTUEUIComponent::ResetAndRevaluate()
{
    m_active = false;
    UpdateActivation();
}
void FTUEUIComponent::Event_OnPhaseStart()
{
    if (!m_active && ShouldBeActive()) Tell(true);
}
void FTUEUIComponent::Event_OnPhaseComplete()
{
    if (m_active && !ShouldBeActive()) Tell(false);
}

// --- FTUETutorialMessageCycler ---------------------------------------------------------------------------------------

static Session<Ref<FTUETutorialMessageCycler>> s_lastActive;
Ref<FTUETutorialMessageCycler> FTUETutorialMessageCycler::LastActive() { return *s_lastActive; }

void FTUETutorialMessageCycler::OnCreate() { QXEventDispatch::RegisterInterest("RewindTutorialMessage", this); }

void FTUETutorialMessageCycler::Turn(int steps)
{
    auto show = [this](bool active) {
        if (auto& message = m_mesageElements[size_t(m_index)]) message->SetActive(active);
    };
    int count = int(m_mesageElements.size());
    m_index = std::clamp(m_index, 0, count - 1);
    show(false);
    m_index = (m_index + steps + count) % count;
    show(true);
}
void FTUETutorialMessageCycler::OnFrame()
{
    auto page = GetAbove<OverlayPage>();
    if (!page || OverlaySystem::Instance().IsOpen(page)) ChooseForRunner(); // a page that fades keeps its message
}
void FTUETutorialMessageCycler::ChooseForRunner()
{
    auto team = m_firstIsForTheAir ? Team::Instance() : nullptr;
    auto runner = team ? team->CurrentCharacter() : nullptr;
    if (!runner || m_mesageElements.size() < 2) return;
    if (int steps = (runner->isInAir() ? 0 : 1) - m_index) Turn(steps);
}
void FTUETutorialMessageCycler::OnDisable()
{
    if (m_mesageElements.empty()) return;
    Turn(1);
    *s_lastActive = this;
}
void FTUETutorialMessageCycler::Event_RewindTutorialMessage()
{
    if (LastActive() != this) return;
    Turn(-1);
    *s_lastActive = nullptr;
}

} // namespace Krell
