/*
 * Describes AdConfiguration and OfferwallConfiguration as asset objects, listing no members for
 * either.
 */
#include "game/store/ads/ad_configuration.h"
#include "game/store/ads/offerwall_configuration.h"

namespace Krell {

DESCRIBE(AdConfiguration, AssetObject) {}
DESCRIBE(OfferwallConfiguration, AssetObject) {}

} // namespace Krell
