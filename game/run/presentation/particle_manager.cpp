#include "game/run/presentation/particle_manager.h"
#include "engine/app/time.h"

namespace Velox::Particles {

DESCRIBE(ParticleManager, SingletonComponent) {}
DESCRIBE(ParticleActivation, Component)
{
    MEMBERS(m_triggerObject, m_clearOnDeactivate, m_playNonLoopedPFXToEnd, m_maxParticles, PlayingEffect)
}

void ParticleManager::RegisterParticleSystem(ParticleActivation& activation)
{
    if (std::ranges::find(m_particleActivationList, &activation) == m_particleActivationList.end())
        m_particleActivationList.push_back(&activation);
}
void ParticleManager::UnregisterParticleSystem(ParticleActivation& activation)
{
    std::erase(m_particleActivationList, &activation);
}

void ParticleManager::OnFrame()
{
    for (size_t i = 0; i < m_particleActivationList.size(); ++i)
        if (auto& activation = m_particleActivationList[i]) activation->Evaluate();

    for (size_t i = m_particlesToDestroyList.size(); i-- > 0;) {
        auto& particles = m_particlesToDestroyList[i];
        if (particles && particles->IsAlive()) continue;
        if (particles) Destroy(particles->Owner());
        m_particlesToDestroyList.erase(m_particlesToDestroyList.begin() + i);
    }
}

// ---------------------------------------------------------------------------------------------------------------------

void ParticleActivation::OnCreate()
{
    if (!m_triggerObject) {
        Send(Owner(), "OnActivatorDestroyed");
        Destroy(*this);
        return;
    }
    m_particleSystem = Get<ParticleSystem>();
    StartRoutine(RegisterWhenReady());
}
Routine ParticleActivation::RegisterWhenReady()
{
    co_await ParticleManager::WaitOnInstance();
    ParticleManager::Instance()->RegisterParticleSystem(*this);
}
void ParticleActivation::OnDestroy()
{
    if (auto manager = ParticleManager::Instance()) manager->UnregisterParticleSystem(*this);
}

void ParticleActivation::Evaluate()
{
    if (!m_triggerObject || !m_particleSystem) return;
    if (m_maxParticles >= 0) m_particleSystem->maxCount = int(m_maxParticles);
    if (m_triggerObject->IsActive()) {
        if (!m_particleSystemPlaying.value_or(!m_particleSystem->IsStopped())) Start();
        return;
    }
    if (m_particleSystemPlaying.value_or(m_particleSystem->IsPlaying())) Stop();
    if (!Owner().IsActiveSelf() || m_particleSystem->Count()) return;
    m_deactivateTimer -= Time::Delta();
    if (m_deactivateTimer < 0) Owner().SetActive(false);
}

void ParticleActivation::Start()
{
    Owner().SetActive(true);
    m_particleSystem->Play();
    Send(Owner(), PlayingEffectName);
    m_particleSystemPlaying = true;
}
void ParticleActivation::Stop()
{
    constexpr float kSecondsToDeactivation = 2;
    m_particleSystemPlaying = false;
    m_deactivateTimer = kSecondsToDeactivation;
    if (!m_particleSystem->loop && m_playNonLoopedPFXToEnd) return;
    m_particleSystem->Stop();
    if (!m_clearOnDeactivate) return;
    m_particleSystem->Clear();
    Owner().SetActive(false);
}

} // namespace Velox::Particles
