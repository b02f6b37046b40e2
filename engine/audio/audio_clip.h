// AudioClip: a sound, loaded from .wav or .ogg under content/resources, or made by code. How long it lasts is always
// known; the samples are unpacked when somebody is there to hear them, those of music only piece by piece.
#pragma once
#include "engine/base/bytes.h"
#include "engine/reflect/declare.h"
#include <future>

namespace engine {

struct AudioSamples {
    int rate = 44100, channels = 1; // one or two
    std::vector<int16_t> values;    // of two channels in turn
    size_t Frames() const { return values.size() / channels; }
};

class AudioStream;

class AudioClip final : public AssetObject {
    TYPE(AudioClip)
public:
    AudioClip() = default;
    explicit AudioClip(AudioSamples samples);
    // None when the bytes are neither a WAV file with one or two channels nor an Ogg Vorbis one.
    static Asset<AudioClip> Decode(Bytes file, std::string* reason = nullptr);

    float Length() const { return m_length; }      // seconds
    std::shared_ptr<const AudioSamples> Samples(); // waits until they are unpacked
    // None until then. Asking begins it.
    std::shared_ptr<const AudioSamples> SamplesWhenReady();
    // Long and packed, and nobody has asked for its samples: what sounds then is a stream.
    bool IsStreamed() const { return m_packed && m_length > 10; }
    std::unique_ptr<AudioStream> Stream() const; // none if it isn't

private:
    void Unpack();
    float m_length = 0;
    std::shared_ptr<const Bytes> m_packed; // an Ogg Vorbis file
    std::shared_ptr<const AudioSamples> m_samples;
    std::future<std::shared_ptr<const AudioSamples>> m_unpacked; // by a worker
};

} // namespace engine
