#include "game/menus/menu_hud.h"
#include "game/foundation/platform.h"
#include "game/menus/dialogs/tickets_dialog.h"
#include "game/profile/inventory/ticket_manager.h"
#include "game/profile/state/player_state.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_registry.h"

namespace Velox::UI::Content {

DESCRIBE(MenuHud, OverlayPage)
{
    MEMBERS(m_showTickets, m_hideTickets, m_hideInbox, m_disableInbox, m_enableInbox, m_backButton, m_buttonReporter,
            Action_OpenRingStore, Action_OpenInbox, Action_OpenLadder, BuyTickets)
    READONLY(Rings, Rings)
    READONLY(GarnetRings, GarnetRings)
    READONLY(Tickets, Tickets)
    READONLY(SellsGarnetRings, SellsGarnetRings)
}

Ref<MenuHud> MenuHud::IfLoaded()
{
    auto page = GuiPageRegistry::GetGuiPageIfLoaded(int32_t(OverlayPageIdentifier::info));
    return page ? page->Get<MenuHud>() : nullptr;
}

int32_t MenuHud::Rings() const
{
    auto profile = PlayerState::Instance();
    return profile ? profile->Values().Rings : 0;
}
int32_t MenuHud::GarnetRings() const
{
    auto profile = PlayerState::Instance();
    return profile ? profile->GetGarnetRings() : 0;
}
int32_t MenuHud::Tickets() const
{
    auto profile = PlayerState::Instance();
    return profile ? profile->Values().Tickets : 0;
}

bool MenuHud::SellsGarnetRings() const { return !Platform::IsVuzuzeVadirivi(); }

// The bar can be pressed while the page below it still opens. The request would wait until the player leaves that page.
static bool OpenFromBar(MenuPageIdentifier page)
{
    auto& menus = MenuSystem::Instance();
    if (menus.CurrentPageID() == int32_t(page) || menus.IsTransitioning()) return false;
    menus.MoveToPage(page);
    return true;
}
void MenuHud::Action_OpenRingStore()
{
    if (OpenFromBar(MenuPageIdentifier::ringstore) && m_buttonReporter) m_buttonReporter->Report();
}
void MenuHud::Action_OpenInbox() { OpenFromBar(MenuPageIdentifier::inbox); }
void MenuHud::Action_OpenLadder() { OpenFromBar(MenuPageIdentifier::progressLadder); }

void MenuHud::BuyTickets()
{
    auto tickets = TicketManager::Instance();
    auto& dialogs = DialogSystem::Instance();
    if (!tickets || !dialogs.Empty()) return;
    if (tickets->TicketsFull()) {
        TicketsConfirm::SetRefilled(false);
        dialogs.ShowPage(DialogPageIdentifier::ticketsconfirm);
    } else {
        TicketsDialog::SetCurrentEvent(nullptr);
        dialogs.ShowPage(DialogPageIdentifier::tickets);
    }
}

void MenuHud::HideComplete()
{
    OverlayPage::HideComplete();
    m_hideTickets.Fire();
}

Ref<OpenPreviousMenuPage> MenuHud::BackButton() const
{
    return m_backButton ? m_backButton->Get<OpenPreviousMenuPage>() : nullptr;
}
void MenuHud::PushPreviousMenuPage(MenuPageIdentifier defaultPage)
{
    if (auto back = BackButton()) back->PushDefaultPage(defaultPage);
}
void MenuHud::PopPreviousMenuPage()
{
    if (auto back = BackButton()) back->PopDefaultPage();
}

} // namespace Velox::UI::Content
