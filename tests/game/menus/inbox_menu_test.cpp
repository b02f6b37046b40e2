// The inbox as its player sees it: what waits, and how a claimed prize shows itself.
#include "engine/app/random.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/menus/inbox/inbox_banner.h"
#include "game/menus/inbox/inbox_menu.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/inventory/prize_manager.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using namespace Velox::UI::Content;
using TextId = LanguageStringIdentifier;

struct InboxMenuTest : testing::Test {
    InboxMenuTest() { game.UntilMenu("landing"); }
    void Add(const char* product, int count)
    {
        auto inbox = InboxManager::Instance();
        for (int i = 0; i < count; ++i)
            inbox->AddItem(TextId::INBOX_DEFAULT_TITLE, TextId::INBOX_DEFAULT_MESSAGE, product, 1,
                           AnalyticsReason::Debug);
    }
    std::vector<Ref<InboxBanner>> Open()
    {
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::inbox);
        game.UntilMenu("inbox");
        return Page().Owner().GetAllBelow<InboxBanner>();
    }
    InboxMenu& Page() { return *MenuSystem::Instance().CurrentPage().As<InboxMenu>(); }
    double SecondsUntil(const std::function<bool()>& condition)
    {
        double before = Time::Elapsed();
        game.Until(condition);
        return Time::Elapsed() - before;
    }
    // The next draw lies within this part of all that can come.
    static void Draw(float from, float to)
    {
        for (uint64_t seed = 1;; ++seed) {
            RandomGenerator source(seed), next = source;
            float share = next.Float(0, 1);
            if (share <= from || share >= to) continue;
            Random::Source() = source;
            return;
        }
    }
    GameStart game;
};

TEST_F(InboxMenuTest, ListsTwentyAndCountsAll)
{
    Add("GoldRing", 25);
    EXPECT_EQ(Open().size(), 20u);
    EXPECT_EQ(Page().TotalInboxMessages(), 25);
}

TEST_F(InboxMenuTest, ABoxShowsItsPrizesOneByOneAndPaysOnce)
{
    WithPlayerStateWriter("test", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetCompletedFTUEPhases(-1);
        writer.PlayerState().SetXP(1000); // boxes hold companions
    });
    Add("DailyBox", 1);
    auto banners = Open();
    ASSERT_EQ(banners.size(), 1u);
    auto banner = banners[0];
    int garnets = PlayerState::Instance()->GetGarnetRings();
    Draw(0.41f, 0.74f); // a companion and six garnet rings
    banner->ClaimPrize();
    banner->ClaimPrize(); // a second tap
    ASSERT_EQ(PrizeManager::Instance()->PrizeLog().size(), 3u);
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), garnets + 6);

    auto shown = [&] { return banner->Owner().GetAllBelow<InboxPrizeIcon>().size(); };
    EXPECT_EQ(shown(), 0u);
    EXPECT_NEAR(SecondsUntil([&] { return shown() == 1; }), 1, 0.05);
    auto first = [&] { return banner->Owner().GetBelow<InboxPrizeIcon>()->Owner().Position().x; };
    float place = first();
    EXPECT_NEAR(SecondsUntil([&] { return shown() == 2; }), 0.5, 0.05);
    EXPECT_NEAR(first(), place, 0.01f) << "the next one pushes it aside";
    auto dialog = [] { return DialogSystem::Instance().IsPageOpen(DialogPageIdentifier::sprite_drop_dialog); };
    EXPECT_NEAR(SecondsUntil(dialog), 0.5, 0.05);
    game.loop.Frames(60);
    auto title = DialogSystem::Instance().CurrentPage()->Owner().GetBelow<Text>()->text;
    EXPECT_TRUE(title.starts_with("Say hello to ")) << title;
    DialogSystem::Instance().CloseCurrentPage();
    game.Until(
        [&] { return Page().VadiriviInboxEmpty(); }); // the banner leaves, and the page tells that there is nothing
    EXPECT_EQ(shown(), 0u);
}

