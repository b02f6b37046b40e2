// The dialogs about tickets for events: TicketsDialog sells and gives those that are missing, TicketsConfirm tells that
// there are as many as can be.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/ui/gui_group.h"
#include "game/ui/property_reference.h"

namespace Krell {

class Event;

class TicketsDialog : public DialogPage {
    TYPE(TicketsDialog)
public:
    // Set before the page is opened: the event that the player can't afford, or none for a plain refill.
    static void SetCurrentEvent(std::shared_ptr<Event> theEvent);
    static const std::shared_ptr<Event>& CurrentEvent();

    void RefillTickets(); // buys all that are missing
    void WatchAdvert();   // for one of them

    void Show(const Value& parameters = {}) override;
    void Hide() override;
    void OnFrame() override;

private:
    bool CanPay() const;
    bool CanPayOne() const;
    std::string Missing() const; // "+7"
    bool SellsOne() const;       // besides all of them
    void ShowWhatIsMissing() const;
    void ShowTime();
    void LeaveWhenFull();

    PropertyReference m_nextTicket; // a text beside a QXLocalisedString
    PropertyReference m_refillCost, m_advertButton, m_vipModeButton;
    PropertyReference m_refillText, m_buy1TicketText, m_buyTicketsText; // one of them is seen
    bool m_refreshedText = false;                                       // while the page is shown
    int64_t m_shownSeconds = -1;                                        // to the next ticket
};

class TicketsConfirm : public SceneSingleton<TicketsConfirm> {
    TYPE(TicketsConfirm)
public:
    static void SetRefilled(bool refilled); // just now; else they were full already
    void ShowInfo();                        // when the page opens
    void OnShow(const Value&) { ShowInfo(); }

private:
    std::string Title() const;
    void Ignore(std::string) {}
    PropertyReference m_refilledText, m_maximumText;
};

} // namespace Krell
