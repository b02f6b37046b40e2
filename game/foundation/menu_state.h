// Whether a menu page is shown and no transition runs, for those who need no more of the page stacks than that.
#pragma once

namespace Krell {
bool IsMenuOpen();
}
