/*
 * Runs the page of one event, from choosing it to entering its run. Open stores the event and
 * moves to the page, Setup fills it, and news from the server fills head and contents again while
 * the page is shown. The chosen event lives in EventsController, not in the page, so callers can
 * set it before the page is there. ShowContent decides between tutorial, progress panels and
 * table, and ShowTable has the last word on which of the last two is visible. StartEvent leads to
 * the ticket dialog, to the entry dialog or straight into the run.
 */
#include "game/menus/events/event_info.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/menus/dialogs/event_dialogs.h"
#include "game/menus/dialogs/tickets_dialog.h"
#include "game/menus/events/event_progress.h"
#include "game/menus/leaderboards/ranking_event_entry.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/friends/leaderboard_controller.h"
#include "game/profile/inventory/ticket_manager.h"
#include "game/profile/state/player_state.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/ui/parts.h"
#include "game/util/string_extensions.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_events.h"

namespace Krell {

using Classification = Event::Classification;

DESCRIBE(EventInfo, MenuPage)
{
    MEMBERS(m_themeUpdater, m_label, m_timeLeft, m_topTutorialText, m_bottomTutorialText, m_picture, m_leagueRankIcon,
            m_progressScrollPanel, m_progress, m_daily, m_global, m_leaderboardPanel, m_run, m_lock, m_tutorialContent)
    MEMBERS(m_runCost, m_leagueRank, m_leagueRankText, m_toggleLeaderboardButton, m_topContentRankingText,
            m_OnOutOfTickets, m_eventRewardTemplate, m_eventRewardParent, m_segmentTemplate, m_segmentPanel,
            m_segmentParent, m_placesTemplate, m_placesPanel)
    MEMBERS(Setup, StartEvent, ShowTable)
    PRIVATE_MEMBERS(Event_EventDataUpdated)
}

// --- which event -----------------------------------------------------------------------------------------------------

void EventInfo::SetEvent(EventPtr event) { EventsController::m_shownEvent = std::move(event); }
EventInfo::EventPtr EventInfo::ShownEvent()
{
    // With no event chosen, the one whose run has just ended is shown. Both may be empty, so
    // callers check the result.
    auto& event = *EventsController::m_shownEvent;
    return event ? event : *EventsController::m_eventRunEnded;
}

void EventInfo::Open(EventPtr event)
{
    // Without a connection the chosen event stays as it was and the page isn't opened.
    if (!ServerDispatch::EnsureConnectionNotifyUser()) return;
    auto events = EventsController::Instance();
    // The id is read here because SetEvent below moves the pointer away.
    if (event && events) events->DelayedRefreshEventData(event->EventId(), 0, false);
    SetEvent(std::move(event));
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::Events_Info);
}

// --- the page --------------------------------------------------------------------------------------------------------

void EventInfo::OnCreate()
{
    MenuPage::OnCreate();
    *Instance = this;
}

void EventInfo::Show(const Value& parameters)
{
    MenuPage::Show(parameters);
    m_topBar.Show(MenuPageIdentifier::events);
    // Interest lasts from Show to Hide, so news doesn't reach a page that is put away.
    QXEventDispatch::RegisterInterest("EventDataUpdated", this, QXEventDispatch::Priority::Lowest);
}
void EventInfo::Hide()
{
    QXEventDispatch::UnregisterInterest("EventDataUpdated", this);
    m_topBar.Hide();
    MenuPage::Hide();
}

void EventInfo::OnFrame()
{
    auto event = ShownEvent();
    if (!event || MenuSystem::Instance().CurrentPage() != this) return;
    Write(m_timeLeft, event->TimeStatus());
    // The interval is added rather than assigned, so an overshoot carries over: at -0.02 with an
    // interval of 10 the next one is 9.98 seconds.
    if ((m_refreshTime -= Time::Delta()) <= 0) {
        ++m_refresh;
        if (auto events = EventsController::Instance()) m_refreshTime += events->EventRefreshTime();
        auto progress = m_global && event->HasCommonTarget() ? m_global->GetBelow<EventProgress>() : nullptr;
        if (progress) progress->Refresh(); // everybody's progress grows by itself
    }
    UpdateRunButton(event.get());
    m_topBar.Update();
}

