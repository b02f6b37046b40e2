/*
 * Does the arithmetic of dates and spans on one count of ticks, and turns dates into text and
 * back. Calendar fields are worked out from the ticks when asked for; results outside the years 1
 * to 9999 throw. For texts, a pattern is first expanded if it is a single letter, then cut into
 * fields and literals by one reader. Writing appends each piece, while parsing feeds each to a
 * second reader that eats the text from the front and checks the collected values at the end. Text
 * that doesn't fit gives an empty result, not an exception.
 */
#include "engine/base/date_time.h"
#include "engine/base/culture.h"
#include "engine/base/text.h"
#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <stdexcept>

namespace engine {

namespace {
// Ticks count from 1 January of year 1, the chrono calendar from 1970; this is the distance in
// days.
constexpr int64_t kDaysToUnix = DateTime::kUnixTicks / TimeSpan::kTicksPerDay;

std::chrono::year_month_day Calendar(int64_t ticks)
{
    return std::chrono::sys_days(std::chrono::days(ticks / TimeSpan::kTicksPerDay - kDaysToUnix));
}
// The date must be valid already: chrono would carry a day past the month's end into the next
// month.
int64_t TicksOf(int year, int month, int day)
{
    auto date = std::chrono::year(year) / month / day;
    return (std::chrono::sys_days(date).time_since_epoch().count() + kDaysToUnix) * TimeSpan::kTicksPerDay;
}
// Checked by the builtin because signed overflow is undefined and can't be tested for afterwards.
int64_t Added(int64_t a, int64_t b)
{
    int64_t sum;
    if (__builtin_add_overflow(a, b, &sum)) throw std::out_of_range("The span of time is too long.");
    return sum;
}
// Pads with zeros but never shortens: 7 in two places is "07", 2024 stays "2024". A minus sign
// would count as a place, so callers pass no negative values.
std::string Digits(int64_t value, int count)
{
    auto digits = std::to_string(value);
    return digits.size() < size_t(count) ? std::string(count - digits.size(), '0') + digits : digits;
}

constexpr std::array<std::string_view, 7> kDays = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                                   "Thursday", "Friday", "Saturday"};
constexpr std::array<std::string_view, 12> kMonths = {"January",   "February", "March",    "April",
                                                      "May",       "June",     "July",     "August",
                                                      "September", "October",  "November", "December"};

// A whole form that is named by one letter.
std::string Expand(std::string_view pattern, const Culture* culture)
{
    // A single letter is thus never a field: "d" is the short date, and "M" ends in the default
    // case as an empty pattern.
    if (pattern.size() != 1) return std::string(pattern);
    // No culture means the US one. Only the invariant culture has an empty name, and it alone gets
    // 24 hours here: "G" with "de" becomes "dd.MM.yyyy h:mm:ss tt".
    bool invariant = culture && culture->name.empty();
    std::string date((culture ? *culture : Culture::EnglishUS()).shortDatePattern);
    switch (pattern[0]) {
    case 'd': return date;
    case 't': return invariant ? "HH:mm" : "h:mm tt";
    case 'T': return invariant ? "HH:mm:ss" : "h:mm:ss tt";
    case 'G': return date + (invariant ? " HH:mm:ss" : " h:mm:ss tt");
    case 'o':
    case 'O': return "yyyy-MM-dd'T'HH:mm:ss.fffffffK";
    default: return {};
    }
}

// Cuts a pattern into fields (a letter and how often it stands there) and texts that stand for themselves.
class PatternReader {
public:
    // Keeps a view, as do the literals it hands out, so the pattern must outlive the reader.
    explicit PatternReader(std::string_view pattern) : m_rest(pattern) {}
    char letter = 0; // 0 for a text
    int count = 0;
    std::string_view literal;

