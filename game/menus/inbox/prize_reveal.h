// PrizeReveal: shows what a claim brought, one prize after the other, and opens the dialogs that belong to them. The
// inbox's banners and the missions' boxes derive from it.
//
// How it looks meanwhile is authored: the lists below tell what happens.
#pragma once
#include "engine/objects/callback_list.h"
#include "game/menus/inbox/prize_display.h"

namespace Velox::UI::Content {

class PrizeReveal : public Component {
    TYPE(PrizeReveal)
public:
    bool IsClaimed() const { return m_claimed; } // and still to be seen
    void Hurry() { m_hurried = true; }           // a tap: no more waiting for what comes next
    void OnDisable() override;

protected:
    using PrizeLog = std::vector<PrizeManager::PrizeLogItem>;
    static bool IsVip();
    Ref<InboxPrizeIcon> Icon(int index) const;
    // Of more prizes than there are icons, rings and experience are summed up. Who has no icon left gets his dialog all
    // the same.
    void ListPrizes(const PrizeLog& log, bool wasVip);
    void OpenDialogLater(const PrizeDisplay& prize, size_t logSize, bool wasVip); // when the last prize is seen
    Routine ShowPrizes();
    Wait SecondsOrTap(float seconds);
    virtual void OnRevealed() {} // everything was shown for m_stayTime

    CallbackList m_onClaimed, m_onFinished;
    bool m_claimed = false;
    int m_numPrizes = 0;

private:
    static PrizeLog Summed(const PrizeLog& log);
    void MakeRoom() const;
    static Routine ShowDialog(Ref<PrizeReveal> page, float delay, PrizeDisplay prize, bool wasVip);

    CallbackList m_onShowPrize1, m_onShowPrize2, m_onShowPrize3, m_onShowPrize4, m_onShowPrize5;
    float m_showPrizeStartDelay = 1, m_showPrizeDelay = 0.5f, m_showPrizePopupDelay = 0.5f,
          m_stayTime = 1.6f;                       // seconds
    std::vector<Ref<InboxPrizeIcon>> m_prizeIcons; // in the order of revealing
    int m_waitingDialogs = 0;
    bool m_hurried = false;
};

} // namespace Velox::UI::Content
