#include "game/runscreens/hud/character_switch_page.h"
#include "engine/input/input.h"
#include "game/menus/characters/team_swap_information.h"
#include "game/profile/progression/counting.h"
#include "game/profile/progression/player_stats.h"
#include "game/runner/team/character_loader.h"
#include "game/runner/team/team.h"
#include "game/ui/page_systems.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(CharacterSwitchPage, OverlayPage)
{
    MEMBERS(m_onCharacterSelected, m_on2SlotSelection, m_on3SlotSelection, m_onFTUESelectionTimeOut,
            m_on2SlotSelectionTimeOut, m_on3SlotSelectionTimeOut, m_autoSelectTime, m_middleArrow)
    MEMBERS(SelectCharacterInLane)
    READONLY(HasSwappedNobody, HasSwappedNobody)
}

void CharacterSwitchPage::OnCreate()
{
    OverlayPage::OnCreate();
    StartRoutine(ListenToTeam());
}

Routine CharacterSwitchPage::ListenToTeam()
{
    co_await Team::WaitOnInstance();
    Team::Instance()->AddTransitionListener(Callback<>(this, &CharacterSwitchPage::CloseAfterSwap));
}

void CharacterSwitchPage::OnDestroy()
{
    if (auto team = Team::Instance())
        team->RemoveTransitionListener(Callback<>(this, &CharacterSwitchPage::CloseAfterSwap));
    OverlayPage::OnDestroy();
}

static bool HasTwoMembers() { return CharacterLoader::Instance()->LoadedTeamSize() == 2; }

void CharacterSwitchPage::Show(const Value& parameters)
{
    OverlayPage::Show(parameters);
    m_selectionMade = false;
    (HasTwoMembers() ? m_on2SlotSelection : m_on3SlotSelection).Fire();
    if (m_middleArrow) m_middleArrow->SetLocalEulerAngles({0, 0, HasTwoMembers() ? -90.f : 0.f});
    StartRoutine(ChooseWhenTimeIsUp());
}

void CharacterSwitchPage::Hide()
{
    OverlayPage::Hide();
    TutorialView::Current().TutorialCompletedThisRun();
}

Routine CharacterSwitchPage::ChooseWhenTimeIsUp()
{
    for (float elapsed = 0; elapsed < m_autoSelectTime; elapsed += Time::Delta()) {
        co_await NextFrame();
        if (m_selectionMade) co_return;
    }
    if (!HasTwoMembers())
        m_on3SlotSelectionTimeOut.Fire();
    else if (TutorialView::Current().ShowJunctionTutorial())
        m_onFTUESelectionTimeOut.Fire();
    else
        m_on2SlotSelectionTimeOut.Fire();
}

// Who steers by keys chooses by them, too, once he has seen the choice: what he still presses to steer, or means for a
// page above, chooses nobody.
void CharacterSwitchPage::OnFrame()
{
    constexpr double kFirstLook = 0.5; // seconds
    bool isSeen = IsShowing() && MenuSystem::Instance().Empty() && DialogSystem::Instance().Empty();
    if (!isSeen) m_seenSince = Time::Real();
    if (Time::Real() - m_seenSince < kFirstLook) return;
    bool areTwo = HasTwoMembers();
    if (Input::WentDown(Key::Left)) SelectCharacterInLane(0);
    if (Input::WentDown(Key::Up) && !areTwo) SelectCharacterInLane(1);
    if (Input::WentDown(Key::Right)) SelectCharacterInLane(areTwo ? 1 : 2);
}

bool CharacterSwitchPage::HasSwappedNobody() const { return Counted(PlayerStat::SwappedCharacters_Run) == 0; }

void CharacterSwitchPage::SelectCharacterInLane(int lane)
{
    if (m_selectionMade) return; // a second finger: the page shows already who was chosen
    auto team = Team::Instance();
    if (!team) return;
    int touched = lane;
    if (lane == 0 && !team->GetCharacter(0)) lane = 2;
    if (!team->GetCharacter(lane)) return; // nobody stands there: the choice is still open
    TeamSwapInformation::SelectedSlot(touched);
    bool isAnother = team->GetCharacterType(lane) != team->CurrentCharacterType();
    auto stats = PlayerStats::Instance();
    if (isAnother && stats) stats->IncreaseStatBy(GenericPlayerStat::SwappedCharacters, 1);
    Team::SwitchCharacter(lane);
    m_selectionMade = true;
    m_onCharacterSelected.Fire();
}

} // namespace Krell
