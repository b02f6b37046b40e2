#include "game/track/tracks_manager.h"

namespace Velox::Track {

DESCRIBE(TracksManager, SingletonComponent) {}

} // namespace Velox::Track