void EventInfo::Setup()
{
    auto events = EventsController::Instance();
    // Forgetting the table's size makes the first table with entries count as changed, so it
    // scrolls to the player.
    m_refresh = m_tableSize = 0;
    m_refreshTime = events ? events->EventRefreshTime() : 0;
    auto event = ShownEvent();
    // This comes before the check for an event, because without one the run button has to be
    // hidden.
    UpdateRunButton(event.get());
    if (m_lock) m_lock->Setup(event);
    if (!event) return;
    // An event taken over from the last run becomes the chosen one, so the page keeps to it even
    // if the ended run's event is replaced or cleared.
    SetEvent(event);
    ShowHead(*event);
    ShowContent(event);
    ApplyTheme(*event);
    // The warning is raised from Setup alone; data that arrives later redraws the page without
    // repeating it.
    if (events && !event->HasFinished() && event->TimeRemaining().TotalSeconds() < events->EventHurryUpWarningTime())
        EventsController::ShowPopUp(EventPopUpType::HurryUp);
}

// Scores and tables come after the page has opened.
void EventInfo::Event_EventDataUpdated(const VJVazTypes::EventDataResponse*)
{
    auto event = ShownEvent();
    if (!event) return;
    // ShowContent calls ShowTable, which overwrites m_showsTable, so the player's choice is read
    // beforehand.
    bool showedTable = m_showsTable;
    ShowHead(*event);
    ShowContent(event);
    // A progress event falls back to its panels on every update; if the player had opened the
    // table, it is opened again, provided there still is more than one entry.
    if (showedTable && !m_showsTable && event->GetNumEntriesInLeaderboard() > 1) ShowTable(true);
    ApplyTheme(*event);
}

void EventInfo::ShowHead(const Event& event)
{
    Write(m_label, StringExtensions::Shortened(event.Title(), 56));
    Write(m_timeLeft, event.TimeStatus());
    Write(m_runCost, event.Cost());
    Write(m_topContentRankingText, StringExtensions::Shortened(event.Info(), 140));
    if (m_picture) m_picture->picture = event.Image();
    bool isRanking = event.HasLeague();
    Write(m_leagueRank, isRanking);
    if (!isRanking) return;
    Write(m_leagueRankText, EventsController::GetEventRankString(event.League()));
    LeaderboardController::LoadRankIcon(m_leagueRankIcon, event.League());
}

void EventInfo::ApplyTheme(const Event& event)
{
    // The updater is looked up once and kept; while it isn't found, later calls look again.
    if (!m_themeUpdater) m_themeUpdater = Get<EventInfoThemeUpdater>();
    auto themes = EventThemeController::Instance();
    if (!m_themeUpdater || !themes) return;
    m_themeUpdater->ApplyTheme(
        themes->GetThemeSettings(EventThemeController::m_eventInfoMenuStateId, event.Def().SpecialTheme()));
}

// Once there it stays while the event can be run: without tickets it leads to them.
void EventInfo::UpdateRunButton(const Event* event)
{
    if (!m_run) return;
    auto tickets = TicketManager::Instance();
    bool canRun = event && event->HasStarted() && !event->HasFinished() && !event->HasExpired() && event->IsEligible();
    // The button's own state is read before it is set. A button that was hidden because the event
    // couldn't be run therefore needs enough tickets to come back, while a visible one survives
    // their running out.
    m_run->SetActive(canRun && (m_run->IsActiveSelf() || (tickets && tickets->CanRunEvent(*event))));
}

// --- what it shows of the event --------------------------------------------------------------------------------------

