// How pages show a prize of an event: picture, name, and how many there are.
#pragma once
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/profile/events/event_reward.h"
#include "game/profile/inventory/prize_manager.h"

namespace Krell::EventPrize {

using Prize = EventReward::Prize;
inline Asset<Picture> Image(const Prize& prize) { return PrizeManager::ProductIdToPrizeImage(prize.ProductId); }
inline std::string Name(const Prize& prize) { return PrizeManager::ProductIdToPrizeText(prize.ProductId); }
inline std::string HowMany(const Prize& prize)
{
    return TextOf(LanguageStringIdentifier::LABEL_PRIZE_MULTIPLIER, NumberText(prize.Quantity));
}

} // namespace Krell::EventPrize
