// The inner namespaces of what a run sounds and looks like, with the names under which their classes are registered.
#pragma once
#include "game/namespaces.h"

namespace Velox::Audio {
REFLECTED_NAMESPACE("Velox.Audio")
}
namespace Velox::Particles {
REFLECTED_NAMESPACE("Velox.Particles")
}
namespace Velox::Rings {
REFLECTED_NAMESPACE("Velox.Rings")
}
namespace Krell {
namespace Rings = Velox::Rings;
}
