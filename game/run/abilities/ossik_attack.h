// OssikAttack: the shot that runs down Ossik's lane when he rolls. It ends at whatever it meets first.
#pragma once
#include "game/track/track_placeable.h"
#include "game/util/visitor.h"

namespace Krell {

class OssikAttack : public TrackPlaceable {
    TYPE(OssikAttack)
public:
    struct TriggerEnterVisitor : Visitor {
        Ref<engine::Collider> Collider; // of the contact
    };

    void Initialize(float distance); // off it goes from the runner, at most so far

    void OnCreate() override;
    void OnFrame() override;
    void OnContactBegin(Collider& other) override;

private:
    void MeetObstacle();
    void Retire(bool explode, bool fade); // once
    Routine ShowEnd(Ref<SceneObject> visual, float seconds);

    std::shared_ptr<TriggerEnterVisitor> m_collisionVisitor;
    Ref<TrackMovable> m_attackMovable;
    float m_maxDistance = 0, m_currentDistance = 0;
    Ref<SceneObject> m_attack, m_attackFade, m_attackExplosion; // what is seen of it: on its way, and its two ends
    float m_attackFadeDuration = 0.4f, m_attackExplosionDuration = 0.8f; // seconds
    bool m_isRetired = false;
};

} // namespace Krell