    // "dd.MM" comes out as d twice, the text ".", then M twice. After true, either letter and
    // count are valid or, with letter 0, the literal.
    bool Next()
    {
        if (m_rest.empty()) return false;
        char first = m_rest[0];
        letter = 0;
        if (std::string_view("dMyHhmsftK").find(first) != std::string_view::npos) {
            letter = first;
            count = int(std::min(m_rest.find_first_not_of(first), m_rest.size()));
            m_rest.remove_prefix(count);
        } else if (first == '\'' || first == '"') {
            // A quote that is never closed reaches to the end of the pattern.
            size_t end = std::min(m_rest.find(first, 1), m_rest.size());
            literal = m_rest.substr(1, end - 1);
            m_rest.remove_prefix(std::min(end + 1, m_rest.size()));
        } else {
            // A backslash makes the next character a text even if it is a field letter; at the
            // very end it yields an empty text.
            if (first == '\\') m_rest.remove_prefix(1);
            literal = m_rest.substr(0, 1);
            m_rest.remove_prefix(literal.size());
        }
        return true;
    }

private:
    std::string_view m_rest;
};

// Reads a date from the front of a text, piece by piece. Whatever does not fit makes the whole attempt fail.
class DateReader {
public:
    // Fields that the pattern doesn't mention keep their defaults, so a time alone falls on 1
    // January of year 1.
    DateReader(std::string_view text, bool blanks) : m_rest(text), m_blanks(blanks) {}

    bool Read(char letter, int count)
    {
        SkipBlanks();
        switch (letter) {
        // Up to two letters give the least number of digits, with two as the most: "d" takes 5 and
        // 05, "dd" only 05. Three letters mean the short name, more the full one. The name of a
        // weekday is read but doesn't influence the date.
        case 'd': return count <= 2 ? Number(count, 2, m_day) : Name(kDays, count == 3, m_ignored);
        case 'M': return count <= 2 ? Number(count, 2, m_month) : Name(kMonths, count == 3, m_month);
        case 'y':
            if (count > 2) return Number(count, count, m_year);
            if (!Number(count, 2, m_year)) return false;
            // Two-digit years turn at 30: 29 is 2029, 30 is 1930.
            m_year += m_year < 30 ? 2000 : 1900;
            return true;
        case 'H': return Number(count, 2, m_hour);
        // Also marks the hour as one of a twelve-hour clock, which Finish() converts once AM or PM
        // is known.
        case 'h': return Number(count, 2, m_hour) && m_hour >= 1 && (m_twelve = true);
        case 'm': return Number(count, 2, m_minute);
        case 's': return Number(count, 2, m_second);
        case 'f': return Fraction(count, count);
        case 't': return Half(count);
        case 'K': return Zone();
        }
        return false;
    }
    bool Read(std::string_view literal)
    {
        // With blanks allowed, a literal of blanks alone shrinks to nothing and so fits whether or
        // not the text has any.
        if (m_blanks) {
            literal = Trim(literal);
            SkipBlanks();
        }
        if (!m_rest.starts_with(literal)) return false;
        m_rest.remove_prefix(literal.size());
        return true;
    }
    bool Take(char c) { return Next(c) && (m_rest.remove_prefix(1), true); }
    bool Next(char c) const { return !m_rest.empty() && m_rest[0] == c; }

    // 1 to 7 decimals of a second. More are read and cut off.
    bool Fraction(int least, int most)
    {
        int digits = 0;
        int64_t ticks = 0;
        for (; digits < most && !m_rest.empty() && m_rest[0] >= '0' && m_rest[0] <= '9'; ++digits) {
            if (digits < 7) ticks = ticks * 10 + m_rest[0] - '0';
            m_rest.remove_prefix(1);
        }
        // Fills up to seven places, the size of a tick: ".5" becomes 5,000,000 ticks.
        for (int i = digits; i < 7; ++i) ticks *= 10;
        m_fraction = ticks;
        return digits >= least;
    }
    // The zone may be missing: this still succeeds, and the empty m_offset tells Finish() not to
    // make the result UTC.
    bool Zone()
    {
        if (Take('Z')) {
            m_offset = TimeSpan();
        } else if (Next('+') || Next('-')) {
            int sign = Next('-') ? -1 : 1, hours, minutes;
            m_rest.remove_prefix(1);
            // The colon is optional, since the result of Take is dropped: "+05:30" and "+0530" are
            // the same. Offsets go up to 14:59.
            if (!Number(2, 2, hours) || (Take(':'), !Number(2, 2, minutes)) || hours > 14 || minutes > 59) return false;
            m_offset = TimeSpan(sign * hours, sign * minutes, 0);
        }
        return true;
    }

