#include "engine/base/number.h"
#include "engine/base/text.h"
#include <algorithm>
#include <charconv>
#include <cmath>
#include <vector>

namespace engine {

namespace {
// A number as written: its digits with the point's place in them, so that 12.5 is {"125", 2} and 0.05 is {"5", -1}.
struct Decimal {
    std::string digits; // none for 0; no zeros at the ends
    int point = 0;
    bool negative = false;

    template<class T> static Decimal Of(T value)
    {
        Decimal decimal;
        decimal.negative = value < 0;
        char text[64];
        if constexpr (std::integral<T>) {
            char* end = std::to_chars(text, text + sizeof text, value).ptr;
            decimal.digits.assign(text + decimal.negative, end);
            decimal.point = int(decimal.digits.size());
        } else { // the shortest form that reads back equal, as 1.25e+01
            char* end = std::to_chars(text, text + sizeof text, std::abs(value), std::chars_format::scientific).ptr;
            char* exponent = std::find(text, end, 'e');
            for (char* c = text; c < exponent; ++c)
                if (*c != '.') decimal.digits += *c;
            int power = 0;
            std::from_chars(exponent + (exponent[1] == '+' ? 2 : 1), end, power);
            decimal.point = power + 1;
        }
        decimal.Tidy();
        return decimal;
    }
    // Halves go away from zero.
    void Round(int decimals)
    {
        int keep = point + decimals;
        if (keep >= int(digits.size())) return;
        bool up = keep >= 0 && digits[keep] >= '5';
        digits.resize(std::max(keep, 0));
        if (up) {
            while (!digits.empty() && digits.back() == '9') digits.pop_back();
            if (digits.empty()) {
                digits = "1";
                point = keep == 0 ? 1 - decimals : point + 1;
            } else {
                ++digits.back();
            }
        }
        Tidy();
    }
    char At(int place) const // the digit so many places after the first one before the point
    {
        return place >= 0 && place < int(digits.size()) ? digits[place] : '0';
    }
    void Tidy()
    {
        while (!digits.empty() && digits.back() == '0') digits.pop_back();
        if (digits.empty()) negative = false, point = 0;
    }
};

std::string Fixed(Decimal number, int decimals, const NumberStyle& style, bool grouped)
{
    number.Round(decimals);
    std::string text = number.negative ? "-" : "";
    int whole = std::max(number.point, 1);
    for (int i = 0; i < whole; ++i) {
        text += number.At(number.point - whole + i);
        if (grouped && i + 1 < whole && (whole - 1 - i) % 3 == 0) text += style.group;
    }
    if (decimals > 0) text += style.point;
    for (int i = 0; i < decimals; ++i) text += number.At(number.point + i);
    return text;
}

// --- patterns --------------------------------------------------------------------------------------------------------

struct Pattern {
    struct Item {
        enum { Literal, Digit, Point } kind;
        char character;
    };
    std::vector<Item> items;
    int whole = 0, decimals = 0;           // places before and after the point
    int leastWhole = 0, leastDecimals = 0; // of these, always shown
    int percents = 0;
    bool grouped = false;

