// ConvertValue<To>(value): between numbers, texts and enumerations, in any direction.
//
// Fractions are rounded to the nearest whole number, halves to the even one. Throws std::out_of_range when a number
// does not fit, std::invalid_argument when a text is not what is asked for.
#pragma once
#include "engine/base/number.h"
#include "game/namespaces.h"
#include <cmath>
#include <stdexcept>

namespace Krell {

namespace detail {
template<class To, class From> To ConvertNumber(From number)
{
    if constexpr (std::is_same_v<To, bool>)
        return number != From();
    else if constexpr (std::is_floating_point_v<To> || std::is_same_v<From, bool>)
        return To(number);
    else if constexpr (std::is_floating_point_v<From>) {
        double rounded = std::nearbyint(double(number));
        // The first number above is a power of two and exact as a double; the highest one itself may not be.
        double above = std::ldexp(1.0, std::numeric_limits<To>::digits);
        if (!(rounded < above && rounded >= double(std::numeric_limits<To>::min())))
            throw std::out_of_range(ToText(number) + " does not fit");
        return To(rounded);
    } else {
        if (!std::in_range<To>(number)) throw std::out_of_range(ToText(number) + " does not fit");
        return To(number);
    }
}
} // namespace detail

template<class To, class From> To ConvertValue(const From& value)
{
    if constexpr (std::is_same_v<To, From>)
        return value;
    else if constexpr (std::is_convertible_v<const From&, std::string_view>) {
        std::string_view text = value;
        if constexpr (std::is_same_v<To, std::string>)
            return std::string(text);
        else {
            using Parsed = std::conditional_t<std::is_floating_point_v<To> || std::is_same_v<To, bool>, To, int64_t>;
            auto parsed = Parse<Parsed>(text);
            if (!parsed) throw std::invalid_argument("\"" + std::string(text) + "\" can't be converted");
            return ConvertValue<To>(*parsed);
        }
    } else if constexpr (std::is_enum_v<To>) // whether or not a member has this value
        return To(ConvertValue<std::underlying_type_t<To>>(value));
    else if constexpr (std::is_enum_v<From> && std::is_same_v<To, std::string>)
        return EnumOf<From>().ToText(int64_t(value));
    else if constexpr (std::is_enum_v<From>)
        return ConvertValue<To>(std::underlying_type_t<From>(value));
    else if constexpr (std::is_same_v<To, std::string>)
        return ToText(value);
    else
        return detail::ConvertNumber<To>(value);
}

} // namespace Krell
