#include "game/menus/ladder/xp_progress_manager.h"
#include "engine/app/time.h"
#include "engine/base/format.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/text_of.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/run/turbo_charger.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Krell {

DESCRIBE(XPProgressManager, SingletonComponent)
{
    MEMBERS(m_initialProgressSpeed, m_progressAcceleration)
    READONLY(LevelUpPending, LevelUpPending)
    READONLY(ProgressBarValue, ProgressBarValue)
    READONLY(ProgressBarCurrentExperience, ProgressBarCurrentExperience)
    PRIVATE_MEMBERS(Event_OnPauseXP, Event_OnPauseCounterReset, Event_PlayerStatePreLoadCompleteCheck,
                    Event_PlayerStateCreated, Event_PlayerStateLoadComplete, Event_DebugXPValueTweaked,
                    Event_MenuSystemPageClosed, Event_StartRunning)
}

using Ladder = ProgressLadderManager;

void XPProgressManager::OnEnable()
{
    for (auto* event : {"OnPauseXP", "PlayerStatePreLoadCompleteCheck", "PlayerStateCreated", "PlayerStateLoadComplete",
                        "OnPauseCounterReset", "MenuSystemPageClosed", "DebugXPValueTweaked", "StartRunning"})
        QXEventDispatch::RegisterInterest(event, this);
}
void XPProgressManager::OnDisable() { QXEventDispatch::UnregisterAllInterests(this); }

// --- the bar ---------------------------------------------------------------------------------------------------------

void XPProgressManager::OnFrame()
{
    auto profile = PlayerState::Instance();
    if (!profile || m_bPaused) return;
    int end = Ladder::GetXpForLevel(Ladder::GetLevelForXp((*profile)->ProgressLadderAnimatedXPAmount));
    FillTowards(std::min(end, (*profile)->XP));
    m_levelUpPending = int(m_currentExperience) >= end && end != Ladder::GetMaxXP();
}

void XPProgressManager::FillTowards(int target)
{
    if (int(m_currentExperience) >= target) {
        m_timeIncreasingXP = 0;
        return;
    }
    m_timeIncreasingXP += Time::Delta();
    m_currentProgressSpeed += m_timeIncreasingXP * m_progressAcceleration;
    m_currentExperience += m_currentProgressSpeed * Time::Delta();
    if (int(m_currentExperience) < target) return;
    m_currentExperience = float(target);
    m_currentProgressSpeed = m_initialProgressSpeed;
}

int XPProgressManager::ProgressBarLevel() const
{
    return std::max(Ladder::GetLevelForXp(int(m_currentExperience)) - m_levelUpPending, 0);
}
float XPProgressManager::ProgressBarValue() const
{
    if (m_levelUpPending) return 1;
    int level = ProgressBarLevel();
    float lower = level > 0 ? float(Ladder::GetXpForLevel(level - 1)) : 0, upper = float(Ladder::GetXpForLevel(level));
    return upper > lower ? (m_currentExperience - lower) / (upper - lower) : 1; // the last level is empty
}

void XPProgressManager::ShowWhatWasSeen()
{
    m_bPaused = m_levelUpPending = false;
    if (auto profile = PlayerState::Instance()) m_currentExperience = float((*profile)->ProgressLadderAnimatedXPAmount);
}

void XPProgressManager::Event_OnPauseXP(bool pause)
{
    if (pause)
        ++m_pauseRequestCounter;
    else if (m_pauseRequestCounter > 0)
        --m_pauseRequestCounter;
    m_bPaused = m_pauseRequestCounter != 0;
}
void XPProgressManager::Event_OnPauseCounterReset()
{
    m_pauseRequestCounter = 0;
    m_bPaused = false;
}

// --- the profile and the pages ---------------------------------------------------------------------------------------

// Another version's ladder is longer, and goes on from there: the experience stays as it is.
void XPProgressManager::Event_PlayerStatePreLoadCompleteCheck(PlayerState* profile)
{
    float multiplier = Ladder::GetGlobalMultiplierForLevel(profile->GetXPLevel());
    if ((*profile)->XP <= Ladder::GetMaxXP() || (*profile)->GlobalMultiplier >= multiplier) return;
    WithPlayerStateWriter("XP Load Adjusted", [=](PlayerStateWriter& writer) {
        writer.PlayerState().SetGlobalMultiplier(multiplier);
        QXEventDispatch::GenerateEvent("OnIncreaseXPLevel");
    });
}

void XPProgressManager::Event_MenuSystemPageClosed(GuiPage*)
{
    auto profile = PlayerState::Instance();
    if (!profile || MenuSystem::Instance().NextPageID() != int32_t(MenuPageIdentifier::landing)) return;
    if (Ladder::GetLevelForXp((*profile)->ProgressLadderAnimatedXPAmount) >= profile->GetXPLevel()) return;
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::progressLadder);
    *LevelUpShownSinceLastRun = true;
}

// --- multipliers as texts --------------------------------------------------------------------------------------------

static float GlobalMultiplier()
{
    auto profile = PlayerState::Instance();
    return profile ? (*profile)->GlobalMultiplier : 1;
}

int XPProgressManager::LevelMultiplierAsPercentageInt(float multiplier) { return int((multiplier - 1) * 100); }
std::string XPProgressManager::LevelMultiplierAsPercentageString(float multiplier)
{
    return "+" + PercentText(LevelMultiplierAsPercentageInt(multiplier));
}
std::string XPProgressManager::LevelMultiplierAsMultiplierString(float multiplier)
{
    return Ladder::MultiplierText(multiplier);
}
std::string XPProgressManager::GlobalMultiplierAsPercentageString()
{
    return LevelMultiplierAsPercentageString(GlobalMultiplier());
}
std::string XPProgressManager::GlobalMultiplierAsMultiplierString()
{
    auto charger = TurboCharger::Instance();
    return LevelMultiplierAsMultiplierString(GlobalMultiplier() +
                                             (charger ? charger->GetCurrentTurboChargeAdditionalMultiplier() : 0));
}

} // namespace Krell