    std::optional<DateTime> Finish()
    {
        SkipBlanks();
        // Text left over is a failure, too. The checks from here on come before the DateTime is
        // made because its constructor throws on bad values, while a reader has to answer with
        // none.
        if (!m_rest.empty() || !DateTime::IsValidDate(m_year, m_month, m_day)) return {};
        if (m_twelve && m_hour > 12) return {};
        // 12 AM becomes 0, 12 PM stays 12 and 3 PM becomes 15.
        if (m_twelve) m_hour = m_hour % 12 + (m_afternoon ? 12 : 0);
        if (m_hour > 23 || m_minute > 59 || m_second > 59) return {};
        int64_t ticks = DateTime(m_year, m_month, m_day, m_hour, m_minute, m_second).Ticks() + m_fraction;
        if (!m_offset) return DateTime(ticks);
        // Local time minus its offset is UTC: 12:00+02:00 becomes 10:00. Near either end of the
        // calendar that can leave the range, for example at midnight on the first day of year 1
        // with +01:00.
        ticks -= m_offset->Ticks();
        if (ticks < 0 || ticks > DateTime::kMaxTicks) return {};
        return DateTime(ticks, DateTime::Kind::Utc);
    }

private:
    void SkipBlanks()
    {
        if (m_blanks) m_rest = TrimStart(m_rest);
    }
    // Stops after the most digits allowed, so that fields without a separator work: "yyyyMMdd"
    // splits "20240305" into 2024, 03 and 05.
    bool Number(int least, int most, int& value)
    {
        int digits = 0;
        value = 0;
        for (; digits < most && !m_rest.empty() && m_rest[0] >= '0' && m_rest[0] <= '9'; ++digits) {
            value = value * 10 + m_rest[0] - '0';
            m_rest.remove_prefix(1);
        }
        return digits >= least;
    }
    template<size_t N> bool Name(const std::array<std::string_view, N>& names, bool isShort, int& value)
    {
        for (size_t i = 0; i < N; ++i) {
            auto name = isShort ? names[i].substr(0, 3) : names[i];
            if (!EqualIgnoringCase(m_rest.substr(0, name.size()), name)) continue;
            m_rest.remove_prefix(name.size());
            // Counted from 1, as months are: January is index 0 and gives 1.
            value = int(i) + 1;
            return true;
        }
        return false;
    }
    // "t" takes the A or P alone, "tt" needs the M as well, in either case of letters. It also
    // turns the twelve-hour clock on, so an hour read by "H" is converted like one read by "h".
    bool Half(int count)
    {
        auto half = ToUpper(m_rest.substr(0, std::min(count, 2)));
        m_afternoon = half.starts_with('P');
        m_twelve = true;
        if (half.empty() || (half[0] != 'A' && half[0] != 'P') || (count > 1 && half.substr(1) != "M")) return false;
        m_rest.remove_prefix(half.size());
        return true;
    }

    std::string_view m_rest;
    bool m_blanks, m_twelve = false, m_afternoon = false;
    int m_year = 1, m_month = 1, m_day = 1, m_hour = 0, m_minute = 0, m_second = 0, m_ignored = 0;
    int64_t m_fraction = 0;
    std::optional<TimeSpan> m_offset;
};
} // namespace

// --- TimeSpan --------------------------------------------------------------------------------------------------------

TimeSpan TimeSpan::From(double count, int64_t unit)
{
    double ticks = std::round(count * double(unit));
    // Written as a negation so that NaN fails as well. The limit lies just below 2^63, about
    // 9.22e18, beyond which the cast would be undefined.
    if (!(std::abs(ticks) < 9.2e18)) throw std::out_of_range("The span of time is too long, or not a number.");
    return TimeSpan(int64_t(ticks));
}
TimeSpan TimeSpan::operator+(TimeSpan other) const { return TimeSpan(Added(m_ticks, other.m_ticks)); }
// Not done by adding the negative, because the smallest int64_t has no positive counterpart.
TimeSpan TimeSpan::operator-(TimeSpan other) const
{
    int64_t difference;
    if (__builtin_sub_overflow(m_ticks, other.m_ticks, &difference))
        throw std::out_of_range("The span of time is too long.");
    return TimeSpan(difference);
}

