#include "game/newsletter/email_registration_plugin.h"
#include "game/profile/state/player_state_writer.h"
#include "game/store/vendor.h"

namespace Krell {

void KrellEmailRegistrationPlugin::RewardPlayer()
{
    auto vendor = Vendor::Instance();
    if (!vendor || IsRewarded() || !IsVerified()) return;
    WithPlayerStateWriter("Email registration rewarded", [&](PlayerStateWriter& writer) {
        writer.PlayerState().SetEmailRegistrationRewarded(true);
        vendor->RewardContent(RewardContext(RewardProductId, RewardQuantity, AnalyticsReason::EmailRegistration),
                              writer);
    });
}

} // namespace Krell
