// Enumerations by name: ENUM(Lane, Left, Middle, Right) beside the declaration of `enum class Lane`, in its namespace.
//
// A long generated table uses ENUM_TABLE(Type, members) with an array of EnumMember instead.
#pragma once
#include "engine/reflect/expand.h"
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

struct EnumMember {
    std::string_view name;
    int64_t value;
    bool obsolete = false;
};

class EnumInfo {
public:
    EnumInfo(std::string_view name, std::span<const EnumMember> members, int bytes, bool isSigned);

    std::string_view Name() const { return m_name; }
    int Bytes() const { return m_bytes; } // width of the underlying type
    bool IsSigned() const { return m_signed; }

    std::span<const EnumMember> Members() const { return m_members; } // in order of declaration
    // Sorted by the value read as an unsigned number of the underlying width; of equal values the first declared leads.
    std::span<const EnumMember* const> ByUnsignedValue() const { return m_byValue; }

    const EnumMember* Find(std::string_view exactName) const;
    const EnumMember* Find(int64_t value) const; // the first declared with that value
    // A name, a number, or a list of either with commas, whose values are joined bit by bit; blanks around are allowed.
    std::optional<int64_t> Parse(std::string_view text) const;
    // The member's name; for a combination of flags "A, B"; else the number.
    std::string ToText(int64_t value) const;

private:
    uint64_t Unsigned(int64_t value) const;

    std::string_view m_name;
    std::span<const EnumMember> m_members;
    int m_bytes;
    bool m_signed;
    std::vector<const EnumMember*> m_byName, m_byValue;
};

template<class E> struct EnumTag {};
template<class E>
concept DescribedEnum = std::is_enum_v<E> && requires { DescribeEnum(EnumTag<E>()); };

template<DescribedEnum E> const EnumInfo& EnumOf() { return DescribeEnum(EnumTag<E>()); }

template<DescribedEnum E> std::string_view NameOf(E value)
{
    auto* member = EnumOf<E>().Find(int64_t(value));
    return member ? member->name : std::string_view();
}
template<DescribedEnum E> std::optional<E> ValueOf(std::string_view exactName)
{
    auto* member = EnumOf<E>().Find(exactName);
    return member ? std::optional<E>(E(member->value)) : std::nullopt;
}

} // namespace engine

#define ENUM_MEMBER_(m) {#m, int64_t(E_::m)},
#define ENUM(Type, ...)                                                                                               \
    [[maybe_unused]] inline const engine::EnumInfo& DescribeEnum(engine::EnumTag<Type>)                                \
    {                                                                                                                  \
        using E_ = Type;                                                                                               \
        static constexpr engine::EnumMember members[] = {FOR_EACH(ENUM_MEMBER_, __VA_ARGS__)};                         \
        static const engine::EnumInfo info(#Type, members, sizeof(Type), std::is_signed_v<std::underlying_type_t<Type>>); \
        return info;                                                                                                   \
    }
#define ENUM_TABLE(Type, members)                                                                                      \
    [[maybe_unused]] inline const engine::EnumInfo& DescribeEnum(engine::EnumTag<Type>)                                \
    {                                                                                                                  \
        static const engine::EnumInfo info(#Type, members, sizeof(Type), std::is_signed_v<std::underlying_type_t<Type>>); \
        return info;                                                                                                   \
    }
