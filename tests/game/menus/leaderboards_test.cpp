#include "app/played_server.h"
#include "engine/content/resources.h"
#include "engine/input/input.h"
#include "game/foundation/event_dispatch.h"
#include "game/menus/dialogs/change_name_dialog.h"
#include "game/menus/dialogs/friend_info_dialog.h"
#include "game/menus/leaderboards/leaderboards_menu.h"
#include "game/menus/leaderboards/ranking_event_entry.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/friends/fake_friends_info.h"
#include "game/profile/friends/friend_request_manager.h"
#include "game/profile/friends/leaderboard_controller.h"
#include "game/profile/state/player_state_writer.h"
#include "game/runscreens/pause/pause_screen_event_info.h"
#include "game/ui/page_identifiers.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_friends.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using VJVazTypes::CheckNameResponse;
using VJVazTypes::CustomFriendResponse;
using VJVazTypes::EventLeaderboardEntry;
using VJVazTypes::GetFriendLeaderboardResponse;
using VJVazTypes::PlayerSnapshot;
using VJVazTypes::PostNotificationRequest;

// A player with the id 42, and a server that answers what the test wants.
struct Online : GameStart {
    explicit Online(const std::filesystem::path& persistent = {})
        : GameStart(persistent, [](EngineOptions& options) { options.settings["edition"] = "store"; })
    {
        server.TakeFor(42);
        server.answers["GetFriendLeaderboard"] = [this](auto&) { return friends ? ToObject(*friends) : nullptr; };
        server.answers["PostCustomFriend"] = [this](auto&) { return ToObject(CustomFriendResponse{0, addResult, {}}); };
        server.answers["CheckName"] = [this](auto&) {
            return nameResult < 0 ? nullptr : ToObject(CheckNameResponse{0, nameResult});
        };
        server.answers["PostNotification"] = [this](auto& body) {
            notifications.push_back(*FromObject<PostNotificationRequest>(*body));
            return nullptr;
        };
        UntilMenu("landing");
        Until(&ServerDispatch::IsServerOnline);
    }
    static EventLeaderboardEntry Score(int64_t id, std::string name, int64_t score)
    {
        return {score, id, std::move(name), 0, PlayerSnapshot()};
    }
    static void Fetch() { LeaderboardController::Instance()->RequestFetchFriendsLeaderboard(0); }
    static void SetBest(int64_t score)
    {
        WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) { writer.PlayerState().SetBestScore(score, {}); });
    }
    static int PlaceOf(int64_t id) { return LeaderboardController::Instance()->ScoreLeaderboard()->GetRanking(id); }

    PlayedServer server;
    std::vector<PostNotificationRequest> notifications;
    std::optional<GetFriendLeaderboardResponse> friends;
    int addResult = CustomFriendResponse::OK, nameResult = 0; // the latter below 0: no answer
};

TEST(LeaderboardsTest, FriendsStayAndHearWhenTheyAreOvertaken)
{
    TemporaryFolder folder;
    {
        Online game(folder.Path());
        ServerDispatchFriends::Instance()->PopulateActiveInactiveFriendsList({{7, {}, {}, 1}, {8, {}, {}, 1}});
        game.friends = GetFriendLeaderboardResponse{0, {{game.Score(7, "Ann", 5000), game.Score(8, "Ben", 90000)}}};
        game.SetBest(3000);
        game.Fetch();
        EXPECT_GT(game.PlaceOf(42), game.PlaceOf(7));
        EXPECT_TRUE(game.notifications.empty());

        game.SetBest(6000);
        for (int i = 0; i < 2; ++i) {
            game.loop.Frames(1);
            game.Fetch();
        }
        EXPECT_LT(game.PlaceOf(42), game.PlaceOf(7));
        ASSERT_EQ(game.notifications.size(), 1u);
        ASSERT_EQ(game.notifications[0].Messages->size(), 1u);
        EXPECT_EQ(game.notifications[0].Messages->at(0).RecipientIds, std::vector<int64_t>{7});

        // The server is gone.
        game.friends.reset();
        game.loop.Frames(1);
        game.Fetch();
        EXPECT_GT(game.PlaceOf(7), 0);
        game.SetBest(6001); // saves
        game.loop.Frames(5);
    }
    GameStart again(folder.Path());
    again.UntilMenu("landing");
    EXPECT_GT(Online::PlaceOf(7), 0);
    EXPECT_GT(Online::PlaceOf(-2), 0) << "made-up friends are there, too";
    EXPECT_GT(Online::PlaceOf(42), 0) << "he knows his own row without a connection";
}

