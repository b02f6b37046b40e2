// What the engine knows about languages and regions: names and the short form of dates. Texts that the game writes for
// itself always follow "en-US"; the device's own culture matters only where a player types a date.
#pragma once
#include <span>
#include <string_view>

namespace engine {

// "zh" of "zh-Hans-CN", "pt" of "pt_BR": phones name their language with a script, a region or both.
std::string_view LanguageOf(std::string_view code);

struct Culture {
    std::string_view name;             // "pt-BR"
    std::string_view displayName;      // in the language itself: "Português (Brasil)"
    std::string_view shortDatePattern; // "dd/MM/yyyy", for DateTime::ToText and ParseExact

    bool operator==(const Culture& other) const { return name == other.name; }

    static const Culture& EnglishUS();
    static const Culture& Invariant(); // no name, dates as MM/dd/yyyy
    static std::span<const Culture> All();
    static const Culture* Find(std::string_view name); // in any case; none when unknown
    // The nearest to the device's language and region: both, then the language alone, then "en-US".
    static const Culture& ForDevice(std::string_view language, std::string_view region);
};

} // namespace engine
