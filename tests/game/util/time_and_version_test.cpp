/*
 * Checks conversions between DateTime and Unix time, date texts, the moment of a daily reset, and
 * how version texts are parsed, ordered and checked against an expected one. The Try and
 * FromString calls report failure by returning false and resetting their out parameter, so those
 * cases fill it beforehand. The test for local dates runs inside an Engine whose simulated clock
 * is two hours ahead of UTC. Version logs a bad text and counts it as zero, while VersionChecker
 * throws for one.
 */
#include "engine/app/engine.h"
#include "engine/app/time.h"
#include "engine/log/log.h"
#include "game/util/time_utils.h"
#include "game/util/version.h"
#include <gmock/gmock.h>

namespace Krell {

namespace {

const auto kUtc = DateTime::Kind::Utc;

TEST(TimeUtilsTest, UnixTime)
{
    EXPECT_EQ(TimeUtils::FromUnixTime(0), DateTime(1970, 1, 1));
    // The comparison above names no kind for its date, so the kind is checked on its own. 0u also
    // brings in an unsigned argument.
    EXPECT_EQ(TimeUtils::FromUnixTime(0u).GetKind(), kUtc);
    EXPECT_EQ(TimeUtils::ToUnixTimeMs(TimeUtils::FromUnixTime(-1234567890123)), -1234567890123);
    EXPECT_EQ(TimeUtils::ToUnixTimeMs(TimeUtils::Epoch + TimeSpan(25'000)), 2); // 2.5 ms: halves to even
    // 1999 ms are 1.999 s: seconds drop their fraction instead of rounding to 2.
    EXPECT_EQ(TimeUtils::ToUnixTimeSeconds(TimeUtils::FromUnixTime(1999)), 1);
    // Starts at the epoch rather than empty, so the check below shows that a failing call
    // overwrites it.
    DateTime date = TimeUtils::Epoch;
    EXPECT_FALSE(TimeUtils::TryGetFromUnixTime(INT64_MAX, date));
    EXPECT_EQ(date, DateTime());
    // Cast to signed, this would be -1, a valid moment just before 1970, so it has to be refused
    // while still unsigned.
    EXPECT_FALSE(TimeUtils::TryGetFromUnixTime(UINT64_MAX, date));
    EXPECT_THROW(TimeUtils::FromUnixTime(UINT64_MAX), std::out_of_range);
}

TEST(TimeUtilsTest, SecondsOfALocalDateFollowTheDevice)
{
    EngineOptions options;
    options.clock = std::make_unique<SimulatedClock>(DateTime(2026, 1, 31, 12, 0, 0, kUtc), TimeSpan(2, 0, 0));
    Engine engine(std::move(options));
    // 02:00:05 local minus the offset of 2 h is 00:00:05 UTC, five seconds after the epoch.
    EXPECT_EQ(TimeUtils::ToUnixTimeSeconds(DateTime(1970, 1, 1, 2, 0, 5, DateTime::Kind::Local)), 5);
    EXPECT_EQ(Time::ToLocal(TimeUtils::Epoch).Hour(), 2);
    EXPECT_EQ(Time::ToUtc(DateTime()), DateTime()); // "never" stays what it is
}

TEST(TimeUtilsTest, DateTexts)
{
    DateTime date;
    EXPECT_TRUE(TimeUtils::DateFromString("31/12/2024", date));
    EXPECT_EQ(TimeUtils::DateTimeToString(date), "31/12/2024 00:00");
    EXPECT_TRUE(TimeUtils::DateTimeFromString("31/12/2024 18:30", date));
    EXPECT_EQ(TimeUtils::DateToString(date), "31/12/2024");
    // The day comes first, so the year-first form is refused, and the date loses the value it had
    // from the line before.
    EXPECT_FALSE(TimeUtils::DateFromString("2024-12-31", date));
    EXPECT_EQ(date, DateTime());
}

TEST(TimeUtilsTest, TheNextDailyReset)
{
    constexpr int64_t kTen = 10 * TimeUtils::MillisecondsPerHour;
    DateTime ten(2026, 5, 1, 10, 0, 0, kUtc);
    EXPECT_EQ(TimeUtils::GetNextDatePastUtcMidnight(ten, kTen), ten.AddDays(1)); // not before it any more
    // The reset is the first one strictly later than the given moment: 09:59:59 leads to 10:00 of
    // that day, 10:00:00 to 10:00 of the next.
    EXPECT_EQ(TimeUtils::GetNextDatePastUtcMidnight(ten.AddSeconds(-1), kTen), ten);
    // Both results fit the rule first < second <= third: 5, 5, 6 fails its first half, while 4, 5,
    // 5 passes with equality in the second.
    EXPECT_FALSE(TimeUtils::HasTimePassedThresholdSinceLastCheck(5, 5, 6));
    EXPECT_TRUE(TimeUtils::HasTimePassedThresholdSinceLastCheck(4, 5, 5));
    EXPECT_EQ(TimeUtils::Clamp(ten, ten.AddDays(1), ten.AddDays(2)), ten.AddDays(1));
}

TEST(VersionTest, ComparesPartByPart)
{
    struct Case {
        const char *a, *b;
        int order;
    };
    // Parts compare as numbers, so 9 is below 10; absent parts count as zero, and empty ones are
    // skipped. 4294967295 is the largest 32-bit part: an order taken from a signed difference
    // would be negative here.
    for (auto& c : {Case{"1.2", "1.2.0.0", 0},
                    {"2", "1.99.99", 1},
                    {"1.0.9", "1.0.10", -1},
                    {"01.2..3", "1.2.3", 0},
                    {"4294967295", "1", 1}}) {
        Version a(std::string_view(c.a)), b(std::string_view(c.b));
        EXPECT_EQ(a.CompareTo(b), c.order) << c.a << " and " << c.b;
        EXPECT_EQ(b.CompareTo(a), -c.order);
        if (c.order == 0) {
            EXPECT_EQ(a.GetHashCode(), b.GetHashCode());
        }
    }
    EXPECT_EQ(Version(std::string_view("01.2..3")).ToString(), "1.2.3");
    EXPECT_EQ(Version({1, 0, 7}).ToString(), "1.0.7");
    EXPECT_EQ(Version(std::vector<uint32_t>()).ToString(), "0");
    EXPECT_EQ(Version().ToString(), "0");
}

TEST(VersionTest, ABadTextIsLoggedAndCountsAsZero)
{
    std::vector<std::string> errors;
    auto connection = Log::Subscribe([&](const LogMessage& message) { errors.push_back(message.text); });
    // One bad part voids the whole version: the 1 in front of it doesn't survive.
    EXPECT_EQ(Version(std::string_view("1.-2")), Version());
    EXPECT_EQ(Version(std::string_view("..")), Version());
    EXPECT_EQ(Version(std::string_view("")), Version());
    // ElementsAre wants exactly these texts in this order, so each of the three versions above
    // logs one error and no more.
    EXPECT_THAT(errors, testing::ElementsAre(
                            "The numeric identifier in location 2 of version '1.-2' split using '.' as separator, "
                            "which is '-2', is not an unsigned digit only number.",
                            "The version '..' can't be split using '.' as separator.", "The version is null or empty"));
    // This is 2^32, one more than a part can hold.
    EXPECT_FALSE(Version::IsVersionStringValid("1.4294967296"));

    Version authored(std::string_view("1.2"));
    authored.m_version = "x"; // only content can do this
    EXPECT_EQ(authored.ToString(), "x");
    EXPECT_EQ(authored.GetHashCode(), 0u);
    EXPECT_LT(authored, Version({1}));
}

TEST(VersionCheckerTest, NamesThePartThatIsBehind)
{
    using Component = VersionChecker::VersionComponent;
    struct Case {
        const char *current, *expected;
        Component behind;
    };
    for (auto& c : {Case{"1.2", "1.2.1", Component::Point},
                    {"2.0.0", "1.9.9", Component::None},
                    {"1.3.0", "1.2.9", Component::None},
                    {"1.2.9", "1.3.0", Component::Minor},
                    {"1.9.9", "2", Component::Major},
                    {"1.2.3.4", "1.2.3.5", Component::None}}) {
        // Left without a value on purpose: the call has to set it in each case, also to None when
        // nothing is behind.
        Component behind;
        EXPECT_EQ(VersionChecker::IsVersionUpToDate(c.current, c.expected, behind), c.behind == Component::None)
            << c.current;
        EXPECT_EQ(behind, c.behind) << c.current;
    }
    Component behind;
    EXPECT_THROW(VersionChecker::IsVersionUpToDate("1.x", "1", behind), std::invalid_argument);
}

} // namespace

} // namespace Krell
