// The inner namespaces of widgets and effects, with the names under which their classes are registered.
#pragma once
#include "game/namespaces.h"

namespace Ostrel::UI {
REFLECTED_NAMESPACE("Ostrel.UI")
}

namespace Velox::UI {
REFLECTED_NAMESPACE("Velox.UI")
}