void EventInfo::ShowContent(const EventPtr& event)
{
    // All three are closed first, so that a change of event or kind leaves no earlier panel open.
    for (auto* panel : {&m_progress, &m_daily, &m_global}) SafeSetActive(*panel, false);
    // The call also writes the two texts when it returns true.
    bool isTutorial = ShowTutorial(*event), isTable = false, hasTable = false;
    SafeSetActive(m_tutorialContent, isTutorial);
    if (!isTutorial) {
        auto kind = event->EventClassification();
        isTable = kind == Classification::Ranking;
        // With the player alone in it a table tells nothing. The world's ranking stands below its prizes.
        hasTable = kind == Classification::Progress && event->GetNumEntriesInLeaderboard() > 1;
        if (!isTable) {
            // Whatever is neither progress nor daily uses the global panel; rankings don't get
            // here.
            SafeSetActive(kind == Classification::Progress ? m_progress
                          : kind == Classification::Daily  ? m_daily
                                                           : m_global,
                          true);
            ShowRewards(event);
            ShowSegments(event);
        }
    }
    ShowPlaces(*event);
    Write(m_toggleLeaderboardButton, hasTable);
    ShowTable(isTable);
    // ShowTable(false) has just opened the scroll panel's parent, so the tutorial has to close it
    // afterwards.
    if (isTutorial && m_progressScrollPanel) SafeSetActive(m_progressScrollPanel->Parent(), false);
}

void EventInfo::ShowTable(bool isTable)
{
    // Panels and table exclude each other, and the flag below records which was asked for, even if
    // the table itself is missing.
    if (m_progressScrollPanel) SafeSetActive(m_progressScrollPanel->Parent(), !isTable);
    SafeSetActive(m_leaderboardPanel, isTable);
    m_showsTable = isTable;
    auto table = isTable && m_leaderboardPanel ? m_leaderboardPanel->Get<LeaderboardUIController>() : nullptr;
    auto event = ShownEvent();
    if (!table || !event) return;
    // It scrolls to the player once there are others; news of the same players leave it where it is.
    int size = event->GetNumEntriesInLeaderboard();
    // The exchange stores the new size and returns the old one: 20 entries after 20 pass true, 21
    // after 20 pass false.
    table->SetupLeaderboard(false, event, std::exchange(m_tableSize, size) == size);
}

static std::string TextByName(const std::string& name)
{
    auto strings = QXLanguage::Strings();
    // An empty name or an unknown string gives an empty text.
    return strings && !name.empty() ? strings->GetString(name).value_or("") : "";
}

// For as long as nobody has a score.
bool EventInfo::ShowTutorial(const Event& event)
{
    auto top = event.Def().TutorialStringTop(), bottom = event.Def().TutorialStringBottom();
    // Both texts are needed; with one missing the event shows its normal contents.
    if (!m_tutorialContent || event.GetNumEntriesInLeaderboard() > 0 || top.empty() || bottom.empty()) return false;
    Write(m_topTutorialText, TextByName(top));
    Write(m_bottomTutorialText, TextByName(bottom));
    return true;
}

float EventInfo::CalcPlayersRankPosition(const Event& event, float entryHeight, float awardGap)
{
    int position = event.LocalPlayerRanking().position;
    if (position < 0) return 0;
    // Every reward that starts at or above the player's place pushes him down by one gap. With 5
    // rewards, reward index 3, place 7, rows of 40 and gaps of 10 that is 2 * 10 + 7 * 40 = 300.
    int gaps = event.GetNumRankingRewards() - event.CalcRewardIndexFromRank(position);
    return float(gaps) * awardGap + float(position) * entryHeight;
}

static void Remove(SceneObject& row)
{
    row.SetParent(nullptr); // takes no room any more
    Destroy(row);
}

void EventInfo::ShowRewards(const EventPtr& event)
{
    if (!m_eventRewardTemplate || !m_eventRewardParent) return;
    int count = event->GetNumProgressRewards();
    // The same event object with as many rewards keeps its boxes and just refreshes them, so
    // frequent updates don't copy the template again. A new object for the same event rebuilds
    // them.
    if (m_lastEventProcessed == event && int(m_eventRewardList.size()) == count) {
        for (auto& box : m_eventRewardList) box->Setup();
        return;
    }
    for (auto& box : m_eventRewardList) Remove(box->Owner());
    m_eventRewardList.clear();
    m_lastEventProcessed = event;
    for (int i = 0; i < count; ++i) {
        auto box = Copy(m_eventRewardTemplate, m_eventRewardParent.Get()).GetBelow<EventPrizebox>(true);
        if (!box) return;
        box->SetPrize(i);
        m_eventRewardList.push_back(box);
    }
}

