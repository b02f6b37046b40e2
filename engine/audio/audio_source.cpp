/*
 * Keeps a list of the sounds a source is playing and counts their time by the frame clock, so that
 * they end on time even with no output to hear them. Starting a sound adds it to the list and
 * tries to give it a voice, which the source shares with the mixer. Once a frame each enabled
 * source tries again for sounds without a voice, passes on its settings and drops what has run
 * out.
 */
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
    MEMBERS(clip, volume, pitch, loop, stepsBack, output, Play, Pause, Stop)
    READONLY(isPlaying, IsPlaying)
}

static Session<LiveList<AudioSource>> s_sources;

void AudioSource::OnEnable()
{
    m_sounds.reserve(2); // and not when the first one is heard
    s_sources->Add(*this);
}
void AudioSource::OnDisable()
{
    s_sources->Remove(*this);
    Stop();
}

void AudioSource::Play()
{
    // After a pause the sounds go on where they were, unless one that isn't a one-shot has a clip
    // that is no longer the source's; then it is ended and the new clip starts.
    if (std::exchange(m_isPaused, false)) {
        for (auto& sound : m_sounds) Tune(sound);
        auto isAnother = [this](auto& sound) { return !sound.isOneShot && sound.clip != clip; };
        if (!m_sounds.empty() && std::ranges::none_of(m_sounds, isAnother)) return;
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
    MakeHeard(m_sounds.emplace_back(Sound{std::move(started), loudness, isOneShot, Time::Frame()}));
}

// A sound that is still being unpacked is heard as soon as it can be.
void AudioSource::MakeHeard(Sound& sound) const
{
    auto* output = SoundOutput();
    if (!output || sound.voice) return;
    auto voice = std::make_shared<Voice>();
    voice->stream = sound.clip->Stream();
    if (!voice->stream) voice->samples = sound.clip->SamplesWhenReady();
    if (!voice->stream && !voice->samples) return;
    sound.voice = std::move(voice);
    // Set before the mixer gets the voice, since its thread may render at once and would begin at
    // the default volume of 1.
    Tune(sound);
    output->Add(sound.voice);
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
    // Decibels to a factor: -20 gives 10^-1 = 0.1, and -80 or less gives exactly 0.
    float gain = decibels <= Mixer::kSilence ? 0 : std::pow(10.f, decibels / 20);
    sound.voice->volume = Clamp01(volume) * sound.volume * gain;
    sound.voice->pitch = pitch;
    sound.voice->loop = loop && !sound.isOneShot;
    sound.voice->paused = m_isPaused;
    sound.voice->stepsBack = stepsBack;
}
void AudioSource::End(Sound& sound)
{
    if (sound.voice) sound.voice->stopped = true;
}

void AudioSource::Advance(double seconds)
{
    if (m_isPaused) return;
    constexpr double kTolerance = 1e-6; // 60 frames of 1/60 s are a second
    std::erase_if(m_sounds, [&](auto& sound) {
        MakeHeard(sound);
        Tune(sound);
        if (sound.startFrame != Time::Frame()) sound.time += seconds * std::max(0.f, pitch);
        double length = sound.clip->Length();
        if (sound.time < length - kTolerance) return false;
        // A loop keeps the overshoot: 2.01 s into a 2 s clip becomes 0.01 s. A length of 0 is kept
        // from fmod, which would give NaN.
        if (loop && !sound.isOneShot && length > 0) sound.time = std::fmod(sound.time, length);
        return !loop || sound.isOneShot; // the voice plays to its own end
    });
}

static const FramePart s_sourcesPart(Phase::Animation, "sounds", [] {
    s_sources->ForEach("sounds", [](AudioSource& source) { source.Advance(Time::UnscaledDelta()); });
});

} // namespace engine
