// ProgressLadderManager: the levels that experience leads to.
//
// So far there is one level without an end.
#pragma once
#include <climits>

namespace Krell {

class ProgressLadderManager {
public:
    static int GetMaxXP() { return INT_MAX; }
    static int GetLevelForXp(int) { return 1; }
    static int GetXpForLevel(int) { return INT_MAX; } // with which the level is finished
    static int GetMaxXpLevel() { return 1; }
    static float GetGlobalMultiplierForLevel(int) { return 1; }
};

} // namespace Krell
