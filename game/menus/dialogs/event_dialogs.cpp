/*
 * Takes the player from the server's answer to a running event, and serves two smaller pages. The
 * answer is parked in m_answer until OnFrame finds the page showing; Take then starts the event
 * held in s_myEvent or explains the refusal. EventCommence is static and checks the state again
 * before it pays. SetEvent must come first, since an answer without an event does nothing.
 */
#include "game/menus/dialogs/event_dialogs.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/menus/dialogs/tickets_dialog.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/friends/leaderboard_controller.h"
#include "game/profile/inventory/ticket_manager.h"
#include "game/run/game_flow.h"
#include "game/ui/general_information_helper.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/vaz/messages/event_messages.h"

namespace Krell {

DESCRIBE(EventEnterDialog, DialogPage)
{
    MEMBERS(UserCancelled)
    PRIVATE_MEMBERS(Event_EnterEventResponse)
}
DESCRIBE(EventQuitConfirmationDialog, DialogPage) { MEMBERS(Action_Yes) }
DESCRIBE(LeagueRankingDialog, DialogPage) { MEMBERS(m_rankIcon, m_infoText) }

// --- entering --------------------------------------------------------------------------------------------------------

static Session<std::shared_ptr<Event>> s_myEvent; // none once the run starts, or the player has changed his mind

void EventEnterDialog::SetEvent(std::shared_ptr<Event> event) { s_myEvent = std::move(event); }

void EventEnterDialog::OnCreate()
{
    DialogPage::OnCreate();
    QXEventDispatch::RegisterInterest("EnterEventResponse", this);
}

void EventEnterDialog::OnFrame()
{
    // The answer is removed before Take sees it, so one answer is handled once, and one that came
    // early waits here until the page shows.
    if (m_answer && IsShowing()) Take(*std::exchange(m_answer, std::nullopt));
}

void EventEnterDialog::UserCancelled()
{
    // With no event left, Take returns at once and starts no run.
    s_myEvent = nullptr;
    Close();
}

void EventEnterDialog::Take(int status)
{
    auto event = *s_myEvent;
    if (!event) return;
    // This page is told to close before the run or the message follows.
    Close();
    if (status == 0) return EventCommence(event);
    using enum LanguageStringIdentifier;
    bool wasHeard = status != VJVazTypes::EventEnterResponse::OtherError; // else the event may well be open
    GeneralInformationProperties message;
    message.m_titleID = wasHeard ? EVENT_ENTER_NOT_OPEN_TITLE : NO_SERVER_TITLE;
    message.m_informationLabelID = wasHeard ? EVENT_ENTER_NOT_OPEN_BODY : NO_INTERNET_BODY;
    message.m_positiveButtonLabelID = ACTION_OK;
    message.m_negativeButtonEnabled = message.m_closeButtonEnabled = false;
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(message), true);
}

// A second tap while the run is being prepared costs nothing.
void EventEnterDialog::EventCommence(std::shared_ptr<Event> currentEvent)
{
    auto flow = GameFlow::Instance();
    auto events = EventsController::Instance();
    auto tickets = TicketManager::Instance();
    // Clearing s_myEvent does not end the event's life, as the parameter owns a share of it. The
    // next line and the ticket test both return before anything is spent.
    s_myEvent = nullptr;
    if (!currentEvent || !flow || !events || !tickets || flow->RunIniting() || flow->RunInProgress()) return;
    if (!tickets->CanRunEvent(*currentEvent)) { // it has become dearer while the server was asked
        TicketsDialog::SetCurrentEvent(currentEvent);
        return DialogSystem::Instance().EnqueuePage(DialogPageIdentifier::tickets);
    }
    PlayerStateWriter writer("StartEvent");
    events->StartEventRun(*currentEvent);
    tickets->SpendTickets(writer, currentEvent->Cost());
    OverlaySystem::Instance().HidePage(OverlayPageIdentifier::info);
    flow->GameStartSelected(RunType::Event, currentEvent);
}

// --- giving up -------------------------------------------------------------------------------------------------------

void EventQuitConfirmationDialog::Show(const Value& parameters)
{
    auto* callback = parameters.As<std::function<void()>>();
    // Parameters of another type leave the callback empty, and then "yes" does nothing; one from
    // an earlier showing is not kept.
    m_positiveCallback = callback ? *callback : nullptr;
    DialogPage::Show(parameters);
}

void EventQuitConfirmationDialog::Action_Yes()
{
    // Moving the callback out makes a second tap do nothing, and a new callback set while this one
    // runs is not lost.
    if (auto callback = std::exchange(m_positiveCallback, nullptr)) callback();
}

// --- a new rank ------------------------------------------------------------------------------------------------------

void LeagueRankingDialog::Show(const Value& parameters)
{
    DialogPage::Show(parameters);
    auto* promotion = parameters.As<LeaguePromotion>();
    // Without a promotion the page still opens, with text and icon as they were.
    if (!promotion) return;
    if (m_infoText) m_infoText->text = promotion->text;
    if (m_rankIcon) LeaderboardController::LoadRankIcon(m_rankIcon, promotion->newRank);
}

} // namespace Krell
