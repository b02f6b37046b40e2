#include "game/ui/menu_state.h"

namespace Krell {
bool IsMenuOpen() { return false; } // there are no pages yet
}
