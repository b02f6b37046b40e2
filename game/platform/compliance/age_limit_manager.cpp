#include "game/platform/compliance/age_limit_manager.h"

namespace Krell {

bool AgeLimitManager::ConvertPlayerAgeToRange(int age, int& min, int& max)
{
    static constexpr struct {
        int min, max;
    } ranges[] = {{0, 12}, {13, 15}, {16, 17}, {18, 99}};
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
