/*
 * Checks calendar arithmetic, signed time spans, dates written and read by pattern, and the choice
 * of a culture for a device. Constructors and arithmetic answer a value out of range by throwing,
 * while ParseExact and Parse return an empty optional, so the tests expect one or the other.
 * Patterns are checked by a round trip: a date is written, read back and compared.
 */
#include "engine/base/culture.h"
#include "engine/base/date_time.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace engine;
using Kind = DateTime::Kind;

namespace {

// Hour 15 tells the 24-hour clock from the 12-hour one, and the one-digit day and second show
// whether a pattern pads. The Utc kind puts the Z at the end of the "o" form.
const DateTime kAfternoon(2026, 12, 8, 15, 4, 2, Kind::Utc);

TEST(DateTimeTest, KnowsTheCalendar)
{
    EXPECT_EQ(DateTime(1970, 1, 1).Ticks(), DateTime::kUnixTicks);
    EXPECT_EQ(DateTime(9999, 12, 31, 23, 59, 59).Ticks() / TimeSpan::kTicksPerSecond,
              DateTime::kMaxTicks / TimeSpan::kTicksPerSecond);
    DateTime leap(2024, 2, 29, 12);
    EXPECT_EQ(leap.DayOfYear(), 60);
    EXPECT_EQ(leap.DayOfWeek(), 4); // a Thursday
    // 2025 has no 29 February, so the day is cut to the month's last and the hour stays. Going
    // back 14 months reaches December 2022, which has a 29th, so nothing is cut there.
    EXPECT_EQ(leap.AddYears(1), DateTime(2025, 2, 28, 12));
    EXPECT_EQ(leap.AddMonths(-14), DateTime(2022, 12, 29, 12));
    EXPECT_EQ(leap.AddDays(1).Date(), DateTime(2024, 3, 1));
    EXPECT_EQ(DateTime().DayOfWeek(), 1);
    EXPECT_EQ((kAfternoon + TimeSpan(1, 0, 0)).GetKind(), Kind::Utc);

    EXPECT_THROW(DateTime(2023, 2, 29), std::out_of_range);
    EXPECT_THROW(DateTime::Max().AddDays(1), std::out_of_range);
    // The default value is the earliest one, so a single tick less is already out of range.
    EXPECT_THROW(DateTime() - TimeSpan(1), std::out_of_range);
    EXPECT_THROW(DateTime::FromUnixMilliseconds(INT64_MAX), std::out_of_range);
    // NaN compares false with both limits, so a plain test for too small or too large would let it
    // through.
    EXPECT_THROW(TimeSpan::FromSeconds(std::nan("")), std::out_of_range);
}

TEST(DateTimeTest, SpansCarryTheirSign)
{
    TimeSpan span = TimeSpan::FromSeconds(-93784.5); // 1 day, 2 hours, 3 minutes and 4.5 seconds ago
    // Each part has the sign, so the parts add up to the span: -86400 - 7200 - 180 - 4 - 0.5 =
    // -93784.5.
    EXPECT_EQ(span.Days(), -1);
    EXPECT_EQ(span.Hours(), -2);
    EXPECT_EQ(span.Minutes(), -3);
    EXPECT_EQ(span.Seconds(), -4);
    EXPECT_EQ(span.Milliseconds(), -500);
    EXPECT_EQ(span.ToText(), "-1.02:03:04.5000000");
}

TEST(DateTimeTest, WritesAndReadsExactForms)
{
    for (auto [pattern, text] : {std::pair("dd/MM/yyyy HH:mm", "08/12/2026 15:04"),
                                 {"yyyy-MM-dd", "2026-12-08"},
                                 {"MM/dd/yy H:mm:ss", "12/08/26 15:04:02"},
                                 {"d", "12/8/2026"},
                                 {"T", "3:04:02 PM"},
                                 {"G", "12/8/2026 3:04:02 PM"},
                                 {"o", "2026-12-08T15:04:02.0000000Z"},
                                 {"ddd d MMMM yyyy 'at' h tt", "Tue 8 December 2026 at 3 PM"}}) {
        EXPECT_EQ(kAfternoon.ToText(pattern), text);
        // The texts are compared, not the dates, because a pattern may drop parts: "yyyy-MM-dd"
        // loses the time and "h tt" the minutes.
        auto read = DateTime::ParseExact(text, pattern);
        ASSERT_TRUE(read) << pattern;
        EXPECT_EQ(read->ToText(pattern), text);
    }
    // On the 12-hour clock hour 0 is written as 12 AM, and reading has to turn that 12 back into
    // 0.
    EXPECT_EQ(DateTime(2026, 1, 1, 0, 5, 0).ToText("h:mm tt"), "12:05 AM");
    EXPECT_EQ(DateTime::ParseExact("12:05 AM", "h:mm tt")->Hour(), 0);

    // Strict reading refuses another order, a missing leading zero, a day that the month lacks,
    // blanks at the ends and a short year.
    for (auto text :
         {"2024-12-31", "31/2/2024", "29/02/2023", "1/12/2024", " 31/12/2024", "31/12/2024 ", "31/12/24", ""})
        EXPECT_FALSE(DateTime::ParseExact(text, "dd/MM/yyyy")) << text;
    EXPECT_FALSE(DateTime::ParseExact("01/01/2024 24:00", "dd/MM/yyyy HH:mm"));
    EXPECT_TRUE(DateTime::ParseExact(" 31 / 12/ 2024 ", "dd/MM/yyyy", DateTime::Blanks::Allowed));
}

TEST(DateTimeTest, ReadsWhatProgramsWrite)
{
    DateTime ten(2024, 5, 1, 10, 0, 0);
    // An offset is subtracted to get UTC, so 12:00+02:00 is 10:00. Text without a zone stays
    // Unspecified, and dates with slashes have the month first.
    for (auto [text, kind] : {std::pair("2024-05-01T10:00:00.0000000Z", Kind::Utc),
                              {"2024-05-01T12:00:00+02:00", Kind::Utc},
                              {"2024-05-01T10:00", Kind::Unspecified},
                              {"2024-05-01 10:00:00.0", Kind::Unspecified},
                              {"05/01/2024 10:00:00", Kind::Unspecified},
                              {"5/1/2024 10:00:00 AM", Kind::Unspecified}}) {
        auto read = DateTime::Parse(text);
        ASSERT_TRUE(read) << text;
        // Equality ignores the kind, as ten equals Utc and Unspecified results alike; hence the
        // separate check.
        EXPECT_EQ(*read, ten) << text;
        EXPECT_EQ(read->GetKind(), kind) << text;
    }
    EXPECT_EQ(DateTime::Parse("2024-05-01"), ten.Date());
    // The extra ticks are a fraction of .1234567 seconds, which "o" keeps in its seven digits.
    DateTime exact(ten.Ticks() + 1234567, Kind::Utc);
    EXPECT_EQ(DateTime::Parse(exact.ToText("o")), exact);
    // The last text is a valid date, but its offset leads to two hours before year 1; Parse must
    // answer with nothing instead of throwing.
    for (auto text :
         {"", "x", "2024", "2024-05-01T", "2024-13-01", "2024-05-01T10:00:00Zx", "0001-01-01T00:00:00+02:00"})
        EXPECT_FALSE(DateTime::Parse(text)) << text;
}

TEST(CultureTest, FindsTheNearestToTheDevice)
{
    // The language may bring its own script or region, after a hyphen or an underscore, in either
    // case. Without an exact match the plain language is taken, and en-US if that is unknown; for
    // zh the region picks the script.
    for (auto [language, region, name] : {std::tuple("en", "GB", "en-GB"),
                                          {"en", "SE", "en"},
                                          {"pt", "BR", "pt-BR"},
                                          {"zh", "CN", "zh-Hans"},
                                          {"zh", "TW", "zh-Hant"},
                                          {"zh-Hant", "HK", "zh-Hant"},
                                          {"zh-Hans-CN", "CN", "zh-Hans"},
                                          {"de_AT", "AT", "de"},
                                          {"xx", "", "en-US"},
                                          {"EN", "us", "en-US"}})
        EXPECT_EQ(Culture::ForDevice(language, region).name, name);

    auto birthday = DateTime::ParseExact("31/12/2000", "d", DateTime::Blanks::Allowed, Culture::Find("en-GB"));
    EXPECT_EQ(birthday, DateTime(2000, 12, 31));
    // The date is 8 December, so a culture that wrote the day first and read the month first would
    // give 12 August and fail.
    for (auto& culture : Culture::All()) // every pattern is one that can be read back
        EXPECT_EQ(DateTime::ParseExact(kAfternoon.ToText("d", &culture), "d", DateTime::Blanks::Strict, &culture),
                  kAfternoon.Date())
            << culture.name;
}

} // namespace
