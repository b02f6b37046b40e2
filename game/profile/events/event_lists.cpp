// Which events the player sees, and in which order.
#include "game/profile/events/events_controller.h"

namespace Krell {

using enum EventDefinition::Classification;

// Daily events first, then those of progress, of ranking, of everybody. Of one kind the shorter ones, then those that
// still go on, then those that end next; of the ended ones the latest.
void EventsController::SortEvents()
{
    auto place = [](const EventPtr& event) {
        static constexpr int order[] = {1, 2, 0, 3}; // by kind
        bool isOver = event->HasExpired();
        int64_t expiry = event->Def().Expiry().Ticks();
        return std::tuple(order[size_t(event->EventClassification())],
                          event->Duration().Ticks() / TimeSpan::kTicksPerSecond, isOver, isOver ? -expiry : expiry);
    };
    std::ranges::stable_sort(m_events, {}, place);
}

EventsController::Events EventsController::GetVisibleEvents() const
{
    return m_useDisplaySlotsFromServer ? BySlots() : ByKinds();
}

// Whether `other` takes the slot from the one that holds it.
static bool Replaces(const Event& other, const Event& holder)
{
    auto isActive = [](const Event& event) { return event.HasStarted() && !event.HasFinished(); };
    auto isEntered = [](const Event& event) { return EventsController::HasEnteredEvent(event.EventId()); };
    if (isActive(holder) && isEntered(holder)) return false;
    if (isActive(other) && isEntered(other)) return true;
    if (isActive(holder) && !isActive(other)) return false;
    if (isEntered(holder) && !isEntered(other)) return false;
    return !other.HasFinished() || holder.HasFinished();
}

EventsController::Events EventsController::BySlots() const
{
    std::array<EventPtr, 32> slots;
    for (auto& event : m_events) {
        auto slot = size_t(event->Def().DisplaySlot());
        if (slot >= slots.size() || event->IsHidden()) continue;
        if (!slots[slot] || Replaces(*event, *slots[slot])) slots[slot] = event;
    }
    Events visible;
    std::ranges::copy_if(slots, std::back_inserter(visible), [](auto& event) { return event != nullptr; });
    return visible;
}

EventsController::Events EventsController::ByKinds() const
{
    float mini = m_miniProgressEventThresholdInHours;
    Events visible{FindVisibleEventByType(Daily, 0, 0, 0),
                   FindVisibleEventByType(Progress, 0, mini, m_miniProgressEventDisplayFinishedTimeInHours),
                   FindVisibleEventByType(Progress, mini, 0, m_maxiProgressEventDisplayFinishedTimeInHours),
                   FindVisibleEventByType(Ranking, 0, 0, 0), FindVisibleEventByType(Global, 0, 0, 0)};
    std::erase(visible, nullptr);
    return visible;
}

EventsController::EventPtr EventsController::FindVisibleEventByType(Classification kind, float minDuration,
                                                                    float maxDuration, float showAfterExpiry) const
{
    EventPtr choice;
    for (auto& event : m_events) {
        if (event->EventClassification() != kind || event->IsHidden()) continue;
        float hours = float(event->Duration().TotalHours());
        if ((maxDuration > 0 && hours >= maxDuration) || (minDuration > 0 && hours < minDuration)) continue;
        bool isOver = event->HasStarted() && event->HasExpired();
        if (event->HasStarted() && !isOver)
            choice = event;
        else if (!choice && (!isOver || -event->TimeRemaining().TotalHours() < double(showAfterExpiry)))
            choice = event;
    }
    return choice;
}

EventsController::EventPtr EventsController::GetEventForLandingScreenEventButton() const
{
    auto visible = GetVisibleEvents();
    auto isBefore = [](const EventPtr& a, const EventPtr& b) {
        if (a->HasExpired() || b->HasExpired()) return !a->HasExpired() && b->HasExpired();
        return a->TimeRemaining() < b->TimeRemaining();
    };
    auto next = std::ranges::min_element(visible, isBefore);
    return next == visible.end() ? nullptr : *next;
}

// --- those that a dialog announces -----------------------------------------------------------------------------------

EventsController::Events EventsController::GetEventListWithInterstitial() const
{
    auto visible = GetVisibleEvents();
    std::erase_if(visible, [](auto& event) { return !event->ShowInterstitial(); });
    return visible;
}
EventsController::EventPtr EventsController::GetEventWithInterstitial() const
{
    auto announced = GetEventListWithInterstitial();
    return announced.empty() ? nullptr : announced.front();
}
EventsController::EventPtr EventsController::GetEventWithInterstitialById(std::string_view contentId) const
{
    auto visible = GetVisibleEvents();
    auto event = std::ranges::find(visible, contentId, [](auto& one) { return one->Def().ContentId(); });
    return event == visible.end() ? nullptr : *event;
}

} // namespace Krell
