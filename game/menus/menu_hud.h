// MenuHud: the bar above the menu pages, with what the player owns.
#pragma once
#include "game/platform/analytics/button_reporter.h"
#include "game/ui/page_systems.h"

namespace Velox::UI::Content {

class MenuHud : public OverlayPage {
    TYPE(MenuHud)
public:
    static Ref<MenuHud> IfLoaded();

    // For data binding; 0 without a profile.
    int32_t Rings() const;
    int32_t GarnetRings() const; // free and purchased
    int32_t Tickets() const;
    bool SellsGarnetRings() const;

    void Action_OpenRingStore();
    void Action_OpenInbox();
    void Action_OpenLadder();
    void BuyTickets(); // or a word that there are as many as can be
    void PushPreviousMenuPage(MenuPageIdentifier defaultPage);
    void PopPreviousMenuPage();
    void ShowTickets() { m_showTickets.Fire(); }
    void ShowInbox() { m_hideTickets.Fire(); } // what stands in place of the tickets
    void HideInbox() { m_hideInbox.Fire(); }
    void DisableInbox() { m_disableInbox.Fire(); }
    void EnableInbox() { m_enableInbox.Fire(); }

    void HideComplete() override;

private:
    Ref<OpenPreviousMenuPage> BackButton() const;
    CallbackList m_showTickets, m_hideTickets, m_hideInbox, m_disableInbox, m_enableInbox;
    Ref<SceneObject> m_backButton;
    Ref<OstrelProject::ButtonReporter> m_buttonReporter; // of the way to the store
};

} // namespace Velox::UI::Content
