/*
 * Decodes an Ogg Vorbis file from memory into a short buffer that moves along with playback: heard
 * frames leave at the front, new ones join at the end.
 */
#include "engine/audio/audio_stream.h"
#define STB_VORBIS_HEADER_ONLY
#include <stb/stb_vorbis.h>

namespace engine {

AudioStream::AudioStream(std::shared_ptr<const Bytes> packed)
    : m_packed(std::move(packed)),
      m_reader(stb_vorbis_open_memory(m_packed->data(), int(m_packed->size()), nullptr, nullptr), &stb_vorbis_close)
{
    if (!m_reader) return;
    auto info = stb_vorbis_get_info(m_reader.get());
    m_samples.rate = int(info.sample_rate);
    m_samples.channels = info.channels;
    m_samples.values.reserve(size_t(4096) * info.channels); // and not in the sound card's thread
}

void AudioStream::ReadOn(size_t heard, size_t frames, bool loops)
{
    auto& values = m_samples.values;
    const size_t channels = m_samples.channels, wanted = frames * channels;
    values.erase(values.begin(), values.begin() + ptrdiff_t(std::min(heard * channels, values.size())));
    for (bool hasReturned = false; m_reader && values.size() < wanted;) {
        size_t held = values.size();
        values.resize(wanted);
        int read = stb_vorbis_get_samples_short_interleaved(m_reader.get(), int(channels), &values[held],
                                                            int(wanted - held));
        // The decoder counts frames, not values: 500 read in stereo keep 1000 values, and the
        // unused rest is cut off.
        values.resize(held + size_t(read) * channels);
        if (read == 0 && (!loops || hasReturned)) return; // a damaged file has nothing behind its start, either
        // An empty read goes back to the start once; a second in a row ends the loop instead of
        // turning for ever.
        hasReturned = read == 0;
        if (hasReturned) stb_vorbis_seek_start(m_reader.get());
    }
}

} // namespace engine
