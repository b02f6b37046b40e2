#include "game/util/string_extensions.h"
#include "engine/base/number.h"

namespace Krell::StringExtensions {

namespace {
template<class P> bool HasNone(std::string_view text, P&& matches)
{
    for (char32_t c : Characters(text))
        if (matches(c)) return false;
    return true;
}
template<class P> std::string Keep(std::string_view text, P&& matches)
{
    std::string kept;
    for (char32_t c : Characters(text))
        if (matches(c)) AppendCharacter(kept, c);
    return kept;
}
auto IsOneOf(std::string_view allowed)
{
    return
        [allowed](char32_t c) { return IsLetterOrDigit(c) || !HasNone(allowed, [c](char32_t a) { return a == c; }); };
}

char32_t ToLowerIn(const Culture* culture, char32_t c)
{
    if (culture && culture->name.starts_with("tr")) { // Turkish has a letter i without a dot
        if (c == 'I') return U'ı';
        if (c == U'İ') return 'i';
    }
    return engine::ToLower(c);
}
} // namespace

bool IsUpper(std::string_view text)
{
    return HasNone(text, [](char32_t c) { return engine::IsLower(c); });
}
bool IsLower(std::string_view text)
{
    return HasNone(text, [](char32_t c) { return engine::IsUpper(c); });
}
bool IsBlank(std::string_view text) { return engine::IsBlank(text); }
bool HasSpecialChars(std::string_view text, std::string_view allowed)
{
    return !HasNone(text, [isAllowed = IsOneOf(allowed)](char32_t c) { return !isAllowed(c); });
}

std::string ToSnake(std::string_view text, const Culture* culture, bool snakeBeforeDigitGroup,
                    bool snakeAfterDigitGroup)
{
    std::u32string snake;
    char32_t last = 0, previous = 0; // as they stand in the text
    auto separate = [&] {
        if (!snake.empty() && snake.back() != '_') snake += '_';
    };
    for (char32_t c : Characters(text)) {
        if (!IsLetterOrDigit(c)) {
            separate();
            if (last) previous = std::exchange(last, '_');
            continue;
        }
        bool newWord = (snakeAfterDigitGroup && IsLetter(c) && IsDigit(last)) ||
                       (snakeBeforeDigitGroup && IsDigit(c) && IsLetter(last)) ||
                       (engine::IsLower(last) && engine::IsUpper(c));
        bool endsAcronym = engine::IsUpper(previous) && engine::IsUpper(last) && engine::IsLower(c);
        if (newWord)
            separate();
        else if (endsAcronym)
            snake.insert(snake.end() - 1, '_'); // its last capital begins the next word
        snake += ToLowerIn(culture, c);
        previous = std::exchange(last, c);
    }
    if (!snake.empty() && snake.back() == '_') snake.pop_back();

    std::string result;
    for (char32_t c : snake) AppendCharacter(result, c);
    return result;
}

std::string AddSpaces(std::string_view text)
{
    std::u32string characters;
    for (char32_t c : Characters(text)) characters += c;
    std::string spaced;
    for (size_t i = 0; i < characters.size(); ++i) {
        if (i > 0 && engine::IsUpper(characters[i])) {
            char32_t before = characters[i - 1];
            bool beginsWord = i + 1 < characters.size() && engine::IsLower(characters[i + 1]);
            if (engine::IsUpper(before) ? beginsWord : before != ' ') spaced += ' ';
        }
        AppendCharacter(spaced, characters[i]);
    }
    return spaced;
}

std::string RemoveWhitespace(std::string_view text)
{
    return Keep(text, [](char32_t c) { return !engine::IsBlank(c); });
}
std::string MakeAlphanumeric(std::string_view text, std::string_view allowed)
{
    return IsBlank(text) ? std::string(text) : Keep(text, IsOneOf(allowed));
}

float ToFloatInvariant(std::string_view text)
{
    if (IsBlank(text)) return 0;
    if (auto value = Parse<float>(text)) return *value;
    throw std::invalid_argument("\"" + std::string(text) + "\" is no number");
}
std::string Get0PlaceholderFormat(int number, int digitCount)
{
    auto digits = std::to_string(std::abs(int64_t(number)));
    return digits.insert(0, std::max(0, digitCount - int(digits.size())), '0');
}
std::string Format0PlaceholderTime(std::string_view prefix, int minutes, int seconds, bool addNegativeSign)
{
    constexpr int DigitCount = 2;
    std::string time(prefix);
    if (addNegativeSign && (minutes < 0 || seconds < 0)) time += '-';
    return time + Get0PlaceholderFormat(minutes, DigitCount) + ":" + Get0PlaceholderFormat(seconds, DigitCount);
}

bool IsIndexValid(std::string_view text, int index) { return index >= 0 && size_t(index) < Utf16Length(text); }
bool TryGetCharacter(std::string_view text, int index, char16_t& character)
{
    bool isValid = IsIndexValid(text, index);
    character = isValid ? ToUtf16(text)[index] : u'\0';
    return isValid;
}
int GetIndentSize(std::string_view text) { return int(Utf16Length(text) - Utf16Length(TrimStart(text))); }
int GetLastNonWhiteSpaceIndex(std::string_view text) { return std::max(0, int(Utf16Length(TrimEnd(text))) - 1); }

namespace {
bool TryRemove(std::string_view text, size_t at, size_t length, std::string& output)
{
    output = text;
    if (at == text.npos || length == 0) return false;
    output.erase(at, length);
    return true;
}
bool TryInsert(std::string_view text, size_t at, std::string_view insert, std::string& output)
{
    output = text;
    if (text.empty() || insert.empty()) return false;
    output.insert(at, insert);
    return true;
}
} // namespace
bool TryRemoveFirstSubstring(std::string_view text, std::string_view substring, std::string& output)
{
    return TryRemove(text, text.find(substring), substring.size(), output);
}
bool TryRemoveLastSubstring(std::string_view text, std::string_view substring, std::string& output)
{
    return TryRemove(text, text.rfind(substring), substring.size(), output);
}
bool TryInsertFirstText(std::string_view text, std::string_view insert, std::string& output)
{
    return TryInsert(text, text.size() - TrimStart(text).size(), insert, output);
}
bool TryInsertLastText(std::string_view text, std::string_view insert, std::string& output)
{
    return TryInsert(text, TrimEnd(text).size(), insert, output);
}
std::string Shortened(std::string_view text, int letters)
{
    std::string line;
    bool isGap = false;
    for (size_t at = 0, start = 0; at < text.size(); start = at) {
        char32_t character = NextCharacter(text, at);
        if (engine::IsBlank(character) || character < ' ' || character == 0x7f) {
            isGap = !line.empty();
            continue;
        }
        if ((letters -= isGap + 1) < 0) return line + "…";
        if (std::exchange(isGap, false)) line += ' ';
        line += text.substr(start, at - start);
    }
    return line;
}
std::string_view TrimEndString(std::string_view text, std::string_view ending)
{
    return text.substr(0, text.size() - (text.ends_with(ending) ? ending.size() : 0));
}

} // namespace Krell::StringExtensions
