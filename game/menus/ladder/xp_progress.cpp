#include "game/menus/ladder/xp_progress.h"
#include "game/foundation/text_of.h"
#include "game/menus/ladder/xp_progress_manager.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Krell {

DESCRIBE(XPProgress, Component)
{
    MEMBERS(m_currentLevelText, m_experienceProgressBar, m_onExpand, m_onCollapse, m_onExperience, XPProgressText)
    READONLY(ShowNormalLevelButton, ShowNormalLevelButton)
}
DESCRIBE(MultiplierUp, MenuPage) { MEMBERS(m_multiplierLabel, m_previousMultiplierLabel, OnShow) }
DESCRIBE(TeamXpPage, MenuPage) { MEMBERS(m_closePageDelay, ExperienceLevelReached, SkipDelay) }

// --- the display -----------------------------------------------------------------------------------------------------

void XPProgress::OnCreate() { m_onCollapse.Fire(); }
void XPProgress::OnDisable() // pages of events show tickets in its place, also when they follow the ladder
{
    if (std::exchange(m_isShowing, false)) m_onCollapse.Fire();
}

bool XPProgress::ShowNormalLevelButton() const
{
    auto progress = XPProgressManager::Instance();
    return !progress || !progress->LevelUpPending();
}

bool XPProgress::IsLadderShown()
{
    auto page = MenuSystem::Instance().CurrentPage();
    return page && page->Get<ProgressLadder>();
}

void XPProgress::Refresh()
{
    auto progress = XPProgressManager::Instance();
    if (!progress || !PlayerState::Instance()) return;
    bool shown = IsLadderShown();
    if (shown != std::exchange(m_isShowing, shown)) (shown ? m_onExpand : m_onCollapse).Fire();
    if (shown) ShowNumbers();
    NoticeExperience(*progress, shown);
    if (m_experienceProgressBar.IsValid()) m_experienceProgressBar.Set(Value(progress->ProgressBarValue()));
    if (m_currentLevelText.IsValid()) m_currentLevelText.Set(Value(progress->ProgressBarLevel() + 1));
}

// What was there when the game started is no news.
void XPProgress::NoticeExperience(const XPProgressManager& progress, bool onLadder)
{
    int xp = (*PlayerState::Instance())->XP;
    bool wasFilling = std::exchange(m_isFilling, progress.IsFilling()), starts = m_isFilling && !wasFilling;
    if (starts && m_knownXP && xp > *m_knownXP && !onLadder) m_onExperience.Fire();
    if (starts || !m_knownXP) m_knownXP = xp;
}

void XPProgress::ShowNumbers()
{
    if (!XPProgressText) return;
    auto& progress = *XPProgressManager::Instance();
    int xp = int(progress.ProgressBarCurrentExperience());
    XPProgressText->Owner().SetActive(true);
    XPProgressText->text = NumberText(std::min(xp, ProgressLadderManager::GetMaxXP())) + "/" +
                           NumberText(ProgressLadderManager::GetXpForLevel(progress.ProgressBarLevel()));
}

// --- a higher multiplier ---------------------------------------------------------------------------------------------

void MultiplierUp::OnShow(const Value& xp)
{
    int level = ProgressLadderManager::GetLevelForXp(int(ToInt64(xp)));
    auto show = [](const Ref<Text>& label, float multiplier) {
        if (label) label->text = XPProgressManager::LevelMultiplierAsMultiplierString(multiplier);
    };
    show(m_multiplierLabel, ProgressLadderManager::GetGlobalMultiplierForLevel(level));
    show(m_previousMultiplierLabel, ProgressLadderManager::GetGlobalMultiplierForLevel(level - 1)); // 1 below level 1
}

// --- the team --------------------------------------------------------------------------------------------------------

constexpr int kAllSlots = 7, kLeaving = 0x8000;

void TeamXpPage::Show(const Value& parameters)
{
    MenuPage::Show(parameters);
    m_iReadyToClose = 0;
}

void TeamXpPage::ExperienceLevelReached(int slot)
{
    m_iReadyToClose |= 1 << slot;
    if (m_iReadyToClose != kAllSlots) return;
    m_iReadyToClose |= kLeaving;
    StartRoutine(GoOn());
}
void TeamXpPage::SkipDelay()
{
    StopRoutines();
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::mission_prize, true);
}
Routine TeamXpPage::GoOn()
{
    co_await Seconds(m_closePageDelay);
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::mission_prize, true);
}

} // namespace Krell
