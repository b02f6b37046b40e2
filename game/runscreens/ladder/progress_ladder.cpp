/*
 * Goes through the levels between the experience last shown and that earned, one at a time,
 * waiting for the dialogs of each to close. Only then is the earned amount marked as seen.
 */
#include "game/runscreens/ladder/progress_ladder.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/ui/page_systems.h"

namespace Krell {

DESCRIBE(ProgressLadder, Component) { MEMBERS(OnShow) }

Routine ProgressLadder::Climb()
{
    auto profile = PlayerState::Instance();
    auto ladder = ProgressLadderManager::Instance();
    if (!profile || !ladder) co_return;
    int start = ladder->GetLevelForXp((*profile)->ProgressLadderAnimatedXPAmount), earned = (*profile)->XP;
    // From level 3 to level 5 it runs for 3 and 4, announcing 4 and 5.
    for (int level = start; level < ladder->GetLevelForXp(earned); ++level) {
        ladder->ProgressLevelAchieved(ladder->GetXpForLevel(level), start, level + 1);
        auto areClosed = [] { return DialogSystem::Instance().Empty(); };
        co_await Until(areClosed);
    }
    ladder->UpdateLastProgressSeen(earned);
}

} // namespace Krell
