#include "game/run/presentation/particle_parts.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

DESCRIBE(ParticleMovementLimiter, Component)
{
    MEMBERS(m_lockX, m_lockY, m_lockZ, m_snapToLastAttacked, PlayingEffect, OnActivatorDestroyed)
    PRIVATE_MEMBERS(Event_OnEnemyAttacked)
}
DESCRIBE(ParticleOneShot, Component) { MEMBERS(m_triggerOnCreation, m_particleSystemTemplate, TriggerEffect) }
DESCRIBE(ParticleInhibitor, Component) { MEMBERS(m_feature) }
DESCRIBE(ParticleSplineTracker, Component) {}

void ParticleMovementLimiter::OnCreate()
{
    m_particleSystems = Owner().GetAllBelow<ParticleSystem>(true);
    m_cachedLocalPosition = Owner().LocalPosition();
    QXEventDispatch::RegisterInterest("OnEnemyAttacked", this);
}

void ParticleMovementLimiter::PlayingEffect()
{
    if (!m_snapToLastAttacked) Owner().SetLocalPosition(m_cachedLocalPosition);
    m_cachedWorldPosition = Owner().Position();
    m_isActive = true;
}
void ParticleMovementLimiter::Event_OnEnemyAttacked(Enemy* enemy)
{
    if (!m_snapToLastAttacked || !enemy) return;
    m_cachedWorldPosition = enemy->Owner().Position();
    Owner().SetPosition(m_cachedWorldPosition);
}

void ParticleMovementLimiter::OnFrame()
{
    auto isPlaying = [](auto& particles) { return particles && particles->IsPlaying(); };
    if (std::ranges::any_of(m_particleSystems, isPlaying)) {
        auto position = Owner().Position();
        if (m_lockX) position.x = m_cachedWorldPosition.x;
        if (m_lockY) position.y = m_cachedWorldPosition.y;
        if (m_lockZ) position.z = m_cachedWorldPosition.z;
        Owner().SetPosition(position);
    } else if (!m_isActive)
        Owner().SetLocalPosition(m_cachedLocalPosition);
}

void ParticleOneShot::OnCreate()
{
    if (m_triggerOnCreation) TriggerEffect();
}
void ParticleOneShot::TriggerEffect()
{
    if (!m_particleSystemTemplate) return;
    auto& effect = Copy(m_particleSystemTemplate, &Owner());
    effect.SetPositionAndRotation(Owner().Position(), {});
    effect.SetActive(true);
    auto particles = effect.Get<ParticleSystem>();
    if (!particles) throw std::logic_error(effect.Path() + " is to be an effect without a ParticleSystem");
    particles->Play();
    if (auto manager = ParticleManager::Instance()) manager->RegisterParticlesToDestroy(*particles);
}

void ParticleInhibitor::OnCreate()
{
    if (SupportedFeatures::IsFeatureSupported(m_feature)) return;
    Destroy(Get<ParticleSystem>());
    Destroy(*this);
}

void ParticleSplineTracker::OnFrame()
{
    if (!m_character) return;
    float z = Owner().Position().z;
    Vector3 onBeam;
    Quaternion rotation;
    if (m_character->isOnGrapnel() && m_character->GetGrapnelTransform(onBeam, rotation)) z = onBeam.z;
    Owner().SetPositionAndRotation({0, 0, z}, {});
}

} // namespace Krell
