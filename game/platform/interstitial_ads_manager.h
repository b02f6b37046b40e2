// InterstitialAdsManager: adverts between two pages. So far there are none.
#pragma once
#include "game/namespaces.h"

namespace Krell {

struct InterstitialAdsManager {
    static void RequestAd() {} // before the results
};

} // namespace Krell
