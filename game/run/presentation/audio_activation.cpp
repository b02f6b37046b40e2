#include "game/run/presentation/audio_activation.h"
#include "engine/app/session.h"
#include "engine/maths/random_generator.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/pause_system.h"
#include "game/run/presentation/pooled_sounds.h"

namespace Krell {

// Its own chance, so that a sound more or less changes nothing else in a run.
static Session<RandomGenerator> s_random;

DESCRIBE(AudioActivation, Component)
{
    MEMBERS(m_triggerObject, m_stopOnDeactivate, m_reactToPause, m_randomisePitch, m_semitoneOffsetRange, m_clipChoice,
            m_clipsToChooseFrom, PlayingAudio)
    PRIVATE_MEMBERS(Event_EndRunning)
}

void AudioActivation::OnCreate()
{
    m_audioSource = Get<AudioSource>();
    QXEventDispatch::RegisterInterest("EndRunning", this);
}

void AudioActivation::OnFrame()
{
    if (!m_audioSource) return;
    FollowPause();
    if (!m_triggerObject) return;
    if (m_triggerObject->IsActive()) {
        if (!m_audioPlaying.value_or(m_audioSource->IsPlaying())) Play();
    } else if (m_audioPlaying.value_or(m_audioSource->IsPlaying())) {
        m_audioPlaying = false;
        if (m_audioSource->loop || m_stopOnDeactivate) m_audioSource->Stop();
    }
}

void AudioActivation::FollowPause()
{
    auto pause = PauseSystem::Instance();
    if (m_reactToPause && pause && pause->IsPaused()) {
        if (!m_audioSource->IsPlaying()) return;
        m_audioSource->Pause();
        m_audioPaused = true;
    } else if (std::exchange(m_audioPaused, false))
        m_audioSource->Play();
}

void AudioActivation::Play()
{
    m_audioSource->volume = EffectVolume();
    if (m_randomisePitch)
        m_audioSource->pitch =
            std::pow(BaseSemitoneValue, s_random->Float(m_semitoneOffsetRange.Min, m_semitoneOffsetRange.Max));
    ChooseClip();
    m_audioSource->Play();
    Send(Owner(), "PlayingAudio");
    m_audioPlaying = true;
}

void AudioActivation::ChooseClip()
{
    int count = int(m_clipsToChooseFrom.size());
    if (m_clipChoice == ClipChoice::UseAudioSource || !count) return;
    m_clipIndex = m_clipChoice == ClipChoice::Random ? s_random->Int(0, count) : (m_clipIndex + 1) % count;
    if (auto& clip = m_clipsToChooseFrom[m_clipIndex]) m_audioSource->clip = clip;
}

void AudioActivation::Event_EndRunning(const Value&, const Value&)
{
    if (!m_reactToPause || !m_audioPaused) return;
    m_audioSource->Stop();
    m_audioPaused = false;
    m_audioPlaying = false;
}

} // namespace Krell
