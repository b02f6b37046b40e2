// Dates to and from Unix time, the date texts that the game stores and exchanges, and small questions about dates.
// Unless said otherwise no date is converted between local time and UTC.
#pragma once
#include "engine/base/date_time.h"
#include "engine/base/number.h"
#include "game/namespaces.h"

namespace Krell::TimeUtils {

inline constexpr int NanosecondsPerMicrosecond = 1000;
inline constexpr int MicrosecondsPerMillisecond = 1000;
inline constexpr int MillisecondsPerSecond = 1000;
inline constexpr double SecondsPerMillisecond = 0.001;
inline constexpr int SecondsPerMinute = 60;
inline constexpr int MinutesPerHour = 60;
inline constexpr int HoursPerDay = 24;
inline constexpr int SecondsPerHour = 3600;
inline constexpr int SecondsPerDay = 86400;
inline constexpr int NanosecondsPerMillisecond = 1000000;
inline constexpr int MillisecondsPerHour = 3600000;
inline constexpr int MillisecondsPerMinute = 60000;
inline constexpr int MillisecondsPerDay = 86400000;
inline constexpr const char* DateTimeStringFormat = "dd/MM/yyyy HH:mm";
inline constexpr const char* DateStringFormat = "dd/MM/yyyy";
inline const DateTime Epoch(DateTime::kUnixTicks, DateTime::Kind::Utc);

// --- Unix time -------------------------------------------------------------------------------------------------------
// A UTC date; std::out_of_range beyond the year 9999.
template<std::integral T> DateTime FromUnixTime(T milliseconds)
{
    return DateTime::FromUnixMilliseconds(Saturate<int64_t>(milliseconds));
}
// The start of year 1 when there is no such date.
bool TryGetFromUnixTime(int64_t milliseconds, DateTime& date);
bool TryGetFromUnixTime(uint64_t milliseconds, DateTime& date);
int64_t ToUnixTimeMs(const DateTime& date); // by its ticks, whatever its kind; to the nearest one, halves to even
inline int64_t ToUnixTime(const DateTime& date) { return ToUnixTimeMs(date); }
int64_t ToUnixTimeSeconds(const DateTime& date); // a date that is not in UTC is converted first

// --- texts -----------------------------------------------------------------------------------------------------------
bool DateFromString(std::string_view text, DateTime& date);     // "31/12/2024"
bool DateTimeFromString(std::string_view text, DateTime& date); // "31/12/2024 18:30"
std::string DateToString(const DateTime& date);
std::string DateTimeToString(const DateTime& date);
std::string DateTimeToStringInvariant(const DateTime& date);

// --- spans -----------------------------------------------------------------------------------------------------------
inline double MillisecondsToSeconds(int64_t milliseconds) { return milliseconds * SecondsPerMillisecond; }
inline float DeltaMillisecondsToSeconds(int64_t milliseconds) { return float(milliseconds * SecondsPerMillisecond); }
inline int DeltaSecondsToMilliseconds(float seconds) { return int(seconds * MillisecondsPerSecond); }
inline int64_t SecondsToMilliseconds(double seconds) { return int64_t(seconds * MillisecondsPerSecond); }

// --- questions -------------------------------------------------------------------------------------------------------
// The next daily reset after the start, so many milliseconds past midnight. UTC.
DateTime GetNextDatePastUtcMidnight(const DateTime& start, int64_t millisecondsPastMidnight);
// Whether the threshold lies behind the previous check and not after now. Unix times or dates.
template<class T> bool HasTimePassedThresholdSinceLastCheck(const T& previousCheck, const T& threshold, const T& now)
{
    return previousCheck < threshold && threshold <= now;
}
inline DateTime Min(const DateTime& a, const DateTime& b) { return b < a ? b : a; }
inline DateTime Max(const DateTime& a, const DateTime& b) { return b > a ? b : a; }
inline DateTime Clamp(const DateTime& date, const DateTime& min, const DateTime& max)
{
    return date < min ? min : date > max ? max : date;
}

} // namespace Krell::TimeUtils
