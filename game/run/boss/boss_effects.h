// BossEffects: what is heard and seen at one moment of the fight. Either may be missing.
#pragma once
#include "engine/audio/audio_source.h"
#include "engine/render/particles.h"
#include "game/namespaces.h"

namespace Krell {

struct BossEffects {
    Ref<AudioSource> m_soundEffect;
    Ref<ParticleSystem> m_particleEffect; // with all below it

    void Play() const
    {
        if (m_soundEffect) m_soundEffect->Play();
        if (m_particleEffect) m_particleEffect->Play();
    }
};
RECORD(BossEffects, m_soundEffect, m_particleEffect)

} // namespace Krell
