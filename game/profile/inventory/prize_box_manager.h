// PrizeBoxManager: opens prize boxes.
//
// So far no box has contents.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/platform/analytics/analytics_reason.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class PrizeBoxManager : public SceneSingleton<PrizeBoxManager> {
    TYPE(PrizeBoxManager)
public:
    // Opens so many boxes of that name into the writer; with pop-ups, one prize after the other.
    void AwardPrizeBox(std::string_view, AnalyticsReason, PlayerStateWriter&, int, bool) {}
};

} // namespace Krell
