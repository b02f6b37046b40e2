#include "game/platform/analytics/game_analytics_collector.h"

namespace Krell {

using Collector = GameAnalyticsCollector;

void Collector::NewPlayerEvent() {}
void Collector::SessionStartedEvent(int) {}
void Collector::SessionEndedEvent(int, int64_t) {}
void Collector::FTUEEventFromPhase(TutorialView::Phase, Text) {}
void Collector::FTUEEventFromStep(Text, Text, Text) {}
void Collector::UnlockCharacterEvent(CharacterDefines::Type, AnalyticsReason) {}
void Collector::RunStartEvent(const Guid&, RunType) {}
void Collector::EventRunStartEvent(const Guid&, const Event&, const EventDefinition&, int64_t, int64_t, Text) {}
void Collector::ResourceGivenEvent(Text, AnalyticsReason, int, int64_t) {}
void Collector::ResourceUsedEvent(Text, AnalyticsReason, int, int64_t) {}
void Collector::IAPCompleteEvent(const VendorProduct&, bool, const VJVazTypes::IAPTransactionInfo&) {}
void Collector::ButtonPressedEvent(Text) {}
void Collector::InterstitialShownEvent(Text, Text) {}
void Collector::AdFullscreenImpressionEvent(Text, double, Text, Text, Text, bool, std::function<bool()>,
                                            std::function<void(AdFullscreenImpression&)>)
{}
void Collector::AdBannerImpressionEvent(double, Text, Text, Text) {}

} // namespace Krell
