/*
 * Chooses one of three language texts by a span's whole days and fills in its numbers; the public
 * functions differ only in the texts they pass.
 */
#include "game/foundation/time_display.h"
#include "engine/base/format.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"

namespace Krell::TimeDisplayUtility {

using Id = LanguageStringIdentifier;

static std::string Write(TimeSpan span, Id days, Id oneDay, Id time)
{
    auto strings = QXLanguage::Strings();
    auto format = [&](Id id) { return strings ? strings->GetString(id).value_or("") : ""; };
    // Only this text gets the days, as {0}; in the other two {0} is the hours. 2 days 3 h fills in
    // 2 first, 1 day 3 h fills in 3.
    if (span.Days() >= 2) return Format(format(days), span.Days(), span.Hours(), span.Minutes(), span.Seconds());
    return Format(format(span.Days() == 1 ? oneDay : time), span.Hours(), span.Minutes(), span.Seconds());
}
std::string FormatTimeStartsIn(TimeSpan span)
{
    return Write(span, Id::LABEL_DAYS_START, Id::LABEL_1DAY_START, Id::LABEL_TIME_START);
}
std::string FormatTimeRemaining(TimeSpan span)
{
    return Write(span, Id::LABEL_DAYS_LEFT, Id::LABEL_1DAY_LEFT, Id::LABEL_TIME_LEFT);
}
std::string FormatTimeRemainingSimple(TimeSpan span)
{
    return Write(span, Id::LABEL_DAYS_LEFT_SIMPLE, Id::LABEL_1DAY_LEFT_SIMPLE, Id::LABEL_TIME_LEFT_SIMPLE);
}

} // namespace Krell::TimeDisplayUtility
