// Small things that the advert library shares: its log, the fields of native messages, sizes of banners, advert units,
// and what it asks of the phone.
#pragma once
#include "engine/base/text.h"
#include "game/core/output.h"
#include "game/platform/advert_types.h"
#include "game/util/version.h"

namespace Krell::Advertisement {

// For tables of classes: makes a T from whatever the table's users hand over.
template<class T, class Base, class... A> std::unique_ptr<Base> Make(A... arguments)
{
    return std::make_unique<T>(arguments...);
}

// An advert unit and what it shows.
template<class T> struct TypeAdUnitID {
    T Type{};
    std::string AdUnitID;
};

namespace Utility {

inline constexpr std::string_view AdvertisementLogPrefix = "[Advertisement]";

// The second form of each names the provider, format or network that it concerns.
using Place = std::source_location;
void LogError(std::string_view message, const Object* context = nullptr, Place place = Place::current());
void LogError(const std::string& prefix, std::string_view message, const Object* context = nullptr,
              Place place = Place::current());
#ifdef BUILD_DEVELOPMENT
void Log(std::string_view message, const Object* context = nullptr, Place place = Place::current());
void Log(const std::string& prefix, std::string_view message, const Object* context = nullptr,
         Place place = Place::current());
void LogWarning(std::string_view message, const Object* context = nullptr, Place place = Place::current());
void LogWarning(const std::string& prefix, std::string_view message, const Object* context = nullptr,
                Place place = Place::current());
void LogWarning(std::same_as<bool> auto condition, std::string_view message, const Object* context = nullptr,
                Place place = Place::current())
{
    if (condition) LogWarning(message, context, place);
}
// What has to hold; a warning tells when it doesn't.
void True(std::same_as<bool> auto test, std::string_view message, const Object* context = nullptr,
          Place place = Place::current())
{
    LogWarning(!test, message, context, place);
}
void True(std::same_as<bool> auto test, const std::string& prefix, std::string_view message,
          const Object* context = nullptr, Place place = Place::current())
{
    if (!test) LogWarning(prefix, message, context, place);
}
#endif

// The fields of a native message; none at all when there are more or fewer.
std::vector<std::string> TryGetValues(std::string_view multipleValues, size_t expectedValuesCount,
                                      std::string_view separator = "|");

struct BannerSize { // in the units of the native side, about 160 an inch
    float width = 0, height = 0;
};
inline const std::map<BannerType, BannerSize> BannerSizes = {{BannerType::Standard, {320, 50}},
                                                             {BannerType::MediumRectangle, {300, 250}}};
std::optional<BannerSize> TryGetBannerSize(const std::string& logPrefix, BannerType type);

// Each type once, in the order in which they first appear.
template<class T>
std::vector<T> GetAdTypes(const std::vector<TypeAdUnitID<T>>& units,
                          const std::vector<TypeAdUnitID<T>>& restrictedUnits)
{
    std::vector<T> types;
    for (auto* list : {&units, &restrictedUnits})
        for (auto& unit : *list)
            if (!std::ranges::count(types, unit.Type)) types.push_back(unit.Type);
    return types;
}

template<class T> std::string_view ClassName() // "Door"
{
    auto name = engine::detail::CompilerName<T>();
    return name.substr(name.rfind(':') + 1);
}

} // namespace Utility

// The studio's advert plug-in. It starts and ends with the activity of the provider that it drives.
namespace AndroidUtility {
inline constexpr const char* AdvertisementNativeClassName = "com.ostrel.qxadvertisement.QXAdvertisement";
void RegisterAdProviderActivity(const char* adProviderActivityClassName);
void UnregisterAdProviderActivity(const char* adProviderActivityClassName);
} // namespace AndroidUtility

// What other phones have: here there is nothing to do.
namespace NativeBridge {
inline void SetupAdSdkLogging() {}
inline bool IsAdSdkLoggingEnabled() { return false; }
inline void RegisterAppForAdNetworkAttribution() {}
inline void UpdateConversionValue(int /*conversionValue*/) {}
} // namespace NativeBridge

namespace StringExtension {
bool ContainsCaseInsensitive(std::string_view text, std::string_view phrase);
}
namespace VersionExtension {
// An adapter has one number more than the SDK that it wraps: "4.3.21.1" is for "4.3.21".
std::string AdapterToSDKVersion(const Version& version);
} // namespace VersionExtension

} // namespace Krell::Advertisement

namespace Krell {
using namespace Advertisement;
}
