// The way up the ladder, on the content that ships: what a level brings comes once, whatever the player does meanwhile.
#include "game/foundation/event_dispatch.h"
#include "game/menus/ladder/level_up_interstitial_dialog.h"
#include "game/menus/ladder/progress_ladder.h"
#include "game/menus/ladder/progress_ladder_friend_item.h"
#include "game/menus/ladder/xp_progress_manager.h"
#include "game/profile/friends/friend_request_manager.h"
#include "game/profile/state/player_state_manager.h"
#include "game/profile/state/player_state_writer.h"
#include "game/ui/page_identifiers.h"
#include "game/vaz/messages/friend_messages.h"
#include "game/vaz/team_snapshot.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using Ladder = ProgressLadderManager;

struct LadderTest : testing::Test {
    LadderTest() { game.UntilMenu("landing"); }

    static void SetXP(int xp)
    {
        WithPlayerStateWriter("test", [=](PlayerStateWriter& writer) { writer.PlayerState().SetXP(xp); });
    }
    static int SeenXP() { return (*PlayerState::Instance())->ProgressLadderAnimatedXPAmount; }
    static size_t Prizes() { return (*PlayerState::Instance())->LocalInboxItems.size(); }
    static Ref<SceneObject> OnPage(std::string_view name)
    {
        auto page = MenuSystem::Instance().CurrentPage();
        return page ? page->Owner().FindBelow(name) : nullptr;
    }
    void Open(MenuPageIdentifier page)
    {
        MenuSystem::Instance().MoveToPage(page);
        game.UntilMenu(NameOf(page));
    }
    // Closes dialogs, and the page after a higher multiplier, until the ladder has shown everything.
    bool ClimbToTheEnd(int end = (*PlayerState::Instance())->XP)
    {
        return game.Until(
            [&] {
                auto page = MenuSystem::Instance().CurrentPage();
                if (DialogSystem::Instance().IsOpen()) DialogSystem::Instance().CloseCurrentPage();
                if (MenuSystem::Instance().IsOpen() && page && page->Identifier() == "multiplierup")
                    MenuSystem::Instance().MoveToPreviousPage();
                return SeenXP() == end && MayLeave();
            },
            60);
    }
    static bool MayLeave()
    {
        auto close = OnPage("Button_close");
        return close && close->Get<Button>()->IsInteractable();
    }
    static void FriendsAre(int count, float level)
    {
        TeamSnapshot team;
        team.m_level = level;
        VJVazTypes::GetFriendLeaderboardResponse answer;
        answer.Entries.emplace();
        for (int id = 101; id < 101 + count; ++id) {
            VJVazTypes::EventLeaderboardEntry entry;
            entry.PlayerId = id;
            entry.Snapshot = team.toServerSnapshot();
            answer.Entries->push_back(entry);
        }
        QXEventDispatch::GenerateEvent("FriendLeaderboardResponse",
                                       static_cast<const VJVazTypes::GetFriendLeaderboardResponse*>(&answer));
    }
    GameStart game;
};

TEST_F(LadderTest, EachLevelIsGivenOnceWhetherItIsSeenOrNot)
{
    SetXP(Ladder::GetXpForLevel(2) + 10); // two levels with a box, then one with a box and a runner
    size_t before = Prizes();
    Open(MenuPageIdentifier::progressLadder);
    game.loop.Frames(60);
    EXPECT_FALSE(MayLeave()) << "a quick tap must not cost the celebration";
    game.Until([&] { return DialogSystem::Instance().IsOpen(); });
    EXPECT_EQ(Prizes(), before + 1);
    ClimbToTheEnd();
    EXPECT_EQ(Prizes(), before + 3);
    EXPECT_FLOAT_EQ((*PlayerState::Instance())->GlobalMultiplier, 1.5f);

    Open(MenuPageIdentifier::settings);
    SetXP(Ladder::GetXpForLevel(4) + 10);
    Open(MenuPageIdentifier::progressLadder);
    Open(MenuPageIdentifier::credits); // "Show Me" of the first level, for example
    EXPECT_EQ(Prizes(), before + 3);
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing, true);
    ASSERT_TRUE(game.UntilMenu("progressLadder")) << "to celebrate the others, too";
    ClimbToTheEnd();
    EXPECT_EQ(Prizes(), before + 5);
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing, true);
    game.UntilMenu("landing");
    Open(MenuPageIdentifier::progressLadder);
    game.loop.Frames(300);
    EXPECT_EQ(Prizes(), before + 5);
}

