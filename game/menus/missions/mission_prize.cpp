#include "game/menus/missions/mission_prize.h"
#include "game/profile/progression/mission_manager.h"
#include "game/profile/state/player_state.h"

namespace Krell {

DESCRIBE(MissionPrize, Component) { MEMBERS(m_onShowNextButton, m_xpTextLevel, ScreenActive) }

void MissionPrize::ScreenActive()
{
    if (auto missions = MissionManager::Instance()) missions->CompleteWhatIsDone();
    m_missionBoxes = Owner().GetAllBelow<MissionBox>(true);
    for (auto& box : m_missionBoxes) {
        box->Started = box->Finished = false;
        box->Refresh(true);
    }
    m_state = State::WaitForBoxes;
}

bool MissionPrize::AreBoxesFinished()
{
    bool finished = true;
    for (auto& box : m_missionBoxes) {
        if (!box || box->Ignore() || !box->Owner().IsActive()) continue;
        if (!box->Started) {
            box->ScreenActive();
            return false;
        }
        finished = finished && box->Finished;
    }
    return finished;
}

void MissionPrize::OnFrame()
{
    ShowLevel();
    if (m_state != State::WaitForBoxes || !AreBoxesFinished()) return;
    m_state = State::WaitForButtonPress;
    // The tutorial's last mission opens the second chain.
    for (auto& box : m_missionBoxes)
        if (box && !box->Owner().IsActive()) box->Refresh(true);
    m_onShowNextButton.Fire();
}

void MissionPrize::ShowLevel()
{
    auto profile = PlayerState::Instance();
    int level = profile ? profile->GetXPLevel() + 1 : 0;
    if (m_xpTextLevel.IsValid() && std::exchange(m_level, level) != level) m_xpTextLevel.Set(ToText(level));
}

} // namespace Krell
