// ReviveDialog: the runner lies on the track; he may go on for a price, or the run ends.
//
// So far adverts, missions and events don't show.
#pragma once
#include "game/ui/gui_group.h"

namespace Krell {

class ReviveDialog : public DialogPage {
    TYPE(ReviveDialog)
public:
    void Revive();
    void DontRevive();
    std::string Price() const; // in garnet rings; 0 while VIP pays for it
    bool CanPay() const;

    void Show(const Value& parameters = {}) override;
    void Close() override { DontRevive(); } // its cross and the back key, too

private:
    bool m_reviveRequested = false; // one choice for each showing
};

} // namespace Krell
