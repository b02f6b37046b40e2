// KrellEmailRegistrationPlugin: whether the player gets our newsletter, and its reward.
//
// Nobody can sign up, so no button asks him to; what an older profile says still counts.
#pragma once
#include "game/profile/state/player_state.h"

namespace Krell {

struct KrellEmailRegistrationPlugin {
    static constexpr int RewardQuantity = 30;
    static constexpr auto RewardProductId = "GRN_One";

    static bool IsRewarded()
    {
        auto profile = PlayerState::Instance();
        return !profile || (*profile)->IsEmailRegistrationRewarded;
    }
    static bool IsVerified()
    {
        auto profile = PlayerState::Instance();
        return !profile || (*profile)->IsEmailRegistrationSubscribed;
    }
    static bool IsSubscribed() { return IsVerified(); }
    static bool IsButtonVisible() { return false; }

    static void RewardPlayer(); // once
};

} // namespace Krell
