// One entry of the inbox. Local entries have an id of 0 or below, server messages the server's id.
#pragma once
#include "game/foundation/long_enumerations.h"
#include "game/platform/analytics/analytics_reason.h"
#include "game/profile/state/flat_value.h"

namespace Krell {

struct InboxItem {
    std::string GetTitleString() const;
    std::string GetDescriptionString() const;

    Localisation::LanguageStringIdentifier TitleId{}, DescriptionId{};
    // The description itself where it has no id; else the numbers for its placeholders: "300 2".
    std::optional<std::string> DescriptionString;
    std::optional<std::string> ProductId;
    int32_t RewardInteger = 0;
    int64_t MessageID = 0;
    MenuPageIdentifier MenuPage{};
    int32_t MessageType = 0, NewRank = 0; // of server messages
    AnalyticsReason Reason = AnalyticsReason::None;
    FLAT_RECORD(TitleId, DescriptionId, DescriptionString, ProductId, RewardInteger, MessageID, MenuPage, MessageType,
                NewRank, Reason)
};

} // namespace Krell
