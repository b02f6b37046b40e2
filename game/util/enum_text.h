// Texts and comparers for enumerations whose values are hashes of their members' names.
#pragma once
#include "engine/base/number.h"
#include "game/core/crc32.h"
#include "game/namespaces.h"
#include <unordered_map>

// enum class Season : int32_t { None = 0, FOR_EACH(HASHED_MEMBER, Spring, Summer) };
#define HASHED_MEMBER(name) name = Ostrel::QXCRC32::GenerateInt(#name),

namespace Ostrel {

// The member's name. A value without one gives "0x" and its bits in hexadecimal, at least `digits` of them; that text
// is kept, so the result stays valid.
template<DescribedEnum E> std::string_view EnumToString(E value, int digits = 1)
{
    if (auto name = NameOf(value); !name.empty()) return name;
    static std::unordered_map<E, std::string> unknown;
    std::string& text = unknown[value];
    if (text.empty()) text = "0x" + ToHex(uint32_t(value), digits);
    return text;
}

// Equal values are equal; the hash code is the value. Serves as both functors of an unordered map.
template<class E> struct EnumEqualityComparer {
    static constexpr bool Equals(E a, E b) { return a == b; }
    static constexpr int32_t GetHashCode(E value) { return int32_t(value); }
    constexpr bool operator()(E a, E b) const { return Equals(a, b); }
    constexpr size_t operator()(E value) const { return size_t(uint32_t(value)); }
};

} // namespace Ostrel
