#include "game/core/crc32.h"
#include "engine/base/text.h"
#include <array>

namespace Ostrel {

static constexpr auto s_table = [] {
    std::array<uint32_t, QXCRC32::TableSize> table{};
    for (uint32_t i = 0; i < QXCRC32::TableSize; ++i) {
        uint32_t c = i;
        for (int bit = 0; bit < 8; ++bit) c = c & 1 ? c >> 1 ^ QXCRC32::Polynomial : c >> 1;
        table[i] = c;
    }
    return table;
}();

static uint32_t Step(uint32_t hash, uint32_t unit) { return s_table[(hash ^ unit) & 0xFF] ^ hash >> 8; }

uint32_t QXCRC32::Generate(std::string_view text, Case mapping)
{
    if (text.empty()) return 0;
    uint32_t hash = CRCSeed;
    for (char32_t c : engine::Characters(text)) {
        if (mapping == Case::Upper) c = engine::ToUpper(c);
        if (mapping == Case::Lower) c = engine::ToLower(c);
        if (c >= 0x10000) hash = Step(hash, 0xD800 + ((c - 0x10000) >> 10));
        hash = Step(hash, c < 0x10000 ? c : 0xDC00 + (c & 0x3FF));
    }
    return hash;
}

uint32_t QXCRC32::Generate(engine::ByteView bytes)
{
    if (bytes.empty()) return 0;
    uint32_t hash = CRCSeed;
    for (uint8_t byte : bytes) hash = Step(hash, byte);
    return hash;
}

} // namespace Ostrel
