// QXCRC32: turns a name into a 32-bit identifier.
//
// Identifiers are stored in content, in saved files and in enumerations, so the result never changes: the common CRC-32
// without its last inversion, over the low byte of each UTF-16 code unit of the upper-cased text. No text gives 0.
#pragma once
#include "engine/base/bytes.h"
#include <array>
#include <string_view>

namespace Ostrel {

class QXCRC32 {
public:
    enum class Case { Upper = 0, Lower = 1, AsIs = 2 };

    static constexpr uint32_t Polynomial = 0xEDB88320;
    static constexpr uint32_t CRCSeed = 0xFFFFFFFF;
    static constexpr uint32_t TableSize = 256;

    static constexpr uint32_t Generate(std::string_view text, Case mapping = Case::Upper);
    static constexpr uint32_t Generate(engine::ByteView bytes);
    // The same bits as a signed number, as the identifier enumerations hold them.
    static constexpr int32_t GenerateInt(std::string_view text, Case mapping = Case::Upper)
    {
        return int32_t(Generate(text, mapping));
    }

private:
    static constexpr uint32_t Add(uint32_t hash, uint32_t unit);
    static uint32_t GenerateUnicode(std::string_view text, Case mapping); // text with other than ASCII characters
};

namespace detail {
inline constexpr std::array<uint32_t, QXCRC32::TableSize> kCrcTable = [] {
    std::array<uint32_t, QXCRC32::TableSize> table{};
    for (uint32_t i = 0; i < table.size(); ++i) {
        uint32_t c = i;
        for (int bit = 0; bit < 8; ++bit) c = c & 1 ? (c >> 1) ^ QXCRC32::Polynomial : c >> 1;
        table[i] = c;
    }
    return table;
}();
} // namespace detail

constexpr uint32_t QXCRC32::Add(uint32_t hash, uint32_t unit)
{
    return detail::kCrcTable[(hash ^ unit) & 0xFF] ^ (hash >> 8);
}

constexpr uint32_t QXCRC32::Generate(engine::ByteView bytes)
{
    if (bytes.empty()) return 0;
    uint32_t hash = CRCSeed;
    for (uint8_t byte : bytes) hash = Add(hash, byte);
    return hash;
}

constexpr uint32_t QXCRC32::Generate(std::string_view text, Case mapping)
{
    if (text.empty()) return 0;
    uint32_t hash = CRCSeed;
    for (char c : text) {
        if (c & 0x80) return GenerateUnicode(text, mapping);
        if (mapping == Case::Upper && c >= 'a' && c <= 'z') c -= 'a' - 'A';
        if (mapping == Case::Lower && c >= 'A' && c <= 'Z') c += 'a' - 'A';
        hash = Add(hash, uint8_t(c));
    }
    return hash;
}

} // namespace Ostrel
