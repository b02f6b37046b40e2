// AgeLimitManager: what the player's age allows. Children have none of the features that an age can close, and so has
// the whole kids' edition.
#pragma once
#include "game/namespaces.h"

namespace Krell {

enum class FeatureAgeRangeGated { Social = 8, Notifications = 16 };

class AgeLimitManager {
public:
    // The range that holds the age; false, and -1 for both ends, when there is none.
    static bool ConvertPlayerAgeToRange(int age, int& min, int& max);
    static bool GetAgeRange(int index, int& min, int& max);
    static bool IsFeatureBlocked(FeatureAgeRangeGated feature);
};

} // namespace Krell
