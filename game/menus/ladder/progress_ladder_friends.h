// ProgressLadderFriendsListManager: shows on the ladder how far the player and his friends have come. It keeps a copy
// of the friends' table of its own: the one that was saved, or that of the last answer.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/menus/ladder/progress_ladder.h"
#include "game/menus/ladder/progress_ladder_friend_item.h"
#include "game/profile/events/event_leaderboard.h"

namespace VJVazTypes {
struct CustomFriendResponse;
}

namespace Krell {

class ProgressLadderFriendsListManager : public SceneSingleton<ProgressLadderFriendsListManager> {
    TYPE(ProgressLadderFriendsListManager)
public:
    static constexpr const char* SaveProperty_LeaderboardsMenu_Leaderboard = "LeaderboardsMenu_Leaderboard";

    void PopulateFriendsList();
    static void UpdateFriendsList(); // the player's marker to what he has seen, the others beside it
    static void MovePlayer(int xp);  // with the bar while it climbs
    void StopUpdatingFriends() { StopRoutines(); }
    void DevPrintValues() const; // logs the table

    void OnCreate() override;

private:
    struct FriendsPerLevel {
        int m_levelNumber, m_friendsCount;
    };
    void PlacePlayer();
    void PlaceFriends();
    void SpreadFriends();
    bool HasRoom(int level);
    // To the bar at that experience; false where there is no next row to hold it.
    bool Place(ProgressLadderFriendItem& marker, int xp) const;
    void Event_OnPropertyStoreLoad(QXPropertyList* list);
    void Event_FriendLeaderboardResponse(const VJVazTypes::GetFriendLeaderboardResponse* response);
    void Event_LeaderboardFriendRequestChanged(const std::string& friendCode, bool noFocus);
    void Event_AddCustomFriendResponse(const VJVazTypes::CustomFriendResponse* response, const std::string& friendCode);

    int m_maxFriendsPerLevel = 4;
    Asset<Template> m_friendListItemTemplate, m_playerItemTemplate;
    Ref<ProgressLadder> m_progressLadder;
    std::vector<Ref<ProgressLadderFriendItem>> m_friendsList;
    std::vector<FriendsPerLevel> m_friendsPerLevel;
    Ref<ProgressLadderFriendItem> m_myself;
    EventLeaderboard m_scoreLeaderboard;
};

} // namespace Krell
