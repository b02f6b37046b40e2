// What waits in the inbox is there once, and is given once.
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/inventory/prize_manager.h"
#include "tests/game/game_start.h"
#include <gmock/gmock.h>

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

// Each entry is written with every change of the profile.
TEST(InboxTest, ACrowdedInboxStaysSmallAndGivesEverything)
{
    GameStart game;
    game.UntilMenu("landing");
    auto inbox = InboxManager::Instance();
    WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
        for (int i = 0; i < 900; ++i)
            inbox->AddItem(TextId::INBOX_DEFAULT_TITLE, TextId::INBOX_DEFAULT_MESSAGE, "GoldRing", 700, writer,
                           AnalyticsReason::Debug);
    });
    EXPECT_LT(inbox->NumItems(), 210);
    auto& profile = *PlayerState::Instance();
    int waiting = 0;
    for (auto& item : profile->LocalInboxItems) waiting += item.RewardInteger;
    EXPECT_EQ(waiting, 630'000);
    auto shared = profile->LocalInboxItems.back();
    EXPECT_GT(shared.RewardInteger, 700);
    inbox->ClaimPrize(shared);
    EXPECT_EQ(profile->Rings, shared.RewardInteger);

    // No entry holds more boxes than a claim opens.
    for (int i = 0; i < 3; ++i)
        inbox->AddItem(TextId::INBOX_DEFAULT_TITLE, TextId::INBOX_DEFAULT_MESSAGE, "SilverBox", 700,
                       AnalyticsReason::Debug);
    std::vector<int> boxes;
    for (auto& item : profile->LocalInboxItems)
        if (item.ProductId == "SilverBox") boxes.push_back(item.RewardInteger);
    EXPECT_THAT(boxes, testing::UnorderedElementsAre(1000, 1000, 100));
}

TEST(InboxTest, ALetterSpeaksTheLanguageOfTheDay)
{
    GameStart game;
    game.UntilMenu("landing");
    auto inbox = InboxManager::Instance();
    int next = inbox->NumItems();
    WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
        inbox->AddItem(TextId::INBOX_DEFAULT_TITLE, TextId::INBOX_DISTANCE_PRIZE, "GoldRing", 1, writer,
                       AnalyticsReason::Debug, {1500});
        inbox->AddItem(TextId::INBOX_DEFAULT_TITLE, "For an old letter.", "GoldRing", 1, writer,
                       AnalyticsReason::Debug);
    });
    auto letter = inbox->GetItem(next);
    EXPECT_EQ(letter.GetDescriptionString(), "For running 1,500 km.");
    EXPECT_EQ(letter.DescriptionString, "For running 1,500 km.") << "an older version reads this";
    letter.DescriptionSource = "TEXT_OF_A_LATER_VERSION,1500";
    EXPECT_EQ(letter.GetDescriptionString(), "For running 1,500 km.");
    QXLanguage::State()->ForceCurrentLanguage(Localisation::QXLanguageState::Language::German);
    EXPECT_TRUE(inbox->GetItem(next).GetDescriptionString().starts_with("Für "))
        << inbox->GetItem(next).GetDescriptionString();
    EXPECT_EQ(inbox->GetItem(next + 1).GetDescriptionString(), "For an old letter.");
}

// They come from the player's other device: one leads to a page that isn't here yet, the other's words aren't.
TEST(InboxTest, LettersOfALaterVersionWait)
{
    GameStart game;
    game.UntilMenu("landing");
    auto inbox = InboxManager::Instance();
    int next = inbox->NumItems();
    InboxItem guide, note;
    guide.MenuPage = MenuPageIdentifier(99'999);
    note.TitleId = note.DescriptionId = TextId(99'999);
    WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
        for (auto& letter : {guide, note}) writer.PlayerState().AddToInbox(letter);
    });
    for (int i : {next, next + 1}) inbox->ClaimPrize(inbox->GetItem(i));
    EXPECT_EQ(inbox->NumItems(), next + 2);
    EXPECT_EQ(note.GetTitleString(), "Inbox");
    EXPECT_EQ(note.GetDescriptionString(), "");
    note.ProductId = "GoldRing";
    EXPECT_EQ(note.GetTitleString(), "You've Won a Prize");
}

