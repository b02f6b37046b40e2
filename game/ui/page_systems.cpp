#include "game/ui/page_systems.h"
#include "engine/app/session.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/menu_state.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_registry.h"

namespace Krell {

DESCRIBE(MenuSystem, PageStackSystem) {}
DESCRIBE(DialogSystem, PageStackSystem) {}
DESCRIBE(MenuSystemListener, Component) { MEMBERS(m_onMenuSystemOpened, m_onMenuSystemClosed) }
DESCRIBE(DialogSystemListener, Component) { MEMBERS(m_onDialogSystemOpened, m_onDialogSystemClosed) }
DESCRIBE(OpenMenuPage, Component) { MEMBERS(m_pageToOpen, m_replaceCurrent, OpenPage) }
DESCRIBE(OpenDialogPage, Component) { MEMBERS(m_pageToOpen, m_openingBehaviour, OpenPage) }
DESCRIBE(OpenOverlayPage, Component) { MEMBERS(m_pageToOpen, OpenPage) }
DESCRIBE(CloseOverlayPage, Component) { MEMBERS(m_pageToClose, ClosePage) }
DESCRIBE(CloseDialogPage, Component) { MEMBERS(m_closeAllDialogs, ClosePage) }
DESCRIBE(CloseAllMenuPages, Component) { MEMBERS(CloseAllPages) }
DESCRIBE(OpenPreviousMenuPage, Component)
{
    MEMBERS(m_defaultPage, m_prevDefaultPage, OpenPage, PushDefaultPage, PopDefaultPage)
}
DESCRIBE(ToggleMenuPage, Component) { MEMBERS(m_pageToOpen, m_replaceCurrent, m_defaultPreviousPage, OpenPage) }

// --- the stacks ------------------------------------------------------------------------------------------------------

static Session<std::unique_ptr<MenuSystem>> s_menus([] { return std::make_unique<MenuSystem>(); });
static Session<std::unique_ptr<DialogSystem>> s_dialogs([] { return std::make_unique<DialogSystem>(); });
MenuSystem& MenuSystem::Instance() { return **s_menus; }
DialogSystem& DialogSystem::Instance() { return **s_dialogs; }
bool IsMenuOpen() { return MenuSystem::Instance().IsOpen(); }

// One listener that fails doesn't keep the others from hearing of it.
static void Raise(const char* event, std::span<const Value> arguments = {})
{
    QXEventDispatch::GenerateEventForAll(event, arguments);
}
static void Raise(const char* event, const Ref<GuiPage>& page)
{
    Value argument = page;
    Raise(event, {&argument, 1});
}
void MenuSystem::OnPageOpening() { Raise("MenuSystemPageOpening", CurrentPage()); }
void MenuSystem::OnPageOpened() { Raise("MenuSystemPageOpened", CurrentPage()); }
void MenuSystem::OnPageClosing() { Raise("MenuSystemPageClosing", CurrentPage()); }
void MenuSystem::OnPageClosed() { Raise("MenuSystemPageClosed", CurrentPage()); }
void MenuSystem::OnNoLongerEmpty() { Raise("MenuSystemOpened"); }
void MenuSystem::OnEmpty() { Raise("MenuSystemClosed"); }

// --- listeners -------------------------------------------------------------------------------------------------------

// Whoever heard of the end first may have opened the next page already: then "closed" would come after its "opened".

void MenuSystemListener::OnEnable()
{
    m_opened = MenuSystem::Instance().OnSystemOpened.Add([this] { m_onMenuSystemOpened.Fire(); });
    m_closed = MenuSystem::Instance().OnSystemClosed.Add([this] {
        if (MenuSystem::Instance().Empty()) m_onMenuSystemClosed.Fire();
    });
}
void MenuSystemListener::OnDisable()
{
    m_opened.Cut();
    m_closed.Cut();
}
void DialogSystemListener::OnEnable()
{
    m_opened = DialogSystem::Instance().OnSystemOpened.Add([this] { m_onDialogSystemOpened.Fire(); });
    m_closed = DialogSystem::Instance().OnSystemClosed.Add([this] {
        if (DialogSystem::Instance().Empty()) m_onDialogSystemClosed.Fire();
    });
}
void DialogSystemListener::OnDisable()
{
    m_opened.Cut();
    m_closed.Cut();
}

// --- buttons ---------------------------------------------------------------------------------------------------------

void OpenMenuPage::OpenPage()
{
    if (m_pageToOpen != MenuPageIdentifier::None) MenuSystem::Instance().MoveToPage(m_pageToOpen, m_replaceCurrent);
}

void OpenDialogPage::OpenPage()
{
    if (m_pageToOpen == DialogPageIdentifier::None) return;
    auto& dialogs = DialogSystem::Instance();
    switch (m_openingBehaviour) {
    case OpeningBehaviour::Immediate: dialogs.ShowPage(m_pageToOpen); break;
    case OpeningBehaviour::Enqueue: dialogs.EnqueuePage(m_pageToOpen); break;
    case OpeningBehaviour::EnqueueAfterCurrent: dialogs.EnqueuePageAfterCurrent(m_pageToOpen); break;
    }
}

void OpenOverlayPage::OpenPage()
{
    if (m_pageToOpen != OverlayPageIdentifier::None) OverlaySystem::Instance().ShowPage(m_pageToOpen);
}
void CloseOverlayPage::ClosePage()
{
    if (m_pageToClose != OverlayPageIdentifier::None) OverlaySystem::Instance().HidePage(m_pageToClose);
}
void CloseDialogPage::ClosePage()
{
    if (m_closeAllDialogs)
        DialogSystem::Instance().CloseAllPages();
    else
        DialogSystem::Instance().CloseCurrentPage();
}

// Back when there is something to go back to and the page lets go; otherwise to the default page, or to the settings.
static void GoBackOrTo(MenuPageIdentifier defaultPage)
{
    auto& menus = MenuSystem::Instance();
    if (menus.CanMoveBack()) {
        if (menus.CanLeaveCurrentPage()) menus.MoveToPreviousPage();
    } else if (defaultPage != MenuPageIdentifier::None)
        menus.MoveToPage(defaultPage, true);
    else
        menus.MoveToPage(MenuPageIdentifier::settings);
}

void OpenPreviousMenuPage::OpenPage() { GoBackOrTo(m_defaultPage); }
void OpenPreviousMenuPage::PushDefaultPage(MenuPageIdentifier page)
{
    m_prevDefaultPage = std::exchange(m_defaultPage, page);
}
void OpenPreviousMenuPage::PopDefaultPage()
{
    m_defaultPage = std::exchange(m_prevDefaultPage, MenuPageIdentifier::None);
}

void ToggleMenuPage::OpenPage()
{
    if (m_pageToOpen == MenuPageIdentifier::None) return;
    auto& menus = MenuSystem::Instance();
    auto current = menus.CurrentPage();
    if (!current || current != GuiPageRegistry::GetGuiPageIfLoaded(int32_t(m_pageToOpen)))
        menus.MoveToPage(m_pageToOpen, m_replaceCurrent);
    else
        GoBackOrTo(m_defaultPreviousPage);
}

} // namespace Krell
