// Rings::Audio: what rings and orbs sound like. Those collected in quick succession climb a scale.
#pragma once
#include "game/run/presentation/namespaces.h"
#include "game/run/presentation/pooled_sounds.h"

namespace Velox::Rings {

class Audio : public Component {
    TYPE(Audio)
public:
    static void RingCollected();
    static void OrbCollected();

    void OnStart() override;
    void OnFrame() override { m_activeSources.Update(); }

private:
    void Play(const std::vector<Asset<AudioClip>>& scale);
    std::vector<Asset<AudioClip>> m_ringClips, m_orbClips; // from the lowest note up
    float m_secondsToStartAnew = 0.6f;
    size_t m_note = 0;
    double m_lastTime = 0;
    PooledSounds m_activeSources;
};

} // namespace Velox::Rings
