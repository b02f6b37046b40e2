/*
 * Reads, changes, compares and cuts UTF-8 texts. NextCharacter decodes and AppendCharacter
 * encodes; case changes, UTF-16 conversion, comparison without case and trimming are built on
 * them. Character kinds and case shifts come from one constant table that Find searches. Finding,
 * splitting and replacing work on plain bytes, which is enough because in UTF-8 a whole character
 * never matches inside another. Returned views point into the caller's text.
 */
#include "engine/base/text.h"
#include <algorithm>
#include <iterator>

namespace engine {

namespace {
enum class Kind : uint8_t { Other, Letter, Upper, Lower, Digit, Pairs };
struct CharacterRange {
    char32_t first, last;
    Kind kind;
    // Added to a character to change its case: 'a' is 97, and 97 - 32 gives 65, 'A'. Find does not
    // use them for Pairs.
    int32_t upper, lower;
};
// Rows must ascend without overlap, since Find searches by halves, so the included rows have to go
// on above 'z'.
constexpr CharacterRange kCharacters[] = {
    {'0', '9', Kind::Digit, 0, 0},
    {'A', 'Z', Kind::Upper, 0, 32},
    {'a', 'z', Kind::Lower, -32, 0},
#define Letter Kind::Letter
#define Upper Kind::Upper
#define Lower Kind::Lower
#define Digit Kind::Digit
#define Pairs Kind::Pairs
#define Other Kind::Other
#include "engine/base/unicode_table.inc"
#undef Letter
#undef Upper
#undef Lower
#undef Digit
#undef Pairs
#undef Other
};

CharacterRange Find(char32_t c)
{
    auto range = std::lower_bound(std::begin(kCharacters), std::end(kCharacters), c,
                                  [](const CharacterRange& r, char32_t c) { return r.last < c; });
    // The search gives the first range that does not end before c; if it starts behind c, c lies
    // in a gap.
    if (range == std::end(kCharacters) || c < range->first) return {c, c, Kind::Other, 0, 0};
    if (range->kind != Kind::Pairs) return *range;
    // Capitals and small letters alternate, capital first: in a range from 0x100, 0x100 is upper
    // with +1 and 0x101 lower with -1.
    return (c - range->first) % 2 == 0 ? CharacterRange{c, c, Kind::Upper, 0, 1}
                                       : CharacterRange{c, c, Kind::Lower, -1, 0};
}

constexpr char32_t kReplacement = 0xFFFD;
constexpr bool IsHighHalf(char32_t c) { return c >= 0xD800 && c < 0xDC00; }
constexpr bool IsLowHalf(char32_t c) { return c >= 0xDC00 && c < 0xE000; }
constexpr bool IsContinuation(char byte) { return (uint8_t(byte) & 0xC0) == 0x80; }

// The result may outgrow the reserved size: a bad byte becomes the three bytes of U+FFFD.
template<char32_t (*Change)(char32_t)> std::string Changed(std::string_view text)
{
    std::string changed;
    changed.reserve(text.size());
    for (size_t at = 0; at < text.size();) AppendCharacter(changed, Change(NextCharacter(text, at)));
    return changed;
}
} // namespace

// --- characters ------------------------------------------------------------------------------------------------------

char32_t NextCharacter(std::string_view text, size_t& at)
{
    uint8_t lead = text[at++];
    if (lead < 0x80) return lead;
    int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    // On failure `at` has moved by one byte only, so reading resumes at the very next byte. C0 and
    // C1 could only begin overlong forms.
    if (lead < 0xC2 || lead > 0xF4 || text.size() - at < size_t(more)) return kReplacement;
    // Keeps the lead byte's own bits: 5, 4 or 3 for one, two or three further bytes.
    char32_t character = lead & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        if (!IsContinuation(text[at + i])) return kReplacement;
        character = character << 6 | (text[at + i] & 0x3F);
    }
    constexpr char32_t kLeast[] = {0, 0x80, 0x800, 0x10000};
    // E0 80 AF would give 0x2F, below the 0x800 that three bytes must reach. D800 to DFFF pass,
    // which keeps lone halves alive.
    if (character < kLeast[more] || character > 0x10FFFF) return kReplacement;
    at += more;
    return character;
}

void AppendCharacter(std::string& text, char32_t c)
{
    if (c < 0x80) {
        text += char(c);
    } else if (c < 0x800) {
        text += char(0xC0 | c >> 6);
        text += char(0x80 | (c & 0x3F));
    } else if (c < 0x10000) {
        text += char(0xE0 | c >> 12);
        text += char(0x80 | (c >> 6 & 0x3F));
        text += char(0x80 | (c & 0x3F));
    } else {
        text += char(0xF0 | c >> 18);
        text += char(0x80 | (c >> 12 & 0x3F));
        text += char(0x80 | (c >> 6 & 0x3F));
        text += char(0x80 | (c & 0x3F));
    }
}

bool IsLetter(char32_t c)
{
    Kind kind = Find(c).kind;
    return kind == Kind::Letter || kind == Kind::Upper || kind == Kind::Lower;
}
bool IsDigit(char32_t c) { return Find(c).kind == Kind::Digit; }
bool IsUpper(char32_t c) { return Find(c).kind == Kind::Upper; }
bool IsLower(char32_t c) { return Find(c).kind == Kind::Lower; }
bool IsBlank(char32_t c)
{
    return c == ' ' || (c >= 9 && c <= 13) || c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) ||
           c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}
