#include "game/run/objects/overlay_trigger.h"
#include "game/runner/character/character.h"
#include "game/runner/team/current_runner.h"
#include "game/runner/team/team.h"
#include "game/runner/track_runner.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"

namespace Krell {

DESCRIBE(OverlayTrigger, Component)
{
    MEMBERS(m_page, m_behaviour, m_LeftDisabled, m_RightDisabled, m_JumpDisabled, m_RollDisabled, m_SetToMiddleLane,
            m_CompleteBossTutorial, m_completeTutorialForCharacters)
}
static const ObjectKindOf<OverlayTrigger> s_triggerKind({.spawn = &OverlayTrigger::Spawn});

void TutorialPlaces::SendToMiddleLane()
{
    auto character = CurrentRunner();
    if (auto* runner = character ? character->TrackRunner() : nullptr) runner->SendToLane(TrackPiece::Lane::Middle);
}

Ref<FTUEActionTelemetryEvent> TutorialPlaces::CopyStep(const Component& source, Component& made)
{
    auto step = source.Get<FTUEActionTelemetryEvent>();
    if (!step) return nullptr;
    auto copy = made.Get<FTUEActionTelemetryEvent>();
    if (!copy) copy = &made.Owner().Add<FTUEActionTelemetryEvent>();
    copy->m_StepID = step->m_StepID;
    copy->m_StepName = step->m_StepName;
    copy->m_EventPriority = step->m_EventPriority;
    copy->m_requiresFTUEToBeActive = step->m_requiresFTUEToBeActive;
    copy->m_PhasesToSendOn = step->m_PhasesToSendOn;
    return copy;
}

Ref<OverlayTrigger> OverlayTrigger::Spawn(OverlayTrigger& source, const ObjectPlacement& placement)
{
    auto trigger = placement.SpawnLike(source, "OverlayTrigger");
    if (trigger) trigger->m_ftueEvent = TutorialPlaces::CopyStep(source, *trigger);
    return trigger;
}

void OverlayTrigger::TurnPage() const
{
    auto& overlays = OverlaySystem::Instance();
    if (m_page == OverlayPageIdentifier::None) return;
    if (m_behaviour == TriggerBehaviour::ClosePage) return overlays.HidePage(m_page);
    if (overlays.IsOpen(OverlayPageIdentifier::brund_slam)) overlays.HidePage(OverlayPageIdentifier::brund_slam);
    overlays.ShowPage(m_page);
}

void OverlayTrigger::Trigger()
{
    auto runner = CurrentRunner();
    if (!runner || !runner->EnableInput()) return;
    TurnPage();
    auto& tutorial = TutorialView::Current();
    for (auto character : m_completeTutorialForCharacters) {
        if (character == CharacterDefines::Type::Graff) tutorial.CompleteGraffTutorial();
        if (character == CharacterDefines::Type::Ossik) tutorial.CompleteOssikTutorial();
        if (character == CharacterDefines::Type::Brund) tutorial.CompleteBrundTutorial();
    }
    if (m_CompleteBossTutorial) tutorial.CompleteBossTutorial();
    if (m_SetToMiddleLane) TutorialPlaces::SendToMiddleLane();
    tutorial.LeftDisabled = m_LeftDisabled;
    tutorial.RightDisabled = m_RightDisabled;
    tutorial.JumpDisabled = m_JumpDisabled;
    tutorial.RollDisabled = m_RollDisabled;
    if (m_ftueEvent) m_ftueEvent->TriggerFTUEActionTelemetryEvent();
}

} // namespace Krell
