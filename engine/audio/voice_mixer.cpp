#include "engine/audio/voice_mixer.h"

namespace engine {

// Many sounds at once add up to more than the device can play. Cut off they would crackle; the last bit of the way to
// the limit is bent instead.
static float Limit(float value)
{
    constexpr float kStraight = 0.9f, kRest = 1 - kStraight;
    float size = std::abs(value);
    return size <= kStraight ? value : std::copysign(kStraight + kRest * std::tanh((size - kStraight) / kRest), value);
}

void VoiceMixer::Add(std::shared_ptr<Voice> voice)
{
    std::lock_guard lock(m_lock);
    m_voices.push_back(std::move(voice));
}

size_t VoiceMixer::Count()
{
    std::lock_guard lock(m_lock);
    return m_voices.size();
}

void VoiceMixer::Render(std::span<float> stereo)
{
    std::ranges::fill(stereo, 0.f);
    std::lock_guard lock(m_lock);
    auto mixThose = [&](bool stepBack) {
        std::erase_if(m_voices, [&](auto& voice) { return voice->stepsBack == stepBack && !Mix(*voice, stereo); });
    };
    mixThose(false);
    MakeRoom(stereo);
    mixThose(true);
    for (float& value : stereo) value = Limit(value);
}

// Gone at once, back in a breath: nobody notices that the music does so, only that each blow is heard.
void VoiceMixer::MakeRoom(std::span<const float> others)
{
    constexpr float kSoft = 0.04f, kLoud = 0.2f, kLeast = 0.55f, kSecondsBack = 0.6f;
    float power = 0;
    for (float value : others) power += value * value;
    float loud = others.empty() ? 0 : std::sqrt(power / float(others.size()));
    float wanted = 1 - (1 - kLeast) * std::clamp((loud - kSoft) / (kLoud - kSoft), 0.f, 1.f);
    float back = (1 - kLeast) * float(others.size() / 2) / (float(m_rate) * kSecondsBack);
    m_room = std::min(wanted, m_room + back);
}

// The volume glides from piece to piece, down to nothing when the voice pauses or stops: a jump would click.
bool VoiceMixer::Mix(Voice& voice, std::span<float> stereo)
{
    const bool stopped = voice.stopped, isSilent = stopped || voice.paused || paused;
    const float target = isSilent ? 0 : voice.volume * (voice.stepsBack ? m_room : 1);
    if (isSilent && voice.m_heard <= 0) return !stopped;
    if (voice.m_heard < 0) voice.m_heard = target;
    const AudioSamples& samples = voice.stream ? voice.stream->Samples() : *voice.samples;
    const int channels = samples.channels, frames = int(stereo.size() / 2);
    const double step = std::max(0.f, voice.pitch.load()) * double(samples.rate) / m_rate;
    bool loops = voice.loop;
    if (voice.stream) {
        size_t heard = size_t(voice.m_at);
        voice.stream->ReadOn(heard, size_t(step * frames) + 3, loops); // the last one is heard between two
        voice.m_at -= double(heard);
        loops = false; // it has done so by itself
    }
    const double count = double(samples.Frames());
    if (count == 0) return false;
    const float change = (target - voice.m_heard) / float(frames);
    float volume = voice.m_heard / 32768, add = change / 32768;
    for (int i = 0; i < frames; ++i, volume += add, voice.m_at += step) {
        if (voice.m_at >= count) {
            if (!loops) return false;
            voice.m_at = std::fmod(voice.m_at, count);
        }
        size_t at = size_t(voice.m_at), next = at + 1 < size_t(count) ? at + 1 : loops ? 0 : at;
        float share = float(voice.m_at - double(at));
        const int16_t *a = &samples.values[at * channels], *b = &samples.values[next * channels];
        for (int side = 0; side < 2; ++side) {
            int channel = side % channels;
            stereo[2 * i + side] += (float(a[channel]) + float(b[channel] - a[channel]) * share) * volume;
        }
    }
    voice.m_heard = target;
    return true;
}

} // namespace engine
