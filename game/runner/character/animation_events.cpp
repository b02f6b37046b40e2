#include "game/runner/character/animation_events.h"
#include "game/run/presentation/common_audio.h"
#include "game/runner/team/team.h"
#include "game/views/flow_view.h"

namespace Velox::Player {

DESCRIBE(CharacterAnimationEvents, Component)
{
    MEMBERS(m_ballObject, m_skeletonObject, m_faceObject)
    MEMBERS(SwitchToBall, SwitchToSkeleton, FreezeFrame, FinishedTransitionAnim, Step)
}
DESCRIBE(CharacterSwitchEvents, Component) { MEMBERS(StartLoadingNextZone) }
DESCRIBE(SMBCharacterHelper, StateHook) { MEMBERS(m_onEnterOperation, m_onExitOperation) }

void CharacterAnimationEvents::ShowBall(bool ball)
{
    if (m_ballObject) m_ballObject->SetActive(ball);
    if (m_skeletonObject) m_skeletonObject->SetActive(!ball);
    if (m_faceObject) m_faceObject->SetActive(!ball);
}

void CharacterAnimationEvents::FreezeFrame()
{
    if (auto team = Team::Instance()) team->FreezeGame();
}
void CharacterAnimationEvents::FinishedTransitionAnim()
{
    if (auto team = Team::Instance()) team->FinishedTransitionAnim();
}
void CharacterAnimationEvents::Step()
{
    auto team = Team::Instance();
    if (FlowView::IsBehindMenus()) return;
    if (team && GetAbove<Character>() == team->CurrentCharacter()) CommonAudio::Play(CommonAudio::AudioType::Step);
}
void CharacterSwitchEvents::StartLoadingNextZone()
{
    if (auto team = Team::Instance()) team->FreezeGame();
}

void SMBCharacterHelper::Carry(Operation operation)
{
    auto team = Team::Instance();
    auto runner = team ? team->CurrentCharacter() : nullptr;
    auto events = runner ? runner->GetBelow<CharacterAnimationEvents>(true) : nullptr;
    if (!events) return;
    if (operation == Operation::SwitchToBall) events->ForceSwitchToBall();
    if (operation == Operation::SwitchToSkeleton) events->ForceSwitchToSkeleton();
}

} // namespace Velox::Player
