#include "game/menus/inbox/prize_reveal.h"
#include "engine/base/number.h"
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

// One entry for each kind of ring and for experience, and behind them whoever gets a dialog anyway.
PrizeReveal::PrizeLog PrizeReveal::Summed(const PrizeLog& log)
{
    PrizeLog sums, companions;
    for (auto& entry : log) {
        auto equal = std::ranges::find(sums, entry.ProductId, &PrizeManager::PrizeLogItem::ProductId);
        if (PrizeDisplay(entry).HasDialog())
            companions.push_back(entry);
        else if (equal == sums.end())
            sums.push_back(entry);
        else
            equal->Quantity = Saturate<int>(int64_t(equal->Quantity) + entry.Quantity);
    }
    sums.insert(sums.end(), companions.begin(), companions.end());
    return sums;
}

void PrizeReveal::ListPrizes(const PrizeLog& log, bool wasVip)
{
    auto isBox = [](auto& entry) { return PrizeDisplay(entry).type == InboxPrizeIcon::Category::PrizeBox; };
    bool hasRoom = log.size() - size_t(std::ranges::count_if(log, isBox)) <= m_prizeIcons.size();
    m_numPrizes = 0;
    for (auto& entry : hasRoom ? log : Summed(log)) {
        if (isBox(entry)) continue; // its contents have entries of their own
        PrizeDisplay prize(entry);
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
    auto seen = std::min(logSize, m_prizeIcons.size() + 1); // with the box that they were in
    float lastPrize = m_showPrizeStartDelay + m_showPrizeDelay * (float(seen) - 2);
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
