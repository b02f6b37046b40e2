/*
 * Builds the table of names and values for LanguageStringIdentifier from the same list that
 * declares its members, so the two agree. None isn't in that list and is added by hand.
 */
#include "game/foundation/language_string_identifier.h"

namespace Ostrel::Localisation {

const EnumInfo& DescribeEnum(EnumTag<LanguageStringIdentifier>)
{
    static constexpr EnumMember members[] = {
        {"None", 0},
#define LANGUAGE_STRING(name, value) {#name, value},
#include "game/foundation/language_string_identifiers.inc"
#undef LANGUAGE_STRING
    };
    static const EnumInfo info("LanguageStringIdentifier", members, sizeof(LanguageStringIdentifier), true);
    return info;
}

} // namespace Ostrel::Localisation
