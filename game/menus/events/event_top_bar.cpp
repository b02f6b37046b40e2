#include "game/menus/events/event_top_bar.h"
#include "game/menus/menu_hud.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_registry.h"
#include "game/ui/page_systems.h"

namespace Krell {

using Velox::UI::Content::MenuHud;

void EventTopBar::Show(MenuPageIdentifier previousPage)
{
    m_previousPage = previousPage;
    m_showTickets = true;
    m_forcingPreviousMenu = false;
    Update();
}

void EventTopBar::Update()
{
    auto bar = m_showTickets ? MenuHud::IfLoaded() : nullptr;
    if (!bar || bar->IsHidden()) return; // while it hides, it puts the inbox back
    bar->ShowTickets();
    if (!MenuSystem::Instance().CanMoveBack()) {
        bar->PushPreviousMenuPage(m_previousPage);
        m_forcingPreviousMenu = true;
    }
    m_showTickets = false;
}

void EventTopBar::Hide()
{
    m_showTickets = false;
    auto bar = MenuHud::IfLoaded();
    if (!bar) return;
    int32_t next = MenuSystem::Instance().NextPageID();
    if (next != int32_t(MenuPageIdentifier::events) && next != int32_t(MenuPageIdentifier::Events_Info))
        bar->ShowInbox();
    if (std::exchange(m_forcingPreviousMenu, false)) bar->PopPreviousMenuPage();
}

} // namespace Krell