TEST_F(LadderTest, TheWayHomeLeadsToTheLadderWhenALevelWaits)
{
    Open(MenuPageIdentifier::settings);
    SetXP(Ladder::GetXpForLevel(0) + 50);
    game.Until([] {
        EXPECT_EQ(XPProgressManager::Instance()->ProgressBarLevel(), 0) << "the next one hasn't been celebrated";
        return XPProgressManager::Instance()->LevelUpPending();
    });
    EXPECT_FLOAT_EQ(XPProgressManager::Instance()->ProgressBarCurrentExperience(), float(Ladder::GetXpForLevel(0)));
    EXPECT_FLOAT_EQ(XPProgressManager::Instance()->ProgressBarValue(), 1);
    Open(MenuPageIdentifier::credits);
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing);
    game.UntilMenu("progressLadder");
    EXPECT_TRUE(*XPProgressManager::LevelUpShownSinceLastRun);
    ClimbToTheEnd();
    game.Until([] { return !XPProgressManager::Instance()->IsFilling(); });
    EXPECT_FALSE(XPProgressManager::Instance()->LevelUpPending());
}

TEST_F(LadderTest, TheTopIsFullAndShowsThePlayer)
{
    SetXP(Ladder::GetMaxXP() + 1000);
    EXPECT_EQ((*PlayerState::Instance())->XP, Ladder::GetMaxXP());
    WithPlayerStateWriter("test", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetProgressLadderAnimatedXPAmount(Ladder::GetMaxXP());
    });
    QXEventDispatch::GenerateEvent("DebugXPValueTweaked");
    Open(MenuPageIdentifier::progressLadder);
    game.loop.Frames(90);
    EXPECT_FLOAT_EQ(XPProgressManager::Instance()->ProgressBarValue(), 1);
    auto marker = OnPage("PlayerMarker(Clone)");
    ASSERT_TRUE(marker);
    EXPECT_TRUE(marker->IsActive());
}

// His other device has a later version, whose ladder is longer: that one gives what comes beyond the end of this one.
TEST_F(LadderTest, ExperienceBeyondTheTopWaitsForItsLevels)
{
    auto profile = PlayerStateManager::Instance()->CurrentDictionary();
    int top = Ladder::GetMaxXP();
    profile.Edit()["XP"] = ToText(top + 5000);
    profile.Edit()["ProgressLadderAnimatedXPAmount"] = ToText(top - 10);
    PlayerStateManager::Instance()->OnDownloadedNewState(profile, 3);
    Open(MenuPageIdentifier::progressLadder);
    EXPECT_TRUE(ClimbToTheEnd(top));
    Open(MenuPageIdentifier::settings);
    WithPlayerStateWriter("test", [=](PlayerStateWriter& writer) { writer.PlayerState().AddXP(100); });
    EXPECT_EQ(SeenXP(), top);
    EXPECT_EQ((*PlayerState::Instance())->XP, top + 5000);
}

TEST_F(LadderTest, ALevelShowsFourFriendsAtMost)
{
    Open(MenuPageIdentifier::progressLadder);
    FriendsAre(5, 3.5f);
    auto ladder = MenuSystem::Instance().CurrentPage()->Get<ProgressLadder>();
    auto container = ladder->GetDisplayItemForLevel(4)->GetFriendsContainer();
    ASSERT_TRUE(container);
    auto friends = container->GetAllBelow<ProgressLadderFriendItem>(true);
    ASSERT_EQ(friends.size(), 4u);
    auto height = [&](size_t i) { return friends[i]->Owner().LocalPosition().y; };
    EXPECT_GT(height(1) - height(0), 100) << "with the same experience they stand above each other";
}

