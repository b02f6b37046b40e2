#include "game/newsletter/network_buffer.h"
#include <stdexcept>

namespace Ostrel {

void NetworkBuffer::skip(size_t length)
{
    if (length > Remaining()) throw std::out_of_range("The message ends here");
    m_offset += length;
}

int32_t NetworkBuffer::readVarInt32()
{
    uint32_t value = 0;
    for (unsigned shift = 0;; shift += 7) {
        skip(1);
        uint8_t byte = m_window[m_offset - 1];
        value |= uint32_t(byte & 0x7F) << (shift % 32);
        if (byte < 0x80) return int32_t(value);
    }
}

void NetworkBuffer::writeVarInt32(int32_t value)
{
    auto rest = uint32_t(value);
    for (; rest >= 0x80; rest >>= 7) {
        skip(1);
        m_window[m_offset - 1] = uint8_t(rest | 0x80);
    }
    skip(1);
    m_window[m_offset - 1] = uint8_t(rest);
}

void NetworkBuffer::writeBytes(ByteView source)
{
    skip(source.size());
    std::ranges::copy(source, m_window.begin() + ptrdiff_t(m_offset - source.size()));
}

void NetworkBuffer::writeString(const Text& text)
{
    writeVarInt32(text ? int32_t(text->size() + 1) : 0);
    if (text) writeBytes(AsBytes(*text));
}
void NetworkBuffer::writeStringArray(const std::vector<Text>& texts)
{
    writeVarInt32(int32_t(texts.size()));
    for (auto& text : texts) writeString(text);
}

size_t NetworkBuffer::varInt32Length(int32_t value)
{
    size_t length = 1;
    for (auto rest = uint32_t(value); rest >= 0x80; rest >>= 7) ++length;
    return length;
}
size_t NetworkBuffer::stringLength(const Text& text)
{
    return text ? text->size() + varInt32Length(int32_t(text->size() + 1)) : 1;
}

} // namespace Ostrel
