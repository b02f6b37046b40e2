#include "game/profile/inventory/prize_box_manager.h"

namespace Krell {

DESCRIBE(PrizeBoxManager, SingletonComponent) {}

} // namespace Krell
