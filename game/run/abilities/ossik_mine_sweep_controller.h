// OssikMineSweepController: each time Ossik begins to roll, an attack runs down his lane. A mine that it hits sets off
// the mines and destroys the enemies around, and so on outwards.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/run/abilities/delayed_kill.h"

namespace Krell {

class OssikAttack;

class OssikMineSweepController : public SceneSingleton<OssikMineSweepController> {
    TYPE(OssikMineSweepController)
public:
    // Told by the attack.
    void BlastEnemy(Enemy& enemy);
    void BlastMine(TrackObstacle& mine);
    void DestroyAttack(OssikAttack& attack); // back to its pool

    void OnStart() override;

private:
    Routine MineChain(Ref<TrackObstacle> mine, float delay);
    float DelayTo(Vector3 place, Vector3 mine) const
    {
        return m_mineExplosionTime / m_mineExplosionDistance * Distance(place, mine);
    }
    void Event_OnEnterRoll();

    float m_mainEffectDistance = 15; // how far the attack runs
    float m_mineExplosionDistance = 15;
    float m_mineExplosionTime = 1; // seconds until an explosion has got that far
    PooledEffect m_attacks, m_mineBlast, m_smash;
};

} // namespace Krell
