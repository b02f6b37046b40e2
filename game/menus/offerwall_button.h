// On a button that leads to the tasks of advertisers: it is on while there are some.
#pragma once
#include "engine/ui/widget.h"
#include "game/store/ads/offerwall.h"

namespace Krell {

class OfferwallButtonHelper : public Component {
    TYPE(OfferwallButtonHelper)
public:
    void Action_DisplayPlacement();
    void OnCreate() override;
    void OnFrame() override;

private:
    void Refresh();
    void Apply(bool ready);

    OfferwallPlacementLocation m_placementLocation{};
    bool m_disableOnPlacementUnavailable = false; // hides the whole button, until there is something again
    float m_currentTimer = 0;
    Ref<Button> m_button;
    Connection m_readyChange;
};

} // namespace Krell
