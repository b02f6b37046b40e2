#include "game/menus/inbox/prize_reveal.h"
#include "engine/ui/layout.h"
#include "game/store/vip_manager.h"
#include "game/ui/page_systems.h"
#include "game/views/flow_view.h"

namespace Velox::UI::Content {

DESCRIBE(PrizeReveal, Component)
{
    MEMBERS(m_onClaimed, m_onFinished, m_onShowPrize1, m_onShowPrize2, m_onShowPrize3, m_onShowPrize4, m_onShowPrize5,
            m_showPrizeStartDelay, m_showPrizeDelay, m_showPrizePopupDelay, m_stayTime, m_prizeIcons, Hurry)
}

bool PrizeReveal::IsVip() { return VipChecker::IsPlayerVip(); }

Ref<InboxPrizeIcon> PrizeReveal::Icon(int index) const
{
    return size_t(index) < m_prizeIcons.size() ? m_prizeIcons[size_t(index)] : nullptr;
}

void PrizeReveal::ListPrizes(const PrizeLog& log, bool wasVip)
{
    m_numPrizes = 0;
    for (auto& entry : log) {
        PrizeDisplay prize(entry);
        if (prize.type == InboxPrizeIcon::Category::PrizeBox) continue; // its contents have entries of their own
        if (auto icon = Icon(m_numPrizes)) {
            prize.ShowOn(*icon);
            ++m_numPrizes;
        }
        if (prize.HasDialog()) OpenDialogLater(prize, log.size(), wasVip);
    }
}

// Who pops up later moves nobody: the row begins on the left and is as wide as all of them.
void PrizeReveal::MakeRoom() const
{
    auto first = Icon(0);
    auto row = first && first->Owner().Parent() ? first->Owner().Parent()->Get<RowLayout>() : nullptr;
    if (!row || m_numPrizes == 0) return;
    float step = first->Owner().GetRect()->Width() + row->spacing;
    row->Owner().GetRect()->SetExtent(0, float(m_numPrizes) * step - row->spacing);
}

void PrizeReveal::OpenDialogLater(const PrizeDisplay& prize, size_t logSize, bool wasVip)
{
    float lastPrize = m_showPrizeStartDelay + m_showPrizeDelay * (float(logSize) - 2);
    ++m_waitingDialogs;
    // The page may be gone by then: somebody who joined the team is introduced all the same.
    PrizeManager::Instance()->StartRoutine(ShowDialog(this, m_showPrizePopupDelay + lastPrize, prize, wasVip));
}

Wait PrizeReveal::SecondsOrTap(float seconds)
{
    m_hurried = false;
    return Until([this, end = Time::Elapsed() + seconds] { return m_hurried || Time::Elapsed() >= end; });
}

Routine PrizeReveal::ShowPrizes()
{
    const CallbackList* reveals[] = {&m_onShowPrize1, &m_onShowPrize2, &m_onShowPrize3, &m_onShowPrize4,
                                     &m_onShowPrize5};
    MakeRoom();
    for (int i = 0; i < std::min(m_numPrizes, 5); ++i) {
        co_await SecondsOrTap(i == 0 ? m_showPrizeStartDelay : m_showPrizeDelay);
        reveals[i]->Fire();
    }
    auto dialogsOpened = [this] { return m_waitingDialogs == 0; };
    co_await Until(dialogsOpened);
    co_await SecondsOrTap(m_stayTime);
    m_claimed = false;
    m_onFinished.Fire();
    OnRevealed();
}

Routine PrizeReveal::ShowDialog(Ref<PrizeReveal> page, float delay, PrizeDisplay prize, bool wasVip)
{
    auto isBusy = [] {
        auto& flow = FlowView::Current();
        return !DialogSystem::Instance().Empty() || flow.IsRunIniting() || flow.IsRunInProgress();
    };
    co_await Seconds(delay);
    while (isBusy()) co_await Seconds(0.5f);
    prize.OpenDialog(wasVip);
    if (page) --page->m_waitingDialogs;
}

void PrizeReveal::OnDisable()
{
    m_claimed = false;
    for (auto& icon : m_prizeIcons)
        if (icon) icon->ReleaseXP(); // it won't be revealed any more
}

} // namespace Velox::UI::Content
