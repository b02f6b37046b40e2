#include "game/menus/offerwall_button.h"
#include "game/foundation/platform.h"
#include "game/ui/gui_group.h"

namespace Krell {

DESCRIBE(OfferwallButtonHelper, Component) { MEMBERS(m_placementLocation, Action_DisplayPlacement) }

// The page that the store shows to who leaves it.
class OfferWallBackoutDialog : public DialogPage {
    TYPE(OfferWallBackoutDialog)
};
DESCRIBE(OfferWallBackoutDialog, DialogPage) {}

void OfferwallButtonHelper::OnCreate()
{
    m_button = Get<Button>();
    if (!Platform::IsOfferWallEnabled()) Owner().SetActive(false);
}
void OfferwallButtonHelper::OnFrame()
{
    if (m_button) m_button->interactable = TapjoyOfferwallManager::OfferwallContentReadyToDisplay(m_placementLocation);
}
void OfferwallButtonHelper::Action_DisplayPlacement()
{
    if (Platform::IsOfferWallEnabled()) TapjoyOfferwallManager::DisplayPlacement(m_placementLocation);
}

} // namespace Krell
