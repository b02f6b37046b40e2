// The companions that a player owns: what is stored of them, how they grow, and the free one.
#include "game/profile/companions/sprite_database.h"
#include "game/profile/companions/sprite_drop_manager.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "game/views/tutorial_view.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using SpriteType = SpriteDefines::SpriteType;
SpriteDefinition Durable(const char* name) { return SpriteDefinition::Create(SpriteType::Durable, name); }
SpriteDefinition Consumable(const char* name) { return SpriteDefinition::Create(SpriteType::Consumable, name); }
SpriteInventory& Inventory() { return *SpriteInventory::Instance(); }
const ProfileValues& Owned() { return PlayerState::Instance()->Values(); }

struct OwnedCompanionsTest : testing::Test {
    struct Start : GameStart {
        explicit Start(const TemporaryFolder& folder) : GameStart(folder.Path()) { UntilMenu("landing"); }
    };
    static void Store(std::vector<PackedSpriteState> companions, std::array<int, 3> slots)
    {
        WithPlayerStateWriter(
            "Test", [&](PlayerStateWriter& writer) { writer.PlayerState().SetSpriteInventory(companions, slots); });
    }
    TemporaryFolder folder;
};

TEST_F(OwnedCompanionsTest, StoredNonsenseIsHarmless)
{
    {
        Start game(folder);
        EXPECT_EQ(Inventory().NumUnlockedSlots(), 8);
        Store({{Durable("MagnetDuration"), 9},
               {Durable(""), 3},
               {SpriteDefinition::CreateEmpty(), 0},
               {Durable("ShieldDuration"), 99},
               {Consumable("DoubleRings"), -5}},
              {4, 1, 3});
        WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
            writer.PlayerState().SetNumUnlockedSpriteInventorySlots(std::numeric_limits<int>::max());
        });
        EXPECT_LT(Inventory().NumUnlockedSlots(), 1000) << "the page builds each place";
    }
    for (int start = 0; start < 2; ++start) {
        Start game(folder);
        if (start == 0) {
            WithPlayerStateWriter("Something", [](PlayerStateWriter& writer) { writer.PlayerState().AddRings(1); });
        }
        ASSERT_EQ(Inventory().GetNumSprites(), 3);
        EXPECT_EQ(Inventory().GetSpriteAsDurable(0)->GetLevel(), 9);
        EXPECT_EQ(Inventory().GetSpriteAsDurable(1)->GetLevel(), 14);
        EXPECT_EQ(Inventory().GetSpriteInSlot(0)->Definition(), Consumable("DoubleRings"));
        EXPECT_FALSE(Inventory().GetSpriteInSlot(1));
        EXPECT_EQ(Inventory().GetSpriteInSlot(2)->Definition(), Durable("ShieldDuration"));
        EXPECT_EQ(Owned().SpriteInventoryState.size(), 3u);
    }
}

TEST_F(OwnedCompanionsTest, SlotsFollowTheirCompanions)
{
    Start game(folder);
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        for (int i = 0; i < 7; ++i) Inventory().Add(Inventory().CreateRandomSpriteInstance(), writer);
        Inventory().SetSpriteSlots(std::array{2, 5, 0}, writer);
        Inventory().Remove(2, writer);
        EXPECT_EQ(Owned().SpriteSlots, (std::vector<int32_t>{-1, 4, 0}));
        Inventory().SetSpriteSlots(std::array{0, 6, -1}, writer);
        EXPECT_EQ(Owned().SpriteSlots, (std::vector<int32_t>{0, -1, -1}));
    });
}