// Also when he gets his number only after the first runs, and the server falls silent then.
TEST(LeaderboardsTest, APlayerHasOneRow)
{
    Online game;
    for (int64_t id : {-1, 42, 43}) {
        *ServerDispatch::LocalPlayerID = *ServerDispatch::LastUsedPlayerID = id;
        game.loop.Frames(1);
        game.Fetch();
        auto board = LeaderboardController::Instance()->ScoreLeaderboard();
        int rows = 0;
        for (int i = 0; i < board->GetNumEntries(); ++i)
            rows += board->GetEntryType(i) == EventLeaderboardScore::Player;
        EXPECT_EQ(rows, 1) << id;
        EXPECT_GT(game.PlaceOf(id), 0);
    }
}

// The table may change while the list still shows the old one: what is seen is what a tap opens.
TEST(LeaderboardsTest, ARowOpensWhomItShows)
{
    Online game;
    game.friends = GetFriendLeaderboardResponse{0, {{game.Score(7, "Ann", 5000), game.Score(8, "Ben", 4000)}}};
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::leaderboards);
    game.UntilMenu("leaderboards");
    game.loop.Frames(60);
    auto rows = (*LeaderboardsMenu::Instance)->Owner().GetAllBelow<LeaderboardUIEntry>();
    auto ben = std::ranges::find_if(rows, [](auto& row) { return row->PlayerID == 8; });
    ASSERT_TRUE(ben != rows.end());
    LeaderboardController::Instance()->ScoreLeaderboard()->UpdateScore(8, 1'000'000'000, "");
    (*ben)->ShowPlayerInfo();
    auto& dialogs = DialogSystem::Instance();
    game.Until([&] { return dialogs.CurrentPage() && dialogs.CurrentPage()->IsShowing(); });
    auto texts = dialogs.CurrentPage()->Owner().GetAllBelow<engine::Text>();
    EXPECT_TRUE(std::ranges::any_of(texts, [](auto& text) { return text->text == "Ben"; }));
}

TEST(LeaderboardsTest, AsksNoMoreOftenThanItsReadersWant)
{
    Online game;
    game.Fetch();
    auto asked = [&](double seconds) {
        auto before = game.server.Count("GetFriendLeaderboard");
        game.loop.Frames(1, seconds);
        LeaderboardController::Instance()->RequestFetchFriendsLeaderboard(512);
        return game.server.Count("GetFriendLeaderboard") - before;
    };
    EXPECT_EQ(asked(512), 0);
    EXPECT_EQ(asked(0.5), 1);
}

