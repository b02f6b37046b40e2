// The home page, the bar above it, and the calendar of daily prizes.
#include "app/played_server.h"
#include "engine/ui/image.h"
#include "engine/ui/widget.h"
#include "game/profile/state/player_state_dictionary.h"
#include "game/profile/state/player_state_writer.h"
#include "game/runscreens/ftue/ftue_manager.h"
#include "game/store/ads/offerwall.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

struct HomeStart : GameStart {
    explicit HomeStart(const char* edition = "kids")
        : GameStart({}, [=](EngineOptions& options) { options.settings["edition"] = edition; })
    {
        UntilMenu("landing");
        loop.Frames(60);
    }
    // Lessons are over, and the player comes home again.
    void ComeBack(const std::function<void(EditablePlayerState&)>& change)
    {
        WithPlayerStateWriter("test", [&](PlayerStateWriter& writer) {
            writer.PlayerState().SetCompletedFTUEPhases(0x3ff);
            change(writer.PlayerState());
        });
        GoTo(MenuPageIdentifier::credits);
        GoTo(MenuPageIdentifier::landing);
    }
    void GoTo(MenuPageIdentifier page)
    {
        MenuSystem::Instance().MoveToPage(page, true);
        loop.Frames(90);
    }
    static bool IsSeen(const char* path) { return Objects::FindObject(path) != nullptr; }
    static void Press(const char* path)
    {
        auto object = Objects::FindObject(path);
        ASSERT_TRUE(object) << path;
        object->Get<Button>()->Press();
    }
};

TEST(HomePageTest, TheCalendarsLastDayIsTickedLikeTheOthers)
{
    HomeStart home;
    home.ComeBack([](EditablePlayerState& profile) {
        auto yesterday = QXTime::GetCurrentTime();
        yesterday.CurrentTime -= TimeSpan::FromDays(1);
        profile.SetLastClaimDetails(7, yesterday);
    });
    ASSERT_FALSE(home.IsSeen("/Daily Prizes/Content/Panel/Days/Day8/Got"));
    home.Press("/Daily Prizes/Content/Panel/Buttons/Claim");
    home.loop.Frames(30);
    EXPECT_EQ((*PlayerState::Instance())->LastClaimedDay, 0); // tomorrow it begins anew
    for (const char* day : {"Day1", "Day8"})
        EXPECT_TRUE(home.IsSeen(("/Daily Prizes/Content/Panel/Days/" + std::string(day) + "/Got").c_str())) << day;
}

TEST(HomePageTest, OneFingerAtATimePointsTheWay)
{
    HomeStart home;
    home.ComeBack([](EditablePlayerState& profile) {
        profile.SetCompletedFTUEPhases(0xf);
        profile.SetActiveFTUEPhases(int(TutorialView::Phase::FTUE_Sprite_Get_First_Drop));
    });
    auto pointsTo = [&](const std::string& what) {
        return home.IsSeen(("/Landing/Content/Finger for " + what + "/Hand").c_str());
    };
    EXPECT_TRUE(pointsTo("companions") && !pointsTo("Play"));
    FTUEManager::Instance()->ReplayTutorial();
    home.GoTo(MenuPageIdentifier::credits);
    home.GoTo(MenuPageIdentifier::landing);
    EXPECT_TRUE(pointsTo("Play") && !pointsTo("companions")) << "the lessons first";
}

// A request to a page that still opens would wait, and come when the player wants to go back.
TEST(HomePageTest, TheBarOpensNothingBehindThePlayersBack)
{
    HomeStart home;
    for (const char* button : {"Row/Rings", "Level", "Inbox"}) {
        home.Press("/Landing/Content/Dock/Settings");
        home.Until([] { return MenuSystem::Instance().CurrentPageID() == int32_t(MenuPageIdentifier::settings); });
        home.loop.Frames(3);
        home.Press(("/Top Bar/Content/" + std::string(button)).c_str());
        home.loop.Frames(60);
        MenuSystem::Instance().MoveToPreviousPage();
        home.loop.Frames(60);
        EXPECT_EQ(MenuSystem::Instance().CurrentPage()->Identifier(), "landing") << button;
    }
}

TEST(HomePageTest, WhoSignedUpForTheNewsletterIsThankedOnce)
{
    HomeStart home("store");
    home.ComeBack([](EditablePlayerState& profile) { profile.SetEmailRegistrationSubscribed(true); });
    int before = PlayerState::Instance()->GetGarnetRings();
    home.Press("/Newsletter Reward/Content/Panel/Button_okay");
    home.Press("/Newsletter Reward/Content/Panel/Button_okay");
    home.ComeBack([](EditablePlayerState&) {});
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), before + 30);
    EXPECT_FALSE(home.IsSeen("/Newsletter Reward"));
}

// The page stays loaded, whoever's profile comes.
TEST(HomePageTest, MissionsAreThoseOfTheProfileThatHasCome)
{
    HomeStart home;
    auto icon = [] { return Objects::FindObject("/Landing/Content/Missions/A/Icon")->Get<Image>()->picture; };
    auto first = icon();
    EXPECT_FALSE(home.IsSeen("/Landing/Content/Missions/B"));
    auto another = PlayerStateDictionary::FromPlayerState(*PlayerState::Instance());
    another.Edit()["FTUEMission"] = "1";
    PlayerState::Submit(another);
    EXPECT_NE(icon(), first);
    another.Edit()["FTUEMission"] = "100"; // two chains follow the first missions
    PlayerState::Submit(another);
    EXPECT_TRUE(home.IsSeen("/Landing/Content/Missions/B"));
}

// What the game has to say comes one by one: a lesson that never ends would silence all the rest.
TEST(HomePageTest, TheTurboChargerIsShownOnceAndThenTheNextInTurn)
{
    HomeStart home("store");
    home.loop.Frames(240); // a video is ready
    home.ComeBack([](EditablePlayerState& profile) { profile.SetCompletedFTUEPhases(0x1ff); });
    EXPECT_TRUE(home.IsSeen("/Turbo Charger/Content"));
    EXPECT_FALSE(home.IsSeen("/Daily Prizes/Content"));
    DialogSystem::Instance().CloseAllPages();
    for (auto page : {MenuPageIdentifier::credits, MenuPageIdentifier::landing}) home.GoTo(page);
    EXPECT_TRUE(home.IsSeen("/Daily Prizes/Content"));
    EXPECT_TRUE(home.IsSeen("/Landing/Content/Turbo charger/Button")) << "for another video";
}

TEST(HomePageTest, TasksForRingsAreOfferedWhereThereAreSome)
{
    for (const char* edition : {"kids", "store"}) {
        HomeStart home(edition);
        EXPECT_FALSE(home.IsSeen("/Landing/Content/Offerwall"));
        PlayedServer server;
        home.ComeBack([](EditablePlayerState&) {});
        home.loop.Frames(600, 0.1); // server and service answer
        home.ComeBack([](EditablePlayerState&) {});
        EXPECT_EQ(home.IsSeen("/Landing/Content/Offerwall"), std::string(edition) == "store");
    }
}

} // namespace
} // namespace Krell
