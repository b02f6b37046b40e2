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
    OfferwallPlacementLocation m_placementLocation{};
    Ref<Button> m_button;
};

} // namespace Krell