// Names from outside may be anything, and the list has only the rows that are seen.
TEST(LeaderboardsTest, ListsAnyNumberOfFriends)
{
    Online game;
    std::string longName(3000, 'W');
    const char* names[] = {"", "-", "\xff\xfe broken", "<b>{0}</b>", "Ελένη", longName.c_str()};
    game.friends.emplace().Entries.emplace();
    for (int i = 0; i < 10000; ++i)
        game.friends->Entries->push_back(game.Score(100 + i, names[i % 6], 2'000'000'000 + i));
    game.SetBest(999'999'999);

    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::leaderboards);
    game.UntilMenu("leaderboards");
    game.loop.Frames(240);
    auto& page = **LeaderboardsMenu::Instance;
    auto rows = [&] { return page.Owner().GetAllBelow<LeaderboardUIEntry>(); };
    auto isShown = [&](int64_t id) {
        return std::ranges::any_of(rows(), [&](auto& row) { return row->PlayerID == id; });
    };
    EXPECT_TRUE(isShown(42)) << "the list scrolls to the player";
    EXPECT_TRUE(isShown(100)) << "whom he beats next is in the table, however many there are";
    auto board = LeaderboardController::Instance()->ScoreLeaderboard();
    EXPECT_EQ(board->GetPlace(game.PlaceOf(42) - 1), 10001);
    EXPECT_LT(page.Owner().GetAllBelow<LeaderboardUIEntry>(true).size(), 50u);
    auto scroll = page.Owner().FindChild("Content/Body/View")->Get<ScrollView>();
    scroll->SetVerticalPosition(1);
    game.loop.Frames(3);
    EXPECT_FALSE(isShown(42));
    EXPECT_EQ(rows().size(), size_t(std::ranges::count_if(rows(), [](auto& row) { return row->NumEntry < 15; })));
}

TEST(LeaderboardsTest, KeepsAskingForAFriendUntilAnAnswerComes)
{
    struct Case {
        int answer;
        std::optional<FriendRequestStatus> left; // none: it is no request any more
    } cases[] = {{CustomFriendResponse::OK, {}},
                 {CustomFriendResponse::FriendAlreadyInList, {}},
                 {CustomFriendResponse::NotFound, FriendRequestStatus::Error_NotFound},
                 {CustomFriendResponse::FriendsLimitReached, FriendRequestStatus::Error_Limit}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.answer);
        Online game;
        game.addResult = c.answer;
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::leaderboards);
        game.UntilMenu("leaderboards");
        game.friends = GetFriendLeaderboardResponse{0, {{game.Score(7, "Ann", 5000)}}};
        ServerDispatch::s_isOnline = false;
        auto requests = FriendRequestManager::Instance();
        requests->AddRequest("ABC1");
        requests->AddRequest("ABC1");
        game.loop.Frames(2);
        EXPECT_EQ(requests->NumPendingRequests, 1);
        ServerDispatch::s_isOnline = true;
        game.Until([&] { return requests->NumPendingRequests == 0; });
        auto open = requests->GetRequestsScoresForLeaderboard();
        ASSERT_EQ(open.size(), c.left ? 1u : 0u);
        EXPECT_TRUE(!c.left || open[0].RequestStatus == *c.left);
        game.loop.Frames(5);
        EXPECT_EQ(game.PlaceOf(7) > 0, !c.left) << "a new friend is in the table, whoever of the two was faster";
        EXPECT_EQ(DialogSystem::Instance().IsPageOpen(DialogPageIdentifier::general_information),
                  c.answer == CustomFriendResponse::FriendAlreadyInList)
            << "no row tells of him";
    }
}

// Nobody knows whether a request that was on its way when the game ended has ever arrived.
TEST(LeaderboardsTest, SendsARequestAgainAfterARestart)
{
    GameStart game;
    game.UntilMenu("landing");
    auto requests = FriendRequestManager::Instance();
    requests->AddRequest("ABC1");
    requests->ChangeRequestStatus("ABC1", FriendRequestStatus::Sent);
    EXPECT_EQ(requests->GetFirstPendingRequestCode(), std::nullopt);
    QXEventDispatch::GenerateEvent("PlayerStateLoadComplete", PlayerState::Instance().get());
    EXPECT_EQ(requests->GetFirstPendingRequestCode(), "ABC1");
}

