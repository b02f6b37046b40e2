#include "game/runner/character/track_collision_controller.h"
#include "game/runner/character/character.h"
#include "game/runner/character/detectors.h"
#include "game/runner/movement/main_track_movement_controller.h"

namespace Velox::Player::Components {

void TrackCollisionController::Initialise(Character& character)
{
    m_character = &character;
    if (character.m_nearMissDetector) {
        CopyColliders();
        EnableStandardCollider();
    }
    m_collisionVisitor = std::make_shared<TriggerEnterVisitor>();
}

// --- the runner's own shape ------------------------------------------------------------------------------------------

void TrackCollisionController::CopyColliders()
{
    auto source = CharacterDefaultParameters::Instance()->m_characterCollidables;
    if (!source) return;
    auto copyOf = [&](const Ref<Collider>& collider) -> Ref<Collider> {
        return collider ? static_cast<Collider*>(&CopyComponent(*collider, m_character->Owner())) : nullptr;
    };
    if (!m_stardardCollider) m_stardardCollider = copyOf(source->Get<CapsuleCollider>());
    if (!m_rollingCollider) m_rollingCollider = copyOf(source->Get<SphereCollider>());
}

void TrackCollisionController::SwitchColliders(bool standing, bool rolling)
{
    if (m_stardardCollider) m_stardardCollider->SetEnabled(standing);
    if (m_rollingCollider) m_rollingCollider->SetEnabled(rolling);
}

void TrackCollisionController::EnableStandardCollider()
{
    SwitchColliders(true, false);
    if (auto detector = m_character->m_nearMissDetector) detector->SetShapeRunning();
}

void TrackCollisionController::EnableRollingCollider()
{
    SwitchColliders(false, true);
    if (auto detector = m_character->m_nearMissDetector) detector->SetShapeRolling();
}

void TrackCollisionController::OnContactEnter(Collider& collider)
{
    if (m_character->IsDead()) return;
    auto visitable = collider.Owner().Get<Visitable>();
    if (!visitable) return;
    m_collisionVisitor->m_collider = &collider;
    visitable->Accept(*m_collisionVisitor);
}

bool TrackCollisionController::CanTakeSoftDamage() const
{
    auto& c = *m_character;
    return c.EnableInput() && !c.m_invincibility.Invincible() && !c.IsDebugInvincible() && !c.IsInShieldMode() &&
           !c.m_MainTrackMovementController->IsResurrecting();
}

} // namespace Velox::Player::Components
