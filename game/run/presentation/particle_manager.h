// ParticleManager: plays the effects whose triggers are active, and clears away those that were made for one moment.
#pragma once
#include "engine/render/particles.h"
#include "game/core/scene_singleton.h"
#include "game/run/presentation/namespaces.h"

namespace Velox::Particles {

class ParticleActivation;

class ParticleManager : public SceneSingleton<ParticleManager> {
    TYPE(ParticleManager)
public:
    void RegisterParticleSystem(ParticleActivation& activation);
    void UnregisterParticleSystem(ParticleActivation& activation);
    // Its object goes once the last particle has.
    void RegisterParticlesToDestroy(ParticleSystem& particles) { m_particlesToDestroyList.push_back(&particles); }

    void OnFrame() override;

private:
    std::vector<Ref<ParticleActivation>> m_particleActivationList;
    std::vector<Ref<ParticleSystem>> m_particlesToDestroyList;
};

// Plays the effect beside it while another object is active.
class ParticleActivation : public Component {
    TYPE(ParticleActivation)
public:
    static constexpr std::string_view PlayingEffectName = "PlayingEffect";

    void Evaluate();                                          // each frame, by the manager
    void PlayingEffect() { m_particleSystemPlaying = false; } // another one on this object plays: this may begin anew
    Ref<SceneObject> TriggerObject() const { return m_triggerObject; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    Routine RegisterWhenReady();
    void Start();
    void Stop();

    Ref<SceneObject> m_triggerObject;
    bool m_clearOnDeactivate = false;
    bool m_playNonLoopedPFXToEnd = false;
    float m_maxParticles = -1; // below 0: as authored

    Ref<ParticleSystem> m_particleSystem;
    std::optional<bool> m_particleSystemPlaying; // for the present activation; unset before the first one
    float m_deactivateTimer = 0;                 // seconds
};

} // namespace Velox::Particles

namespace Krell {
using Velox::Particles::ParticleActivation;
using Velox::Particles::ParticleManager;
}
