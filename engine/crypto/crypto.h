// Ciphers, digests and compression. Whole buffers in, whole buffers out, no state: usable on every thread. Input that
// is damaged, or a key of the wrong length, gives none.
//
// Keys come from the settings. Never write them, or what they protect, to the log.
#pragma once
#include "engine/base/bytes.h"
#include <optional>
#include <string>

namespace engine {

// AES with a key of 16 bytes. ECB pads as PKCS #7 has it: the result is always longer than the input.
std::optional<Bytes> EncipherEcb(ByteView key, ByteView data);
std::optional<Bytes> DecipherEcb(ByteView key, ByteView data);
// CBC with a start vector of 16 bytes. Zeros fill the last block; deciphering keeps them, as nothing tells how many
// there were.
std::optional<Bytes> EncipherCbcZeros(ByteView key, ByteView vector, ByteView data);
std::optional<Bytes> DecipherCbcZeros(ByteView key, ByteView vector, ByteView data);

std::string Md5(ByteView data); // 32 hexadecimal digits, lower case; for peers and file names, not for safety

// The standard alphabet with padding and without line breaks.
std::string ToBase64(ByteView data);
std::optional<Bytes> FromBase64(std::string_view text);

Bytes Gzip(ByteView data);
// None when the data is damaged, cut off, or would unpack to more than the limit.
std::optional<Bytes> Gunzip(ByteView data, size_t limit);

} // namespace engine
