// Vendor: sells products and grants them as rewards.
//
// So far it grants "GoldRing" only, and sells nothing.
#pragma once
#include "game/platform/analytics/analytics_reason.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

struct Vendor {
    static void GiveReward(PlayerStateWriter& writer, std::string_view productId, int quantity, AnalyticsReason reason);
};

} // namespace Krell
