// The top bar on the pages of events: it shows the tickets in place of level and inbox, and its way back leads
// somewhere even when no page lies below.
#pragma once
#include "game/foundation/long_enumerations.h"

namespace Krell {

class EventTopBar {
public:
    void Show(MenuPageIdentifier previousPage); // as soon as the bar is there
    void Update();                              // each frame
    void Hide();                                // before another page comes

private:
    MenuPageIdentifier m_previousPage{};
    bool m_showTickets = false, m_forcingPreviousMenu = false;
};

} // namespace Krell
