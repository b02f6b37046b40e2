#include "engine/render/line_breaks.h"
#include "engine/base/text.h"

namespace engine {

bool IsEastAsian(char32_t c) { return (c >= 0x2e80 && c < 0xfb00) || (c >= 0xff00 && c < 0xfff0); }
bool IsBreak(char32_t c) { return c == ' ' || c == '\t' || c == 0x200b; }
bool StandsAlone(char32_t c) { return IsEastAsian(c) && !(c >= 0xac00 && c < 0xd7b0) && !(c >= 0x3130 && c < 0x3190); }

namespace {
bool NeverBegins(char32_t c)
{
    return std::u32string_view(U"、。，．・：；？！ー～」』）】〕〉》々ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ,.:;?!)%…”’»").find(c) !=
           std::u32string_view::npos;
}
bool NeverEnds(char32_t c) { return std::u32string_view(U"「『（【〔〈《(“‘«").find(c) != std::u32string_view::npos; }

bool IsKatakana(char32_t c) { return c >= 0x30a1 && c < 0x3100 && c != U'・'; }

// Whether a new line may begin with the letter, or behind it if it is a blank: not within "1 000", "25個" or リング, or
// before " !".
bool MayBreak(std::u32string_view text, size_t at)
{
    if (at == 0) return false;
    bool isBlank = IsBreak(text[at]);
    if (!isBlank && !StandsAlone(text[at]) && !StandsAlone(text[at - 1])) return false;
    if (!isBlank && text.size() - at < 3) return false; // nobody likes す。 on the last line
    char32_t before = text[at - 1], after = isBlank && at + 1 < text.size() ? text[at + 1] : text[at];
    if (IsDigit(before) && (isBlank ? IsDigit(after) : StandsAlone(after))) return false;
    if (IsKatakana(before) && IsKatakana(after)) return false;
    return !NeverBegins(after) && !NeverEnds(before);
}
} // namespace

LineEnd FindLineEnd(std::u32string_view text, size_t fits)
{
    if (fits >= text.size()) return {text.size(), text.size()};
    size_t end = fits;
    while (end > 0 && !MayBreak(text, end)) --end;
    if (end == 0) end = std::max<size_t>(fits, 1);
    size_t next = end;
    while (next < text.size() && IsBreak(text[next])) ++next;
    while (end > 0 && IsBreak(text[end - 1])) --end;
    return {end, next};
}

} // namespace engine
