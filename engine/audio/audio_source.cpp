#include "engine/audio/audio_source.h"
#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "engine/app/time.h"
#include "engine/audio/mixer.h"
#include "engine/audio/sound_output.h"
#include "engine/objects/live_list.h"

namespace engine {

DESCRIBE(AudioSource, Component)
{
    MEMBERS(clip, volume, pitch, loop, output, Play, Pause, Stop)
    OVERLOAD(PlayOneShot, void(Asset<AudioClip>, float))
    READONLY(isPlaying, IsPlaying)
}

static Session<LiveList<AudioSource>> s_sources;

void AudioSource::OnEnable() { s_sources->Add(*this); }
void AudioSource::OnDisable()
{
    s_sources->Remove(*this);
    Stop();
}

void AudioSource::Play()
{
    if (std::exchange(m_isPaused, false)) {
        for (auto& sound : m_sounds) Tune(sound);
        if (!m_sounds.empty()) return;
    }
    std::erase_if(m_sounds, [this](auto& sound) {
        if (!sound.isOneShot) End(sound);
        return !sound.isOneShot;
    });
    Start(clip, 1, false);
}
void AudioSource::PlayOneShot(Asset<AudioClip> once, float loudness) { Start(std::move(once), loudness, true); }

void AudioSource::Start(Asset<AudioClip> started, float loudness, bool isOneShot)
{
    if (!started || !IsActiveAndEnabled()) return;
    auto& sound = m_sounds.emplace_back(
        Sound{std::move(started), loudness, loop && !isOneShot, isOneShot, Time::Frame()});
    if (auto* output = SoundOutput()) {
        sound.voice = std::make_shared<Voice>();
        sound.voice->samples = sound.clip->Samples();
        sound.voice->loop = sound.loop;
        Tune(sound);
        output->Add(sound.voice);
    }
}

void AudioSource::Pause()
{
    m_isPaused = !m_sounds.empty();
    for (auto& sound : m_sounds) Tune(sound);
}
void AudioSource::Stop()
{
    for (auto& sound : m_sounds) End(sound);
    m_sounds.clear();
    m_isPaused = false;
}
bool AudioSource::IsPlaying() const { return !m_isPaused && !m_sounds.empty(); }

void AudioSource::Tune(Sound& sound) const
{
    if (!sound.voice) return;
    float decibels = output.empty() ? 0 : Mixer::Get(output);
    float gain = decibels <= Mixer::kSilence ? 0 : std::pow(10.f, decibels / 20);
    sound.voice->volume = Clamp01(volume) * sound.volume * gain;
    sound.voice->pitch = pitch;
    sound.voice->paused = m_isPaused;
}
void AudioSource::End(Sound& sound)
{
    if (sound.voice) sound.voice->stopped = true;
}

void AudioSource::Advance(double seconds)
{
    if (m_isPaused) return;
    std::erase_if(m_sounds, [&](auto& sound) {
        Tune(sound);
        if (sound.startFrame != Time::Frame()) sound.time += seconds * std::max(0.f, pitch);
        constexpr double kTolerance = 1e-6; // 60 frames of 1/60 s are a second
        return !sound.loop && sound.time >= sound.clip->Length() - kTolerance; // the voice plays to its own end
    });
}

static const FramePart s_part(Phase::Animation, "sounds", [] {
    s_sources->ForEach("sounds", [](AudioSource& source) { source.Advance(Time::UnscaledDelta()); });
});

} // namespace engine
