#include "game/store/ads/ad_utility.h"

namespace Krell::Advertisement::Utility {

void LogError(std::string_view message, const Object* context, Place place)
{
    QXOutput::LogError("[Advertisement] " + std::string(message), context, place);
}
void LogError(const std::string& prefix, std::string_view message, Place place)
{
    LogError(prefix.empty() ? std::string(message) : prefix + " " + std::string(message),
             static_cast<const Object*>(nullptr), place);
}

std::vector<std::string> TryGetValues(std::string_view multipleValues, size_t expectedValuesCount,
                                      std::string_view separator)
{
    auto values = Split(multipleValues, separator);
    if (values.size() != expectedValuesCount) return {};
    return {values.begin(), values.end()};
}

std::optional<BannerSize> TryGetBannerSize(const std::string& logPrefix, BannerType type)
{
    switch (type) {
    case BannerType::Standard: return BannerSize{320, 50};
    case BannerType::MediumRectangle: return BannerSize{300, 250};
    }
    LogError(logPrefix, "No size set for " + ToText(int(type)) + " type.");
    return std::nullopt;
}

} // namespace Krell::Advertisement::Utility
