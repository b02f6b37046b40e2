// EnumUtilities: the members of a described enumeration (engine/reflect/enumeration.h) as lists and from text.
#pragma once
#include "game/namespaces.h"

namespace Krell {

struct EnumUtilities {
    // A member's exact name, a number, or a list of either with commas. Throws std::invalid_argument for anything else.
    template<DescribedEnum E> static E Parse(std::string_view text)
    {
        if (auto value = EnumOf<E>().Parse(text)) return E(*value);
        throw std::invalid_argument("\"" + std::string(text) + "\" is no " + std::string(EnumOf<E>().Name()));
    }
    template<DescribedEnum E> static E SafeParse(std::string_view text, E fallback)
    {
        auto value = EnumOf<E>().Parse(text);
        return value ? E(*value) : fallback;
    }

    // All in one order: ascending values, read as unsigned numbers.
    template<DescribedEnum E> static std::vector<std::string_view> GetNames()
    {
        return List<E>([](auto& member) { return member.name; });
    }
    template<DescribedEnum E> static std::vector<E> GetValues()
    {
        return List<E>([](auto& member) { return E(member.value); });
    }
    template<DescribedEnum E> static std::vector<int32_t> GetValuesAsInt()
    {
        return List<E>([](auto& member) { return int32_t(member.value); });
    }

    template<DescribedEnum E> static bool IsDefined(E value) { return EnumOf<E>().Find(int64_t(value)); }

    // False, and E() as the result, when no member has the value. Throws std::bad_cast for a value of another type.
    template<DescribedEnum E> static bool TryConvertEnum(const Value& value, E& result)
    {
        auto* converted = value.As<E>();
        if (!converted) throw std::bad_cast();
        bool defined = IsDefined(*converted);
        result = defined ? *converted : E();
        return defined;
    }

private:
    template<class E, class F> static auto List(F get)
    {
        std::vector<std::invoke_result_t<F, const EnumMember&>> list;
        for (auto* member : EnumOf<E>().ByUnsignedValue()) list.push_back(get(*member));
        return list;
    }
};

} // namespace Krell
