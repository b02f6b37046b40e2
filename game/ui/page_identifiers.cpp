#include "game/ui/page_identifiers.h"

namespace Krell {

#define PAGE_(name) {#name, QXCRC32::GenerateInt(#name)},
#define DESCRIBE_PAGES(Type, PAGES)                                                                                    \
    const EnumInfo& DescribeEnum(EnumTag<Type>)                                                                        \
    {                                                                                                                  \
        static constexpr EnumMember members[] = {{"None", 0}, FOR_EACH(PAGE_, PAGES)};                                 \
        static const EnumInfo info(#Type, members, sizeof(Type), true);                                                \
        return info;                                                                                                   \
    }
DESCRIBE_PAGES(MenuPageIdentifier, MENU_PAGES)
DESCRIBE_PAGES(DialogPageIdentifier, DIALOG_PAGES)
DESCRIBE_PAGES(OverlayPageIdentifier, OVERLAY_PAGES)

} // namespace Krell
