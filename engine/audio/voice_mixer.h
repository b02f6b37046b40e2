// VoiceMixer: adds up what sounds at this moment. It renders when it is asked to, so the caller's clock rules: a sound
// device on its own thread, or a test.
#pragma once
#include "engine/audio/audio_stream.h"
#include <atomic>
#include <mutex>

namespace engine {

// One sound under way. The game writes, the mixer reads; changes are heard within a few thousandths of a second.
struct Voice {
    std::shared_ptr<const AudioSamples> samples;
    std::unique_ptr<AudioStream> stream; // in their place
    std::atomic<float> volume = 1, pitch = 1;
    std::atomic<bool> loop = false, paused = false, stopped = false;
    std::atomic<bool> stepsBack = false; // while the others are loud: music

private:
    friend class VoiceMixer;
    double m_at = 0;    // in frames of the samples, or of what the stream holds
    float m_heard = -1; // the volume at the end of the last piece; below 0: nothing yet
};

class VoiceMixer {
public:
    explicit VoiceMixer(int rate = 48000) : m_rate(rate) {}
    void Add(std::shared_ptr<Voice> voice);
    void Render(std::span<float> stereo); // left and right in turn, -1 to 1
    size_t Count();
    std::atomic<bool> paused = false; // all voices; they go on from there

private:
    bool Mix(Voice& voice, std::span<float> stereo); // false: has ended
    void MakeRoom(std::span<const float> others);

    int m_rate;
    float m_room = 1; // share of their volume that is left to those who step back
    std::mutex m_lock;
    std::vector<std::shared_ptr<Voice>> m_voices;
};

} // namespace engine
