// TextOf: a text of the game in the current language, for pages that show it; empty while there is no language.
#pragma once
#include "engine/base/format.h"
#include "game/foundation/language.h"

namespace Krell {

inline std::string TextOf(LanguageStringIdentifier id)
{
    auto strings = QXLanguage::Strings();
    return strings ? strings->GetString(id).value_or("") : "";
}
// The signs of its numbers.
inline NumberStyle NumberSigns()
{
    auto language = QXLanguage::Utilities();
    return language ? language->NumberFormatter() : NumberStyle();
}
// With its placeholders filled in.
template<class... A> std::string TextOf(LanguageStringIdentifier id, const A&... arguments)
{
    const FormatArgument list[] = {FormatArgument(arguments)..., FormatArgument()};
    return FormatWith(TextOf(id), std::span(list, sizeof...(A)), NumberSigns());
}

// With the language's separators.
inline std::string NumberText(int64_t value)
{
    auto language = QXLanguage::Utilities();
    return language ? language->FormatNumber(value) : ToText(value);
}
// As the language writes them: "25%", "×1.5". Also of "{0}", for a text that is filled in later.
std::string PercentText(const FormatArgument& value);
std::string TimesText(const FormatArgument& value);
std::string BonusText(float multiplier); // "+25%" for 1.25

} // namespace Krell
