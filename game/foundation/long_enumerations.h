// The enumerations whose lists are long and grow daily, declared for headers. A source that names a member includes the
// list itself, so that a new text, page or statistic compiles no more than those again:
//
//     LanguageStringIdentifier        game/foundation/language_string_identifier.h
//     Menu-, Dialog-, OverlayPage...  game/ui/page_identifiers.h
//     PlayerStat, GenericPlayerStat   game/profile/progression/player_stat_table.h
#pragma once
#include "game/namespaces.h"

// In place of ENUM: LISTED_ELSEWHERE here, LISTED_HERE in the one source beside the list.
#define LISTED_ELSEWHERE(Type)                                                                                         \
    enum class Type : int32_t;                                                                                         \
    const EnumInfo& DescribeEnum(EnumTag<Type>);
#define LISTED_HERE(Type, ...)                                                                                         \
    const EnumInfo& DescribeEnum(EnumTag<Type>)                                                                        \
    {                                                                                                                  \
        using E_ = Type;                                                                                               \
        static constexpr EnumMember members[] = {FOR_EACH(ENUM_MEMBER_, __VA_ARGS__)};                                 \
        static const EnumInfo info(#Type, members, sizeof(Type), true);                                                \
        return info;                                                                                                   \
    }

namespace Ostrel::Localisation {
LISTED_ELSEWHERE(LanguageStringIdentifier)
} // namespace Ostrel::Localisation

namespace Krell {
LISTED_ELSEWHERE(MenuPageIdentifier)
LISTED_ELSEWHERE(DialogPageIdentifier)
LISTED_ELSEWHERE(OverlayPageIdentifier)
LISTED_ELSEWHERE(PlayerStat)
LISTED_ELSEWHERE(GenericPlayerStat)
} // namespace Krell
