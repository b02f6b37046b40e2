#include "game/run/companions/sprite_follow.h"
#include "game/foundation/event_dispatch.h"
#include "game/runner/team/current_runner.h"
#include "game/runner/team/team.h"

namespace Krell {

DESCRIBE(SpriteFollow, Component)
{
    MEMBERS(m_target)
    PRIVATE_MEMBERS(Event_StartRunning, Event_ResetRunning, Event_TeamSwapCharacterSelected)
    ORDER(40) // behind the runners, before the cameras: otherwise it would lag one frame behind, and tremble
}

void SpriteFollow::OnStart()
{
    for (auto* event : {"StartRunning", "ResetRunning", "TeamSwapCharacterSelected"})
        QXEventDispatch::RegisterInterest(event, this);
    ResetTransform();
}

void SpriteFollow::OnFrame()
{
    if (m_characterTarget && m_characterTarget->CurrentTrack()) ResetTransform();
}
void SpriteFollow::ResetTransform()
{
    if (m_spriteTarget) Owner().SetPositionAndRotation(m_spriteTarget->Position(), m_spriteTarget->Rotation());
}

void SpriteFollow::SetTarget(Target target)
{
    if (!CurrentRunner()) return;
    m_target = target;
    Retarget();
}
void SpriteFollow::Retarget()
{
    m_characterTarget = CurrentRunner();
    if (!m_characterTarget) return;
    switch (m_target) {
    case Target::Center: m_spriteTarget = m_characterTarget->m_spriteTargetCenter; break;
    case Target::Left: m_spriteTarget = m_characterTarget->m_spriteTargetLeft; break;
    case Target::Right: m_spriteTarget = m_characterTarget->m_spriteTargetRight; break;
    case Target::Max: break;
    }
}

} // namespace Krell