// They became one letter in an inbox that nobody had opened for months.
TEST_F(InboxMenuTest, ManyBoxesInOneLetterShowAllThatTheyBring)
{
    WithPlayerStateWriter("test", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetXP(1000); // boxes hold companions
        InboxItem boxes;
        boxes.ProductId = "SpriteBox";
        boxes.RewardInteger = 40;
        writer.PlayerState().AddToInbox(boxes);
    });
    auto banner = Open()[0];
    int gold = (*PlayerState::Instance())->Rings, garnets = PlayerState::Instance()->GetGarnetRings();
    banner->ClaimPrize();
    EXPECT_LT(SecondsUntil([] { return !DialogSystem::Instance().Empty(); }), 4) << "right after the last icon";
    std::set<std::string> shown;
    for (auto& icon : banner->Owner().GetAllBelow<InboxPrizeIcon>()) shown.insert(icon->PrizeText);
    EXPECT_EQ(shown.size(), 5u);
    EXPECT_TRUE(shown.contains(NumberText((*PlayerState::Instance())->Rings - gold)));
    EXPECT_TRUE(shown.contains(NumberText(PlayerState::Instance()->GetGarnetRings() - garnets)));
}

TEST_F(InboxMenuTest, GoodsOfTheStoreAreOnePrizeInTheMiddle)
{
    Add("RingPackS", 1);
    auto banner = Open()[0];
    banner->ClaimPrize();
    game.loop.Frames(90);
    auto icons = banner->Owner().GetAllBelow<InboxPrizeIcon>();
    ASSERT_EQ(icons.size(), 1u);
    EXPECT_NEAR(icons[0]->Owner().Position().x, banner->Owner().Position().x, 0.01f);
}

TEST_F(InboxMenuTest, AWonRunnerTellsWhatHeCanDo)
{
    Add("CharacterOssik", 1);
    Open()[0]->ClaimPrize();
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing); // also to who leaves at once
    game.Until([] { return DialogSystem::Instance().IsPageOpen(DialogPageIdentifier::upgrade_confirm); });
    game.loop.Frames(2);
    auto ability = DialogSystem::Instance().CurrentPage()->Owner().FindChild("Content/Panel/Ability 1/Name");
    EXPECT_EQ(ability->Get<Text>()->text, "Mine Sweep");
}

TEST_F(InboxMenuTest, ALetterThatWasTakenBackGivesAndShowsNothing)
{
    auto list = [](int64_t id) {
        *ServerDispatchMessages::Messages = {{id, 0, "Hello", "There", 1, "GoldRing", 5}};
        InboxManager::Instance()->Refresh();
    };
    list(1);
    auto banner = Open()[0];
    banner->ClaimPrize();
    game.Until([&] { return Page().TotalInboxMessages() == 0; });
    list(2);
    InboxManager::Instance()->IsUpdated = true;
    game.loop.Frames(1);
    list(3); // the page still shows the second one
    banner->ClaimPrize();
    EXPECT_FALSE(banner->IsClaimed());
    game.loop.Frames(2);
    EXPECT_EQ((*PlayerState::Instance())->Rings, 5);
    EXPECT_TRUE(banner->Owner().IsActive()); // for the third one
}

TEST_F(InboxMenuTest, ALongMessageLeavesRoomForItsButton)
{
    std::string words;
    for (int i = 0; i < 20'000; ++i) words += "words that never end ";
    Open();
    for (int type : {0, 2}) { // 2: a league's result has a dialog of its own
        *ServerDispatchMessages::Messages = {{1 + type, type, "Hello", words, 1, "", 0}};
        InboxManager::Instance()->IsUpdated = true;
        game.loop.Frames(1);
        Page().Owner().GetBelow<InboxBanner>()->ShowMessage();
        game.loop.Frames(60);
        auto panel = DialogSystem::Instance().CurrentPage()->Owner().FindChild("Content/Panel");
        EXPECT_LT(panel->GetRect()->Height(), 1800) << type;
        EXPECT_GT(panel->GetRect()->Height(), 1000) << type;
        DialogSystem::Instance().CloseCurrentPage();
        game.loop.Frames(60);
    }
}

} // namespace
} // namespace Krell
