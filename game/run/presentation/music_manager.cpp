#include "game/run/presentation/music_manager.h"

namespace Krell {

DESCRIBE(MusicManager, SingletonComponent) {}

} // namespace Krell
