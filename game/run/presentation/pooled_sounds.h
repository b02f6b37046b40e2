// PooledSounds: short sounds that may overlap, on sources from the pool "AudioSource" beside their owner.
#pragma once
#include "engine/audio/audio_source.h"
#include "game/foundation/template_pool.h"

namespace Krell {

float EffectVolume(); // the player's, 0 to 1

class PooledSounds {
public:
    void Initialise(const Component& owner);
    void Play(const Asset<AudioClip>& clip, float pitch = 1, float volume = 1);
    void Update(); // takes back the sources that have ended

private:
    Ref<zrTemplatePool> m_sourcePool;
    zrTemplatePool::PoolIdentifier m_sourcePoolId;
    std::vector<Ref<AudioSource>> m_sources;
};

} // namespace Krell
