// GameAnalyticsCollector: tells analytics what happens in the game, one operation for each kind of event. The kids'
// edition tells nothing.
//
// Everybody may call it. What it adds by itself comes from the profile, the team and the track, so its source stands on
// a higher floor: game/services/game_analytics_collector.cpp.
#pragma once
#include "game/foundation/character_defines.h"
#include "game/platform/analytics/analytics_reason.h"
#include "game/vaz/messages/player_state_messages.h"
#include "game/views/flow_view.h"
#include "game/views/tutorial_view.h"
#include <functional>

namespace Krell {

class Event;
class EventDefinition;
class VendorProduct;
struct AdFullscreenImpression;
struct SessionStarted;

struct GameAnalyticsCollector {
    enum class FTUEEventTypes { Phase, Step };
    using Text = std::string_view;
    static bool IsDisabled();

    // --- the player
    static void NewPlayerEvent();
    static void SessionStartedEvent(int sessionID);
    static bool IsSessionStartedLateDataReadyAction(); // the player has told his age
    static void SetSessionStartedLateDataFunc(SessionStarted& event);
    static void SessionEndedEvent(int sessionID, int64_t sessionLength); // seconds, -1 when nobody saw the end
    static void FTUEEventFromPhase(TutorialView::Phase phase, Text raceId);
    static void FTUEEventFromStep(Text stepName, Text stepId, Text raceId);
    static void UnlockCharacterEvent(CharacterDefines::Type character, AnalyticsReason reason);

    // --- runs
    static void RunStartEvent(const Guid& raceId, RunType type);
    static void EventRunStartEvent(const Guid& raceId, const Event& currentEvent,
                                   const EventDefinition& eventDefinition, int64_t startTime, int64_t endTime,
                                   Text prize); // seconds since 1970

    // --- what is given, spent and bought
    static void ResourceGivenEvent(Text itemID, AnalyticsReason reason, int quantity, int64_t totalQuantity);
    static void ResourceUsedEvent(Text itemID, AnalyticsReason reason, int quantity, int64_t totalQuantity);
    static void IAPCompleteEvent(const VendorProduct& product, bool wasPromptPurchase,
                                 const VJVazTypes::IAPTransactionInfo& iapData);

    // --- pages and adverts
    static void ButtonPressedEvent(Text buttonName);
    static void InterstitialShownEvent(Text name, Text menu); // its rule, the menu page's name
    // A rewarded advert waits until `isRewardReceived` says yes; `setReward` then writes the reward into it.
    static void AdFullscreenImpressionEvent(Text adType, double revenue, Text revenuePrecision, Text networkName,
                                            Text placement, bool isCrossPromo,
                                            std::function<bool()> isRewardReceived = {},
                                            std::function<void(AdFullscreenImpression&)> setReward = {});
    static void AdBannerImpressionEvent(double revenue, Text revenuePrecision, Text networkName, Text placement);
};

} // namespace Krell