// What the player is told in the end, whatever the server says and when it says nothing.
TEST(LeaderboardsTest, TellsHowAChangeOfNameEnded)
{
    struct Case {
        std::optional<int> answer; // none: there is no connection
        const char* title;
        const char* text;
        const char* name; // from then on
    } cases[] = {
        {0, "Change Name", "Done", "Zoe"},
        {CheckNameResponse::Exists, "Try Another Name", "Somebody has this name already. Please choose another.", "-"},
        {CheckNameResponse::Profanity, "Try Another Name", "That name won't do. Please choose another.", "-"},
        {-1, "Change Name", "Please check your connection and try again.", "-"},
        {{}, "Change Name", nullptr, "-"}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.title);
        Online game;
        ServerDispatch::s_isOnline = c.answer.has_value();
        game.nameResult = c.answer.value_or(0);
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::leaderboards);
        game.UntilMenu("leaderboards");
        auto& dialogs = DialogSystem::Instance();
        auto open = [&] {
            dialogs.ShowPage(DialogPageIdentifier::change_name);
            game.UntilDialog("change_name");
            return dialogs.CurrentPage().As<ChangeNameDialog>();
        };
        open()->SetName(); // nothing was typed
        game.Until([&] { return dialogs.Empty(); });
        EXPECT_EQ(*ServerDispatch::CustomName, "-");
        open();
        Input::FeedText("Zoe");
        Input::Feed(Key::Enter, true);
        game.loop.Frames(c.answer ? 60 : 9 * 60);
        ASSERT_TRUE(dialogs.CurrentPage());
        EXPECT_EQ(dialogs.CurrentPage()->Identifier(), "general_information");
        std::vector<std::string> texts;
        for (auto& text : dialogs.CurrentPage()->Owner().GetAllBelow<engine::Text>()) texts.push_back(text->text);
        EXPECT_EQ(std::ranges::count(texts, c.title), 1) << Join(texts, "|");
        EXPECT_TRUE(!c.text || std::ranges::count(texts, c.text) == 1) << Join(texts, "|");
        EXPECT_EQ(*ServerDispatch::CustomName, c.name);
        auto row = (*LeaderboardsMenu::Instance)->Owner().FindChild("Content/Body/View/List/Player/Texts/Name");
        EXPECT_EQ(row->Get<engine::Text>()->text, c.name == std::string("-") ? "You" : c.name);
    }
}

// The table may be sorted anew while the server thinks: who was shown goes, not who stands there now.
TEST(LeaderboardsTest, RemovesTheFriendWhoWasShown)
{
    struct Case {
        int answer;
        bool stays;
    } cases[] = {{CustomFriendResponse::OK, false}, {CustomFriendResponse::NotFound, true}, {0, true}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.answer);
        Online game;
        ServerDispatchFriends::Instance()->PopulateActiveInactiveFriendsList({{7, {}, {}, 1}, {8, {}, {}, 1}});
        game.friends = GetFriendLeaderboardResponse{0, {{game.Score(7, "Ann", 5000), game.Score(8, "Ben", 4000)}}};
        game.Fetch();
        auto board = LeaderboardController::Instance()->ScoreLeaderboard();
        FriendInfoDialog::SetLeaderboardIndex(board, game.PlaceOf(7) - 1);
        board->UpdateScore(8, 6000, "");
        auto& dialogs = DialogSystem::Instance();
        dialogs.ShowPage(DialogPageIdentifier::friend_info);
        game.Until([&] { return dialogs.CurrentPage() && dialogs.CurrentPage()->IsShowing(); });
        game.friends.reset(); // and then falls silent
        game.addResult = c.answer;
        dialogs.CurrentPage().As<FriendInfoDialog>()->RemoveFriend();
        game.loop.Frames(60);
        EXPECT_EQ(game.PlaceOf(7) > 0, c.stays);
        EXPECT_GT(game.PlaceOf(8), 0);
        ASSERT_TRUE(dialogs.CurrentPage());
        EXPECT_EQ(dialogs.CurrentPage()->Identifier(), "general_information");
    }
}

// The card was closed before the server answered.
TEST(LeaderboardsTest, ARemovedFriendGoesWithoutADialog)
{
    Online game;
    game.friends = GetFriendLeaderboardResponse{0, {{game.Score(7, "Ann", 5000), game.Score(8, "Ben", 4000)}}};
    game.Fetch();
    game.loop.Frames(1);
    game.friends->Entries->erase(game.friends->Entries->begin());
    ServerDispatchFriends::Instance()->RequestRemoveCustomFriend(7);
    game.loop.Frames(1);
    EXPECT_EQ(game.PlaceOf(7), 0);
    EXPECT_GT(game.PlaceOf(8), 0);
}

