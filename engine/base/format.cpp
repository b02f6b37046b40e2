#include "engine/base/format.h"
#include "engine/base/text.h"
#include <charconv>

namespace engine {

std::optional<std::string> FormatArgument::ToText(std::string_view form, const NumberStyle& style) const
{
    struct Writer {
        std::string_view form;
        int bits;
        const NumberStyle& style;
        std::optional<std::string> operator()(std::monostate) const { return ""; }
        std::optional<std::string> operator()(std::string_view text) const { return std::string(text); }
        std::optional<std::string> operator()(bool value) const { return engine::ToText(value); }
        std::optional<std::string> operator()(float value) const { return engine::ToText(value, form, style); }
        std::optional<std::string> operator()(double value) const { return engine::ToText(value, form, style); }
        std::optional<std::string> operator()(uint64_t value) const { return engine::ToText(value, form, style); }
        std::optional<std::string> operator()(int64_t value) const
        {
            bool isHex = form.starts_with('X') || form.starts_with('x');
            if (!isHex || value >= 0) return engine::ToText(value, form, style);
            return engine::ToText(uint64_t(value) & (~uint64_t(0) >> (64 - bits)), form, style);
        }
        std::optional<std::string> operator()(const DateTime& date) const
        {
            auto text = date.ToText(form.empty() ? "G" : form);
            return text.empty() ? std::nullopt : std::optional(text);
        }
        std::optional<std::string> operator()(TimeSpan span) const { return span.ToText(); }
    };
    return std::visit(Writer{form, m_bits, style}, m_value);
}

namespace {
// Reads "index[,width][:form]" up to and with the closing brace. False when that is not what stands there.
bool ReadField(std::string_view& rest, std::span<const FormatArgument> arguments, const NumberStyle& style,
               std::string& result)
{
    auto number = [&rest](int& value) {
        auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), value);
        if (error != std::errc()) return false;
        rest.remove_prefix(end - rest.data());
        rest.remove_prefix(std::min(rest.find_first_not_of(' '), rest.size()));
        return true;
    };
    constexpr int kMostBlanks = 100; // formats also come from the server
    int index = -1, width = 0;
    if (!number(index) || index < 0 || size_t(index) >= arguments.size()) return false;
    if (rest.starts_with(',')) {
        rest.remove_prefix(1);
        rest.remove_prefix(std::min(rest.find_first_not_of(' '), rest.size()));
        if (!number(width) || width < -kMostBlanks || width > kMostBlanks) return false;
    }
    std::string_view form;
    size_t end = rest.find('}');
    if (end == rest.npos || (end > 0 && rest[0] != ':')) return false;
    if (end > 0) form = rest.substr(1, end - 1);
    rest.remove_prefix(end + 1);

    auto text = arguments[index].ToText(form, style);
    if (!text) return false;
    std::string blanks(std::max(0, std::abs(width) - int(Utf16Length(*text))), ' ');
    result += width > 0 ? blanks + *text : *text + blanks;
    return true;
}
} // namespace

std::string FormatWith(std::string_view format, std::span<const FormatArgument> arguments, const NumberStyle& style)
{
    std::string result;
    for (auto rest = format; !rest.empty();) {
        size_t brace = std::min(rest.find_first_of("{}"), rest.size());
        result += rest.substr(0, brace);
        rest.remove_prefix(brace);
        if (rest.empty()) break;
        char first = rest[0];
        rest.remove_prefix(1);
        if (rest.starts_with(first)) { // a brace written twice
            result += first;
            rest.remove_prefix(1);
        } else if (first == '}' || !ReadField(rest, arguments, style, result)) {
            return std::string(format);
        }
    }
    return result;
}

std::string FormatWith(std::string_view format, std::span<const std::string> texts)
{
    return FormatWith(format, std::vector<FormatArgument>(texts.begin(), texts.end()));
}

} // namespace engine
