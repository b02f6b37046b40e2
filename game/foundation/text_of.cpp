/*
 * Fills the current language's percentage and multiplier texts; a bonus reuses the percentage text
 * behind a plus sign.
 */
#include "game/foundation/text_of.h"
#include "game/foundation/language_string_identifier.h"
#include <cmath>

namespace Krell {

std::string PercentText(const FormatArgument& value)
{
    return TextOf(LanguageStringIdentifier::LABEL_PROGRESS_PERCENTAGE, value);
}
std::string TimesText(const FormatArgument& value)
{
    return TextOf(LanguageStringIdentifier::LABEL_PRIZE_MULTIPLIER, value);
}
// Single precision alone would make "+70.00001%" of 1.7.
std::string BonusText(float multiplier)
{
    // 1.255 becomes 25500 after rounding, then 25.5: three decimals of a percent survive.
    return "+" + PercentText(float(std::round((double(multiplier) - 1) * 1e5) / 1e3));
}

} // namespace Krell
