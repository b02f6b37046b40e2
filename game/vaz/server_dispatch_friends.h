// ServerDispatchFriends: the player's friends on the game server, and what is asked of it about them. Every answer
// arrives as a named event, none when there was no connection:
//
//     "FriendLeaderboardResponse", "AddCustomFriendResponse" with the friend's code, "RemoveCustomFriendResponse",
//     "ChangeNameResponse"
//
// The lists of friends on social networks are not sent to the server: nobody can sign in there.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/property_list.h"
#include "game/platform/social/social_plugin.h"
#include "game/vaz/messages/friend_messages.h"
#include "game/views/friends_view.h"

namespace Krell {

class ServerDispatchFriends : public SceneSingleton<ServerDispatchFriends>, public FriendsView {
    TYPE(ServerDispatchFriends)
public:
    using ActiveFriend = VJVazTypes::ActiveFriend;

    // --- asking the server. False: there is no connection, and nobody will answer.
    void FetchFriendsLeaderboard(); // is always answered; "LeaderboardRequest" tells that it is under way
    bool RequestAddCustomFriend(const std::string& friendCode);
    bool RequestRemoveCustomFriend(int64_t playerId);
    bool RequestChangeName(const std::string& name); // taken at once, and given back when it is refused
    static void DoPostNotification(std::vector<VJVazTypes::PostNotificationMessage> messages);
    bool IsAddFriendAvailable() const;
    bool IsChangeNameAvailable() const;
    static inline Session<std::string> FriendCode; // this player's own

    // --- who they are
    void PopulateActiveFriends(std::vector<ActiveFriend> friends);
    const ActiveFriend* FindUser(int64_t playerId) const;
    const WQSocialUser* GetPrimarySocialUser(int64_t playerId) const;
    WQSocialNetworkType GetSocialRelationship(int64_t playerId) const; // Max: none, or he is no friend
    using SplitGroupCallback = std::function<void(WQSocialNetworkType, std::vector<int64_t>)>;
    void SplitFriendsIntoSocialGroups(const std::vector<int64_t>& playerIds, const SplitGroupCallback& callback) const;

    // --- for leaderboards
    void AddRows(std::vector<EventLeaderboardScore>& rows) const override;
    void DeleteRequest(std::string_view friendCode) override;
    std::string GetSocialName() const override;
    std::string GetFriendName(int64_t playerId) const override;
    Asset<Picture> GetPicture(int64_t playerId) const override;

    void OnCreate() override;
    void OnDestroy() override;
    void OnFrame() override;

private:
    void Event_OnPropertyStoreSave(QXPropertyList* list);
    void Event_OnPropertyStoreLoad(QXPropertyList* list);
    std::vector<ActiveFriend> m_activeFriends;
    bool m_pendingAddFriend = false, m_friendLimitReached = false, m_pendingChangeName = false;
    std::string m_previousCustomName;
};

} // namespace Krell
