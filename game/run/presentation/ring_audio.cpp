#include "game/run/presentation/ring_audio.h"
#include "engine/app/session.h"
#include "engine/app/time.h"

namespace Velox::Rings {

DESCRIBE(Audio, Component) { MEMBERS(m_ringClips, m_orbClips, m_secondsToStartAnew) }

static Session<Ref<Audio>> s_audio;

void Audio::OnStart()
{
    s_audio = this;
    m_activeSources.Initialise(*this);
}
void Audio::RingCollected()
{
    if (auto& audio = *s_audio) audio->Play(audio->m_ringClips);
}
void Audio::OrbCollected()
{
    if (auto& audio = *s_audio) audio->Play(audio->m_orbClips);
}

void Audio::Play(const std::vector<Asset<AudioClip>>& scale)
{
    double now = Time::Elapsed();
    if (scale.empty() || now == m_lastTime) return; // a magnet brings several at once: one note
    m_note = now - m_lastTime < m_secondsToStartAnew ? m_note + 1 : 0;
    m_lastTime = now;
    // Up to the top, then down to the middle and up again, softer and softer: the beam has rows of a hundred.
    size_t top = scale.size() - 1, half = top / 2, note = std::min(m_note, top);
    if (size_t beyond = m_note - note; beyond > 0 && half > 0)
        note -= std::min(beyond % (2 * half), 2 * half - beyond % (2 * half));
    float volume = std::clamp(1.2f - 0.02f * float(m_note), 0.5f, 1.f);
    m_activeSources.Play(scale[note], 1, volume);
}

} // namespace Velox::Rings
