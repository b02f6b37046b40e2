/*
 * Small helpers for the advert code: log lines with a common prefix, the splitting of native
 * messages, banner sizes, calls to the native advert class, and text and version handling. Lookups
 * that fail give an empty result, not an exception.
 */
#include "game/store/ads/ad_utility.h"
#include "engine/bridge/bridge.h"

namespace Krell::Advertisement {

namespace Utility {

static std::string Line(std::string_view message) { return Format("{0} {1}", AdvertisementLogPrefix, message); }
static std::string Line(const std::string& prefix, std::string_view message)
{
    // An empty prefix is left out together with its space. Otherwise "[IronSource]" and "Failed"
    // become "[IronSource] Failed", with the common prefix before them.
    return Line(prefix.empty() ? std::string(message) : Format("{0} {1}", prefix, message));
}

void LogError(std::string_view message, const Object* context, Place place)
{
    QXOutput::LogError(Line(message), context, place);
}
void LogError(const std::string& prefix, std::string_view message, const Object* context, Place place)
{
    QXOutput::LogError(Line(prefix, message), context, place);
}
#ifdef BUILD_DEVELOPMENT
// Log and LogWarning are defined here for development builds only; errors are logged in every
// build.
void Log(std::string_view message, const Object* context, Place place) { QXOutput::Log(Line(message), context, place); }
void Log(const std::string& prefix, std::string_view message, const Object* context, Place place)
{
    QXOutput::Log(Line(prefix, message), context, place);
}
void LogWarning(std::string_view message, const Object* context, Place place)
{
    QXOutput::LogWarning(Line(message), context, place);
}
void LogWarning(const std::string& prefix, std::string_view message, const Object* context, Place place)
{
    QXOutput::LogWarning(Line(prefix, message), context, place);
}
#endif

std::vector<std::string> TryGetValues(std::string_view multipleValues, size_t expectedValuesCount,
                                      std::string_view separator)
{
    auto values = Split(multipleValues, separator);
    // All or nothing: "a|b" split at "|" with three fields expected gives an empty vector, never a
    // partial one. Callers can therefore test for empty and then use each expected index.
    if (values.size() != expectedValuesCount) return {};
    return {values.begin(), values.end()};
}

std::optional<BannerSize> TryGetBannerSize(const std::string& logPrefix, BannerType type)
{
    if (auto size = BannerSizes.find(type); size != BannerSizes.end()) return size->second;
    // The type is logged as its number, under the caller's prefix.
    LogError(logPrefix, "No size set for " + ToText(int(type)) + " type.");
    return std::nullopt;
}

} // namespace Utility

void AndroidUtility::RegisterAdProviderActivity(const char* adProviderActivityClassName)
{
    Bridge::Class(AdvertisementNativeClassName).Call("RegisterAdProviderActivity", adProviderActivityClassName);
}
void AndroidUtility::UnregisterAdProviderActivity(const char* adProviderActivityClassName)
{
    Bridge::Class(AdvertisementNativeClassName).Call("UnregisterAdProviderActivity", adProviderActivityClassName);
}

bool StringExtension::ContainsCaseInsensitive(std::string_view text, std::string_view phrase)
{
    // Both sides are put in upper case, so the case of neither matters.
    return Contains(ToUpper(text), ToUpper(phrase));
}

std::string VersionExtension::AdapterToSDKVersion(const Version& version)
{
    auto& text = version.ToString();
    auto end = text.rfind(Version::Separator);
    return end == text.npos ? std::string() : text.substr(0, end);
}

} // namespace Krell::Advertisement
