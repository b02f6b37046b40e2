// Composite formats, as string tables and servers write them: Format("{0:F2} of {1,5}", 1.5, "ten").
//
// {index[,width][:form]}: a width pads with blanks, on the right when it is negative. Forms are those of number.h and
// the patterns of date_time.h. {{ and }} stand for braces. A format that cannot be read, or that asks for an argument
// that is not there, gives the text as it is: a wrong translation must not stop the game.
#pragma once
#include "engine/base/date_time.h"
#include "engine/base/number.h"
#include <span>
#include <variant>

namespace engine {

class FormatArgument {
public:
    FormatArgument() = default; // none: the empty text
    FormatArgument(std::string_view text) : m_value(text) {}
    FormatArgument(const std::string& text) : m_value(std::string_view(text)) {}
    FormatArgument(const char* text) : m_value(std::string_view(text)) {}
    template<std::same_as<bool> T> FormatArgument(T value) : m_value(value) {}
    FormatArgument(float value) : m_value(value) {}
    FormatArgument(double value) : m_value(value) {}
    template<std::signed_integral T> FormatArgument(T value) : m_value(int64_t(value)), m_bits(sizeof(T) * 8) {}
    template<std::unsigned_integral T>
    FormatArgument(T value) requires(!std::same_as<T, bool>) : m_value(uint64_t(value))
    {}
    FormatArgument(const DateTime& date) : m_value(date) {}
    FormatArgument(TimeSpan span) : m_value(span) {}

    // None when the form does not fit the value.
    std::optional<std::string> ToText(std::string_view form, const NumberStyle& style = {}) const;

private:
    std::variant<std::monostate, std::string_view, bool, float, double, int64_t, uint64_t, DateTime, TimeSpan> m_value;
    int m_bits = 64; // hexadecimal forms show a negative number in its own width
};

std::string FormatWith(std::string_view format, std::span<const FormatArgument> arguments,
                       const NumberStyle& style = {});
std::string FormatWith(std::string_view format, std::span<const std::string> texts);

template<class... A> std::string Format(std::string_view format, const A&... arguments)
{
    const FormatArgument list[] = {FormatArgument(arguments)..., FormatArgument()};
    return FormatWith(format, std::span(list, sizeof...(A)));
}

} // namespace engine