TEST(InboxTest, MessagesOfTheServerAreReadClaimedAndForgotten)
{
    GameStart game;
    game.UntilMenu("landing");
    auto inbox = InboxManager::Instance();
    auto& profile = *PlayerState::Instance();
    int local = inbox->NumItems();
    using Entry = ServerDispatchMessages::MessageEntry;
    *ServerDispatchMessages::Messages = std::vector<Entry>{
        {11, 0, "INBOX_DEFAULT_TITLE", "As, it, {stands", 1, "GarnetRing", 3},
        {12, 2, "LABEL_INBOX", "EVENT_RANK_PROMOTED_BODY,3,99999999999999999999,2", 0, "", 0},
        {13, 2, "LABEL_INBOX", "nonsense {0", 0, "", 0},
        {11, 0, "LABEL_INBOX", "INBOX_VIP_DESCRIPTION,7", 0, "GarnetRing", 4}, // once more: the later one counts
    };
    QXEventDispatch::GenerateEvent("OnInboxMessagesFetched");
    ASSERT_EQ(inbox->NumItems(), local + 3);
    game.loop.ExpectError("Could not parse nonsense");
    auto gift = inbox->GetItem(local + 2);
    EXPECT_EQ(gift.GetTitleString(), "Inbox");
    EXPECT_EQ(gift.GetDescriptionString(), "Enjoy 7 h of Krell Boost for free!");
    EXPECT_EQ(inbox->GetItem(local).NewRank, 2);
    EXPECT_EQ(inbox->GetItem(local).GetDescriptionString(),
              "Place: 3rd. Points: 9,223,372,036,854,775,807. Your new rank: Steel 3!");
    EXPECT_EQ(inbox->GetItem(local + 1).DescriptionString, "nonsense {0");

    int garnets = PlayerState::Instance()->GetGarnetRings();
    inbox->ClaimPrize(gift);
    inbox->ClaimPrize(gift);
    inbox->Refresh(); // the server still lists it
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), garnets + 4);
    EXPECT_EQ(inbox->NumItems(), local + 2);
    EXPECT_EQ(profile->ClaimedRemoteInboxItems, std::vector<int64_t>{11});
    game.loop.errors.clear(); // of the same texts again

    *ServerDispatchMessages::Messages = std::vector<Entry>();
    inbox->Refresh();
    EXPECT_TRUE(profile->ClaimedRemoteInboxItems.empty());
    EXPECT_EQ(inbox->NumItems(), local);
}

// What no sensible server sends takes nothing away, and holds nobody up.
TEST(InboxTest, BrokenGiftsDoNoHarm)
{
    GameStart game;
    game.UntilMenu("landing");
    auto inbox = InboxManager::Instance();
    auto profile = PlayerState::Instance();
    int garnets = profile->GetGarnetRings();
    *ServerDispatchMessages::Messages = {
        {1, 0, "a", "b", 1, "GarnetRing", -4},      {2, 0, "", "", 1, "GoldRing", INT32_MIN},
        {3, 0, "a", "b", 1, "SilverBox", -1},       {0, 0, "a", "b", 1, "GoldRing", 10},
        {-1, 0, "a", "b", 1, "GoldRing", 10},       {4, 0, "a", "b", 1, "Box of 2031", 1},
        {5, 0, "a", "b", 1, "SpecificSprite", 250}, {6, 0, "a", "b", 1, "ConsumeableSprite", 9},
        {7, 0, "a", "b", 1, "GarnetBox", 1 << 30}};
    inbox->Refresh();
    game.loop.ExpectError("message 0 is left out");
    game.loop.ExpectError("message -1 is left out");
    ASSERT_EQ(inbox->NumItems(), 7);
    for (int i = 0; i < 3; ++i) inbox->ClaimPrize(inbox->GetItem(0));
    for (int i : {0, 1, 2}) inbox->ClaimPrize(inbox->GetItem(i));
    EXPECT_EQ(inbox->NumItems(), 4) << "the box and the companions of a later version wait for the update";
    EXPECT_EQ(profile->GetGarnetRings(), garnets);
    EXPECT_EQ((*profile)->Rings, 0);
    inbox->ClaimPrize(inbox->GetItem(3));
    EXPECT_GE(profile->GetGarnetRings(), garnets + 8 * 1000);
    EXPECT_EQ(inbox->NumItems(), 3);
}

} // namespace
} // namespace Krell
