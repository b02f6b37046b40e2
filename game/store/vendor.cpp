#include "game/store/vendor.h"

namespace Krell {

void Vendor::GiveReward(PlayerStateWriter& writer, std::string_view productId, int quantity, AnalyticsReason)
{
    if (productId == "GoldRing")
        writer.PlayerState().AddRings(quantity);
    else if (productId == "GarnetRing")
        writer.PlayerState().AddFreeGarnetRings(quantity);
    else
        Log::Error("There is no product \"" + std::string(productId) + "\" to grant");
}

} // namespace Krell