// A world event ranks its players by how many are better: the best 1 %, the best 10 %.
void EventInfo::ShowSegments(const EventPtr& event)
{
    // Old rows go before the kind is tested, so moving to an event without segments clears them
    // too.
    for (auto& row : m_segmentRows) Remove(*row);
    m_segmentRows.clear();
    bool isGlobal = event->HasCommonTarget() && event->GetNumEntriesInLeaderboard() > 0;
    SafeSetActive(m_segmentPanel, isGlobal);
    // The entries of such an event's leaderboard are its segments, and the index tells the picker
    // which one the row stands for.
    for (int i = 0; isGlobal && m_segmentTemplate && m_segmentParent && i < event->GetNumEntriesInLeaderboard(); ++i) {
        auto& row = Copy(m_segmentTemplate, m_segmentParent.Get());
        if (auto picker = row.GetBelow<RankingEventEntryPicker>(true)) picker->setup(event, i);
        m_segmentRows.push_back(&row);
    }
}

// Above the table of a ranking: who sees only his own rows learns there what the places above him bring.
void EventInfo::ShowPlaces(Event& event)
{
    constexpr int kMost = 4; // are readable side by side
    for (auto& box : m_placesBoxes) Remove(*box);
    m_placesBoxes.clear();
    bool isRanking = event.HasLeague();
    // Seven rewards give 4 boxes and three give 3, starting from reward 0. Without a league,
    // template or panel it is 0, which hides the panel below.
    int count = isRanking && m_placesTemplate && m_placesPanel ? std::min(event.GetNumRankingRewards(), kMost) : 0;
    SafeSetActive(m_placesPanel, count > 0);
    for (int i = 0; i < count; ++i) {
        auto& box = Copy(m_placesTemplate, m_placesPanel.Get());
        if (auto entry = box.GetBelow<RankingPrizeBoxEntry>(true)) entry->Setup(event, i);
        m_placesBoxes.push_back(&box);
    }
}

// --- into the run ----------------------------------------------------------------------------------------------------

void EventInfo::WarnAboutNoInternetConfirm() { MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing); }

void EventInfo::StartEvent()
{
    auto event = ShownEvent();
    auto tickets = TicketManager::Instance();
    auto profile = PlayerState::Instance();
    auto& dialogs = DialogSystem::Instance();
    // An open or waiting dialog blocks the start, so a second tap can't stack another one.
    if (!event || !tickets || !profile || !dialogs.Empty()) return;
    if (!tickets->CanRunEvent(*event)) {
        // The dialog counts what is missing from this event as soon as it is shown, so it is set
        // before the page is queued.
        TicketsDialog::SetCurrentEvent(event);
        return dialogs.EnqueuePage(DialogPageIdentifier::tickets);
    }
    if (!ServerDispatch::EnsureConnectionNotifyUser(WarnAboutNoInternetConfirm)) return;
    // The player could still pay for this run; it fires when the run takes his last tickets, as
    // with 3 held and a cost of 3, but not with 4 held.
    if ((*profile)->Tickets <= event->Cost()) m_OnOutOfTickets.Fire();
    EventEnterDialog::SetEvent(event);
    // Whoever has entered before goes straight on, with neither the entry dialog nor another
    // request to enter.
    if (EventsController::HasEnteredEvent(event->EventId())) return EventEnterDialog::EventCommence(event);
    // The callback holds a copy of the id, so it doesn't rely on the event that the page shows by
    // then.
    dialogs.ShowPage(DialogPageIdentifier::event_enter, {}, [id = event->EventId()](GuiPage&) {
        if (auto server = ServerDispatchEvents::Instance()) server->EnterEvent(id); // the dialog hears the answer
    });
}

} // namespace Krell
