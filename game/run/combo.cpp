/*
 * Counts scoring actions that follow each other within a time window and books a bonus for each.
 * Scoring's OnScoreAdded drives it: an action of a combo criterion refills the window and raises
 * the count and, after enough of them, the level. OnFrame runs the window down, announces a new
 * combo and breaks it when time is up. A pause stops the clock and the announcement of a start,
 * but actions still count.
 */
#include "game/run/combo.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/platform/plugin_controller.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/scoring.h"

namespace Krell {

DESCRIBE(Combo, SingletonComponent)
{
    MEMBERS(m_comboLostBaseTime, m_baseComboScore, m_additionalComboScore, m_numCombosPerLevel, m_isComboCriteria,
            m_protectionReviveTimer, m_tunnelResumeTimer)
    PRIVATE_MEMBERS(Event_ResetRunning, Event_StartBankRings, Event_EndTeamSwap)
    READONLY(ComboCount, ComboCount)
    READONLY(ComboLevel, ComboLevel)
    READONLY(ComboTimer, ComboTimer)
    READONLY(MaxComboTimer, MaxComboTimer)
}

void Combo::OnCreate()
{
    SceneSingleton::OnCreate();
    for (auto* event : {"ResetRunning", "StartBankRings", "EndTeamSwap"})
        QXEventDispatch::RegisterInterest(event, this);
    m_quit = QXPluginController::OnGameApplicationQuit().Add([this] { StopListening(); });
}
void Combo::OnDestroy()
{
    StopListening();
    SceneSingleton::OnDestroy();
}
void Combo::StopListening()
{
    m_scoreAdded.Cut();
    m_quit.Cut();
    QXEventDispatch::UnregisterAllInterests(this);
}

void Combo::OnStart()
{
    auto scoring = Scoring::Instance();
    if (!scoring) return;
    m_scoreAdded = scoring->OnScoreAdded.Add(
        [this](ScoreCriteria criteria, float quantity, int32_t) { ScoreAdded(criteria, quantity); });
}

void Combo::ScoreAdded(ScoreCriteria criteria, float quantity)
{
    // A lunge attack books nothing at all in most frames.
    if (criteria == ScoreCriteria::Combo || !m_isComboCriteria[size_t(criteria)] || quantity == 0) return;
    Ref<SpriteInstance> companion;
    auto ability = SpriteInventory::GetEquippedBehaviour<ComboWindowBehaviour>(companion);
    // The window is refilled, not lengthened: time left over from the last action is lost.
    m_currentComboTime = m_maxComboTime = m_comboLostBaseTime + (ability ? ability->GetExtraDuration(*companion) : 0);
    // Booked under the Combo criterion, which the check above ignores, so a bonus can't feed the
    // combo itself. With a base of 100 and 50 more per level, an action at level 2 brings 200.
    int score = Scoring::Instance()->AddSpecificScoreBeforeMultipliers(
        ScoreCriteria::Combo, 1, float(m_baseComboScore + m_currentLevel * m_additionalComboScore));
    if (m_totalComboCount > 0) {
        OnComboIncrease.Fire(criteria, score);
        ++m_totalComboCount;
    } else {
        // The first action is only noted here, and OnFrame announces it.
        m_pendingCriteria = criteria;
        m_pendingScore = float(score);
        m_pendingComboStart = true;
        m_totalComboCount = 1;
    }
    ++m_currentLevelComboCount;
    if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(PlayerStats::GenericStat::ComboAccumulation, 1);
    m_maxComboAmountThisRun = std::max(m_maxComboAmountThisRun, m_totalComboCount);
    if (m_currentLevelComboCount < m_numCombosPerLevel) return;
    // With 10 per level, the tenth action is still paid at the old level and the eleventh is the
    // first at the new one.
    OnComboLevelIncrease.Fire(++m_currentLevel);
    m_currentLevelComboCount = 0;
}

void Combo::OnFrame()
{
    if (m_timerIsPaused) return;
    m_currentComboTime -= Time::Delta();
    // Comes before the check for the end, so that a frame longer than the whole window still
    // announces the start, and the end follows in a later frame.
    if (m_pendingComboStart) {
        m_pendingComboStart = false;
        OnComboStart.Fire(m_pendingCriteria, int(m_pendingScore));
    } else if (m_currentComboTime <= 0 && m_totalComboCount > 0)
        BreakCombo();
}

void Combo::BreakCombo()
{
    // Fired before the reset, so that listeners can still read the final count and level. A new
    // run also gets here, so it fires even when no combo was going.
    OnComboEnd.Fire();
    m_pendingComboStart = false;
    m_totalComboCount = m_currentLevelComboCount = m_currentLevel = 0;
    m_currentComboTime = m_maxComboTime = 0;
}

void Combo::PauseTimer()
{
    // Stops a countdown from an earlier ResumeTimer, which would otherwise end this new pause.
    StopRoutines();
    m_timerIsPaused = true;
}
void Combo::ResumeTimer(float)
{
    if (m_timerIsPaused) Resume(m_protectionReviveTimer, true);
}
void Combo::Resume(float seconds, bool refill)
{
    // Refilled at once, but the clock stands until the delay is over, so the player then has the
    // full window.
    if (refill) m_currentComboTime = m_maxComboTime;
    StartRoutine(ResumeAfter(seconds));
}
Routine Combo::ResumeAfter(float seconds)
{
    co_await Seconds(seconds);
    m_timerIsPaused = false;
}

void Combo::Event_ResetRunning()
{
    m_maxComboAmountThisRun = 0;
    m_timerIsPaused = false;
    BreakCombo(); // of the last run, which may have ended while its window stood still
}

} // namespace Krell
