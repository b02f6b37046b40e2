#include "engine/app/guid.h"
#include "engine/app/random.h"

namespace engine {

static bool IsDash(size_t place) { return place == 8 || place == 13 || place == 18 || place == 23; }

Guid Guid::New()
{
    Guid guid;
    for (size_t half = 0; half < 16; half += 8) {
        uint64_t bits = Random::Source().Next();
        for (size_t i = 0; i < 8; ++i) guid.bytes[half + i] = uint8_t(bits >> (i * 8));
    }
    guid.bytes[6] = (guid.bytes[6] & 0x0f) | 0x40; // the marks of a random one
    guid.bytes[8] = (guid.bytes[8] & 0x3f) | 0x80;
    return guid;
}

std::optional<Guid> Guid::Parse(std::string_view text)
{
    if (text.size() != 36) return std::nullopt;
    Guid guid;
    size_t digits = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        if (IsDash(i)) {
            if (c != '-') return std::nullopt;
            continue;
        }
        int value = c >= '0' && c <= '9'   ? c - '0'
                    : c >= 'a' && c <= 'f' ? c - 'a' + 10
                    : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                           : -1;
        if (value < 0) return std::nullopt;
        uint8_t& byte = guid.bytes[digits++ / 2];
        byte = uint8_t(byte << 4 | value);
    }
    return guid;
}

std::string Guid::ToText() const
{
    std::string text;
    for (uint8_t byte : bytes) {
        if (IsDash(text.size())) text += '-';
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

int32_t Guid::Hash() const
{
    uint32_t hash = 0;
    for (size_t i = 0; i < 16; i += 4)
        hash ^= uint32_t(bytes[i]) << 24 | uint32_t(bytes[i + 1]) << 16 | uint32_t(bytes[i + 2]) << 8 | bytes[i + 3];
    return int32_t(hash);
}

} // namespace engine
