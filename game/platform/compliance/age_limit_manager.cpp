#include "game/platform/compliance/age_limit_manager.h"
#include <climits>

namespace Krell {

bool AgeLimitManager::ConvertPlayerAgeToRange(int age, int& min, int& max)
{
    static constexpr struct {
        int min, max;
    } ranges[] = {{2, 6}, {7, 12}, {13, 15}, {16, 25}, {26, 40}, {41, INT_MAX}};
    min = max = -1;
    for (auto& range : ranges)
        if (age >= range.min && age <= range.max) {
            min = range.min;
            max = range.max;
            return true;
        }
    return false;
}

} // namespace Krell
