#include "game/run/presentation/pooled_sounds.h"
#include "game/run/global_settings.h"

namespace Krell {

float EffectVolume()
{
    auto settings = GlobalSettings::Instance();
    return settings ? settings->SfxVolume() : 1;
}

void PooledSounds::Initialise(const Component& owner)
{
    m_sourcePool = owner.Get<zrTemplatePool>();
    auto pool = m_sourcePool ? m_sourcePool->GetPool("AudioSource") : std::nullopt;
    if (!pool) throw std::logic_error(owner.Owner().Path() + " needs a zrTemplatePool with a pool \"AudioSource\"");
    m_sourcePoolId = *pool;
    m_sources.reserve(10);
}

void PooledSounds::Play(const Asset<AudioClip>& clip, float pitch, float volume)
{
    auto object = clip && m_sourcePool ? m_sourcePool->Spawn(m_sourcePoolId) : nullptr;
    auto source = object ? object->Get<AudioSource>() : nullptr;
    if (!source) return;
    source->clip = clip;
    source->volume = volume * EffectVolume();
    source->pitch = pitch;
    source->Play();
    m_sources.push_back(source);
}

void PooledSounds::Update()
{
    for (size_t i = m_sources.size(); i-- > 0;) {
        auto& source = m_sources[i];
        if (source && source->IsPlaying()) continue;
        if (source) m_sourcePool->Despawn(m_sourcePoolId, &source->Owner());
        m_sources.erase(m_sources.begin() + i);
    }
}

} // namespace Krell
