// GraffProjectorController: when Graff begins to roll, he projects a wave that destroys the enemies in an arc around
// him. Those that come into it while it still runs are caught, too.
#pragma once
#include "game/run/abilities/delayed_kill.h"

namespace Krell {

class GraffProjectorController : public Component {
    TYPE(GraffProjectorController)
public:
    void OnStart() override;
    void OnFrame() override;

private:
    std::vector<Ref<Enemy>> EnemiesInArc() const;
    void Mark(const Ref<Enemy>& enemy, float delay);
    Routine KillMarked(Ref<Enemy> enemy, float delay);
    void Event_OnEnterRoll();

    float m_affectDistance = 15;
    float m_affectWaveTime = 1;         // seconds until it has got that far
    float m_waveDetectionDuration = 1;  // seconds
    float m_arcAngle = 360;             // degrees to each side
    float m_arcYAxisRotation = 0;       // degrees from the way that he runs
    std::string m_enemyDeathEffectName; // of a pool
    PooledEffect m_wave, m_enemyDeathEffect;
    bool m_tracking = false;
    float m_waveTimer = 0;
    std::vector<Ref<Enemy>> m_enemiesMarkedForDeath; // until their kill is due
    bool m_wasRolling = false;                       // in the last frame
};

} // namespace Krell
