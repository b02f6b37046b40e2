#include "game/profile/progression/player_stat_table.h"
#include <gmock/gmock.h>

namespace Krell {

using testing::ElementsAre;
using testing::ElementsAreArray;

namespace {

// The statistics whose names satisfy the condition, in order of their numbers.
template<class F> std::vector<PlayerStat> Select(F condition)
{
    std::vector<PlayerStat> stats;
    for (auto& stat : engine::EnumOf<PlayerStat>().Members())
        if (condition(std::string(stat.name))) stats.push_back(PlayerStat(stat.value));
    return stats;
}

} // namespace

// The names say where a count goes; the table must say the same.
TEST(PlayerStatTable, FollowsFromTheNames)
{
    for (auto& kind : engine::EnumOf<GenericPlayerStat>().Members()) {
        std::string name(kind.name);
        auto all = Select([&](const std::string& stat) { return stat.starts_with(name + "_"); });
        EXPECT_FALSE(all.empty()) << name;
        EXPECT_THAT(PlayerStatTable::Of(GenericPlayerStat(kind.value)), ElementsAreArray(all)) << name;
        for (auto& character : engine::EnumOf<CharacterDefines::Type>().Members()) {
            auto own = Select([&](const std::string& stat) {
                return stat.find(name) != stat.npos && stat.starts_with(std::string(character.name) + "_");
            });
            EXPECT_THAT(PlayerStatTable::Of(GenericPlayerStat(kind.value), CharacterDefines::Type(character.value)),
                        ElementsAreArray(own))
                << character.name << " " << name;
        }
    }
    for (auto& period : engine::EnumOf<StatPeriod>().Members())
        EXPECT_THAT(PlayerStatTable::Of(StatPeriod(period.value)),
                    ElementsAreArray(Select(
                        [&](const std::string& stat) { return stat.ends_with("_" + std::string(period.name)); })));
}

TEST(PlayerStatTable, KeepsTheNumbersThatContentAndSavesHold)
{
    EXPECT_EQ(int(PlayerStat::RingsCollected_Run), 3);
    EXPECT_EQ(int(PlayerStat::DistanceRun_Run), 11);
    EXPECT_EQ(int(PlayerStat::ChangedLane_Run), 71);
    EXPECT_EQ(int(PlayerStat::UsedRoll_Run), 82);
    EXPECT_EQ(int(PlayerStat::Graff_Stages_Run), 194);
    EXPECT_THAT(PlayerStatTable::Of(GenericPlayerStat::UsedLunge, CharacterDefines::Type::Lira),
                ElementsAre(PlayerStat::Lira_UsedLunge_Run));
}

} // namespace Krell