TEST_F(OwnedCompanionsTest, TheyGrowStepByStep)
{
    Start game(folder);
    struct Case {
        int level, next, xp, evolved, fullyEvolved;
    };
    for (auto& c : {Case{3, 4, 0, 0, 0},
                    {4, 5, 300, 1, 0},
                    {6, 7, 0, 0, 0},
                    {9, 10, 800, 1, 0},
                    {13, 14, 2500, 0, 1},
                    {14, 14, 0, 0, 0}}) {
        SCOPED_TRACE(c.level);
        auto counted = [](PlayerStat stat) { return PlayerStats::Instance()->GetStat(stat); };
        int64_t evolved = counted(PlayerStat::SpritesEvolved_TotalProfile);
        int64_t full = counted(PlayerStat::SpritesFullyEvolved_TotalProfile);
        WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
            writer.PlayerState().SetXP(0);
            Inventory().ClearInventory(writer);
            Inventory().Add(Inventory().CreateSpriteInstance(Durable("MagnetDuration"), {c.level}), writer);
            RewardContext upgrade("SpriteUpgrade");
            Inventory().GetSpriteAsDurable(0)->CompleteUpgrade(true, &writer, upgrade);
        });
        EXPECT_EQ(Owned().SpriteInventoryState[0].PackedData, c.next);
        EXPECT_EQ(Owned().XP, c.xp);
        EXPECT_EQ(counted(PlayerStat::SpritesEvolved_TotalProfile) - evolved, c.evolved);
        EXPECT_EQ(counted(PlayerStat::SpritesFullyEvolved_TotalProfile) - full, c.fullyEvolved);
    }

    // Paid for: one step, at the price of its level.
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        writer.PlayerState().AddRings(1000);
        Inventory().ClearInventory(writer);
        Inventory().Add(Inventory().CreateSpriteInstance(Durable("MagnetDuration")), writer);
    });
    int before = Owned().Rings;
    Inventory().GetSpriteAsDurable(0)->EvolvePayInRings(nullptr); // it doesn't evolve yet
    Inventory().GetSpriteAsDurable(0)->Upgrade();
    game.loop.Frames(5);
    EXPECT_EQ(Inventory().GetSpriteAsDurable(0)->GetLevel(), 1);
    EXPECT_EQ(before - Owned().Rings, 300);
}

TEST_F(OwnedCompanionsTest, AFreeOneComesAfterSevenMinutes)
{
    Start game(folder);
    auto& drop = *SpriteDropManager::Instance();
    auto note = [] { return InboxManager::Instance()->FindItemLinkedToMenuPage(MenuPageIdentifier::sprite_drop); };
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        auto tutorial = int(TutorialView::Phase::FTUE_Run_With_Sprite);
        writer.PlayerState().SetCompletedFTUEPhases(Owned().CompletedFTUEPhases | tutorial);
        Inventory().ClearInventory(writer);
    });
    EXPECT_EQ(drop.GetCurrentPurchaseIndex(), 2);
    drop.DecreaseSpriteDropTime(TimeSpan::FromSeconds(400));
    game.loop.Frames(2);
    EXPECT_FALSE(drop.IsSpriteDropReady());
    EXPECT_EQ(drop.GetCurrentPurchaseIndex(), 0);
    EXPECT_EQ(note(), -1);
    drop.DecreaseSpriteDropTime(TimeSpan::FromSeconds(20));
    game.loop.Frames(2);
    EXPECT_TRUE(drop.IsSpriteDropReady());
    EXPECT_GE(note(), 0);

    auto prepared = drop.AwardedSprite();
    WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
        RewardContext reward("SpriteDrop");
        reward.Metadata = prepared;
        Vendor::Instance()->RewardContent(reward, writer);
        drop.SetupNewSpriteDrop(writer);
    });
    game.loop.Frames(1);
    EXPECT_EQ(Inventory().FindSprite(*prepared), 0);
    EXPECT_NE(drop.AwardedSprite(), prepared);
    EXPECT_FALSE(drop.IsSpriteDropReady());
    EXPECT_EQ(note(), -1);

    // A wait that began while the device's date was wrong begins anew.
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetLastSpriteDropRefresh({DateTime::Max(), true});
    });
    game.loop.Frames(1);
    EXPECT_NEAR(drop.GetTimeUntilNextSpriteDrop().TotalSeconds(), 420, 1);
}

} // namespace
} // namespace Krell
