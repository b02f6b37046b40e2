// NetworkBuffer: reads and writes the newsletter service's messages within a window of bytes. What would pass its end
// throws std::out_of_range and touches nothing beyond it.
//
// A message is a row of fields, each a number followed by its value; it ends with its bytes. Whole numbers take seven
// bits a byte, the lowest first. A text is its length + 1 and its UTF-8; 0 stands for none.
#pragma once
#include "engine/base/bytes.h"
#include "game/namespaces.h"

namespace Ostrel {

class NetworkBuffer {
public:
    using Text = std::optional<std::string>;

    explicit NetworkBuffer(std::span<uint8_t> window) : m_window(window) {}

    size_t Remaining() const { return m_window.size() - m_offset; }
    void skip(size_t length);

    int32_t readVarInt32(); // however many bytes it has: bits beyond the 32nd are lost
    int32_t readInt32() { return readVarInt32(); }
    void writeVarInt32(int32_t value);
    void writeInt32(int32_t value) { writeVarInt32(value); }
    void writeBytes(ByteView source);
    void writeString(const Text& text);
    void writeStringArray(const std::vector<Text>& texts);

    static size_t varInt32Length(int32_t value); // 1 to 5; 5 for all below 0
    static size_t stringLength(const Text& text);

private:
    std::span<uint8_t> m_window;
    size_t m_offset = 0;
};

class EncodableMessage {
public:
    virtual Bytes encode() const = 0;

protected:
    ~EncodableMessage() = default;
};
class DecodableMessage {
public:
    virtual void decodeInto(NetworkBuffer buffer) = 0; // throws what the buffer throws, or std::invalid_argument

protected:
    ~DecodableMessage() = default;
};

} // namespace Ostrel
