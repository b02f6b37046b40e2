// LeaderboardController: the player among his friends, by the best score of a free run. Rivals that the game makes up,
// and friends who haven't answered yet, stand in the same table. It is saved, and asked for anew as often as its
// readers like:
//
//     leaderboards->RequestFetchFriendsLeaderboard(0);         // "FriendLeaderboardResponse" follows in any case
//     auto board = leaderboards->ScoreLeaderboard();           // take it afresh each time
//     int next = board->GetNextLeaderboardScoreAboveScoreIndex(score); // keep GetPlayerId(next), not the row
#pragma once
#include "engine/ui/image.h"
#include "game/core/scene_singleton.h"
#include "game/foundation/property_list.h"
#include "game/profile/events/event_leaderboard.h"
#include "game/vaz/messages/friend_messages.h"

namespace Krell {

class LeaderboardController : public SceneSingleton<LeaderboardController> {
    TYPE(LeaderboardController)
public:
    static constexpr const char* SaveProperty_LeaderboardsMenu_Leaderboard = "LeaderboardsMenu_Leaderboard";

    // Never none. Loading the saved state puts another one in its place, and so does another player.
    std::shared_ptr<EventLeaderboard> ScoreLeaderboard() const { return m_scoreLeaderboard; }

    // Asks the server, unless that was done within the last `waitTime` seconds.
    void RequestFetchFriendsLeaderboard(float waitTime);
    void LocalRefresh(); // takes made-up friends and open requests anew, without the server
    void AddLocalScore();
    void ForgetPlayer(); // another one plays from now on: his friends are others

    // A league's picture, from 0; a negative one means the player's own. When that isn't known either, nothing changes.
    static void LoadRankIcon(Ref<Image> image, int leagueRank);

    void OnCreate() override;

private:
    void NotifyOvertaken(const EventLeaderboard::Rows& above, const EventLeaderboard::Rows& below) const;
    void Event_StartRunning() { RequestFetchFriendsLeaderboard(0); }
    void Event_RemoveCustomFriendResponse(const Value&) { RequestFetchFriendsLeaderboard(0); }
    void Event_FriendLeaderboardResponse(const VJVazTypes::GetFriendLeaderboardResponse* response);
    void Event_OnPropertyStoreSave(QXPropertyList* list);
    void Event_OnPropertyStoreLoad(QXPropertyList* list);

    std::shared_ptr<EventLeaderboard> m_scoreLeaderboard = std::make_shared<EventLeaderboard>();
    std::optional<double> m_lastFetch; // by a clock that nobody can set
};

} // namespace Krell
