#include "game/menus/prompts/interstitial_trigger_manager.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/events/events_controller.h"

namespace Krell {

DESCRIBE(InterstitialTriggerManager, SingletonComponent)
{
    PRIVATE_MEMBERS(Event_EventDataUpdated, Event_EventDefinitionsUpdated, Event_EventDataUpToDate,
                    Event_MenuSystemPageOpened)
}

void InterstitialTriggerManager::OnCreate()
{
    SceneSingleton::OnCreate();
    for (auto* event : {"EventDataUpdated", "EventDefinitionsUpdated", "EventDataUpToDate"})
        QXEventDispatch::RegisterInterest(event, this, QXEventDispatch::Priority::Lowest);
    QXEventDispatch::RegisterInterest("MenuSystemPageOpened", this);
}

void InterstitialTriggerManager::Event_EventDataUpdated(const Value&) { CheckDialogTriggers(); }
void InterstitialTriggerManager::Event_MenuSystemPageOpened(const Value&) { CheckDialogTriggers(); }

void InterstitialTriggerManager::RegisterDialogTriggers(Ref<InterstitialTriggerController> trigger)
{
    std::erase(m_interstitialTriggers, nullptr); // of scenes that are gone
    if (trigger && !std::ranges::count(m_interstitialTriggers, trigger)) m_interstitialTriggers.push_back(trigger);
}

Ref<InterstitialTriggerController>
InterstitialTriggerManager::GetInterstitialTriggerControllerFromId(std::string_view contentId) const
{
    for (auto& trigger : m_interstitialTriggers)
        if (trigger && trigger->DialogId() == contentId) return trigger;
    return nullptr;
}

void InterstitialTriggerManager::CheckDialogTriggers()
{
    auto controller = EventsController::Instance();
    auto announced = controller ? controller->GetEventListWithInterstitial() : EventsController::Events();
    std::ranges::stable_sort(announced, std::greater(), [](auto& event) { return event->Def().Priority(); });
    for (auto& event : announced) {
        auto trigger = event->HasStarted() ? GetInterstitialTriggerControllerFromId(event->Def().ContentId()) : nullptr;
        if (!trigger) continue;
        bool canShow = trigger->CanShow();
        trigger->SetPermissionToShow(canShow);
        if (canShow) return trigger->SetEventInstance(event);
    }
}

} // namespace Krell
