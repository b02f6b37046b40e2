/*
 * Keeps a button in step with whether an offer wall placement has something to show. The answer
 * comes in two ways, by a callback from the offerwall manager and by a question every five
 * seconds, and both end in Apply, which sets the button and, where configured, its whole object.
 * When the platform has no offer wall, OnCreate switches the object off and sets up nothing else.
 */
#include "game/menus/offerwall_button.h"
#include "engine/app/time.h"
#include "game/foundation/platform.h"
#include "game/ui/gui_group.h"

namespace Krell {

DESCRIBE(OfferwallButtonHelper, Component)
{
    MEMBERS(m_placementLocation, m_disableOnPlacementUnavailable, Action_DisplayPlacement)
}

// The page that the store shows to who leaves it.
class OfferWallBackoutDialog : public DialogPage {
    TYPE(OfferWallBackoutDialog)
};
DESCRIBE(OfferWallBackoutDialog, DialogPage) {}

void OfferwallButtonHelper::OnCreate()
{
    m_button = Get<Button>();
    if (!Platform::IsOfferWallEnabled()) return Owner().SetActive(false);
    if (auto wall = ProcessManager::GetSystemSafe<TapjoyOfferwallManager>())
        m_readyChange =
            wall->AddPlacementReadyChangeCallback([self = Ref(this)](bool ready, OfferwallPlacementLocation location) {
                // Reports for other placements are passed over. Bad news is applied at once, while
                // good news makes Refresh ask the manager again.
                if (self && location == self->m_placementLocation) ready ? self->Refresh() : self->Apply(false);
            });
    Refresh();
}

void OfferwallButtonHelper::OnFrame()
{
    constexpr float RefreshTime = 5; // seconds
    m_currentTimer += Time::UnscaledDelta();
    if (m_currentTimer < RefreshTime) return;
    m_currentTimer = 0;
    Refresh();
}
void OfferwallButtonHelper::Refresh()
{
    Apply(TapjoyOfferwallManager::OfferwallContentReadyToDisplay(m_placementLocation));
}
void OfferwallButtonHelper::Apply(bool ready)
{
    if (m_disableOnPlacementUnavailable) Owner().SetActive(ready);
    if (m_button) m_button->interactable = ready;
}
void OfferwallButtonHelper::Action_DisplayPlacement()
{
    if (Platform::IsOfferWallEnabled()) TapjoyOfferwallManager::DisplayPlacement(m_placementLocation);
}

} // namespace Krell
