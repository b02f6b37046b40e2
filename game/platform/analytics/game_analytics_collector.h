// GameAnalyticsCollector: what the makers want to know of a run. So far nobody collects it.
#pragma once
#include "game/views/flow_view.h"

namespace Krell {

struct GameAnalyticsCollector {
    static void RunStartEvent(const Guid&, RunType) {}
};

} // namespace Krell
