/*
 * Hashes text with non-ASCII characters, starting again from the seed rather than continuing the
 * ASCII loop's partial hash.
 */
#include "game/core/crc32.h"
#include "engine/base/text.h"

namespace Ostrel {

uint32_t QXCRC32::GenerateUnicode(std::string_view text, Case mapping)
{
    uint32_t hash = CRCSeed;
    for (char32_t c : engine::Characters(text)) {
        if (mapping == Case::Upper) c = engine::ToUpper(c);
        if (mapping == Case::Lower) c = engine::ToLower(c);
        // Characters beyond 0xFFFF count as two UTF-16 units: 0x1F600 adds 0xD83D, then 0xDE00.
        if (c >= 0x10000) hash = Add(hash, 0xD800 + ((c - 0x10000) >> 10));
        hash = Add(hash, c < 0x10000 ? c : 0xDC00 + (c & 0x3FF));
    }
    return hash;
}

} // namespace Ostrel
