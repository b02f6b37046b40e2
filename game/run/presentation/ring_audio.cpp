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
    if (scale.empty()) return;
    m_note = Time::Elapsed() - m_lastTime < m_secondsToStartAnew ? m_note + 1 : 0;
    m_lastTime = Time::Elapsed();
    // Up to the top, then between the upper notes, for as long as the row is.
    size_t top = scale.size() - 1, upper = scale.size() / 2;
    m_activeSources.Play(scale[m_note <= top ? m_note : upper + (m_note - top - 1) % (top - upper + 1)]);
}

} // namespace Velox::Rings
