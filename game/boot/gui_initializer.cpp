#include "game/boot/gui_initializer.h"
#include "engine/app/app.h"
#include "engine/device/device.h"
#include "engine/maths/scalar.h"
#include "engine/ui/event_system.h"
#include "game/boot/boot_flow.h"
#include "game/settings.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_registry.h"
#include "game/ui/page_systems.h"

namespace Krell {

DESCRIBE(GuiInitializer, SingletonComponent)
{
    MEMBERS(m_defaultMenuPageIdentifier, m_defaultDialogPageIdentifier, m_defaultOverlayPageIdentifier,
            m_alwaysLoadedMenuPages, m_alwaysLoadedDialogs, m_alwaysLoadedOverlays, defaultPixelDragThreshold,
            defaultPixelDragDPI, ResetToInitialMenuPage)
}
DESCRIBE(ReturnToStartUIHelper, Component) { MEMBERS(ReturnToStart) }

namespace {
struct First {
    MenuPageIdentifier menu{};
    DialogPageIdentifier dialog{};
    OverlayPageIdentifier overlay{};
    bool canOpen = false, open = false;
};
Session<First> s_first;

template<class E> void Set(E& to, E page)
{
    if (page != E::None) to = page;
}
} // namespace

void GuiInitializer::OverrideDefaultPage(MenuPageIdentifier page) { Set(s_first->menu, page); }
void GuiInitializer::OverrideDefaultPage(DialogPageIdentifier page) { Set(s_first->dialog, page); }
void GuiInitializer::OverrideDefaultPage(OverlayPageIdentifier page) { Set(s_first->overlay, page); }

void GuiInitializer::OpenPages()
{
    s_first->canOpen = true;
    if (Instance()) Instance()->OnStart();
}

void GuiInitializer::OnStart()
{
    if (auto events = Objects::FindFirst<EventSystem>())
        events->dragThreshold = RoundEven(Device().dpi / defaultPixelDragDPI * defaultPixelDragThreshold);
    if (s_first->canOpen && !std::exchange(s_first->open, s_first->canOpen)) StartRoutine(Open());
}

// No name occurs among two kinds of pages.
template<class F> static bool WithPage(const std::string& name, F&& use)
{
    if (auto menu = ValueOf<MenuPageIdentifier>(name))
        use(*menu);
    else if (auto dialog = ValueOf<DialogPageIdentifier>(name))
        use(*dialog);
    else if (auto overlay = ValueOf<OverlayPageIdentifier>(name))
        use(*overlay);
    else
        return false;
    return true;
}

static void Open(MenuPageIdentifier page) { MenuSystem::Instance().MoveToPage(page); }
static void Open(DialogPageIdentifier page) { DialogSystem::Instance().ShowPage(page); }
static void Open(OverlayPageIdentifier page) { OverlaySystem::Instance().ShowPage(page); }
bool GuiInitializer::IsOpen() { return s_first->open; }
bool GuiInitializer::OpenPage(const std::string& name)
{
    return name != "None" && WithPage(name, [](auto page) { Krell::Open(page); });
}

Routine GuiInitializer::Open()
{
    auto page = Settings::Text("firstPage");
    if (!page.empty() && !WithPage(page, [](auto identifier) { OverrideDefaultPage(identifier); }))
        App::Fail("There is no page named \"" + page + "\".");
    GuiPageLoader::InitialiseGUIPageLoader();
    for (auto page : m_alwaysLoadedMenuPages) GuiPageLoader::LoadPermanently(int32_t(page));
    for (auto page : m_alwaysLoadedDialogs) GuiPageLoader::LoadPermanently(int32_t(page));
    for (auto page : m_alwaysLoadedOverlays) GuiPageLoader::LoadPermanently(int32_t(page));

    First& first = *s_first;
    if (first.menu == MenuPageIdentifier::None) first.menu = m_defaultMenuPageIdentifier;
    if (first.dialog == DialogPageIdentifier::None) first.dialog = m_defaultDialogPageIdentifier;
    if (first.overlay == OverlayPageIdentifier::None) first.overlay = m_defaultOverlayPageIdentifier;
    if (first.menu != MenuPageIdentifier::None) {
        auto fail = [] { App::Fail("The game can't start: its first page is missing or can't be read."); };
        if (!GuiPageRegistry::LoadGuiPage(
                int32_t(first.menu), [](GuiPage&) {}, fail))
            fail();
        MenuSystem::Instance().MoveToPage(first.menu);
    }
    if (first.dialog != DialogPageIdentifier::None) DialogSystem::Instance().ShowPage(first.dialog);
    if (first.overlay != OverlayPageIdentifier::None) OverlaySystem::Instance().ShowPage(first.overlay);
    co_await NextFrame();
    BootFlow::HideCanvas();
}

void GuiInitializer::ResetToInitialMenuPage()
{
    if (s_first->menu != MenuPageIdentifier::None) MenuSystem::Instance().MoveToPage(s_first->menu);
}
void ReturnToStartUIHelper::ReturnToStart()
{
    if (auto pages = GuiInitializer::Instance()) pages->ResetToInitialMenuPage();
}

} // namespace Krell