char32_t ToUpper(char32_t c) { return c + Find(c).upper; }
char32_t ToLower(char32_t c) { return c + Find(c).lower; }

// --- UTF-16 units ----------------------------------------------------------------------------------------------------

std::u16string ToUtf16(std::string_view text)
{
    std::u16string units;
    units.reserve(text.size());
    for (char32_t c : Characters(text)) {
        if (c >= 0x10000) {
            // 0xD7C0 is 0xD800 less 0x40, which takes off the 0x10000 as well: U+1F600 gives D7C0
            // + 7D = D83D, then DE00.
            units += char16_t(0xD7C0 + (c >> 10));
            units += char16_t(0xDC00 | (c & 0x3FF));
        } else {
            units += char16_t(c);
        }
    }
    return units;
}

std::string ToUtf8(std::u16string_view units)
{
    std::string text;
    text.reserve(units.size());
    for (size_t i = 0; i < units.size(); ++i) {
        char32_t c = units[i];
        // A high half joins only a low half right behind it, which ++i then skips.
        if (IsHighHalf(c) && i + 1 < units.size() && IsLowHalf(units[i + 1]))
            c = 0x10000 + ((c & 0x3FF) << 10) + (units[++i] & 0x3FF);
        AppendCharacter(text, c);
    }
    return text;
}

size_t Utf16Length(std::string_view text)
{
    auto isSpecial = [](char c) { return uint8_t(c) >= 0x80; };
    auto length = size_t(std::ranges::find_if(text, isSpecial) - text.begin()); // most texts have nothing else
    for (char32_t c : Characters(text.substr(length))) length += c >= 0x10000 ? 2 : 1;
    return length;
}

std::string_view Utf16Part(std::string_view text, size_t start, size_t length)
{
    // A text never has more units than bytes, so a greater length means up to the end, and start +
    // npos cannot wrap.
    size_t end = length > text.size() ? std::string_view::npos : start + length;
    size_t first = text.size(), last = text.size(), at = 0;
    for (size_t unit = 0; at < text.size();) {
        size_t before = at;
        size_t next = unit + (NextCharacter(text, at) >= 0x10000 ? 2 : 1);
        // A pair that begins before start is left out, but the end stays: U+1F600 and "ab" with
        // start 1, length 2 give "a".
        if (unit >= start) first = std::min(first, before);
        if (next > end) {
            last = before;
            break;
        }
        unit = next;
    }
    return first < last ? text.substr(first, last - first) : std::string_view();
}

// --- case and comparison ---------------------------------------------------------------------------------------------

std::string ToUpper(std::string_view text) { return Changed<ToUpper>(text); }
std::string ToLower(std::string_view text) { return Changed<ToLower>(text); }

// Byte order in UTF-8 is also the order of character numbers, so nothing needs decoding.
int CompareOrdinal(std::string_view a, std::string_view b) { return a.compare(b); }

int CompareIgnoringCase(std::string_view a, std::string_view b)
{
    size_t i = 0, j = 0;
    while (i < a.size() && j < b.size()) {
        char32_t left = ToUpper(NextCharacter(a, i)), right = ToUpper(NextCharacter(b, j));
        if (left != right) return left < right ? -1 : 1;
    }
    // The text with something left is the greater: "ab" against "abc" gives 0 - 1 = -1.
    return int(i < a.size()) - int(j < b.size());
}

int CompareNames(std::string_view a, std::string_view b)
{
    int order = CompareIgnoringCase(a, b);
    return order ? order : -CompareOrdinal(a, b); // small letters have the higher numbers
}

bool Contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

// --- cutting and joining ---------------------------------------------------------------------------------------------

std::string_view TrimStart(std::string_view text)
{
    for (size_t at = 0, next = 0; at < text.size(); at = next)
        if (!IsBlank(NextCharacter(text, next))) return text.substr(at);
    return {};
}
std::string_view TrimEnd(std::string_view text)
{
    while (!text.empty()) {
        // Steps back to the lead byte, since a blank such as U+3000 takes three bytes.
        size_t last = text.size() - 1;
        while (last > 0 && IsContinuation(text[last])) --last;
        size_t at = last;
        if (!IsBlank(NextCharacter(text, at))) break;
        text = text.substr(0, last);
    }
    return text;
}
std::string_view Trim(std::string_view text) { return TrimEnd(TrimStart(text)); }
bool IsBlank(std::string_view text) { return TrimStart(text).empty(); }

std::vector<std::string_view> Split(std::string_view text, std::string_view separator, Empty empty)
{
    std::vector<std::string_view> pieces;
    auto add = [&](std::string_view piece) {
        if (!piece.empty() || empty == Empty::Keep) pieces.push_back(piece);
    };
    // An empty separator would match forever without moving on, so it skips the loop and the text
    // stays whole. With Keep, "a," gives "a" and an empty piece.
    while (!separator.empty()) {
        size_t end = text.find(separator);
        if (end == text.npos) break;
        add(text.substr(0, end));
        text.remove_prefix(end + separator.size());
    }
    add(text);
    return pieces;
}

std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view with)
{
    std::string replaced;
    while (!what.empty()) {
        size_t at = text.find(what);
        if (at == text.npos) break;
        replaced += text.substr(0, at);
        replaced += with;
        text.remove_prefix(at + what.size());
    }
    replaced += text;
    return replaced;
}

} // namespace engine