TEST_F(LadderTest, WhoCatchesUpWithAFriendDoesntCoverHim)
{
    Open(MenuPageIdentifier::progressLadder);
    FriendsAre(1, 1.5f);
    Open(MenuPageIdentifier::settings);
    SetXP((Ladder::GetXpForLevel(0) + Ladder::GetXpForLevel(1)) / 2);
    Open(MenuPageIdentifier::progressLadder);
    ASSERT_TRUE(ClimbToTheEnd());
    auto markers = MenuSystem::Instance().CurrentPage()->Owner().GetAllBelow<ProgressLadderFriendItem>(true);
    ASSERT_EQ(markers.size(), 2u);
    auto &one = markers[0]->Owner(), &other = markers[1]->Owner();
    EXPECT_GT(std::abs(one.Position().y - other.Position().y) / one.WorldScale().y, 100);
}

// Nobody knows the experience of made-up rivals: they take no place from a friend who has just begun.
TEST_F(LadderTest, WhoHasJustBegunStandsAtTheStart)
{
    VJVazTypes::GetFriendLeaderboardResponse answer;
    answer.Entries.emplace(1).front().PlayerId = 101;
    QXEventDispatch::GenerateEvent("FriendLeaderboardResponse",
                                   static_cast<const VJVazTypes::GetFriendLeaderboardResponse*>(&answer));
    Open(MenuPageIdentifier::progressLadder);
    auto container =
        MenuSystem::Instance().CurrentPage()->Get<ProgressLadder>()->GetDisplayItemForLevel(1)->GetFriendsContainer();
    ASSERT_TRUE(container);
    EXPECT_EQ(container->GetAllBelow<ProgressLadderFriendItem>(true).size(), 2u) << "the player and his friend";
}

// The leaderboard has a row for each request; here a dialog says what came of it.
TEST_F(LadderTest, TellsWhyAFriendDoesntCome)
{
    using Response = VJVazTypes::CustomFriendResponse;
    struct Case {
        std::optional<int> result; // none: there is no server
        const char* text;          // none: he comes
    } cases[] = {{{}, "We can't reach the server right now. Check your connection and try again."},
                 {Response::OK, nullptr},
                 {Response::NotFound, "We can't find a player with this code."},
                 {Response::FriendsLimitReached, "Your list of friends is full."},
                 {Response::FriendAlreadyInList, "You two are friends already!"}};
    Open(MenuPageIdentifier::progressLadder);
    game.loop.Frames(120);
    for (auto& c : cases) {
        SCOPED_TRACE(c.text ? c.text : "he comes");
        Trace::Start();
        Response response;
        response.Result = c.result.value_or(0);
        if (c.result)
            QXEventDispatch::GenerateEvent("AddCustomFriendResponse", static_cast<const Response*>(&response),
                                           std::string("ABC1"));
        else
            FriendRequestManager::Instance()->AddRequest("ABC1");
        game.loop.Frames(60);
        bool isFriend = c.result == Response::OK || c.result == Response::FriendAlreadyInList;
        EXPECT_EQ(TimesRaised("FriendLeaderboardResponse"), isFriend ? 1 : 0);
        auto dialog = DialogSystem::Instance().CurrentPage();
        ASSERT_EQ(bool(dialog), bool(c.text));
        if (!dialog) continue;
        auto texts = dialog->Owner().GetAllBelow<engine::Text>();
        EXPECT_EQ(std::ranges::count(texts, c.text, [](auto& text) { return text->text; }), 1);
        DialogSystem::Instance().CloseCurrentPage();
        game.loop.Frames(60);
    }
}

