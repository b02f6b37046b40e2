#include "game/ui/overlay_system.h"
#include "engine/device/device.h"
#include "engine/log/guard.h"
#include "engine/maths/scalar.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_registry.h"
#include "game/views/event_view.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(OverlaySystem) {}
DESCRIBE(OverlayBanner, OverlayPage)
{
    MEMBERS(m_backgroundSizeHandler, SetBannerBackgroundHeightInPixels, SetBannerBackgroundSizeDeltaY)
}
DESCRIBE(GuiBackgroundManager, SingletonComponent)
{
    MEMBERS(m_defaultBackground, m_darkbackground, SetUIBackgroundToDefault, SetUIBackgroundToDark, Event_StartRunning,
            Event_EndRunning)
}
DESCRIBE(UIBackgroundHelper, Component) { MEMBERS(SetDefaultBackground, SetDarkBackground) }

static Session<std::unique_ptr<OverlaySystem>> s_overlays([] { return std::make_unique<OverlaySystem>(); });
OverlaySystem& OverlaySystem::Instance() { return **s_overlays; }

template<class L> static void Take(L& pages, const Ref<OverlayPage>& page)
{
    std::erase_if(pages, [&](auto& entry) {
        if constexpr (requires { entry.page; })
            return !entry.page || entry.page == page;
        else
            return !entry || entry == page;
    });
}
template<class L> static bool Holds(const L& pages, const Ref<OverlayPage>& page)
{
    return std::find(pages.begin(), pages.end(), page) != pages.end();
}

// --- showing ---------------------------------------------------------------------------------------------------------

void OverlaySystem::ShowPage(OverlayPageIdentifier identifier, OnLoaded callback, Value parameters)
{
    int32_t id = int32_t(identifier);
    if (auto loaded = GuiPageRegistry::GetGuiPageIfLoaded<OverlayPage>(id)) {
        if (callback) Guard("who waits for an overlay", [&] { callback(*loaded); });
        return PageLoaded(*loaded, parameters);
    }
    if (!GuiPageLoader::HasScene(id)) {
        QXOutput::LogError("There is no scene for the overlay " + ToText(id));
        return;
    }
    auto& loading = m_loadingShows[id];
    if (!loading) loading = std::make_shared<bool>(true);
    auto available = [=, this, wanted = loading](GuiPage& page) {
        if (auto waiting = m_loadingShows.find(id); waiting != m_loadingShows.end() && waiting->second == wanted)
            m_loadingShows.erase(waiting);
        auto* overlay = dynamic_cast<OverlayPage*>(&page);
        if (!overlay) return;
        if (callback) Guard("who waits for an overlay", [&] { callback(*overlay); });
        if (*wanted)
            PageLoaded(*overlay, parameters);
        else if (!IsOpen(Ref(overlay)) && !m_loadingShows.count(id))
            GuiPageRegistry::UnloadGuiPage(id); // hidden again before it had come
    };
    GuiPageRegistry::LoadGuiPage(id, std::move(available), [=, this] { m_loadingShows.erase(id); });
}

void OverlaySystem::PageLoaded(OverlayPage& page, const Value& parameters)
{
    Ref<OverlayPage> overlay = &page;
    if (page.IsClosing() || page.IsHidden() || Holds(m_pendingClosures, overlay)) ShowPage(overlay, parameters);
}

void OverlaySystem::ShowPage(Ref<OverlayPage> page, Value parameters)
{
    if (!page || IsOpen(page)) return;
    Take(m_openPages, page); // it may have been hidden by its own Hide
    bool isStillOpening = Holds(m_pendingClosures, page) && !page->IsHidden();
    Take(m_pendingClosures, page);
    if (page->IsClosing()) {
        Take(m_pendingShows, page);
        m_pendingShows.push_back({page, std::move(parameters)});
        return ListenTo(*page);
    }
    if (!isStillOpening) {
        ListenTo(*page);
        Guard(page->GetType().Name(), [&] { page->Show(parameters); });
    }
    m_openPages.push_back(page);
}

