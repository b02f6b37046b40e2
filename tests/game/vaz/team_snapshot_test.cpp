// The packed team must mean the same to every version and to the server.
#include "game/vaz/team_snapshot.h"
#include <gtest/gtest.h>

namespace Krell {
namespace {

TEST(TeamSnapshotTest, EveryFieldHasItsBits)
{
    auto fresh = TeamSnapshot().toServerSnapshot();
    EXPECT_EQ(fresh.PlayerData1, 1);
    EXPECT_EQ(fresh.PlayerData2, 0);

    TeamSnapshot team;
    team.m_hasVIP = true;
    team.m_level = 5.3f;
    team.m_characterSlot = {CharacterDefines::Type::Korvo, CharacterDefines::Type::Jorrin, CharacterDefines::Type::Graff};
    team.m_characterSlotLevel = {3, 14, 0};
    team.m_spriteSlot = {200, 300, 7}; // 300 is too wide: 44 is left
    team.m_spriteSlotLevel = {14, 1, 9};
    auto packed = team.toServerSnapshot();
    EXPECT_EQ(uint64_t(packed.PlayerData1),
              1u | 1u << 3 | 43u << 8 | 2u << 20 | 1u << 26 | uint64_t(7) << 32 | uint64_t(3) << 38 |
                  uint64_t(14) << 44 | uint64_t(200) << 56);
    EXPECT_EQ(packed.PlayerData2, 44 | 7 << 8 | 14 << 16 | 1 << 21 | 9 << 26);

    auto back = TeamSnapshot::fromServerSnapshot(packed);
    EXPECT_TRUE(back.HasVip());
    EXPECT_FLOAT_EQ(back.XPLevelFloat(), 5.3f);
    EXPECT_EQ(back.m_characterSlot, team.m_characterSlot);
    EXPECT_EQ(back.m_characterSlotLevel, team.m_characterSlotLevel);
    EXPECT_EQ(back.SpriteForSlot(0), 200);
    EXPECT_FALSE(TeamSnapshot::fromServerSnapshot({packed.PlayerData1 + 1, 0}).HasVip()); // another version
}

} // namespace
} // namespace Krell
