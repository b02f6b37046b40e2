// QXAdvertisement: shows adverts. There are none yet; tests play the advert system through these values.
#pragma once
#include "engine/app/session.h"
#include "engine/base/signal.h"
#include "game/namespaces.h"

namespace Krell {

struct QXAdvertisement {
    static inline Session<bool> RewardedVideoAvailable;
    static inline Session<Signal<bool>> OnRewardedVideoResult; // whether it was watched to its end
    static inline Session<int> VideosShown;

    static bool IsRewardedVideoAvailable() { return *RewardedVideoAvailable; }
    static void ShowRewardedVideo() { ++*VideosShown; }
};

} // namespace Krell