// Some overlay has opened: hides that had to wait for it can go on.
void OverlaySystem::PageOpenedHandler()
{
    auto waiting = std::exchange(m_pendingClosures, {});
    for (auto& page : waiting) {
        if (!page) continue;
        if (page->IsTranstioning())
            m_pendingClosures.push_back(page);
        else
            StartHiding(*page);
    }
}

// --- hiding ----------------------------------------------------------------------------------------------------------

void OverlaySystem::HidePage(OverlayPageIdentifier identifier)
{
    if (auto loading = m_loadingShows.extract(int32_t(identifier))) *loading.mapped() = false;
    HidePage(GuiPageRegistry::GetGuiPageIfLoaded<OverlayPage>(int32_t(identifier)));
}

void OverlaySystem::HidePage(Ref<OverlayPage> page)
{
    if (!page) return;
    Take(m_pendingShows, page);
    if (!Holds(m_openPages, page)) return;
    Take(m_openPages, page);
    if (page->IsTranstioning())
        m_pendingClosures.push_back(page);
    else
        StartHiding(*page);
}

void OverlaySystem::StartHiding(OverlayPage& page)
{
    ListenTo(page);
    Guard(page.GetType().Name(), [&] { page.Hide(); });
}

// For as long as the page is there: in a run some of them come and go every few seconds.
void OverlaySystem::ListenTo(OverlayPage& page)
{
    auto& closed = m_closed[page.Id()];
    if (closed) return;
    closed = page.OnPageTransitionDelayElapsed.Add([this](GuiPage& hidden) {
        if (auto* overlay = dynamic_cast<OverlayPage*>(&hidden)) PageClosedHandler(*overlay);
    });
    page.m_onShowComplete.Add(*this, &OverlaySystem::PageOpenedHandler);
}

void OverlaySystem::PageClosedHandler(OverlayPage& page)
{
    auto waiting = std::exchange(m_pendingShows, {});
    for (auto& show : waiting) {
        if (!show.page) continue;
        if (show.page->IsClosing())
            m_pendingShows.push_back(show);
        else
            ShowPage(show.page, show.parameters);
    }
    if (Holds(m_openPages, &page)) return;
    int32_t identifier = page.IdentifierValue();
    GuiPageRegistry::UnloadGuiPage(identifier);
    if (!GuiPageRegistry::IsLoaded(identifier)) m_closed.erase(page.Id());
}

bool OverlaySystem::IsOpen(OverlayPageIdentifier page) const
{
    return IsOpen(GuiPageRegistry::GetGuiPageIfLoaded<OverlayPage>(int32_t(page)));
}
bool OverlaySystem::IsOpen(Ref<OverlayPage> page) const
{
    return page && Holds(m_openPages, page) && !page->IsHidden() && !page->IsClosing();
}

// --- overlays of a run -----------------------------------------------------------------------------------------------

void OverlaySystem::LoadInGameOverlays(const EventView* currentEvent)
{
    for (auto* page : EnumOf<OverlayPageIdentifier>().ByUnsignedValue())
        if (page->value != 0 && ShouldLoadInGame(OverlayPageIdentifier(page->value), currentEvent)) {
            GuiPageLoader::LoadPermanently(int32_t(page->value));
            m_inGameOverlays.insert(OverlayPageIdentifier(page->value));
        }
}

void OverlaySystem::HideInGameOverlays()
{
    for (auto page : m_inGameOverlays) HidePage(page);
    HidePage(OverlayPageIdentifier::ingameHUD); // some open it when they go
}

