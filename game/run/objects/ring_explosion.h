// RingExplosion: the rings that a hit runner loses burst out around him, bounce off the ground and are gone. Nobody can
// take them back.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/run/objects/ring.h"

namespace Velox::Rings {

class RingExplosion : public SceneSingleton<RingExplosion> {
    TYPE(RingExplosion)
public:
    struct RingProxy {
        Ring ring;
        Vector3 velocity;
    };
    struct Explosion {
        bool active = false;
        float lifeTime = 0;
        std::vector<RingProxy> rings;
    };

    static void TriggerRingLoss(int ringCount);
    Explosion& FindFreeExplosion(); // the oldest one when all are under way
    void TriggerExplosion(Explosion& explosion, int ringCount);

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void Event_ResetToOrigin(Matrix4 reset);
    void Move(RingProxy& proxy, float ground) const;
    void Shutdown(Explosion& explosion);

    int m_explosionPoolCount = 3;
    int m_explosionRingCount = 20;                              // that are seen of one loss
    float m_resetTimeOut = 3;                                   // seconds that they are seen
    Vector3 m_minimumEjectionImpulse, m_maximumEjectionImpulse; // units a second; to the side and ahead either way
    float m_forwardImpulseMultiplier = 1;                       // share of the runner's speed that they keep
    float m_bounce = 0.6f;                                      // share of its speed that a ring keeps on the ground
    std::vector<Explosion> m_explosions;
};

} // namespace Velox::Rings

namespace Krell {
using Velox::Rings::RingExplosion;
}
