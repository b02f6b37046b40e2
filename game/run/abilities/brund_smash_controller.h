// BrundSmashController: when Brund slams the ground, a wave runs out from him and destroys the enemies around.
#pragma once
#include "game/run/abilities/delayed_kill.h"

namespace Krell {

class BrundSmashController : public Component {
    TYPE(BrundSmashController)
public:
    void OnStart() override;

private:
    void Event_OnGroundSlam();

    float m_affectDistance = 15;
    float m_affectWaveTime = 1; // seconds until it has got that far
    PooledEffect m_wave, m_smash;
};

} // namespace Krell
