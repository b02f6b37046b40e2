#include "game/core/qxcrc32.h"

namespace Ostrel {

namespace {

// The next character of UTF-8 text. A byte that begins none stands for U+FFFD and is skipped alone.
char32_t NextCharacter(std::string_view text, size_t& at)
{
    uint8_t first = text[at++];
    if (first < 0x80) return first;
    int more = first >= 0xF0 && first < 0xF8 ? 3 : first >= 0xE0 ? 2 : 1;
    if (first < 0xC2 || first >= 0xF5 || at + more > text.size()) return 0xFFFD;
    char32_t character = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        if ((text[at + i] & 0xC0) != 0x80) return 0xFFFD;
        character = character << 6 | (text[at + i] & 0x3F);
    }
    at += more;
    return character;
}

// Letters of the Latin, Greek and Cyrillic alphabets that have one capital each, the same on every device.
char32_t MapCase(char32_t c, bool upper)
{
    struct Range {
        char32_t firstSmall, lastSmall, capitalBelow;
    };
    static constexpr Range ranges[] = {{'a', 'z', 0x20},     {0xE0, 0xF6, 0x20},   {0xF8, 0xFE, 0x20},
                                       {0x3B1, 0x3C1, 0x20}, {0x3C3, 0x3CB, 0x20}, {0x430, 0x44F, 0x20},
                                       {0x450, 0x45F, 0x50}};
    for (auto& range : ranges) {
        char32_t offset = upper ? 0 : range.capitalBelow;
        if (c + offset >= range.firstSmall && c + offset <= range.lastSmall)
            return upper ? c - range.capitalBelow : c + range.capitalBelow;
    }
    // Capital and small letter side by side: the capital is even, in two stretches odd.
    bool oddCapital = (c >= 0x139 && c <= 0x148) || (c >= 0x179 && c <= 0x17E);
    bool evenCapital = (c >= 0x100 && c <= 0x137 && c != 0x130 && c != 0x131) || (c >= 0x14A && c <= 0x177) ||
                       (c >= 0x460 && c <= 0x481) || (c >= 0x48A && c <= 0x4BF);
    if (!oddCapital && !evenCapital) return c == 0xFF && upper ? 0x178 : c == 0x178 && !upper ? 0xFF : c;
    bool isCapital = (c & 1) == (oddCapital ? 1u : 0u);
    return upper == isCapital ? c : upper ? c - 1 : c + 1;
}

} // namespace

uint32_t QXCRC32::GenerateUnicode(std::string_view text, Case mapping)
{
    uint32_t hash = CRCSeed;
    for (size_t at = 0; at < text.size();) {
        char32_t c = NextCharacter(text, at);
        if (mapping == Case::Upper || mapping == Case::Lower) c = MapCase(c, mapping == Case::Upper);
        if (c >= 0x10000) {
            hash = Add(hash, 0xD800 + ((c - 0x10000) >> 10));
            c = 0xDC00 + (c & 0x3FF);
        }
        hash = Add(hash, c);
    }
    return hash;
}

} // namespace Ostrel
