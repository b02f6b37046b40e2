/*
 * Chooses the game's language, region and country when the component is created, from what the
 * device and the native plug-in report. The region comes first, because it decides between the
 * variants of English and, for a bare Portuguese code, of Portuguese. Language and region are then
 * checked against the supported masks and replaced where they don't fit. A forced language takes
 * the place of the device's and passes the same check.
 */
#include "game/foundation/language_state.h"
#include "engine/base/culture.h"
#include "engine/device/device.h"
#include "game/core/output.h"
#include "game/foundation/language.h"
#include "game/foundation/plugin_utils.h"

namespace Ostrel::Localisation {

DESCRIBE(QXLanguageState, Component)
{
    MEMBERS(m_supportedLanguages, m_supportedLocales, m_defaultLanguage, m_defaultLocale, m_forceLanguage,
            m_forcedLanguage)
}

using Language = QXLanguageState::Language;
using Locale = QXLanguageState::Locale;

// --- what the device says --------------------------------------------------------------------------------------------

// The answer of the plug-in, or the fallback and an error in the log.
template<class R, class... A>
static R AskPlugin(std::string_view method, std::string_view complaint, R fallback, const A&... arguments)
{
    // Only BridgeError is turned into the fallback; other exceptions pass through. R is also the
    // type the plug-in is asked for, so the fallback's type must fit the native method.
    try {
        return Krell::PluginUtils().Call<R>(method, arguments...);
    } catch (const BridgeError& error) {
        QXOutput::LogError(std::string(complaint) + " - " + error.what());
        return fallback;
    }
}

Locale QXLanguageState::CalculateLocale()
{
    return Locale(AskPlugin("GetCurrentLocale", "QXSGetCurrentLocate - Unable to correctly determine locale",
                            int(Locale::Other)));
}
std::optional<std::string> QXLanguageState::GetCurrentCountry()
{
    std::string country = AskPlugin<std::string>(
        "GetISOLocale_TwoDigit", "GetCurrentCountry - Unable to correctly determine locale", std::string());
    return country.empty() ? std::nullopt : std::optional(country);
}
bool QXLanguageState::IsCountryValid(const std::string& country)
{
    return AskPlugin("IsCountryValid", "IsCountryValid - Unable to correctly validate country", false, country);
}

// --- the choice ------------------------------------------------------------------------------------------------------

void QXLanguageState::OnCreate()
{
    QXLanguage::SetState(this);
    // The order counts: CalculateLanguage reads m_locale and must see the device's own region. A
    // device in the US can so get English_US even if its region is then replaced as unsupported.
    m_locale = CalculateLocale();
    m_language = CalculateLanguage();
    m_country = GetCurrentCountry();
    m_language = ValidateSelectedLanguage(m_language);
    m_locale = ValidateSelectedLocale(m_locale);
}

Language QXLanguageState::CalculateLanguage() const
{
    return m_forceLanguage ? m_forcedLanguage : GetGameLanguage(Device().language, m_locale);
}

// Languages that the game doesn't speak come out as English. All who read Chinese can read the simplified letters.
Language QXLanguageState::GetGameLanguage(std::string_view systemLanguage, Locale locale)
{
    auto alone = LanguageOf(systemLanguage);
    static constexpr std::pair<std::string_view, Language> languages[] = {
        {"fr", Language::French},  {"it", Language::Italian},            {"de", Language::German},
        {"es", Language::Spanish}, {"ru", Language::Russian},            {"zh", Language::Chinese_Simplified},
        {"ja", Language::Japanese}, {"ko", Language::Korean}};
    for (auto& [code, language] : languages)
        if (alone == code) return language;
    if (alone == "pt") {
        // A bare "pt" leaves the choice to the region. A longer code decides alone: "pt-BR" is
        // Brazilian anywhere, and "pt-PT" stays European even in Brazil.
        bool isBrazilian = systemLanguage == alone ? locale == Locale::Brazil : systemLanguage.ends_with("BR");
        return isBrazilian ? Language::Portuguese_Brazil : Language::Portuguese;
    }
    return locale == Locale::US ? Language::English_US : Language::English_UK;
}

Language QXLanguageState::ValidateSelectedLanguage(Language language) const
{
    // None and values outside the enumeration come back unchanged, so a forced None stays None.
    if (!EnumOf<Language>().Find(int64_t(language)) || language == Language::None) return language;
    static constexpr std::pair<Language, Language> sisters[] = {
        {Language::English_UK, Language::English_US}, {Language::Portuguese, Language::Portuguese_Brazil}};
    if (IsSupported(language)) return language;
    // With only English_US supported the mask is 2: English_UK fails, as 1 & ~2 is 1, and its
    // sister is taken before the default is considered.
    for (auto& [one, other] : sisters) {
        if (language == one && IsSupported(other)) return other;
        if (language == other && IsSupported(one)) return one;
    }
    return m_defaultLanguage;
}
Locale QXLanguageState::ValidateSelectedLocale(Locale locale) const
{
    // With a mask of 3, US (2 & ~3 = 0) stays and Japan (8 & ~3 = 8) becomes the default. None has
    // no bits and passes with any mask.
    return int(locale) & ~int(m_supportedLocales) ? m_defaultLocale : locale;
}

void QXLanguageState::ForceCurrentLanguage(Language forcedLanguage)
{
    m_forceLanguage = true;
    m_forcedLanguage = forcedLanguage;
    // Both force fields must be set by now, since CalculateLanguage reads them. The region and the
    // country stay as they were.
    m_language = ValidateSelectedLanguage(CalculateLanguage());
    if (auto strings = QXLanguage::Strings()) strings->ReloadAll();
}

// --- short names -----------------------------------------------------------------------------------------------------

std::string_view QXLanguageState::GetExtension(Language language)
{
    switch (language) {
    case Language::English_UK: return "uk";
    case Language::English_US: return "us";
    case Language::French: return "fr";
    case Language::Italian: return "it";
    case Language::German: return "ge";
    case Language::Spanish: return "sp";
    case Language::Portuguese: return "pr";
    case Language::Portuguese_Brazil: return "br";
    case Language::Russian: return "ru";
    case Language::Korean: return "kr";
    case Language::Chinese_Simplified:
    case Language::Chinese_Traditional: return "chs";
    case Language::Japanese: return "ja";
    case Language::None: break;
    }
    return "";
}
std::string_view QXLanguageState::GetExtensionGroup() const
{
    auto extension = GetExtension();
    // "uk", "fr" and "br" all end up as "efigsr"; the Korean, Chinese and Japanese names and the
    // empty one stand for themselves.
    return extension.empty() || extension == "kr" || extension == "chs" || extension == "ja" ? extension : "efigsr";
}

} // namespace Ostrel::Localisation