bool OverlaySystem::ShouldLoadInGame(OverlayPageIdentifier page, const EventView* currentEvent)
{
    using Page = OverlayPageIdentifier;
    switch (page) {
    case Page::combo:
    case Page::ingame_combo_protected:
    case Page::ingame_countdown:
    case Page::ingame_lungechargedprompt:
    case Page::ingame_floating_score:
    case Page::ingame_freerevive:
    case Page::ingame_friend_score:
    case Page::ingame_mission:
    case Page::ingame_ringsbanked:
    case Page::ingame_switch:
    case Page::ingameHUD:
    case Page::sprite_ingame_feedback: return true;
    case Page::event_pop_up:
    case Page::ingame_event: return currentEvent != nullptr;
    case Page::ftue_lunge_bar:
    case Page::ftue_grapnel:
    case Page::ftue_text_box:
    case Page::gesture_left:
    case Page::gesture_right:
    case Page::gesture_success:
    case Page::gesture_taps: return TutorialView::Current().GameplayTutorialInProgress();
    case Page::gesture_down:
    case Page::gesture_up: {
        using enum TutorialView::Phase;
        constexpr auto lessons =
            TutorialView::Phase(int(Tutorial_Brund) | int(Tutorial_Graff) | int(Tutorial_Ossik) | int(Tutorial_Boss));
        return TutorialView::Current().GameplayTutorialInProgress() ||
               TutorialView::Current().IsAnyPhaseActive(lessons);
    }
    case Page::ossik_ftue_01:
    case Page::ossik_ftue_02:
    case Page::ossik_ftue_03: return TutorialView::Current().ShowOssikTutorial();
    case Page::brund_slam: return TutorialView::Current().ShowBrundTutorial();
    case Page::vorbald_ftue_01:
    case Page::vorbald_ftue_02:
    case Page::vorbald_ftue_03:
    case Page::vorbald_ftue_04:
        return currentEvent && currentEvent->HasSpecialBoss() && TutorialView::Current().ShowBossTutorial();
    default: return false;
    }
}

// --- the banner ------------------------------------------------------------------------------------------------------

void OverlayBanner::OnCreate()
{
    OverlayPage::OnCreate();
    m_screenAspectRatio = float(Device().screenWidth) / float(Device().screenHeight);
}
void OverlayBanner::Show(const Value& parameters)
{
    OverlayPage::Show(parameters);
    if (auto* banner = parameters.As<OverlayBannerParameters>())
        SetBannerBackgroundHeightInPixels(banner->BannerBackgroundHeightInPixels);
}
void OverlayBanner::SetBannerBackgroundHeightInPixels(int pixels)
{
    if (!m_canvasScaler) m_canvasScaler = GetAbove<CanvasScaler>();
    if (!m_canvasScaler) return;
    Vector2 reference = m_canvasScaler->referenceResolution;
    float aspect = reference.x / reference.y;
    float factor = m_screenAspectRatio < aspect ? aspect / m_screenAspectRatio : 1;
    float share = float(pixels) / float(Device().screenHeight);
    SetBannerBackgroundSizeDeltaY(float(RoundEven(factor * (share * reference.y))));
}
void OverlayBanner::SetBannerBackgroundSizeDeltaY(float height)
{
    if (!m_backgroundSizeHandler) return;
    auto& rect = m_backgroundSizeHandler->MakeRect();
    rect.SetSize({rect.Size().x, height});
}

// --- backgrounds -----------------------------------------------------------------------------------------------------

void GuiBackgroundManager::OnStart()
{
    QXEventDispatch::RegisterInterest("StartRunning", this);
    QXEventDispatch::RegisterInterest("EndRunning", this);
}
void GuiBackgroundManager::Show(bool defaultOne, bool darkOne)
{
    if (m_defaultBackground) m_defaultBackground->SetActive(defaultOne);
    if (m_darkbackground) m_darkbackground->SetActive(darkOne);
}
void UIBackgroundHelper::SetDefaultBackground()
{
    if (auto manager = GuiBackgroundManager::Instance()) manager->SetUIBackgroundToDefault();
}
void UIBackgroundHelper::SetDarkBackground()
{
    if (auto manager = GuiBackgroundManager::Instance()) manager->SetUIBackgroundToDark();
}

} // namespace Krell
