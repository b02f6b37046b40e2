// QXLanguageState: which of the game's languages is spoken, chosen from the device's language and region.
#pragma once
#include "game/namespaces.h"

namespace Ostrel::Localisation {

// Until OnCreate has run, the current values are the initial ones below: English_UK, region None
// and no country.
class QXLanguageState : public Component {
    TYPE(QXLanguageState)
public:
    // The same type also holds masks of several languages: 3 in m_supportedLanguages means both
    // kinds of English. A new member needs a free bit, a place in the ENUM list and a short name
    // in GetExtension.
    enum class Language : int32_t { // one bit each; None is no language
        None = 0,
        English_UK = 1,
        English_US = 2,
        French = 4,
        Italian = 8,
        German = 16,
        Spanish = 32,
        Portuguese = 64,
        Portuguese_Brazil = 128,
        Russian = 256,
        Korean = 512,
        Chinese_Simplified = 1024,
        Japanese = 2048,
        Chinese_Traditional = 4096
    };
    // Tested as bits too, but Noof isn't a bit of its own: 33 is 32 + 1, the bits of China and
    // Other together.
    enum class Locale { None = 0, Other = 1, US = 2, Brazil = 4, Japan = 8, Korea = 16, China = 32, Noof = 33 };

    Language CurrentLanguage() const { return m_language; }
    Locale CurrentLocale() const { return m_locale; }
    const std::optional<std::string>& CurrentCountry() const { return m_country; } // two letters
    // For the rest of the run; loads the language's texts.
    void ForceCurrentLanguage(Language forcedLanguage);

    // Works out the choice afresh without storing or validating it, so the result may be a
    // language that isn't supported.
    Language CalculateLanguage() const;
    static Locale CalculateLocale(); // Other when the device can't say
    std::string_view GetExtension() const { return GetExtension(m_language); }
    std::string_view GetExtensionGroup() const;
    static std::string_view GetExtension(Language language); // "" for no language
    static std::optional<std::string> GetCurrentCountry();
    static bool IsCountryValid(const std::string& country);

    void OnCreate() override;

private:
    static Language GetGameLanguage(std::string_view systemLanguage, Locale locale);
    Language ValidateSelectedLanguage(Language language) const;
    Locale ValidateSelectedLocale(Locale locale) const;
    // All bits of the language must be in the mask, so None counts as supported; an empty mask
    // supports nothing else.
    bool IsSupported(Language language) const { return (int(language) & ~int(m_supportedLanguages)) == 0; }

    Language m_language = Language::English_UK;
    Locale m_locale{};
    std::optional<std::string> m_country;
    Language m_supportedLanguages{}, m_defaultLanguage = Language::English_US, m_forcedLanguage = Language::English_US;
    Locale m_supportedLocales{}, m_defaultLocale = Locale::Other;
    bool m_forceLanguage = false;
};

ENUM(QXLanguageState::Language, None, English_UK, English_US, French, Italian, German, Spanish, Portuguese,
     Portuguese_Brazil, Russian, Korean, Chinese_Simplified, Japanese, Chinese_Traditional)
ENUM(QXLanguageState::Locale, None, Other, US, Brazil, Japan, Korea, China, Noof)

} // namespace Ostrel::Localisation
