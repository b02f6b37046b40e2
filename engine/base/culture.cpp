#include "engine/base/culture.h"
#include "engine/base/text.h"
#include <string>

namespace engine {

namespace {
constexpr Culture kCultures[] = {
    {"en-US", "English (United States)", "M/d/yyyy"},
    // Languages alone.
    {"cs", "Czech", "dd.MM.yyyy"},
    {"de", "German", "dd.MM.yyyy"},
    {"en", "English", "M/d/yyyy"},
    {"es", "Spanish", "d/M/yyyy"},
    {"fr", "French", "dd/MM/yyyy"},
    {"it", "Italian", "dd/MM/yyyy"},
    {"ja", "Japanese", "yyyy/MM/dd"},
    {"ko", "Korean", "yyyy. M. d."},
    {"nl", "Dutch", "dd-MM-yyyy"},
    {"pl", "Polish", "dd.MM.yyyy"},
    {"pt", "Portuguese", "dd/MM/yyyy"},
    {"ru", "Russian", "dd.MM.yyyy"},
    {"tr", "Turkish", "d.MM.yyyy"},
    {"zh-Hans", "Chinese (Simplified)", "yyyy/M/d"},
    {"zh-Hant", "Chinese (Traditional)", "yyyy/M/d"},
    // Regions that write the date in their own way, or are named on their own.
    {"de-CH", "German (Switzerland)", "dd.MM.yyyy"},
    {"en-AU", "English (Australia)", "d/MM/yyyy"},
    {"en-CA", "English (Canada)", "yyyy-MM-dd"},
    {"en-GB", "English (United Kingdom)", "dd/MM/yyyy"},
    {"en-IE", "English (Ireland)", "dd/MM/yyyy"},
    {"en-IN", "English (India)", "dd/MM/yyyy"},
    {"en-NZ", "English (New Zealand)", "d/MM/yyyy"},
    {"en-ZA", "English (South Africa)", "yyyy/MM/dd"},
    {"es-MX", "Spanish (Mexico)", "dd/MM/yyyy"},
    {"es-US", "Spanish (United States)", "M/d/yyyy"},
    {"fr-CA", "French (Canada)", "yyyy-MM-dd"},
    {"fr-CH", "French (Switzerland)", "dd.MM.yyyy"},
    {"pt-BR", "Portuguese (Brazil)", "dd/MM/yyyy"},
    {"zh-HK", "Chinese (Hong Kong)", "d/M/yyyy"},
};
constexpr Culture kInvariant = {"", "Invariant", "MM/dd/yyyy"};
} // namespace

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
    if (language == "zh") return *Find(region == "TW" || region == "MO" ? "zh-Hant" : "zh-Hans");
    return EnglishUS();
}

} // namespace engine
