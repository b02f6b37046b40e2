// The enumerations whose lists are long and grow daily, declared for headers. A source that names a member includes the
// list itself, so that a new text or page compiles no more than those again:
//
//     LanguageStringIdentifier        game/foundation/language_string_identifier.h
//     Menu-, Dialog-, OverlayPage...  game/ui/page_identifiers.h
//
// Their first member is None, 0.
#pragma once
#include "game/namespaces.h"

#define LISTED_ELSEWHERE(Type)                                                                                         \
    enum class Type : int32_t;                                                                                         \
    const EnumInfo& DescribeEnum(EnumTag<Type>);

namespace Ostrel::Localisation {
LISTED_ELSEWHERE(LanguageStringIdentifier)
} // namespace Ostrel::Localisation

namespace Krell {
LISTED_ELSEWHERE(MenuPageIdentifier)
LISTED_ELSEWHERE(DialogPageIdentifier)
LISTED_ELSEWHERE(OverlayPageIdentifier)
} // namespace Krell

#undef LISTED_ELSEWHERE
