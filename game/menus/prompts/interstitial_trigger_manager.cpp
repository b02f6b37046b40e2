#include "game/menus/prompts/interstitial_trigger_manager.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/state/player_state.h"
#include "game/vaz/server_dispatch.h"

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

// He can run it, though another runner may lead now, and hasn't yet. What he has won elsewhere is no news either.
static bool IsNews(const Event& event)
{
    auto profile = PlayerState::Instance();
    return event.HasStarted() && profile && profile->GetXPLevel() + 1 >= event.Def().RequiredXP() &&
           CharacterUnLocks::GetIsUnlocked(event.Def().RequiredCharacter()) &&
           !EventsController::HasEnteredEvent(event.EventId()) && !event.AllProgressRewardsCompleted();
}

void InterstitialTriggerManager::CheckDialogTriggers()
{
    for (auto& trigger : m_interstitialTriggers)
        if (trigger) trigger->SetPermissionToShow(false);
    auto controller = EventsController::Instance();
    if (!controller || !ServerDispatch::IsOnline()) return; // without the server nobody reaches an event
    auto announced = controller->GetEventListWithInterstitial();
    std::ranges::stable_sort(announced, std::greater(), [](auto& event) { return event->Def().Priority(); });
    for (auto& event : announced) {
        auto trigger = IsNews(*event) ? GetInterstitialTriggerControllerFromId(event->Def().ContentId()) : nullptr;
        if (!trigger || !trigger->CanShow()) continue;
        trigger->SetPermissionToShow(true);
        return trigger->SetEventInstance(event);
    }
}

} // namespace Krell
