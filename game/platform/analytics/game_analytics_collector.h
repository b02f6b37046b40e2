// GameAnalyticsCollector: tells analytics what happens in the game. The kids' edition tells nothing; the others have
// nobody to tell it to yet.
#pragma once
#include "game/foundation/character_defines.h"
#include "game/platform/analytics/analytics_reason.h"
#include "game/vaz/messages/player_state_messages.h"
#include "game/views/flow_view.h"
#include "game/views/tutorial_view.h"

namespace Krell {

class EventView;

struct GameAnalyticsCollector {
    enum class FTUEEventTypes { Phase, Step };
    static void FTUEEventFromPhase(TutorialView::Phase, std::string_view) {}                   // and the run's id
    static void FTUEEventFromStep(std::string_view, std::string_view, std::string_view) {} // name, id, the run's id
    static void RunStartEvent(const Guid&, RunType) {}
    static void EventRunStartEvent(const Guid&, const EventView&, int64_t, int64_t, std::string_view) {} // start, end, prize
    static void UnlockCharacterEvent(CharacterDefines::Type, AnalyticsReason) {}
    static void NewPlayerEvent() {}
    static void SessionStartedEvent(int) {}     // its number
    static void SessionEndedEvent(int, int64_t) {} // and its seconds, -1 when nobody saw the end
    static void ResourceGivenEvent(std::string_view, AnalyticsReason, int, int64_t) {} // amount, the new total
    static void ResourceUsedEvent(std::string_view, AnalyticsReason, int, int64_t) {}
    static void ButtonPressedEvent(std::string_view) {}
    static void InterstitialShownEvent(std::string_view, std::string_view) {} // its rule, the menu page's name
    static void IAPCompleteEvent(std::string_view, bool, const VJVazTypes::IAPTransactionInfo&) {}
};

} // namespace Krell
