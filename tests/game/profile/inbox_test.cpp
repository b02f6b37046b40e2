// What waits in the inbox is there once, and is given once.
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/inventory/prize_manager.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using TextId = Localisation::LanguageStringIdentifier;

TEST(InboxTest, BoxesComeOneByOneAndAClaimPaysOnce)
{
    GameStart game;
    game.UntilMenu("landing");
    auto inbox = InboxManager::Instance();
    auto& profile = *PlayerState::Instance();
    int before = inbox->NumItems(), rings = profile->Rings;
    int64_t next = profile->NextInboxId;

    inbox->AddItem(TextId::INBOX_DEFAULT_TITLE, TextId::INBOX_DEFAULT_MESSAGE, "SilverBox", 3, AnalyticsReason::Debug);
    inbox->AddItem(TextId::INBOX_DEFAULT_TITLE, TextId::INBOX_DEFAULT_MESSAGE, "GoldRing", 70, AnalyticsReason::Debug);
    ASSERT_EQ(inbox->NumItems(), before + 4);
    EXPECT_EQ(inbox->GetItem(before + 2).MessageID, -(next + 2));
    EXPECT_EQ(inbox->GetItem(before + 2).RewardInteger, 1);

    auto item = inbox->GetItem(before + 3);
    inbox->ClaimPrize(item);
    inbox->ClaimPrize(item); // a second tap
    EXPECT_EQ(profile->Rings, rings + 70);
    EXPECT_EQ(inbox->NumItems(), before + 3);
    ASSERT_EQ(PrizeManager::Instance()->PrizeLog().size(), 1u);
    EXPECT_EQ(PrizeManager::Instance()->PrizeLog()[0].Quantity, 70);
}

} // namespace
} // namespace Krell
