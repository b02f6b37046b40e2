#include "game/services/leaderboard_controller.h"

namespace Krell {

DESCRIBE(LeaderboardController, SingletonComponent) {}

void LeaderboardController::RequestFetchFriendsLeaderboard(float) {}
void LeaderboardController::LocalRefresh() {}
void LeaderboardController::AddLocalScore() {}
void LeaderboardController::LoadRankIcon(Ref<Image>, int) {}

} // namespace Krell