TEST(LeaderboardsTest, RivalsAreFitToBeBeaten)
{
    GameStart game;
    game.UntilMenu("landing");
    auto info = FakeFriendsInfo::Instance();
    auto& rivals = info->GetFakeFriendsScores();
    EXPECT_GE(rivals.size(), 15u);
    std::set<int64_t> ids;
    for (auto& rival : rivals) {
        EXPECT_TRUE(rival.m_playerId <= -2 && rival.m_playerId >= -9999) << rival.m_name;
        EXPECT_TRUE(ids.insert(rival.m_playerId).second) << rival.m_name;
        EXPECT_TRUE(info->GetFakeFriendsPicture(rival.m_playerId)) << rival.m_name;
    }
    EventLeaderboard saved;
    saved.UpdateScore(-2, 1000, "Dora Schlafmütz"); // by a phone that spoke German then
    EXPECT_EQ(saved.GetUserName(0), "Dozy Dora");
}

// Arrows tell how far he has moved since his row was last set up, and stay until it is set up again.
TEST(LeaderboardsTest, ShowsWhatARunHasBrought)
{
    Online game;
    game.server.StartEvents();
    game.loop.Frames(10);
    auto event = EventsController::Instance()->FindEvent(PlayedServer::RankingEvent);
    ASSERT_TRUE(event);
    std::vector<EventLeaderboardEntry> table;
    for (int64_t score : {48'000, 36'000, 27'000, 20'000, 15'000}) table.push_back(game.Score(score, "Rival", score));
    auto rank = [&](int64_t score) {
        auto rows = table;
        rows.push_back(game.Score(42, "Me", score));
        event->SetLeaderboard(rows, 3, false);
        return event->LocalPlayerRanking().position - 1;
    };
    auto& row = Copy(Resources::Load<Template>("UI/RankingRow"));
    auto picker = row.Get<RankingEventEntryPicker>();
    auto shows = [&](const char* arrow) {
        game.loop.Frames(3);
        for (auto& layout : row.GetAllBelow<RankingEventEntry>())
            if (layout->Owner().FindChild(arrow)->IsActive()) return true;
        return false;
    };
    picker->setup(event, rank(1));
    picker->setup(event, rank(1));
    EXPECT_FALSE(shows("Up") || shows("Down"));
    picker->setup(event, rank(40'000));
    EXPECT_TRUE(shows("Up") && !shows("Down"));
    table[3].Score = table[4].Score = 90'000;
    picker->setup(event, rank(40'000));
    EXPECT_TRUE(shows("Down") && !shows("Up"));
}

// The ranking on the pause page: three rows around the player.
TEST(LeaderboardsTest, ShowsWhoRunsNextToThePlayer)
{
    using N = RankingNeighbours;
    using Rows = std::array<N::Row, 3>;
    constexpr N::Row nobody;
    EXPECT_EQ(N::OnBoard(1, 10).rows, (Rows{{{0, 1}, {1, 2}, {2, 3}}}));
    EXPECT_EQ(N::OnBoard(5, 10).rows, (Rows{{{3, 4}, {4, 5}, {5, 6}}}));
    EXPECT_EQ(N::OnBoard(9, 10).rows, (Rows{{{6, 7}, {7, 8}, {8, 9}}}));
    EXPECT_EQ(N::OnBoard(10, 10).rows, (Rows{{{7, 8}, {8, 9}, {9, 10}}}));
    EXPECT_EQ(N::OnBoard(2, 2).rows, (Rows{{nobody, {0, 1}, {1, 2}}}));
    // He runs past those in the table, who still has an old score of his at place 8.
    EXPECT_EQ(N::Estimated(4, 8, 10).rows, (Rows{{{2, 3}, {-1, 4}, {3, 5}}}));
    EXPECT_EQ(N::Estimated(1, 8, 10).rows, (Rows{{{-1, 1}, {0, 2}, {1, 3}}}));
    EXPECT_EQ(N::Estimated(8, 8, 10).rows, (Rows{{{6, 7}, {-1, 8}, {8, 9}}}));
    EXPECT_EQ(N::Estimated(30, 0, 10).rows, (Rows{{{8, 28}, {9, 29}, {-1, 30}}}));
    EXPECT_EQ(N::Estimated(1, 0, 0).rows, (Rows{{{-1, 1}, nobody, nobody}}));
}

} // namespace
} // namespace Krell
