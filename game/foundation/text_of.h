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
// With its placeholders filled in.
template<class... A> std::string TextOf(LanguageStringIdentifier id, const A&... arguments)
{
    return Format(TextOf(id), arguments...);
}

// With the language's separators.
inline std::string NumberText(int64_t value)
{
    auto language = QXLanguage::Utilities();
    return language ? language->FormatNumber(value) : ToText(value);
}

} // namespace Krell
