// Why something was given or spent: reported with analytics and remembered with inbox items. A value is the hash of the
// member's name.
#pragma once
#include "game/util/enum_text.h"

namespace Krell {

#define ANALYTICS_REASONS                                                                                              \
    AutoUnlocked, CharacterPurchase, CharacterUpgrade, CollectedInRun, CurrencyShortfall, DailyPrizeBox, Debug,        \
        DistancePrizeBox, EmailRegistration, EventPrize, FacebookPrizeBox, IncentivisedAd, MissionPrizeBox, Offerwall, \
        PrizeBox, ProgressPrizeBox, RevivePurchase, RingStorePurchase, SpriteDrop, SpriteEvolution, SpritePrizeBox,    \
        SpritePurchase, SpriteSlotPurchase, SpriteSold, SpriteUpgrade, TicketPurchase
enum class AnalyticsReason : int32_t { None = 0, FOR_EACH(HASHED_MEMBER, ANALYTICS_REASONS) };
ENUM(AnalyticsReason, None, ANALYTICS_REASONS)
#undef ANALYTICS_REASONS

} // namespace Krell