TEST_F(LadderTest, TheFingerMakesRoomForTheHint)
{
    WithPlayerStateWriter("test", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetActiveFTUEPhases(int(TutorialView::Phase::FTUE_Character_Purchase));
    });
    Open(MenuPageIdentifier::progressLadder);
    auto pointsBack = [] { return OnPage("Finger")->IsActive(); };
    EXPECT_TRUE(game.Until(pointsBack));
    OnPage("Help")->Get<Button>()->Press();
    game.loop.Frames(2);
    EXPECT_FALSE(pointsBack());
    OnPage("Hint Vadirivi")->Get<Button>()->Press(); // a tap takes it away
    game.loop.Frames(2);
    EXPECT_TRUE(pointsBack());
}

TEST_F(LadderTest, TheHintTellsWhatMissionsBringOnTheLevelReached)
{
    for (int xp : {0, Ladder::GetMaxXP()}) {
        WithPlayerStateWriter("test", [=](PlayerStateWriter& writer) {
            writer.PlayerState().SetXP(xp);
            writer.PlayerState().SetProgressLadderAnimatedXPAmount(xp);
        });
        Open(MenuPageIdentifier::progressLadder);
        game.Until(&MayLeave);
        OnPage("Help")->Get<Button>()->Press();
        EXPECT_EQ(OnPage("Hint Vadirivi")->IsActive(), xp == 0) << "experience";
        EXPECT_EQ(OnPage("Hint Top")->IsActive(), xp > 0) << "gold in its place";
        Open(MenuPageIdentifier::settings);
    }
}

TEST_F(LadderTest, TheButtonOfTheLastRecordIsForgotten)
{
    auto ladder = Ladder::Instance();
    ladder->AddInterstitialListDebug({.type = InterstitialRewardType::Feature,
                                      .characterName = "Sprites",
                                      .showMeTargetPage = MenuPageIdentifier::sprite_select});
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::level_up_interstitial);
    game.Until([] { return DialogSystem::Instance().IsOpen(); });
    LevelUpInterstitialDialog::Instance()->SetInterstitialData(
        IntersititialRewardDisplayInfo{.type = InterstitialRewardType::PrizeBox});
    DialogSystem::Instance().CurrentPage()->Owner().FindBelow("Button_okay")->Get<Button>()->Press();
    game.Until([] { return DialogSystem::Instance().Empty(); });
    EXPECT_EQ(MenuSystem::Instance().CurrentPageID(), int32_t(MenuPageIdentifier::landing));
}

TEST_F(LadderTest, AHigherMultiplierIsShownAfterTheLastDialogUnlessThatLeadsElsewhere)
{
    for (bool showMe : {false, true}) {
        auto ladder = Ladder::Instance();
        ladder->AddInterstitialListDebug({.type = InterstitialRewardType::Combo, .multiplierText = "×2"});
        ladder->AddInterstitialListDebug(
            {.type = InterstitialRewardType::Character, .characterType = CharacterDefines::Type::Lira});
        ladder->ShowRewardInterstitials();
        game.Until([] { return DialogSystem::Instance().IsOpen(); });
        DialogSystem::Instance().CloseCurrentPage();
        game.Until([&] { return !ladder->HasInterstitialInfo() && DialogSystem::Instance().IsOpen(); });
        EXPECT_TRUE(MenuSystem::Instance().IsOpen()) << "nothing happens behind the second one";
        if (showMe)
            DialogSystem::Instance().CurrentPage()->Owner().FindBelow("Button_okay")->Get<Button>()->Press();
        else
            DialogSystem::Instance().CloseCurrentPage();
        game.UntilMenu(showMe ? "characterselect" : "multiplierup");
    }
}

TEST_F(LadderTest, WritesMultipliers)
{
    struct Case {
        float multiplier;
        const char *percentage, *factor;
    };
    for (auto& test : {Case{1.25f, "+25%", "×1.25"}, Case{2, "+100%", "×2"}, Case{1, "+0%", "×1"}}) {
        EXPECT_EQ(XPProgressManager::LevelMultiplierAsPercentageString(test.multiplier), test.percentage);
        EXPECT_EQ(XPProgressManager::LevelMultiplierAsMultiplierString(test.multiplier), test.factor);
    }
}

} // namespace
} // namespace Krell
