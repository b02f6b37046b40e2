// AgeLimitManager: what the player's age allows.
//
// So far only the table of age ranges.
#pragma once

namespace Krell {

class AgeLimitManager {
public:
    // The range that holds the age; false, and -1 for both ends, when there is none.
    static bool ConvertPlayerAgeToRange(int age, int& min, int& max);
};

} // namespace Krell
