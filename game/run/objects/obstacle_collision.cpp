#include "game/run/objects/obstacle_collision.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/lunge_attack_controller.h"
#include "game/run/lungeing.h"
#include "game/run/scoring.h"
#include "game/track/track_obstacle.h"

namespace Krell {

DESCRIBE(ObstacleCollision, Component) { MEMBERS(m_collisionType) }

// What it earns to destroy an obstacle.
static void Reward(TrackObstacle& obstacle, bool giveScore)
{
    auto attack = LungeAttackController::Instance();
    int setup = 0;
    if (attack && attack->GetCurrentCharacterSetupID(setup) && attack->IsActiveForCharacter(setup))
        attack->AddObstacleScore(setup, 1);
    auto lunge = Lungeing::Instance();
    auto stats = PlayerStats::Instance();
    if (lunge && lunge->IsLungeing() && stats)
        stats->IncreaseStatBy(GenericPlayerStat::SmashedObjectsDuringLunge, 1);
    auto scoring = Scoring::Instance();
    bool isMine = obstacle.m_type == TrackObstacle::Type::Mine;
    if (giveScore && scoring) scoring->AddScore(isMine ? ScoreCriteria::Mine : ScoreCriteria::Smash, 1);
}
static const bool s_provided = [] {
    TrackObstacle::SetKillListener(&Reward);
    return true;
}();

} // namespace Krell
