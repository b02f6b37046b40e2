/*
 * Holds a fixed table of cultures and finds entries in it by name or by a device's settings.
 * Results refer to the table or to the invariant entry beside it, both of which live as long as
 * the program, so nobody has to free or copy them.
 */
#include "engine/base/culture.h"
#include "engine/base/text.h"
#include <string>

namespace engine {

namespace {
// "en-US" must stay first: EnglishUS() takes entry 0.
constexpr Culture kCultures[] = {
    {"en-US", "English (United States)", "M/d/yyyy"},
    // Languages alone.
    {"cs", "Čeština", "dd.MM.yyyy"},
    {"de", "Deutsch", "dd.MM.yyyy"},
    {"en", "English", "M/d/yyyy"},
    {"es", "Español", "d/M/yyyy"},
    {"fr", "Français", "dd/MM/yyyy"},
    {"it", "Italiano", "dd/MM/yyyy"},
    {"ja", "日本語", "yyyy/MM/dd"},
    {"ko", "한국어", "yyyy. M. d."},
    {"nl", "Nederlands", "dd-MM-yyyy"},
    {"pl", "Polski", "dd.MM.yyyy"},
    {"pt", "Português", "dd/MM/yyyy"},
    {"ru", "Русский", "dd.MM.yyyy"},
    {"tr", "Türkçe", "d.MM.yyyy"},
    {"zh-Hans", "简体中文", "yyyy/M/d"},
    {"zh-Hant", "繁體中文", "yyyy/M/d"},
    // Regions that write the date in their own way, or are named on their own.
    {"de-CH", "Deutsch (Schweiz)", "dd.MM.yyyy"},
    {"en-AU", "English (Australia)", "d/MM/yyyy"},
    {"en-CA", "English (Canada)", "yyyy-MM-dd"},
    {"en-GB", "English (United Kingdom)", "dd/MM/yyyy"},
    {"en-IE", "English (Ireland)", "dd/MM/yyyy"},
    {"en-IN", "English (India)", "dd/MM/yyyy"},
    {"en-NZ", "English (New Zealand)", "d/MM/yyyy"},
    {"en-ZA", "English (South Africa)", "yyyy/MM/dd"},
    {"es-MX", "Español (México)", "dd/MM/yyyy"},
    {"es-US", "Español (Estados Unidos)", "M/d/yyyy"},
    {"fr-CA", "Français (Canada)", "yyyy-MM-dd"},
    {"fr-CH", "Français (Suisse)", "dd.MM.yyyy"},
    {"pt-BR", "Português (Brasil)", "dd/MM/yyyy"},
    {"zh-HK", "中文（香港）", "d/M/yyyy"},
};
// Not in the table, so neither a search nor the full list yields it.
constexpr Culture kInvariant = {"", "Invariant", "MM/dd/yyyy"};
} // namespace

std::string_view LanguageOf(std::string_view code) { return code.substr(0, code.find_first_of("-_")); }

const Culture& Culture::EnglishUS() { return kCultures[0]; }
const Culture& Culture::Invariant() { return kInvariant; }
std::span<const Culture> Culture::All() { return kCultures; }

const Culture* Culture::Find(std::string_view name)
{
    for (auto& culture : kCultures)
        if (EqualIgnoringCase(culture.name, name)) return &culture;
    return nullptr;
}

const Culture& Culture::ForDevice(std::string_view language, std::string_view region)
{
    if (!region.empty())
        if (auto* both = Find(std::string(language) + "-" + std::string(region))) return *both;
    if (auto* alone = Find(language)) return *alone;
    // The table has no plain "zh", so the region picks the script: TW and MO the traditional one,
    // others the simplified. HK was already found above as "zh-HK".
    if (language == "zh") return *Find(region == "TW" || region == "MO" ? "zh-Hant" : "zh-Hans");
    // Drops script and region and tries again: "de-AT" becomes "de". A code without a separator
    // stays equal to itself, which ends the recursion.
    if (auto alone = LanguageOf(language); alone != language) return ForDevice(alone, region);
    return EnglishUS();
}

} // namespace engine
