// Small things that the advert library shares: its error log, the fields of native messages, sizes of banners.
#pragma once
#include "engine/base/text.h"
#include "game/core/output.h"
#include "game/platform/advert_types.h"

namespace Krell::Advertisement::Utility {

using Place = std::source_location;
void LogError(std::string_view message, const Object* context = nullptr, Place place = Place::current());
// With the prefix of the provider, format or network that it concerns.
void LogError(const std::string& prefix, std::string_view message, Place place = Place::current());

// The fields of a native message; none at all when there are more or fewer.
std::vector<std::string> TryGetValues(std::string_view multipleValues, size_t expectedValuesCount,
                                      std::string_view separator = "|");

struct BannerSize { // in the units of the native side, about 160 an inch
    float width = 0, height = 0;
};
std::optional<BannerSize> TryGetBannerSize(const std::string& logPrefix, BannerType type);

template<class T> std::string_view ClassName() // "Door"
{
    auto name = engine::detail::CompilerName<T>();
    return name.substr(name.rfind(':') + 1);
}

} // namespace Krell::Advertisement::Utility

namespace Krell {
using namespace Advertisement;
}
