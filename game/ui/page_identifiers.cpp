#include "game/ui/page_identifiers.h"

namespace Krell {

LISTED_HERE(MenuPageIdentifier, None, MENU_PAGES)
LISTED_HERE(DialogPageIdentifier, None, DIALOG_PAGES)
LISTED_HERE(OverlayPageIdentifier, None, OVERLAY_PAGES)

} // namespace Krell
