#include "engine/crypto/crypto.h"
#include <stdexcept>
#include <zlib.h>

namespace engine {

namespace {
constexpr int kGzipWindow = 15 + 16; // the largest window, with the gzip header and check sum
}

Bytes Gzip(ByteView data)
{
    z_stream stream{};
    // Whoever packs waits for it: a tenth more bytes are cheaper than twice the time.
    if (deflateInit2(&stream, Z_BEST_SPEED, Z_DEFLATED, kGzipWindow, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("There is no memory left for compressing.");
    Bytes packed(deflateBound(&stream, data.size()));
    stream.next_in = const_cast<Bytef*>(data.data());
    stream.avail_in = uInt(data.size());
    stream.next_out = packed.data();
    stream.avail_out = uInt(packed.size());
    deflate(&stream, Z_FINISH); // there is room for all of it, so one call does it
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::optional<Bytes> Gunzip(ByteView data, size_t limit)
{
    z_stream stream{};
    if (inflateInit2(&stream, kGzipWindow) != Z_OK) return {};
    stream.next_in = const_cast<Bytef*>(data.data());
    stream.avail_in = uInt(data.size());
    Bytes unpacked;
    int result = Z_OK;
    // A stream may hold several packed pieces, one after the other.
    while (result == Z_OK || (result == Z_STREAM_END && stream.avail_in > 0 && inflateReset(&stream) == Z_OK)) {
        uint8_t block[16 * 1024];
        stream.next_out = block;
        stream.avail_out = sizeof block;
        result = inflate(&stream, Z_NO_FLUSH);
        size_t count = sizeof block - stream.avail_out;
        if (count > limit - unpacked.size())
            result = Z_MEM_ERROR;
        else
            unpacked.insert(unpacked.end(), block, block + count);
    }
    inflateEnd(&stream);
    if (result != Z_STREAM_END) return {};
    return unpacked;
}

} // namespace engine
