// TextOf: a text of the game in the current language, for pages that show it; empty while there is no language.
#pragma once
#include "engine/base/format.h"
#include "game/foundation/language.h"
#include <cmath>

namespace Krell {

inline std::string TextOf(LanguageStringIdentifier id)
{
    auto strings = QXLanguage::Strings();
    return strings ? strings->GetString(id).value_or("") : "";
}
// With its placeholders filled in.
template<class... A> std::string TextOf(LanguageStringIdentifier id, const A&... arguments)
{
    return Format(TextOf(id), arguments...);
}

// "+25%" for a multiplier of 1.25. Single precision alone would make "+70.00001%" of 1.7.
inline std::string BonusText(float multiplier)
{
    return "+" + ToText(float(std::round((double(multiplier) - 1) * 1e5) / 1e3)) + "%";
}

// With the language's separators.
inline std::string NumberText(int64_t value)
{
    auto language = QXLanguage::Utilities();
    return language ? language->FormatNumber(value) : ToText(value);
}

} // namespace Krell
