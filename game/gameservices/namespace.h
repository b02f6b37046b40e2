// The library's services of a platform have names that the game uses, too: a namespace of their own keeps them apart.
#pragma once
#include "game/namespaces.h"

namespace Ostrel::GameServices {
REFLECTED_NAMESPACE("Ostrel.GameServices")
}
