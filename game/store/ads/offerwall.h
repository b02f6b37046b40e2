// TapjoyOfferwallManager: garnet rings for tasks of advertisers. So far there are none.
#pragma once
#include <functional>

namespace Krell {

struct TapjoyOfferwallManager {
    static void ClaimReward(int /*garnetRings*/, const std::function<void(bool success)>& callback) { callback(false); }
};

} // namespace Krell
