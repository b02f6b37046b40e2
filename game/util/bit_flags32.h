// BitFlags32: a set of flags in one number. Content stores it as that number, `m_flags`.
//
// It has two uses: a mask of flag values (IsSet, Set), or a set of an enumeration's members by their value 0 to 31
// (IsIndexSet, SetIndex). An index counts modulo 32.
#pragma once
#include "game/namespaces.h"

namespace Krell {

struct BitFlags32 {
    int32_t m_flags = 0;

    constexpr BitFlags32() = default;
    constexpr BitFlags32(int32_t flags) : m_flags(flags) {}

    constexpr bool IsSet(int32_t mask) const { return (mask & ~m_flags) == 0; } // every bit of the mask
    constexpr bool IsAnySet(int32_t mask) const { return (mask & m_flags) != 0; }
    constexpr bool IsAnySet() const { return m_flags != 0; }
    constexpr bool IsAllSet(int32_t flags) const { return m_flags == flags; } // these and no others
    constexpr void Set(int32_t mask, bool value) { m_flags = value ? m_flags | mask : m_flags & ~mask; }

    constexpr bool IsIndexSet(int32_t index) const { return IsAnySet(Bit(index)); }
    constexpr void SetIndex(int32_t index, bool value) { Set(Bit(index), value); }

    constexpr void Clear() { m_flags = 0; }
    constexpr int32_t ToInt() const { return m_flags; }

    // The values of all members joined: everything that a flags enumeration knows.
    template<class E> static int32_t AllSelected()
    {
        static_assert(std::is_enum_v<E>, "T must be an enumerated type");
        int32_t flags = 0;
        for (auto& member : EnumOf<E>().Members()) flags |= int32_t(member.value);
        return flags;
    }
    // The bits of all members by index.
    template<class E> static int32_t AllSelectedNonFlags()
    {
        static_assert(std::is_enum_v<E>, "T must be an enumerated type");
        int32_t flags = 0;
        for (auto& member : EnumOf<E>().Members()) flags |= Bit(int32_t(member.value));
        return flags;
    }
    template<class E> static constexpr int32_t SelectFlag(E member) { return Bit(int32_t(member)); }

    friend constexpr bool operator==(BitFlags32, BitFlags32) = default;

private:
    static constexpr int32_t Bit(int32_t index) { return int32_t(1u << (index & 31)); }
};
RECORD(BitFlags32, m_flags)

} // namespace Krell
