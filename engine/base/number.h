// Numbers to texts and back, the same on every device whatever its language.
#pragma once
#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace engine {

struct NumberStyle {
    std::string_view point = ".";
    std::string_view group = ","; // between thousands, where a form has them
};

// --- to text ---------------------------------------------------------------------------------------------------------
// The general form: at most 7 digits for a float, 15 for a double, with an exponent for very large and very small
// values: 0.1, 1234567, 1.234568E+07, 1E-05, NaN, Infinity, -Infinity.
std::string ToText(float value);
std::string ToText(double value);
template<std::integral T> std::string ToText(T value) requires(!std::same_as<T, bool> && !std::same_as<T, char>)
{
    return std::to_string(value); // of whole numbers it does not look at the language
}
template<std::same_as<bool> T> std::string ToText(T value) { return value ? "True" : "False"; }

// Fixed number of decimals; halves go away from zero, as people round: 0.125 gives 0.13, 2.675 gives 2.68.
std::string ToFixed(double value, int decimals, const NumberStyle& style = {});
std::string ToFixed(float value, int decimals, const NumberStyle& style = {});
std::string ToGrouped(double value, int decimals = 0, const NumberStyle& style = {}); // 1,234,567
std::string ToGrouped(int64_t value, const NumberStyle& style = {});
template<std::integral T> std::string ToGrouped(T value, const NumberStyle& style = {})
{
    return ToGrouped(int64_t(value), style);
}
std::string ToHex(uint64_t value,
                  int digits = 1); // upper case, at least so many digits; cast to the wanted width first

// By a form, as Format has them within braces after the colon:
//     G general, F2 fixed, N0 grouped, D4 whole number with zeros, X8 hexadecimal
//     or a pattern: 0 digit, # digit if there is one, . point, "," between digits groups thousands, % times 100,
//     anything else stands for itself: "0.##k", "#,0", " 0.# %"
// None when the form cannot be read.
std::optional<std::string> ToText(double value, std::string_view form, const NumberStyle& style = {});
std::optional<std::string> ToText(float value, std::string_view form, const NumberStyle& style = {});
std::optional<std::string> ToText(int64_t value, std::string_view form, const NumberStyle& style = {});
std::optional<std::string> ToText(uint64_t value, std::string_view form, const NumberStyle& style = {});

// --- from text -------------------------------------------------------------------------------------------------------
// The whole text or none. Blanks around the number and a sign before it are allowed; thousands are not grouped. What
// does not fit the type is none.
template<class T> std::optional<T> Parse(std::string_view text) = delete;
template<> std::optional<int32_t> Parse<int32_t>(std::string_view text);
template<> std::optional<uint32_t> Parse<uint32_t>(std::string_view text);
template<> std::optional<int64_t> Parse<int64_t>(std::string_view text);
template<> std::optional<uint64_t> Parse<uint64_t>(std::string_view text);
template<> std::optional<float> Parse<float>(std::string_view text);
template<> std::optional<double> Parse<double>(std::string_view text);
template<> std::optional<bool> Parse<bool>(std::string_view text); // true, false in any case
std::optional<uint64_t> ParseHex(std::string_view text);           // digits alone, at most 16

// For values from outside that may be larger than the game can hold: the nearest value that fits. Decimals are cut off.
// None only when the text is no number.
std::optional<int32_t> ParseSaturated32(std::string_view text);
std::optional<int64_t> ParseSaturated64(std::string_view text);

template<std::integral To, std::integral From> constexpr To Saturate(From value)
{
    if (std::cmp_less(value, std::numeric_limits<To>::min())) return std::numeric_limits<To>::min();
    if (std::cmp_greater(value, std::numeric_limits<To>::max())) return std::numeric_limits<To>::max();
    return To(value);
}

} // namespace engine
