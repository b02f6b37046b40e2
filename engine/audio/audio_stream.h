// AudioStream: a long packed sound, unpacked while it plays: a song would take 10 MB at once. Nobody reads ahead; a
// piece for the sound card costs a small part of the time that it lasts.
#pragma once
#include "engine/audio/audio_clip.h"

struct stb_vorbis;

namespace engine {

class AudioStream {
public:
    explicit AudioStream(std::shared_ptr<const Bytes> packed);
    // Forgets the frames that were heard, and reads on until it holds so many, from the start again if it loops. It
    // holds fewer at the end, and of a damaged file.
    void ReadOn(size_t heard, size_t frames, bool loops);
    const AudioSamples& Samples() const { return m_samples; }

private:
    std::shared_ptr<const Bytes> m_packed;
    std::unique_ptr<stb_vorbis, void (*)(stb_vorbis*)> m_reader; // none: the file is damaged
    AudioSamples m_samples;
};

} // namespace engine
