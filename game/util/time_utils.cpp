#include "game/util/time_utils.h"
#include "engine/app/time.h"
#include "engine/base/culture.h"

namespace Krell::TimeUtils {

bool TryGetFromUnixTime(int64_t milliseconds, DateTime& date)
{
    try {
        date = FromUnixTime(milliseconds);
        return true;
    } catch (const std::out_of_range&) {
        date = {};
        return false;
    }
}
bool TryGetFromUnixTime(uint64_t milliseconds, DateTime& date)
{
    return TryGetFromUnixTime(Saturate<int64_t>(milliseconds), date);
}

int64_t ToUnixTimeMs(const DateTime& date)
{
    // In whole numbers: a double has no room for the ticks of our days.
    int64_t ticks = (date - Epoch).Ticks(), unit = TimeSpan::kTicksPerMillisecond;
    int64_t whole = ticks / unit, rest = ticks % unit;
    if (rest < 0) {
        rest += unit;
        --whole;
    }
    return whole + (rest * 2 > unit || (rest * 2 == unit && whole % 2 != 0));
}
int64_t ToUnixTimeSeconds(const DateTime& date)
{
    return (Time::ToUtc(date) - Epoch).Ticks() / TimeSpan::kTicksPerSecond;
}

namespace {
bool FromString(std::string_view text, std::string_view format, DateTime& date)
{
    auto read = DateTime::ParseExact(text, format);
    date = read.value_or(DateTime());
    return read.has_value();
}
} // namespace
bool DateFromString(std::string_view text, DateTime& date) { return FromString(text, DateStringFormat, date); }
bool DateTimeFromString(std::string_view text, DateTime& date) { return FromString(text, DateTimeStringFormat, date); }

std::string DateToString(const DateTime& date) { return date.ToText(DateStringFormat); }
std::string DateTimeToString(const DateTime& date) { return date.ToText(DateTimeStringFormat); }
std::string DateTimeToStringInvariant(const DateTime& date)
{
    return date.ToText(DateTimeStringFormat, &Culture::Invariant());
}

DateTime GetNextDatePastUtcMidnight(const DateTime& start, int64_t millisecondsPastMidnight)
{
    int64_t next = ToUnixTimeMs(start.Date()) + millisecondsPastMidnight;
    if (start >= FromUnixTime(next)) next += MillisecondsPerDay;
    return FromUnixTime(next);
}

} // namespace Krell::TimeUtils
