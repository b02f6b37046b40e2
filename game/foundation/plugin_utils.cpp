// Stands in for the plug-in utilities where there is no phone.
#include "game/foundation/plugin_utils.h"
#include "engine/bridge/stand_in.h"
#include "engine/device/device.h"
#include "game/foundation/language_state.h"

namespace Krell {

// Gives the number that QXLanguageState::CalculateLocale casts back to Locale. The match is exact:
// "BR" gives 4, while "br" or a region not listed gives Other, 1.
static int LocaleOfRegion()
{
    using Locale = Ostrel::Localisation::QXLanguageState::Locale;
    static constexpr std::pair<std::string_view, Locale> regions[] = {{"US", Locale::US},
                                                                      {"BR", Locale::Brazil},
                                                                      {"JP", Locale::Japan},
                                                                      {"KR", Locale::Korea},
                                                                      {"CN", Locale::China}};
    for (auto& [region, locale] : regions)
        if (engine::Device().region == region) return int(locale);
    return int(Locale::Other);
}

// Answers the calls made through PluginUtils(), as both use kPluginUtils. Method names, arguments
// and result types must fit the callers: the language state asks GetCurrentLocale for an int and
// GetISOLocale_TwoDigit for a string, where an empty region means no country. IsCountryValid looks
// only at the length, so "XX" passes and "USA" doesn't.
static const engine::NativeStandIn
    s_utils(kPluginUtils,
            {
                {"GetCurrentLocale", &LocaleOfRegion},
                {"GetCurrentLocaleString", [] { return engine::Device().language + "_" + engine::Device().region; }},
                {"GetCurrentLanguageCode", [] { return engine::Device().language; }},
                {"DeviceIdReady", [] { return false; }}, // no advertising identifier
                {"GetDeviceAdId", [] { return std::string(); }},
                {"GetDeviceId", &engine::DeviceIdentifier},
                {"GetISOLocale_TwoDigit", [] { return engine::Device().region; }},
                {"IsCountryValid", [](const std::string& country) { return country.size() == 2; }},
            });

} // namespace Krell
