// OverlayTrigger: a place on the track at which a tutorial opens or closes a page, ends, or locks and frees gestures.
#pragma once
#include "game/foundation/character_defines.h"
#include "game/foundation/long_enumerations.h"
#include "game/track/object_kinds.h"
#include "game/util/visitor.h"
#include "game/views/ftue_action_telemetry_event.h"

namespace Krell {

class OverlayTrigger : public Component, public Visitable {
    TYPE(OverlayTrigger)
public:
    enum class TriggerBehaviour { OpenPage, ClosePage };

    static Ref<OverlayTrigger> Spawn(OverlayTrigger& source, const ObjectPlacement& placement);
    void Trigger(); // the runner passes
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

    OverlayPageIdentifier m_page{};
    TriggerBehaviour m_behaviour = TriggerBehaviour::OpenPage;
    bool m_LeftDisabled = false, m_RightDisabled = false, m_JumpDisabled = false, m_RollDisabled = false;
    bool m_SetToMiddleLane = false, m_CompleteBossTutorial = false;
    std::vector<CharacterDefines::Type> m_completeTutorialForCharacters;

private:
    void TurnPage() const;
    Ref<FTUEActionTelemetryEvent> m_ftueEvent;
};
ENUM(OverlayTrigger::TriggerBehaviour, OpenPage, ClosePage)

// What the tutorial's places on the track have in common.
namespace TutorialPlaces {
void SendToMiddleLane(); // the runner
// The step to tell the analysts that stands on the template's object, on this one as well; none when there is none.
Ref<FTUEActionTelemetryEvent> CopyStep(const Component& source, Component& made);
} // namespace TutorialPlaces

} // namespace Krell
