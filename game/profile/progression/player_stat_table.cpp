/*
 * Sorts the statistics into groups by the parts of their names while the program is compiled, so
 * that a lookup at run time only cuts a slice from a finished array. Split turns a name into
 * numbers, Groups sorts by a key made from them, and the Of functions form the same key again. The
 * returned spans point into constant data and stay valid.
 */
#include "game/profile/progression/player_stat_table.h"

namespace Krell {

LISTED_HERE(PlayerStat, PLAYER_STATS)
LISTED_HERE(GenericPlayerStat, GENERIC_STATS)

namespace {

// A misspelt name in the list of statistics ends here, while the program is compiled.
consteval int Position(std::span<const std::string_view> names, std::string_view name)
{
    for (size_t i = 0; i < names.size(); ++i)
        if (names[i] == name) return int(i);
    throw "the statistic's name has an unknown part";
}

#define TEXT_(name) #name,
constexpr std::string_view kStats[] = {FOR_EACH(TEXT_, PLAYER_STATS)};
constexpr std::string_view kKinds[] = {FOR_EACH(TEXT_, GENERIC_STATS)};
// The order must be that of StatPeriod, because Of looks a group up by int(period).
constexpr std::string_view kPeriods[] = {"Stage", "Run", "Session", "BetweenRevives", "TotalDevice", "TotalProfile"};
// Positions must equal the numbers of CharacterDefines::Type. Place 0 stands for statistics
// without a character.
constexpr std::string_view kCharacters[] = {"", "Jorrin", "Korvo", "Brund", "Lira", "Wrenna", "Ossik", "Graff"};

struct Parts {
    int kind, character, period;
};

// "Korvo_DistanceRun_Run" has its underscores at 5 and 17 and gives kind 4, character 2, period 1.
// With a single underscore the character is 0.
consteval Parts Split(std::string_view name)
{
    size_t first = name.find('_'), last = name.rfind('_');
    int period = Position(kPeriods, name.substr(last + 1));
    if (first == last) return {Position(kKinds, name.substr(0, first)), 0, period};
    return {Position(kKinds, name.substr(first + 1, last - first - 1)), Position(kCharacters, name.substr(0, first)),
            period};
}

// The statistics sorted by a key, and where each key's begin.
template<int Keys> struct Groups {
    std::array<PlayerStat, PlayerStatTable::Count> stats{};
    std::array<uint16_t, Keys + 1> begin{};

    template<class F> consteval explicit Groups(F keyOf)
    {
        // A counting sort: keys 1, 0, 1 give begin {0, 1, 3} and stats {1, 0, 2}. Counting one
        // place higher lets the sums become starting positions, and the extra last entry ends the
        // last group.
        std::array<int, PlayerStatTable::Count> keys{};
        for (int i = 0; i < PlayerStatTable::Count; ++i) ++begin[(keys[i] = keyOf(Split(kStats[i]))) + 1];
        for (int key = 0; key < Keys; ++key) begin[key + 1] += begin[key];
        auto next = begin;
        for (int i = 0; i < PlayerStatTable::Count; ++i) stats[next[keys[i]]++] = PlayerStat(i);
    }
    std::span<const PlayerStat> Of(int key) const
    {
        return std::span(stats).subspan(begin[key], begin[key + 1] - begin[key]);
    }
};

constexpr int kCharacterCount = std::size(kCharacters);
constexpr Groups<std::size(kPeriods)> kByPeriod([](Parts parts) { return parts.period; });
constexpr Groups<PlayerStatTable::GenericCount * kCharacterCount> kByKind([](Parts parts) {
    return parts.kind * kCharacterCount + parts.character;
});

} // namespace

std::span<const PlayerStat> PlayerStatTable::Of(StatPeriod period) { return kByPeriod.Of(int(period)); }

std::span<const PlayerStat> PlayerStatTable::Of(GenericPlayerStat kind)
{
    return kByKind.Of(int(kind) * kCharacterCount);
}

std::span<const PlayerStat> PlayerStatTable::Of(GenericPlayerStat kind, CharacterDefines::Type character)
{
    // Unchecked, a character of 8 would slip into the next kind: kind 4 gives key 40, which is
    // kind 5 without a character.
    if (int(character) <= 0 || int(character) >= kCharacterCount) return {};
    return kByKind.Of(int(kind) * kCharacterCount + int(character));
}

} // namespace Krell
