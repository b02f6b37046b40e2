/*
 * Writes numbers with the current language's separators for CachedFormattedNumber, which calls in
 * only when the value or the form has changed.
 */
#include "game/foundation/cached_text.h"
#include "game/foundation/text_of.h"

namespace Krell::detail {

template<class T> static std::string Write(T value, std::string_view format)
{
    return ToText(value, format, NumberSigns())
        .value_or(std::string(format)); // a form that can't be read shows
}
std::string ToLanguageText(float value, std::string_view format) { return Write(value, format); }
// Widened to int64_t before the shared template formats it.
std::string ToLanguageText(int value, std::string_view format) { return Write(int64_t(value), format); }

} // namespace Krell::detail
