// LanguageStringIdentifier: every localised text that code asks for. A member's value is QXCRC32::Generate of its name,
// under which the string tables file the text, so a text and its identifier always meet.
//
// A new text is a line in content/texts/en.txt, followed by a run of tools/make_texts.py. Headers include
// long_enumerations.h instead.
#pragma once
#include "game/foundation/long_enumerations.h"
#include "game/util/enum_text.h"

namespace Ostrel::Localisation {

enum class LanguageStringIdentifier : int32_t {
    None = 0, // no text
#define LANGUAGE_STRING(name, value) name = value,
#include "game/foundation/language_string_identifiers.inc"
#undef LANGUAGE_STRING
};

using LanguageStringIdentifierEqualityComparer = EnumEqualityComparer<LanguageStringIdentifier>;

struct OstrelEnumComparers {
    static constexpr LanguageStringIdentifierEqualityComparer LanguageStringIdentifierComparer{};
};

struct OstrelEnumExtensions {
    // The member's name; "0x" and eight hexadecimal digits for a value that is no member.
    static std::string_view GetString(LanguageStringIdentifier value) { return EnumToString(value, 8); }
};

} // namespace Ostrel::Localisation
