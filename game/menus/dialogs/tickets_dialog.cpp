/*
 * Shows how many tickets the player lacks for an event and lets him refill them or watch an
 * advert. While the page is shown, the frame update rewrites its texts and buttons, and once the
 * tickets are full it hands over to the confirming page. The event asked about and the wording of
 * the confirmation are session statics, so they have to be set before their page is opened. Both
 * ways of getting tickets close the dialog first and then go through the vendor, whose callback
 * sees the outcome.
 */
#include "game/menus/dialogs/tickets_dialog.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/localised_text.h"
#include "game/foundation/platform.h"
#include "game/foundation/text_of.h"
#include "game/profile/events/event.h"
#include "game/profile/inventory/ticket_manager.h"
#include "game/store/vendor.h"
#include "game/store/vip_manager.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/ui/parts.h"

namespace Krell {

using enum LanguageStringIdentifier;

DESCRIBE(TicketsDialog, DialogPage)
{
    MEMBERS(m_nextTicket, m_refillCost, m_advertButton, m_vipModeButton, m_refillText, m_buy1TicketText,
            m_buyTicketsText, RefillTickets, WatchAdvert)
    READONLY(CanPay, CanPay)
    READONLY(CanPayOne, CanPayOne)
    READONLY(Missing, Missing)
    READONLY(SellsOne, SellsOne)
}
DESCRIBE(TicketsConfirm, SingletonComponent)
{
    MEMBERS(m_refilledText, m_maximumText, ShowInfo, OnShow)
    READONLY(m_title, Title)
}

static Session<std::shared_ptr<Event>> s_currentEvent;
void TicketsDialog::SetCurrentEvent(std::shared_ptr<Event> theEvent) { s_currentEvent = std::move(theEvent); }
const std::shared_ptr<Event>& TicketsDialog::CurrentEvent() { return *s_currentEvent; }

template<class... A> static void FormatBeside(const PropertyReference& target, const A&... arguments)
{
    // The target object or its localised string may be absent; then nothing is formatted.
    auto object = target.TargetObject();
    if (auto text = object ? object->Get<QXLocalisedString>() : nullptr) text->FormatString(arguments...);
}

// --- what is shown ---------------------------------------------------------------------------------------------------

void TicketsDialog::Show(const Value& parameters)
{
    m_refreshedText = true;
    // No time reads as -1, because ShowTime clamps at zero, so the first call after showing writes
    // the text.
    m_shownSeconds = -1;
    ShowWhatIsMissing();
    DialogPage::Show(parameters);
}
void TicketsDialog::Hide()
{
    m_refreshedText = false;
    DialogPage::Hide();
}

void TicketsDialog::OnFrame()
{
    // Frames before Show or after Hide change nothing and can't send the player on to the
    // confirming page.
    if (!m_refreshedText) return;
    ShowWhatIsMissing();
    auto tickets = TicketManager::Instance();
    if (!tickets) return;
    auto vendor = Vendor::Instance();
    Write(m_advertButton, vendor && vendor->CanPurchaseWithIncentivisedVideoAd() && tickets->IsAllowedToWatchAdvert());
    ShowTime();
    if (tickets->TicketsFull()) return LeaveWhenFull();
    Write(m_refillCost, ToText(tickets->CalcRefillCost()));
}

void TicketsDialog::ShowWhatIsMissing() const
{
    auto profile = PlayerState::Instance();
    auto& event = CurrentEvent();
    // Costing 3 with 1 ticket held leaves 2 missing and picks the plural text; with 5 held it is
    // -2 and neither ticket text shows. Without an event it is 0 and the plain refill text shows
    // instead.
    int missing = event && profile ? event->Cost() - (*profile)->Tickets : 0;
    Write(m_refillText, !event);
    Write(m_buy1TicketText, missing == 1);
    Write(m_buyTicketsText, missing > 1);
    if (missing > 1) FormatBeside(m_buyTicketsText, NumberText(missing));
    auto vip = VipManager::Instance();
    // The edition that doesn't sell VIP time doesn't name it either.
    Write(m_vipModeButton, Platform::IsKrellBoostEnabled() && !(vip && vip->IsVip()));
}

void TicketsDialog::ShowTime()
{
    // A ticket that is overdue counts as zero seconds away, not as a negative time.
    auto left = std::max(TimeSpan(), TicketManager::Instance()->GetTimeUntilNextTicket());
    // The exchange stores the new second and returns the old one, so the text is formatted once a
    // second rather than every frame.
    if (int64_t now = int64_t(left.TotalSeconds()); std::exchange(m_shownSeconds, now) == now) return;
    // This is the part within the minute: 65 seconds left reads "1 : 05", with the zero added
    // below ten.
    int seconds = left.Seconds();
    FormatBeside(m_nextTicket, "\n" + ToText(left.Minutes()) + (seconds < 10 ? " : 0" : " : ") + ToText(seconds));
}

void TicketsDialog::LeaveWhenFull()
{
    auto& dialogs = DialogSystem::Instance();
    // This is reached on each frame while the tickets are full. It waits while another page is in
    // front and doesn't queue the confirmation twice.
    if (!dialogs.IsOpen() || dialogs.CurrentPage() != this || dialogs.IsPageOpen(DialogPageIdentifier::ticketsconfirm))
        return;
    // The confirming page takes its title and texts from this flag, so it is set before the page
    // is queued.
    TicketsConfirm::SetRefilled(false);
    dialogs.EnqueuePage(DialogPageIdentifier::ticketsconfirm);
    dialogs.CloseCurrentPage();
}

// --- getting some ----------------------------------------------------------------------------------------------------

static int HowManyMissing()
{
    auto tickets = TicketManager::Instance();
    return tickets ? tickets->CalcRefillTicketsNumber() : 0;
}
std::string TicketsDialog::Missing() const { return "+" + ToText(HowManyMissing()); }
// With one missing, the refill already is that single ticket, so it isn't offered separately.
bool TicketsDialog::SellsOne() const { return HowManyMissing() > 1; }
bool TicketsDialog::CanPay() const
{
    return TicketManager::NotNull() && Vendor::CanPayGarnetRings(TicketManager::Instance()->CalcRefillCost());
}
bool TicketsDialog::CanPayOne() const
{
    return TicketManager::NotNull() && Vendor::CanPayGarnetRings(TicketManager::Instance()->BuyTicketCost());
}

void TicketsDialog::RefillTickets()
{
    auto vendor = Vendor::Instance();
    if (!m_refreshedText || !vendor || !CanPay()) return; // one choice for each showing
    DialogSystem::Instance().CloseCurrentPage();
    PurchaseContext purchase(Vendor::ProductNames::TicketProductName);
    purchase.Reason = AnalyticsReason::TicketPurchase;
    // The quantity is counted anew whenever this is called, since tickets also come with time: if
    // 7 were missing and 2 have arrived, 5 are bought. With none missing it returns false.
    purchase.Renew = [](PurchaseContext& now) { return (now.Quantity = HowManyMissing()) > 0; };
    // The callback captures nothing of the dialog, which is already closed when the purchase is
    // attempted, and asks for the manager again.
    vendor->AttemptPurchase(purchase, [](bool success, PlayerStateWriter*, VendorContext&) {
        auto manager = TicketManager::Instance();
        if (!success || !manager || !manager->TicketsFull()) return true;
        TicketsConfirm::SetRefilled(true);
        DialogSystem::Instance().EnqueuePageAfterCurrent(DialogPageIdentifier::ticketsconfirm);
        return true;
    });
}

void TicketsDialog::WatchAdvert()
{
    auto vendor = Vendor::Instance();
    if (!m_refreshedText || !vendor || !vendor->CanPurchaseWithIncentivisedVideoAd()) return;
    DialogSystem::Instance().CloseAllPages();
    PurchaseContext purchase(Vendor::ProductNames::TicketProductName);
    purchase.PayWithIncentivisedAd = true;
    purchase.AdFullscreenPlacement = AdFullscreenPlacement::TicketsDialog;
    vendor->AttemptPurchase(purchase, [](bool success, PlayerStateWriter* writer, VendorContext&) {
        // The ticket is granted through the writer that the purchase hands over; without success,
        // writer or manager nothing is given.
        if (auto manager = TicketManager::Instance(); success && writer && manager) manager->WatchedAdvert(*writer);
        return true;
    });
}

// --- there are enough ------------------------------------------------------------------------------------------------

static Session<bool> s_refilled;
void TicketsConfirm::SetRefilled(bool refilled) { s_refilled = refilled; }
std::string TicketsConfirm::Title() const { return TextOf(*s_refilled ? LABEL_TICKET_REFILLED : LABEL_TICKET_FULL); }

void TicketsConfirm::ShowInfo()
{
    Write(m_refilledText, *s_refilled);
    Write(m_maximumText, !*s_refilled);
}

} // namespace Krell
