// RingsBanked: the page that shows at a junction how the rings of the stage multiply into the purse. Its clip calls the
// two operations when the multiplier is to change.
#pragma once
#include "game/ui/gui_group.h"

namespace Krell {

class RingsBanked : public OverlayPage {
    TYPE(RingsBanked)
public:
    void Show(const Value& parameters = {}) override;
    void UpdateMultiplierLabelIfNeeded();
    void ShowMaxedMultiplierIfNeeded();

private:
    int m_ringsBanked = 0, m_ringsbeforeMultiplier = 0;
    std::string m_multiplierUsed = "x0", m_multiplierPrevious = "x0";
    CallbackList m_onMultiplierIncreased, m_onMultiplierCapped;
    int m_maxMultiplier = 5, m_multiplierValue = 0, m_previousMultiplierValue = 0;
};

} // namespace Krell
