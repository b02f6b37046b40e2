// AgeLimitManager: what the player's age allows.
//
// So far the table of age ranges. Until the player has given his range, he may use none of the features that depend on it.
#pragma once

namespace Krell {

enum class FeatureAgeRangeGated { None = 0, Social = 8, Notifications = 16 };

class AgeLimitManager {
public:
    // The range that holds the age; false, and -1 for both ends, when there is none.
    static bool ConvertPlayerAgeToRange(int age, int& min, int& max);
    static bool IsFeatureBlocked(FeatureAgeRangeGated feature) { return feature != FeatureAgeRangeGated::None; }
};

} // namespace Krell
