// What tutorials put on the track: triggers that open and close pages, and checkpoints that slow the game down until
// the player has done what is being taught.
//
// So far: their settings and their place on the track.
#pragma once
#include "game/foundation/character_defines.h"
#include "game/track/object_kinds.h"
#include "game/ui/page_identifiers.h"
#include "game/util/visitor.h"

namespace Krell {

class OverlayTrigger : public Component, public Visitable {
    TYPE(OverlayTrigger)
public:
    enum class TriggerBehaviour { OpenPage, ClosePage };

    static Ref<OverlayTrigger> Spawn(OverlayTrigger& source, const ObjectPlacement& placement);
    void Trigger() {} // the runner passes
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

    OverlayPageIdentifier m_page{};
    TriggerBehaviour m_behaviour = TriggerBehaviour::OpenPage;
    bool m_LeftDisabled = false, m_RightDisabled = false, m_JumpDisabled = false, m_RollDisabled = false;
    bool m_SetToMiddleLane = false, m_CompleteBossTutorial = false;
    std::vector<CharacterDefines::Type> m_completeTutorialForCharacters;
};
ENUM(OverlayTrigger::TriggerBehaviour, OpenPage, ClosePage)

class SlowdownCheckpoint : public Component, public Visitable {
    TYPE(SlowdownCheckpoint)
public:
    static Ref<SlowdownCheckpoint> Spawn(SlowdownCheckpoint& source, const ObjectPlacement& placement);
    void OnPlayerEnter() {}
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

    bool m_tutorialEndCheckpoint = false;
    float m_DialogueBeforeSlowDownTime = 0, m_slowDownTime = 2; // real seconds
    bool m_endOnLunge = true;
    bool m_endOnSwipeLeft = false, m_endOnSwipeRight = false, m_endOnSwipeUp = false, m_endOnSwipeDown = false;
    bool m_ignoreLane1 = false, m_ignoreLane2 = false, m_ignoreLane3 = false;
    bool m_SetToMiddleLane = false, m_CancelLungeOnEnter = false, m_ignoreIfActionPerformedThisRun = false;
    bool m_rewindTextCyclers = false;
};

class RewindCheckpoint : public Component, public Visitable {
    TYPE(RewindCheckpoint)
public:
    static Ref<RewindCheckpoint> Spawn(RewindCheckpoint& source, const ObjectPlacement& placement);
    void OnPlayerEnter() {}
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Krell