std::string TimeSpan::ToText() const
{
    // The sign is written once in front, so the parts lose theirs. Days and decimals appear only
    // when they aren't zero; half a second is always ".5000000", with all seven places.
    std::string text = m_ticks < 0 ? "-" : "";
    if (Days()) text += std::to_string(std::abs(Days())) + ".";
    text += Digits(std::abs(Hours()), 2) + ":" + Digits(std::abs(Minutes()), 2) + ":" + Digits(std::abs(Seconds()), 2);
    if (int64_t rest = std::abs(m_ticks % kTicksPerSecond)) text += "." + Digits(rest, 7);
    return text;
}

// --- DateTime --------------------------------------------------------------------------------------------------------

DateTime::DateTime(int64_t ticks, Kind kind) : m_ticks(ticks), m_kind(kind)
{
    if (ticks < 0 || ticks > kMaxTicks) throw std::out_of_range("The date lies outside the years 1 to 9999.");
}
DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Kind kind) : m_kind(kind)
{
    auto within = [](int value, int end) { return value >= 0 && value < end; };
    if (!IsValidDate(year, month, day) || !within(hour, 24) || !within(minute, 60) || !within(second, 60))
        throw std::out_of_range("There is no such date or time of day.");
    m_ticks = TicksOf(year, month, day) + TimeSpan(hour, minute, second).Ticks();
}
DateTime DateTime::FromUnixSeconds(int64_t seconds)
{
    // Clamping keeps the product from overflowing and hides no error: a value cut to the upper or
    // lower limit still lands outside the calendar, and the constructor throws.
    constexpr int64_t kLimit = kMaxTicks / TimeSpan::kTicksPerSecond;
    return DateTime(kUnixTicks + std::clamp(seconds, -kLimit, kLimit) * TimeSpan::kTicksPerSecond, Kind::Utc);
}
DateTime DateTime::FromUnixMilliseconds(int64_t milliseconds)
{
    constexpr int64_t kLimit = kMaxTicks / TimeSpan::kTicksPerMillisecond;
    return DateTime(kUnixTicks + std::clamp(milliseconds, -kLimit, kLimit) * TimeSpan::kTicksPerMillisecond, Kind::Utc);
}

bool DateTime::IsValidDate(int year, int month, int day)
{
    // The month is checked before DaysInMonth is asked, which relies on a real one.
    return year >= 1 && year <= 9999 && month >= 1 && month <= 12 && day >= 1 && day <= DaysInMonth(year, month);
}
int DateTime::DaysInMonth(int year, int month)
{
    return int(unsigned((std::chrono::year(year) / month / std::chrono::last).day()));
}

int DateTime::Year() const { return int(Calendar(m_ticks).year()); }
int DateTime::Month() const { return int(unsigned(Calendar(m_ticks).month())); }
int DateTime::Day() const { return int(unsigned(Calendar(m_ticks).day())); }
int DateTime::DayOfYear() const { return int((m_ticks - TicksOf(Year(), 1, 1)) / TimeSpan::kTicksPerDay) + 1; }
// Day 0 was a Monday, hence the 1: Sunday is 0, as in kDays. 1 January 1970 is day 719162, and
// 719163 % 7 = 4, a Thursday.
int DateTime::DayOfWeek() const { return int((m_ticks / TimeSpan::kTicksPerDay + 1) % 7); }

DateTime DateTime::operator+(TimeSpan span) const { return DateTime(Added(m_ticks, span.Ticks()), m_kind); }
// Goes through TimeSpan for its overflow check; the constructor then checks the range of the date.
DateTime DateTime::operator-(TimeSpan span) const { return DateTime((TimeSpan(m_ticks) - span).Ticks(), m_kind); }

