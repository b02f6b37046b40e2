#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_stream.h"
#include "engine/audio/sound_device.h"
#include "engine/content/resources.h"
#include "engine/files/files.h"
#include "engine/log/guard.h"
#include "engine/threads/workers.h"
#define STB_VORBIS_HEADER_ONLY
#include <stb/stb_vorbis.h>

namespace engine {

DESCRIBE(AudioClip, AssetObject) {}

AudioClip::AudioClip(AudioSamples samples)
    : m_length(float(double(samples.Frames()) / samples.rate)),
      m_samples(std::make_shared<AudioSamples>(std::move(samples)))
{}

static std::shared_ptr<const AudioSamples> UnpackVorbis(ByteView packed)
{
    AudioSamples samples;
    short* values = nullptr;
    int frames = packed.empty() ? 0
                                : stb_vorbis_decode_memory(packed.data(), int(packed.size()), &samples.channels,
                                                           &samples.rate, &values);
    std::unique_ptr<short, decltype(&std::free)> owner(values, &std::free);
    if (frames > 0)
        samples.values.assign(values, values + size_t(frames) * samples.channels);
    else
        samples = {};
    return std::make_shared<AudioSamples>(std::move(samples));
}

void AudioClip::Unpack()
{
    if (m_samples || m_unpacked.valid()) return;
    auto work = std::make_shared<std::packaged_task<std::shared_ptr<const AudioSamples>()>>(
        [packed = std::exchange(m_packed, {})] { return UnpackVorbis(packed ? *packed : Bytes()); });
    m_unpacked = work->get_future();
    Workers::Run("unpacking a sound", [work] { (*work)(); });
}

std::shared_ptr<const AudioSamples> AudioClip::Samples()
{
    Unpack();
    if (!m_samples && !Guard("the unpacking of a sound", [this] { m_samples = m_unpacked.get(); }))
        m_samples = std::make_shared<AudioSamples>(); // there was no memory for it
    return m_samples;
}

std::shared_ptr<const AudioSamples> AudioClip::SamplesWhenReady()
{
    Unpack();
    bool isReady = m_samples || m_unpacked.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    return isReady ? Samples() : nullptr;
}

std::unique_ptr<AudioStream> AudioClip::Stream() const
{
    return IsStreamed() ? std::make_unique<AudioStream>(m_packed) : nullptr;
}

// --- files -----------------------------------------------------------------------------------------------------------

namespace {
struct WaveReader {
    ByteView file;
    std::string& problem;

    uint32_t Number(size_t at, int bytes) const
    {
        uint32_t number = 0;
        for (int i = 0; i < bytes; ++i) number |= uint32_t(uint8_t(file[at + i])) << 8 * i;
        return number;
    }
    bool HasName(size_t at, std::string_view name) const
    {
        return at + 4 <= file.size() && std::memcmp(file.data() + at, name.data(), 4) == 0;
    }
    // As 16 bits; `at` has been checked.
    int16_t Sample(size_t at, int bytes, bool isFloat) const
    {
        if (isFloat) {
            float value;
            uint32_t bits = Number(at, 4);
            std::memcpy(&value, &bits, 4);
            return int16_t(std::lround(std::clamp(value, -1.f, 1.f) * 32767));
        }
        if (bytes == 1) return int16_t((int(Number(at, 1)) - 128) * 256); // the only form without a sign
        return int16_t(Number(at + bytes - 2, 2));
    }

    bool Read(AudioSamples& samples) const
    {
        int form = 0, bits = 0;
        for (size_t at = 12; at + 8 <= file.size();) {
            size_t start = at + 8, size = std::min<size_t>(Number(at + 4, 4), file.size() - start);
            if (HasName(at, "fmt ") && size >= 16) {
                form = int(Number(start, 2));
                samples.channels = int(Number(start + 2, 2));
                samples.rate = int(Number(start + 4, 4));
                bits = int(Number(start + 14, 2));
                if (form == 0xfffe && size >= 26) form = int(Number(start + 24, 2)); // the real one stands further on
            } else if (HasName(at, "data"))
                return ReadData(samples, start, size, form, bits);
            at = start + size + size % 2;
        }
        problem = "has no sound data";
        return false;
    }
    bool ReadData(AudioSamples& samples, size_t start, size_t size, int form, int bits) const
    {
        bool isFloat = form == 3 && bits == 32, isWhole = form == 1 && bits >= 8 && bits <= 32 && bits % 8 == 0;
        if (samples.channels < 1 || samples.channels > 2 || samples.rate < 1000 || samples.rate > 384000 ||
            (!isFloat && !isWhole)) {
            problem = "expects one or two channels of 8 to 32 bits, not packed";
            return false;
        }
        int bytes = bits / 8;
        size_t count = size / bytes / samples.channels * samples.channels;
        samples.values.resize(count);
        for (size_t i = 0; i < count; ++i) samples.values[i] = Sample(start + i * bytes, bytes, isFloat);
        return true;
    }
};

// What an Ogg Vorbis file tells at its begin and in its last page. Opening it for that alone takes a millisecond.
struct VorbisFacts {
    int channels = 0;
    float length = 0; // seconds

    static std::optional<VorbisFacts> Read(ByteView file)
    {
        auto text = AsText(file);
        size_t head = 27 + (file.size() > 26 ? file[26] : 0), last = text.rfind("OggS");
        if (!text.starts_with("OggS") || text.size() < head + 16 || text.substr(head, 7) != "\x01vorbis" ||
            text.size() < last + 14)
            return std::nullopt;
        uint32_t rate;
        uint64_t frames;
        std::memcpy(&rate, &file[head + 12], sizeof rate);
        std::memcpy(&frames, &file[last + 6], sizeof frames);
        if (!rate || !file[head + 11]) return std::nullopt;
        return VorbisFacts{file[head + 11], float(frames) / float(rate)};
    }
};

Asset<AssetObject> LoadSound(const std::filesystem::path& file, std::vector<std::string>& problems)
{
    auto bytes = Files::ReadBytes(file);
    std::string problem = "can't be read";
    auto clip = bytes ? AudioClip::Decode(std::move(*bytes), &problem) : nullptr;
    if (!clip)
        problems.push_back(file.string() + ": " + problem);
    else if (SoundDevice::IsOpen() && !clip->IsStreamed())
        clip->SamplesWhenReady(); // begins now, not when it is to sound
    return clip;
}
const ResourceKind s_kinds[] = {
    {".wav", &TypeOf<AudioClip>, &LoadSound},
    {".ogg", &TypeOf<AudioClip>, &LoadSound},
};
} // namespace

Asset<AudioClip> AudioClip::Decode(Bytes file, std::string* reason)
{
    std::string problem;
    WaveReader wave{file, problem};
    if (wave.HasName(0, "RIFF") && wave.HasName(8, "WAVE")) {
        AudioSamples samples;
        if (wave.Read(samples)) return Asset<AudioClip>::Make(std::move(samples));
    } else if (auto facts = VorbisFacts::Read(file)) {
        auto clip = Asset<AudioClip>::Make();
        clip->m_length = facts->length;
        if (facts->channels <= 2) {
            clip->m_packed = std::make_shared<const Bytes>(std::move(file));
            return clip;
        }
        problem = "has more than two channels";
    } else
        problem = "is neither a WAV nor an Ogg Vorbis file";
    if (reason) *reason = problem;
    return nullptr;
}

} // namespace engine
