// ConvertValue<To>(value): between numbers, texts and enumerations, in any direction.
//
// Fractions are rounded to the nearest whole number, halves to the even one. Throws std::out_of_range when a number
// does not fit, std::invalid_argument when a text is none.
#pragma once
#include "engine/reflect/enumeration.h"
#include <charconv>
#include <cmath>
#include <limits>
#include <stdexcept>

namespace Krell {

namespace detail {
template<class To> To ParseNumber(std::string_view text)
{
    while (!text.empty() && std::string_view(" \t\r\n").find(text.front()) != text.npos) text.remove_prefix(1);
    while (!text.empty() && std::string_view(" \t\r\n").find(text.back()) != text.npos) text.remove_suffix(1);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    To number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error == std::errc::result_out_of_range) throw std::out_of_range("\"" + std::string(text) + "\" is too large");
    if (error != std::errc() || end != text.data() + text.size())
        throw std::invalid_argument("\"" + std::string(text) + "\" is no number");
    return number;
}
template<class T> std::string NumberToText(T number)
{
    char buffer[64];
    return {buffer, std::to_chars(buffer, buffer + sizeof buffer, number).ptr};
}
template<class To, class From> To ConvertNumber(From number)
{
    if constexpr (std::is_same_v<To, bool>)
        return number != From();
    else if constexpr (std::is_floating_point_v<To> || std::is_same_v<From, bool>)
        return To(number);
    else if constexpr (std::is_floating_point_v<From>) {
        double rounded = std::nearbyint(double(number));
        // The limit above is a power of two and exact as a double; the highest number itself may not be.
        double above = std::ldexp(1.0, std::numeric_limits<To>::digits);
        if (!(rounded < above && rounded >= double(std::numeric_limits<To>::min())))
            throw std::out_of_range(NumberToText(number) + " does not fit");
        return To(rounded);
    } else {
        if (!std::in_range<To>(number)) throw std::out_of_range(NumberToText(number) + " does not fit");
        return To(number);
    }
}
} // namespace detail

template<class To, class From> To ConvertValue(const From& value)
{
    constexpr bool fromText = std::is_convertible_v<const From&, std::string_view>;
    if constexpr (std::is_convertible_v<const From&, To> && (fromText || std::is_same_v<To, From>))
        return value;
    else if constexpr (fromText && std::is_same_v<To, std::string>)
        return std::string(std::string_view(value));
    else if constexpr (std::is_enum_v<From>) {
        if constexpr (std::is_same_v<To, std::string>)
            return engine::EnumOf<From>().ToText(int64_t(value));
        else
            return ConvertValue<To>(std::underlying_type_t<From>(value));
    } else if constexpr (std::is_enum_v<To>) // whether or not a member has this value
        return To(ConvertValue<std::underlying_type_t<To>>(value));
    else if constexpr (std::is_same_v<To, bool> && fromText) {
        std::string_view text = value;
        if (text == "True" || text == "true") return true;
        if (text == "False" || text == "false") return false;
        throw std::invalid_argument("\"" + std::string(text) + "\" is neither true nor false");
    } else if constexpr (std::is_same_v<To, std::string> && std::is_same_v<From, bool>)
        return value ? "True" : "False";
    else if constexpr (std::is_same_v<To, std::string>)
        return detail::NumberToText(value);
    else if constexpr (fromText)
        return detail::ParseNumber<To>(value);
    else
        return detail::ConvertNumber<To>(value);
}

} // namespace Krell
