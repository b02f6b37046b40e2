// Dates and spans of time, counted in ticks of 100 nanoseconds. What time it is now, and the device's zone, is known to
// engine/app/time.h alone.
#pragma once
#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

struct Culture;

class TimeSpan {
public:
    static constexpr int64_t kTicksPerMillisecond = 10'000;
    static constexpr int64_t kTicksPerSecond = 1000 * kTicksPerMillisecond;
    static constexpr int64_t kTicksPerMinute = 60 * kTicksPerSecond;
    static constexpr int64_t kTicksPerHour = 60 * kTicksPerMinute;
    static constexpr int64_t kTicksPerDay = 24 * kTicksPerHour;

    constexpr TimeSpan() = default;
    constexpr explicit TimeSpan(int64_t ticks) : m_ticks(ticks) {}
    constexpr TimeSpan(int hours, int minutes, int seconds)
        : m_ticks(hours * kTicksPerHour + minutes * kTicksPerMinute + seconds * kTicksPerSecond)
    {}
    // To the nearest tick. What does not fit, or is not a number, throws std::out_of_range.
    static TimeSpan FromDays(double days) { return From(days, kTicksPerDay); }
    static TimeSpan FromHours(double hours) { return From(hours, kTicksPerHour); }
    static TimeSpan FromMinutes(double minutes) { return From(minutes, kTicksPerMinute); }
    static TimeSpan FromSeconds(double seconds) { return From(seconds, kTicksPerSecond); }
    static TimeSpan FromMilliseconds(double milliseconds) { return From(milliseconds, kTicksPerMillisecond); }

    constexpr int64_t Ticks() const { return m_ticks; }
    // The span written as days, hours (0 to 23), minutes, seconds, milliseconds. All carry the span's sign.
    constexpr int Days() const { return int(m_ticks / kTicksPerDay); }
    constexpr int Hours() const { return int(m_ticks / kTicksPerHour % 24); }
    constexpr int Minutes() const { return int(m_ticks / kTicksPerMinute % 60); }
    constexpr int Seconds() const { return int(m_ticks / kTicksPerSecond % 60); }
    constexpr int Milliseconds() const { return int(m_ticks / kTicksPerMillisecond % 1000); }

    constexpr double TotalDays() const { return double(m_ticks) / kTicksPerDay; }
    constexpr double TotalHours() const { return double(m_ticks) / kTicksPerHour; }
    constexpr double TotalMinutes() const { return double(m_ticks) / kTicksPerMinute; }
    constexpr double TotalSeconds() const { return double(m_ticks) / kTicksPerSecond; }
    constexpr double TotalMilliseconds() const { return double(m_ticks) / kTicksPerMillisecond; }

    constexpr auto operator<=>(const TimeSpan&) const = default;
    TimeSpan operator+(TimeSpan other) const; // std::out_of_range when the result does not fit
    TimeSpan operator-(TimeSpan other) const;
    constexpr TimeSpan operator-() const { return TimeSpan(-m_ticks); }
    TimeSpan& operator+=(TimeSpan other) { return *this = *this + other; }
    TimeSpan& operator-=(TimeSpan other) { return *this = *this - other; }

    std::string ToText() const; // "[-][d.]hh:mm:ss[.fffffff]"

private:
    static TimeSpan From(double count, int64_t unit);
    int64_t m_ticks = 0;
};

// A moment between the years 1 and 9999, with a mark of what its clock means. The smallest value, the start of year 1,
// stands for "never". Comparison and subtraction look at the ticks alone: convert both sides to one kind first.
class DateTime {
public:
    enum class Kind { Unspecified = 0, Utc = 1, Local = 2 };
    static constexpr int64_t kMaxTicks = 3'155'378'975'999'999'999;
    static constexpr int64_t kUnixTicks = 621'355'968'000'000'000; // 1 January 1970

