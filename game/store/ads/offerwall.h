// TapjoyOfferwallManager: garnet rings for tasks of advertisers. There are none; tests play the offerwall
// through these values.
#pragma once
#include "engine/app/session.h"
#include "game/namespaces.h"
#include <functional>
#include <set>

namespace Krell {

enum class OfferwallPlacementLocation { MainMenu, Store, StoreBackout, Shortfall };
ENUM(OfferwallPlacementLocation, MainMenu, Store, StoreBackout, Shortfall)

struct TapjoyOfferwallManager {
    static inline Session<std::set<OfferwallPlacementLocation>> ReadyPlacements;
    static inline Session<std::vector<OfferwallPlacementLocation>> DisplayedPlacements; // oldest first

    static bool OfferwallContentReadyToDisplay(OfferwallPlacementLocation place)
    {
        return ReadyPlacements->contains(place);
    }
    static void DisplayPlacement(OfferwallPlacementLocation place) { DisplayedPlacements->push_back(place); }
    static void ClaimReward(int /*garnetRings*/, const std::function<void(bool success)>& callback) { callback(false); }
};

} // namespace Krell
