/*
 * Works out the numbers of the banking page before it opens: the multiplier, the one before it and
 * the rings before multiplying. Show has to come first, as the two later operations only compare
 * what it has stored.
 */
#include "game/runscreens/hud/rings_banked.h"
#include "game/foundation/text_of.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/scoring.h"

namespace Krell {

DESCRIBE(RingsBanked, OverlayPage)
{
    MEMBERS(m_ringsBanked, m_ringsbeforeMultiplier, m_multiplierUsed, m_multiplierPrevious, m_onMultiplierIncreased,
            m_onMultiplierCapped, m_maxMultiplier, m_multiplierValue, m_previousMultiplierValue,
            UpdateMultiplierLabelIfNeeded, ShowMaxedMultiplierIfNeeded)
}

void RingsBanked::Show(const Value& parameters)
{
    if (auto scoring = Scoring::Instance()) {
        m_maxMultiplier = scoring->MaxRingsBankingMultiplier();
        m_ringsBanked = scoring->CurrentHeldRings(); // already multiplied, and banked right after this
    }
    auto stats = PlayerStats::Instance();
    m_multiplierValue = stats ? int(stats->GetStat(PlayerStat::Stages_Run)) : 0;
    // At least 1, so the first stage has no increase to show: 1 gives 1 and 1, 3 gives 2 and 3.
    m_previousMultiplierValue = std::max(1, m_multiplierValue - 1);
    // Beyond the cap both values are equal, so no increase is reported: with a cap of 5, 7 stages
    // give 5 and 5, but 5 stages still give 4 and 5.
    if (m_multiplierValue > m_maxMultiplier) {
        m_multiplierValue = m_previousMultiplierValue = m_maxMultiplier;
        m_onMultiplierCapped.Fire();
    }
    m_multiplierPrevious = TimesText(m_previousMultiplierValue);
    m_multiplierUsed = TimesText(m_multiplierValue);
    // Takes the multiplier out again: 60 held rings at 3 were 20. Zero stages must not become a
    // division by zero.
    m_ringsbeforeMultiplier = m_multiplierValue != 0 ? m_ringsBanked / m_multiplierValue : 0;
    OverlayPage::Show(parameters);
}

void RingsBanked::UpdateMultiplierLabelIfNeeded()
{
    if (m_multiplierValue > 1 && m_multiplierValue != m_previousMultiplierValue) m_onMultiplierIncreased.Fire();
}
void RingsBanked::ShowMaxedMultiplierIfNeeded()
{
    if (m_multiplierValue == m_maxMultiplier) m_onMultiplierCapped.Fire();
}

} // namespace Krell