    constexpr DateTime() = default;
    // The constructors throw std::out_of_range when there is no such moment.
    explicit DateTime(int64_t ticks, Kind kind = Kind::Unspecified);
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, Kind kind = Kind::Unspecified);
    static DateTime FromUnixSeconds(int64_t seconds); // UTC
    static DateTime FromUnixMilliseconds(int64_t milliseconds);
    static constexpr DateTime Min() { return {}; }
    static DateTime Max() { return DateTime(kMaxTicks); }
    static bool IsValidDate(int year, int month, int day);
    static int DaysInMonth(int year, int month);

    constexpr int64_t Ticks() const { return m_ticks; }
    constexpr Kind GetKind() const { return m_kind; }
    DateTime WithKind(Kind kind) const { return DateTime(m_ticks, kind); } // the same ticks, nothing is converted

    int Year() const;
    int Month() const;     // 1 to 12
    int Day() const;       // 1 to 31
    int DayOfYear() const; // from 1
    int DayOfWeek() const; // Sunday 0 to Saturday 6
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    int Millisecond() const { return TimeOfDay().Milliseconds(); }
    DateTime Date() const { return DateTime(m_ticks - TimeOfDay().Ticks(), m_kind); } // midnight
    constexpr TimeSpan TimeOfDay() const { return TimeSpan(m_ticks % TimeSpan::kTicksPerDay); }

    // All throw std::out_of_range when the result leaves the years 1 to 9999. The kind stays.
    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const;
    DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
    DateTime& operator-=(TimeSpan span) { return *this = *this - span; }
    DateTime AddDays(double days) const { return *this + TimeSpan::FromDays(days); }
    DateTime AddHours(double hours) const { return *this + TimeSpan::FromHours(hours); }
    DateTime AddMinutes(double minutes) const { return *this + TimeSpan::FromMinutes(minutes); }
    DateTime AddSeconds(double seconds) const { return *this + TimeSpan::FromSeconds(seconds); }
    DateTime AddMonths(int months) const; // the 31st becomes the last day of a shorter month
    DateTime AddYears(int years) const { return AddMonths(years * 12); }

    constexpr TimeSpan operator-(const DateTime& other) const { return TimeSpan(m_ticks - other.m_ticks); }
    constexpr auto operator<=>(const DateTime& other) const { return m_ticks <=> other.m_ticks; }
    constexpr bool operator==(const DateTime& other) const { return m_ticks == other.m_ticks; }

    // --- texts -------------------------------------------------------------------------------------------------------
    // Patterns are made of d dd ddd dddd, M MM MMM MMMM, yy yyyy, H HH, h hh, m mm, s ss, f to fffffff, t tt and K (the
    // zone: "Z" for UTC, nothing otherwise). Other characters, and those within quotes or after a backslash, stand for
    // themselves. One letter alone names a whole form:
    //     "d" short date            12/18/2026                     "t" short time   3:04 PM
    //     "G" short date, long time 12/18/2026 3:04:02 PM          "T" long time    3:04:02 PM
    //     "o" round trip            2026-12-18T15:04:02.0000000Z
    // Names are English; the short date follows the culture, "en-US" when none is given. An unknown letter alone gives
    // the empty text.
    std::string ToText(std::string_view pattern = "G", const Culture* culture = nullptr) const;

    enum class Blanks { Strict, Allowed }; // allowed: also around the text and between its parts
    // The whole text in exactly this form, else none. Parts that the pattern lacks are the smallest ones.
    static std::optional<DateTime> ParseExact(std::string_view text, std::string_view pattern,
                                              Blanks blanks = Blanks::Strict, const Culture* culture = nullptr);
    // The forms that programs write: "yyyy-MM-dd" or "MM/dd/yyyy", alone or with "T" or a blank and a time with up to
    // seven decimals. A zone at the end ("Z", "+02:00") makes the result UTC, otherwise it is unspecified.
    static std::optional<DateTime> Parse(std::string_view text);

private:
    int64_t m_ticks = 0;
    Kind m_kind = Kind::Unspecified;
};

} // namespace engine

template<> struct std::hash<engine::DateTime> {
    size_t operator()(const engine::DateTime& date) const { return std::hash<int64_t>()(date.Ticks()); }
};
