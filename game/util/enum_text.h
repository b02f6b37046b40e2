// Texts and comparers for enumerations whose values are hashes of their members' names.
#pragma once
#include "game/core/crc32.h"
#include "game/namespaces.h"

// enum class Season : int32_t { None = 0, FOR_EACH(HASHED_MEMBER, Spring, Summer) };
#define HASHED_MEMBER(name) name = Ostrel::QXCRC32::GenerateInt(#name),

namespace Ostrel {

std::string_view UnknownMember(uint32_t value, int digits);

// The member's name. A value without one gives "0x" and its bits in hexadecimal, at least `digits` of them; that text
// is kept, so the result stays valid.
template<DescribedEnum E> std::string_view EnumToString(E value, int digits = 1)
{
    auto name = NameOf(value);
    return name.empty() ? UnknownMember(uint32_t(value), digits) : name;
}

// Equal values are equal; the hash code is the value. Serves as both functors of an unordered map.
template<class E> struct EnumEqualityComparer {
    static constexpr bool Equals(E a, E b) { return a == b; }
    static constexpr int32_t GetHashCode(E value) { return int32_t(value); }
    constexpr bool operator()(E a, E b) const { return Equals(a, b); }
    constexpr size_t operator()(E value) const { return size_t(uint32_t(value)); }
};

} // namespace Ostrel