DateTime DateTime::AddMonths(int months) const
{
    // Months counted from year 0, so 12 is the first valid one and 120,000 would be January 10000.
    // 31 January 2024 plus one month: 24288 + 1 = 24289, which is year 2024, month 2, and the day
    // is cut from 31 to 29.
    int64_t count = int64_t(Year()) * 12 + Month() - 1 + months;
    if (count < 12 || count >= 120'000) throw std::out_of_range("The date lies outside the years 1 to 9999.");
    int year = int(count / 12), month = int(count % 12) + 1;
    return DateTime(TicksOf(year, month, std::min(Day(), DaysInMonth(year, month))) + TimeOfDay().Ticks(), m_kind);
}

// --- texts -----------------------------------------------------------------------------------------------------------

std::string DateTime::ToText(std::string_view pattern, const Culture* culture) const
{
    std::string text, expanded = Expand(pattern, culture);
    PatternReader reader(expanded);
    while (reader.Next()) {
        int count = reader.count;
        switch (reader.letter) {
        case 0: text += reader.literal; break;
        case 'd':
            if (count <= 2)
                text += Digits(Day(), count);
            else
                text += kDays[DayOfWeek()].substr(0, count == 3 ? 3 : std::string_view::npos);
            break;
        case 'M':
            if (count <= 2)
                text += Digits(Month(), count);
            else
                text += kMonths[Month() - 1].substr(0, count == 3 ? 3 : std::string_view::npos);
            break;
        // 2005 is "5" with y, "05" with yy and "2005" with yyyy.
        case 'y': text += count <= 2 ? Digits(Year() % 100, count) : Digits(Year(), count); break;
        case 'H': text += Digits(Hour(), std::min(count, 2)); break;
        // Midnight and noon both show 12: (0 + 11) % 12 + 1 = 12, while 13 gives 1.
        case 'h': text += Digits((Hour() + 11) % 12 + 1, std::min(count, 2)); break;
        case 'm': text += Digits(Minute(), std::min(count, 2)); break;
        case 's': text += Digits(Second(), std::min(count, 2)); break;
        // Padded to seven places first, then cut, not rounded: 0.0129 s is "0129000", and "fff"
        // writes "012".
        case 'f': text += Digits(m_ticks % TimeSpan::kTicksPerSecond, 7).substr(0, count); break;
        case 't': text += std::string_view(Hour() < 12 ? "AM" : "PM").substr(0, count); break;
        case 'K': text += m_kind == Kind::Utc ? "Z" : ""; break;
        }
    }
    return text;
}

std::optional<DateTime> DateTime::ParseExact(std::string_view text, std::string_view pattern, Blanks blanks,
                                             const Culture* culture)
{
    std::string expanded = Expand(pattern, culture);
    // Without this an empty text would fit an unknown one-letter form and yield the default date.
    if (expanded.empty()) return {};
    PatternReader fields(expanded);
    DateReader reader(text, blanks == Blanks::Allowed);
    while (fields.Next())
        if (!(fields.letter ? reader.Read(fields.letter, fields.count) : reader.Read(fields.literal))) return {};
    return reader.Finish();
}

std::optional<DateTime> DateTime::Parse(std::string_view text)
{
    text = Trim(text);
    DateReader reader(text, false);
    // Each call goes on where the last one stopped, as all share the one reader; that lets the
    // optional parts follow one by one.
    auto read = [&](std::string_view pattern) {
        PatternReader fields(pattern);
        while (fields.Next())
            if (!(fields.letter ? reader.Read(fields.letter, fields.count) : reader.Read(fields.literal))) return false;
        return true;
    };
    // A dash in fifth place tells the year-first form from the American one.
    // "2024-03-05T14:07:09.25+01:00" ends as 13:07:09.25 UTC.
    if (!read(text.size() > 4 && text[4] == '-' ? "yyyy-MM-dd" : "M/d/yyyy")) return {};
    if (reader.Take('T') || reader.Take(' ')) {
        if (!read("H:mm")) return {};
        if (reader.Take(':') && !read("ss")) return {};
        if (reader.Take('.') && !reader.Fraction(1, 20)) return {};
        if (reader.Take(' ') && !read("tt")) return {};
        if (!reader.Zone()) return {};
    }
    return reader.Finish();
}

} // namespace engine
