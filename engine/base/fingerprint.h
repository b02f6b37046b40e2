// Fingerprint: a checksum of all that something was made from, to see whether it has to be made anew.
#pragma once
#include <cstdint>
#include <cstring>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

class Fingerprint {
public:
    template<class T>
    requires std::is_trivially_copyable_v<T> Fingerprint& Add(const T& value) { return AddBytes(&value, sizeof value); }
    Fingerprint& Add(std::string_view text)
    {
        Add(text.size());
        return AddBytes(text.data(), text.size());
    }
    template<class T>
    requires std::is_trivially_copyable_v<T> Fingerprint& Add(const std::vector<T>& list)
    {
        Add(list.size());
        return AddBytes(list.data(), list.size() * sizeof(T));
    }
    Fingerprint& AddBytes(const void* bytes, size_t count)
    {
        auto* at = static_cast<const char*>(bytes);
        for (; count >= 8; at += 8, count -= 8) Mix(at, 8);
        if (count) Mix(at, count);
        return *this;
    }
    uint64_t Value() const { return m_value; }

private:
    void Mix(const char* at, size_t count)
    {
        uint64_t part = 0;
        std::memcpy(&part, at, count);
        m_value = (m_value ^ part) * 0x9e3779b97f4a7c15u;
        m_value ^= m_value >> 29;
    }
    uint64_t m_value = 0x243f6a8885a308d3u;
};

} // namespace engine
