// One entry of the inbox. Local entries have an id of 0 or below, server messages the server's id.
#pragma once
#include "game/foundation/long_enumerations.h"
#include "game/platform/analytics/analytics_reason.h"
#include "game/profile/state/flat_value.h"

namespace Krell {

struct InboxItem {
    std::string GetTitleString() const;
    std::string GetDescriptionString() const;

    Localisation::LanguageStringIdentifier TitleId{}, DescriptionId{}; // 0: the literal description is shown
    std::optional<std::string> DescriptionString, ProductId;
    // What the literal description was made of, "INBOX_DISTANCE_PRIZE,300", so that it is read in the language of the
    // day. A version that doesn't know this member, or that text, shows the literal one.
    std::optional<std::string> DescriptionSource;
    int32_t RewardInteger = 0;
    int64_t MessageID = 0;
    MenuPageIdentifier MenuPage{};
    int32_t MessageType = 0, NewRank = 0; // of server messages
    AnalyticsReason Reason = AnalyticsReason::None;
    FLAT_RECORD(TitleId, DescriptionId, DescriptionString, DescriptionSource, ProductId, RewardInteger, MessageID,
                MenuPage, MessageType, NewRank, Reason)
};

} // namespace Krell
