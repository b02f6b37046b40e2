// Where the lines of a text may end, as the readers of each script expect it. Needs no font.
#pragma once
#include <string_view>

namespace engine {

bool IsEastAsian(char32_t c);
bool IsBreak(char32_t c);     // a blank at which a line may end; it isn't shown there
bool StandsAlone(char32_t c); // of scripts without blanks between words; Korean has them

struct LineEnd {
    size_t end, next; // where the blanks begin at which it ends, and the next line
};
// The line has room for the first `fits` letters of the text. It holds one letter at least.
LineEnd FindLineEnd(std::u32string_view text, size_t fits);

} // namespace engine
