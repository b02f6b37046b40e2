#include "game/run/objects/checkpoints.h"

namespace Krell {

DESCRIBE(OverlayTrigger, Component)
{
    MEMBERS(m_page, m_behaviour, m_LeftDisabled, m_RightDisabled, m_JumpDisabled, m_RollDisabled, m_SetToMiddleLane,
            m_CompleteBossTutorial, m_completeTutorialForCharacters)
}
DESCRIBE(SlowdownCheckpoint, Component)
{
    MEMBERS(m_tutorialEndCheckpoint, m_DialogueBeforeSlowDownTime, m_slowDownTime, m_endOnLunge, m_endOnSwipeLeft,
            m_endOnSwipeRight, m_endOnSwipeUp, m_endOnSwipeDown, m_ignoreLane1, m_ignoreLane2, m_ignoreLane3,
            m_SetToMiddleLane, m_CancelLungeOnEnter, m_ignoreIfActionPerformedThisRun, m_rewindTextCyclers)
}
DESCRIBE(RewindCheckpoint, Component) {}

static const ObjectKindOf<OverlayTrigger> s_overlayTrigger({.spawn = &OverlayTrigger::Spawn});
static const ObjectKindOf<SlowdownCheckpoint> s_slowdownCheckpoint({.spawn = &SlowdownCheckpoint::Spawn});
static const ObjectKindOf<RewindCheckpoint> s_rewindCheckpoint({.spawn = &RewindCheckpoint::Spawn});

Ref<OverlayTrigger> OverlayTrigger::Spawn(OverlayTrigger& source, const ObjectPlacement& placement)
{
    return placement.SpawnLike(source, "OverlayTrigger");
}

Ref<SlowdownCheckpoint> SlowdownCheckpoint::Spawn(SlowdownCheckpoint& source, const ObjectPlacement& placement)
{
    return placement.SpawnLike(source, "SlowdownCheckpoint");
}

Ref<RewindCheckpoint> RewindCheckpoint::Spawn(RewindCheckpoint&, const ObjectPlacement& placement)
{
    return placement.Spawn<RewindCheckpoint>("RewindCheckpoint");
}

} // namespace Krell
