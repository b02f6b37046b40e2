// EventTexts: the texts of events. The server sends either a text or the name of one of the game's own.
#pragma once
#include "game/foundation/text_of.h"

namespace Krell::EventTexts {

// With the goal as {0}.
inline std::string Resolve(const std::string& text, int64_t target)
{
    if (!QXLanguage::Strings()) return "";
    auto id = ValueOf<LanguageStringIdentifier>(text);
    if (!id)
        if (auto number = Parse<int32_t>(text); number && EnumOf<LanguageStringIdentifier>().Find(int64_t(*number)))
            id = LanguageStringIdentifier(*number);
    return Format(id ? TextOf(*id) : text, NumberText(target));
}

} // namespace Krell::EventTexts
