#include "game/platform/compliance/age_limit_manager.h"
#include "game/platform/compliance/legal_plugin.h"
#include <climits>

namespace Krell {

static constexpr struct {
    int min, max;
} s_ranges[] = {{2, 6}, {7, 12}, {13, 15}, {16, 25}, {26, 40}, {41, INT_MAX}};

bool AgeLimitManager::GetAgeRange(int index, int& min, int& max)
{
    bool exists = index >= 0 && index < int(std::size(s_ranges));
    min = exists ? s_ranges[index].min : -1;
    max = exists ? s_ranges[index].max : -1;
    return exists;
}

bool AgeLimitManager::ConvertPlayerAgeToRange(int age, int& min, int& max)
{
    int index = 0;
    while (GetAgeRange(index, min, max) && (age < min || age > max)) ++index;
    return min != -1;
}

bool AgeLimitManager::IsFeatureBlocked(FeatureAgeRangeGated) { return LungeLegalPlugin::RestrictedAgeMode(); }

} // namespace Krell
