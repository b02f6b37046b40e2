#include "game/foundation/language_string_identifier.h"

namespace Ostrel::Localisation {

const engine::EnumInfo& DescribeEnum(engine::EnumTag<LanguageStringIdentifier>)
{
    static constexpr engine::EnumMember members[] = {
        {"None", 0},
#define LANGUAGE_STRING(name, value) {#name, value},
#include "game/foundation/language_string_identifiers.inc"
#undef LANGUAGE_STRING
    };
    static const engine::EnumInfo info("LanguageStringIdentifier", members, sizeof(LanguageStringIdentifier), true);
    return info;
}

} // namespace Ostrel::Localisation
