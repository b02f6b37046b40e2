#include "game/menus/events/events_menu.h"
#include "engine/app/time.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/inventory/ticket_manager.h"
#include "game/profile/state/player_state.h"
#include "game/store/ads/krell_ad_settings.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/ui/widgets/scroll_helpers.h"
#include "game/vaz/server_dispatch.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(EventsMenu, MenuPage)
{
    MEMBERS(m_eventBanner, m_eventsPanel, PullDownRefresh)
    READONLY(EventMenuTitle, EventMenuTitle)
    READONLY(HasNoEvents, HasNoEvents)
}

void EventsMenu::OnCreate()
{
    MenuPage::OnCreate();
    *Instance = this;
}

void EventsMenu::Show(const Value& parameters)
{
    m_topBar.Show(MenuPageIdentifier::landing);
    MenuPage::Show(parameters);
    auto events = EventsController::Instance();
    if (!events) return;
    m_refreshTime = events->EventRefreshTime();
    m_bannersChanged = events->OnBannersChanged.Add([this] { Refresh(); });
    Refresh();
    if (ServerDispatch::EnsureConnectionNotifyUser()) EventsController::m_askToEnableEventFinishNotification = false;
    events->ClearNumNewEvents();
    TutorialView::Current().CompletePhase(TutorialView::Phase::FTUE_Events, false); // the way here is known
    AdvertUtility::ShowBannerAdvert(BannerType::Standard, AdBannerPlacement::EventsMenu);
}

void EventsMenu::Hide()
{
    m_bannersChanged.Cut();
    m_topBar.Hide();
    MenuPage::Hide();
    AdvertUtility::HideBannerAdvert(BannerType::Standard);
}

void EventsMenu::OnFrame()
{
    auto events = EventsController::Instance();
    if (!events || MenuSystem::Instance().CurrentPage() != this) return;
    if ((m_refreshTime -= Time::Delta()) <= 0) {
        m_refreshTime += events->EventRefreshTime();
        events->RefreshEvents();
    }
    m_topBar.Update();
}

void EventsMenu::PullDownRefresh()
{
    if (auto events = EventsController::Instance()) events->RefreshEvents();
}

// --- the banners -----------------------------------------------------------------------------------------------------

void EventsMenu::ClearDisplayItems()
{
    for (auto& banner : m_generatedEventBannerList)
        if (auto object = banner ? banner->Owner().Parent() : nullptr) {
            object->SetParent(nullptr); // takes no room any more
            Destroy(object);
        }
    m_generatedEventBannerList.clear();
}

void EventsMenu::Refresh()
{
    auto controller = EventsController::Instance();
    if (!m_eventsPanel || !m_eventBanner || !controller) return;
    auto events = controller->GetVisibleEvents();
    std::erase_if(events, [](auto& event) { return event->IsHidden(); });
    // News of the same events reach the banners by themselves; the player's place in the list stays.
    auto shows = [](auto& banner, auto& event) { return banner && banner->GetEvent() == event; };
    if (std::ranges::equal(m_generatedEventBannerList, events, shows)) return;

    ClearDisplayItems();
    for (auto& event : events) {
        auto banner = Copy(m_eventBanner, m_eventsPanel.Get()).GetBelow<EventBanner>(true);
        if (!banner) return;
        banner->Setup(event);
        m_generatedEventBannerList.push_back(banner);
    }
    auto view = m_eventsPanel->Parent();
    if (auto optimiser = view ? view->Get<ScrollRectOptimiser>() : nullptr) optimiser->SetDirtySkipAFrame();
}

// --- tickets ---------------------------------------------------------------------------------------------------------

std::string EventsMenu::EventMenuTitle() const
{
    using enum LanguageStringIdentifier;
    auto profile = PlayerState::Instance();
    auto manager = TicketManager::Instance();
    int tickets = profile ? (*profile)->Tickets : 0;
    if (!manager || tickets >= manager->MaxPlayerTickets()) return TextOf(EVENT_TITLE_TICKETS_FULL, tickets);
    auto left = std::max(TimeSpan(), manager->GetTimeUntilNextTicket());
    auto seconds = (left.Seconds() < 10 ? "0" : "") + ToText(left.Seconds());
    return tickets == 0 ? TextOf(EVENT_TITLE_TICKETS_NONE, left.Minutes(), seconds)
                        : TextOf(EVENT_TITLE_TICKETS_AVAILABLE, tickets, left.Minutes(), seconds);
}

} // namespace Krell