    explicit Pattern(std::string_view text)
    {
        bool afterPoint = false;
        for (size_t i = 0; i < text.size(); ++i) {
            char c = text[i];
            if (c == '0' || c == '#') {
                items.push_back({Item::Digit, c});
                ++(afterPoint ? decimals : whole);
                if (afterPoint && c == '0') leastDecimals = decimals;
                if (!afterPoint && (c == '0' || leastWhole)) ++leastWhole;
            } else if (c == '.') {
                if (!afterPoint) items.push_back({Item::Point, c});
                afterPoint = true;
            } else if (c == ',') {
                grouped |= whole > 0 && !afterPoint;
            } else if (c == '\'' || c == '"') {
                for (++i; i < text.size() && text[i] != c; ++i) items.push_back({Item::Literal, text[i]});
            } else {
                percents += c == '%';
                if (c == '\\' && i + 1 < text.size()) c = text[++i];
                items.push_back({Item::Literal, c});
            }
        }
    }
};

std::string ByPattern(Decimal number, std::string_view text, const NumberStyle& style)
{
    Pattern pattern(text);
    if (!number.digits.empty()) number.point += 2 * pattern.percents;
    number.Round(pattern.decimals);

    std::string result = number.negative ? "-" : "";
    int wholeLeft = std::max(number.point, pattern.leastWhole); // digits before the point that are still to be written
    int places = pattern.whole;
    auto writeWhole = [&](int until) {
        while (wholeLeft > until) {
            result += number.At(number.point - wholeLeft);
            if (--wholeLeft > 0 && wholeLeft % 3 == 0 && pattern.grouped) result += style.group;
        }
    };
    int decimals = std::max(int(number.digits.size()) - number.point, pattern.leastDecimals), decimal = 0;
    bool afterPoint = false;
    for (auto& item : pattern.items) {
        if (item.kind == Pattern::Item::Literal) {
            result += item.character;
        } else if (item.kind == Pattern::Item::Point) {
            writeWhole(0);
            afterPoint = true;
            if (decimals > 0) result += style.point;
        } else if (!afterPoint) {
            writeWhole(--places); // the first place takes all digits that have no place of their own
        } else if (decimal < decimals) {
            result += number.At(number.point + decimal++);
        }
    }
    return result;
}

// --- forms -----------------------------------------------------------------------------------------------------------

template<class T> std::string General(T value, int digits)
{
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
    char text[64];
    char* end = std::to_chars(text, text + sizeof text, value, std::chars_format::general, digits).ptr;
    std::replace(text, end, 'e', 'E');
    return std::string(text, end);
}
std::string General(float value) { return General(value, 7); }
std::string General(double value) { return General(value, 15); }
std::string General(int64_t value) { return std::to_string(value); }
std::string General(uint64_t value) { return std::to_string(value); }

std::string WithPoint(std::string number, const NumberStyle& style)
{
    if (auto at = number.find('.'); at != number.npos) number.replace(at, 1, style.point);
    return number;
}

template<class T> std::optional<std::string> ByForm(T value, std::string_view form, const NumberStyle& style)
{
    if constexpr (std::floating_point<T>)
        if (!std::isfinite(value)) return General(value);
    if (form.empty()) return WithPoint(General(value), style);
    bool isStandard = form.size() <= 3 && IsLetter(char32_t(uint8_t(form[0]))) &&
                      form.find_first_not_of("0123456789", 1) == form.npos;
    if (!isStandard) return ByPattern(Decimal::Of(value), form, style);

    int digits = -1;
    std::from_chars(form.data() + 1, form.data() + form.size(), digits);
    auto decimals = [&](int usual) { return digits < 0 ? usual : digits; };
    switch (form[0] & ~0x20) {
    case 'G':
        if constexpr (std::floating_point<T>)
            if (digits > 0) return WithPoint(General(value, digits), style);
        return WithPoint(General(value), style);
    case 'F': return Fixed(Decimal::Of(value), decimals(2), style, false);
    case 'N': return Fixed(Decimal::Of(value), decimals(2), style, true);
    case 'D':
        if constexpr (std::integral<T>) {
            auto text = Fixed(Decimal::Of(value), 0, style, false);
            size_t sign = text[0] == '-';
            if (text.size() - sign < size_t(decimals(0))) text.insert(sign, digits + sign - text.size(), '0');
            return text;
        }
        return {};
    case 'X':
        if constexpr (std::integral<T>) {
            auto text = ToHex(uint64_t(value), decimals(1));
            return form[0] == 'x' ? ToLower(text) : text;
        }
        return {};
    }
    return {};
}

template<class T> std::optional<T> ParseNumber(std::string_view text)
{
    text = Trim(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    T value{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (text.empty() || end != text.data() + text.size()) return {};
    if (error == std::errc()) return value;
    if constexpr (std::floating_point<T>) { // too small is 0, too large is none
        long double wide = text.find("e-") != text.npos || text.find("E-") != text.npos ? 0 : HUGE_VALL;
        std::from_chars(text.data(), text.data() + text.size(), wide);
        if (std::abs(wide) < 1) return T(0);
    }
    return {};
}
template<class T> std::optional<T> ParseFloating(std::string_view text)
{
    text = Trim(text);
    if (text == "NaN") return std::numeric_limits<T>::quiet_NaN();
    if (text == "Infinity") return std::numeric_limits<T>::infinity();
    if (text == "-Infinity") return -std::numeric_limits<T>::infinity();
    if (text.find_first_not_of("0123456789+-.eE") != text.npos) return {}; // other spellings of these
    return ParseNumber<T>(text);
}
template<class T> std::optional<T> ParseSaturated(std::string_view text)
{
    text = Trim(text);
    if (auto value = ParseNumber<T>(text)) return value;
    size_t start = text.starts_with('-') || text.starts_with('+');
    if (start < text.size() && text.find_first_not_of("0123456789", start) == text.npos) // only too long
        return text[0] == '-' ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
    auto value = ParseFloating<double>(text);
    if (!value || std::isnan(*value)) return {};
    if (*value >= double(std::numeric_limits<T>::max())) return std::numeric_limits<T>::max();
    if (*value <= double(std::numeric_limits<T>::min())) return std::numeric_limits<T>::min();
    return T(*value);
}
} // namespace

std::string ToText(float value) { return General(value); }
std::string ToText(double value) { return General(value); }

std::string ToFixed(double value, int decimals, const NumberStyle& style)
{
    return std::isfinite(value) ? Fixed(Decimal::Of(value), decimals, style, false) : General(value);
}
std::string ToFixed(float value, int decimals, const NumberStyle& style)
{
    return std::isfinite(value) ? Fixed(Decimal::Of(value), decimals, style, false) : General(value);
}
std::string ToGrouped(double value, int decimals, const NumberStyle& style)
{
    return std::isfinite(value) ? Fixed(Decimal::Of(value), decimals, style, true) : General(value);
}
std::string ToGrouped(int64_t value, const NumberStyle& style) { return Fixed(Decimal::Of(value), 0, style, true); }

std::string ToHex(uint64_t value, int digits)
{
    char text[16];
    std::string hex(text, std::to_chars(text, text + sizeof text, value, 16).ptr);
    return ToUpper(std::string(std::max(0, digits - int(hex.size())), '0') + hex);
}

std::optional<std::string> ToText(double value, std::string_view form, const NumberStyle& style)
{
    return ByForm(value, form, style);
}
std::optional<std::string> ToText(float value, std::string_view form, const NumberStyle& style)
{
    return ByForm(value, form, style);
}
std::optional<std::string> ToText(int64_t value, std::string_view form, const NumberStyle& style)
{
    return ByForm(value, form, style);
}
std::optional<std::string> ToText(uint64_t value, std::string_view form, const NumberStyle& style)
{
    return ByForm(value, form, style);
}

template<> std::optional<int32_t> Parse<int32_t>(std::string_view text) { return ParseNumber<int32_t>(text); }
template<> std::optional<uint32_t> Parse<uint32_t>(std::string_view text) { return ParseNumber<uint32_t>(text); }
template<> std::optional<int64_t> Parse<int64_t>(std::string_view text) { return ParseNumber<int64_t>(text); }
template<> std::optional<uint64_t> Parse<uint64_t>(std::string_view text) { return ParseNumber<uint64_t>(text); }
template<> std::optional<float> Parse<float>(std::string_view text) { return ParseFloating<float>(text); }
template<> std::optional<double> Parse<double>(std::string_view text) { return ParseFloating<double>(text); }
template<> std::optional<bool> Parse<bool>(std::string_view text)
{
    text = Trim(text);
    if (EqualIgnoringCase(text, "true")) return true;
    if (EqualIgnoringCase(text, "false")) return false;
    return {};
}
std::optional<uint64_t> ParseHex(std::string_view text)
{
    uint64_t value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    if (text.empty() || text[0] == '-' || text.size() > 16 || error != std::errc() || end != text.data() + text.size())
        return {};
    return value;
}
std::optional<int32_t> ParseSaturated32(std::string_view text) { return ParseSaturated<int32_t>(text); }
std::optional<int64_t> ParseSaturated64(std::string_view text) { return ParseSaturated<int64_t>(text); }

} // namespace engine
