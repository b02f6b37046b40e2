// Small parts beside particle effects.
#pragma once
#include "game/foundation/device_classes.h"
#include "game/run/objects/enemy.h"
#include "game/run/presentation/particle_manager.h"
#include "game/runner/character/character.h"

namespace Krell {

// Keeps an effect from moving with its parent along some axes of the world, or puts it where an enemy was hit.
class ParticleMovementLimiter : public Component {
    TYPE(ParticleMovementLimiter)
public:
    void PlayingEffect();
    void OnActivatorDestroyed() { Destroy(*this); }

    void OnCreate() override;
    void OnFrame() override;

private:
    void Event_OnEnemyAttacked(Enemy* enemy);

    bool m_lockX = false, m_lockY = false, m_lockZ = false, m_snapToLastAttacked = false;
    std::vector<Ref<ParticleSystem>> m_particleSystems;
    Vector3 m_cachedWorldPosition, m_cachedLocalPosition;
    bool m_isActive = false; // the effect has played
};

// An effect that is made for one moment.
class ParticleOneShot : public Component {
    TYPE(ParticleOneShot)
public:
    void TriggerEffect();
    void OnCreate() override;

private:
    bool m_triggerOnCreation = true;
    Asset<Template> m_particleSystemTemplate;
};

// Takes the effect beside it away on devices that are too slow for it.
class ParticleInhibitor : public Component {
    TYPE(ParticleInhibitor)
public:
    void OnCreate() override;

private:
    SupportedFeatures::FeatureType m_feature = SupportedFeatures::FeatureType::HighEndParticles;
};

// Keeps an effect in the middle of the track, level with the runner above it.
class ParticleSplineTracker : public Component {
    TYPE(ParticleSplineTracker)
public:
    void OnStart() override { m_character = GetAbove<Character>(); }
    void OnFrame() override;

private:
    Ref<Character> m_character;
};

} // namespace Krell
