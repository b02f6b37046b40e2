#include "game/profile/friends/leaderboard_controller.h"
#include "engine/app/time.h"
#include "engine/base/format.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/state/player_state.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_events.h"
#include "game/vaz/server_dispatch_friends.h"

namespace Krell {

DESCRIBE(LeaderboardController, SingletonComponent)
{
    PRIVATE_MEMBERS(Event_StartRunning, Event_RemoveCustomFriendResponse, Event_FriendLeaderboardResponse,
                    Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad)
}

void LeaderboardController::OnCreate()
{
    SceneSingleton::OnCreate();
    for (auto* event : {"StartRunning", "RemoveCustomFriendResponse", "FriendLeaderboardResponse",
                        "OnPropertyStoreSave", "OnPropertyStoreLoad"})
        QXEventDispatch::RegisterInterest(event, this);
}

void LeaderboardController::RequestFetchFriendsLeaderboard(float waitTime)
{
    double now = Time::Real();
    if (m_lastFetch && float(now - *m_lastFetch) <= waitTime) return;
    m_lastFetch = now;
    if (auto friends = ServerDispatchFriends::Instance()) friends->FetchFriendsLeaderboard();
}

void LeaderboardController::LocalRefresh() { m_scoreLeaderboard->LocalRefresh(); }

static int OwnLeague()
{
    auto events = ServerDispatchEvents::Instance();
    return events ? events->PlayerRank() : -1;
}

void LeaderboardController::AddLocalScore()
{
    auto profile = PlayerState::Instance();
    if (!profile) return;
    auto& values = profile->Values();
    auto id = ServerDispatch::SafeLocalPlayerID();
    auto& board = *m_scoreLeaderboard;
    for (int i = board.GetNumEntries(); i-- > 0;) // his row from before he had this number
        if (board.GetEntryType(i) == EventLeaderboardScore::Player && board.GetPlayerId(i) != id) board.RemoveEntry(i);
    board.UpdateScore(id, values.BestScore, *ServerDispatch::CustomName);
    board.UpdateRank(id, OwnLeague());
    board.UpdatePlayerData(id, values.BestScoreSnapShotPlayerData1, values.BestScoreSnapShotPlayerData2);
    board.UpdateEntryTypeAndStatus(id, EventLeaderboardScore::Player, FriendRequestStatus::Pending);
}

void LeaderboardController::ForgetPlayer()
{
    m_scoreLeaderboard = std::make_shared<EventLeaderboard>();
    m_lastFetch.reset();
}

// Without an answer, friends keep the scores that they had.
void LeaderboardController::Event_FriendLeaderboardResponse(const VJVazTypes::GetFriendLeaderboardResponse* response)
{
    if (!response) {
        LocalRefresh();
        AddLocalScore();
        return;
    }
    auto id = ServerDispatch::SafeLocalPlayerID();
    auto above = m_scoreLeaderboard->GetLeaderboardScoresAboveId(id);
    m_scoreLeaderboard->CreateFromFriendLeaderboardResponse(response);
    AddLocalScore();
    NotifyOvertaken(above, m_scoreLeaderboard->GetLeaderboardScoresBelowId(id));
}

// Tells those who were ahead until now, by the name that they know the player by.
void LeaderboardController::NotifyOvertaken(const EventLeaderboard::Rows& above,
                                            const EventLeaderboard::Rows& below) const
{
    std::vector<int64_t> overtaken;
    for (auto& row : above)
        if (std::ranges::find(below, row.m_playerId, &EventLeaderboardScore::m_playerId) != below.end())
            overtaken.push_back(row.m_playerId);
    auto friends = ServerDispatchFriends::Instance();
    auto strings = QXLanguage::Strings();
    if (overtaken.empty() || !friends || !strings) return;

    auto text = strings->GetString(LanguageStringIdentifier::NOTIFICATION_FRIEND_LEADERBOARD_OVERTAKE).value_or("");
    std::vector<VJVazTypes::PostNotificationMessage> messages;
    friends->SplitFriendsIntoSocialGroups(overtaken, [&](WQSocialNetworkType network, std::vector<int64_t> ids) {
        auto account = WQPluginSocial::LocalLoggedIn(network) ? WQPluginSocial::LocalUser(network) : nullptr;
        messages.push_back({std::move(ids), Format(text, account ? account->name : *ServerDispatch::CustomName)});
    });
    if (!messages.empty()) ServerDispatch::DoPostNotification(std::move(messages));
}

void LeaderboardController::LoadRankIcon(Ref<Image> image, int leagueRank)
{
    if (leagueRank < 0) leagueRank = OwnLeague();
    auto events = EventsController::Instance();
    auto display = events && leagueRank >= 0 ? events->GetRankDisplayData(leagueRank) : nullptr;
    if (image && display && display->m_sprite) image->picture = display->m_sprite;
}

void LeaderboardController::Event_OnPropertyStoreSave(QXPropertyList* list)
{
    EventLeaderboard::OnPropertyStoreSave(m_scoreLeaderboard.get(), *list, SaveProperty_LeaderboardsMenu_Leaderboard);
}
void LeaderboardController::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    auto saved = EventLeaderboard::OnPropertyStoreLoad(*list, SaveProperty_LeaderboardsMenu_Leaderboard);
    m_scoreLeaderboard = std::make_shared<EventLeaderboard>(std::move(saved).value_or(EventLeaderboard()));
}

} // namespace Krell
