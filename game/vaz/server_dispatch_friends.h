// ServerDispatchFriends: the player's friends on the game server, and what is asked of it about them. Every answer
// arrives as a named event, none when there was no connection:
//
//     "FriendLeaderboardResponse", "AddCustomFriendResponse" with the friend's code, "ChangeNameResponse"
//     "RemoveCustomFriendResponse": always with an answer, an empty one when there was no connection
//
// Of several names or removals in a row only the last one's answer is told: the page has given up the others.
//
// The server is told whom the player knows on social networks, and answers who of them plays, too.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/platform/social/social_plugin.h"
#include "game/vaz/messages/friend_messages.h"
#include "game/vaz/request/answer_order.h"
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
    bool IsAddFriendAvailable() const;
    bool IsChangeNameAvailable() const;

    // --- for the session
    void SendNextRequest(); // to add a friend: made without a connection, or failed
    void UpdateFriends(const std::vector<WQSocialUser>& socialFriends); // tells the server, once a login
    std::optional<VJVazTypes::UpdateFriendsRequest> TakeUpdate();       // what is to be told; then it counts as sent
    void GiveBackUpdate(VJVazTypes::UpdateFriendsRequest update);       // it has never arrived
    void UpdateAgain() { m_friendsUpdated = false; }                    // another account on a social network
    void ForgetPlayer();                                                // another one has logged in
    void OnLogin();
    void OnSocialLogout();

    // --- who they are
    unsigned AskForFriends() { return m_lists.Ask(); } // the question's number, for the answer that lists them
    void TakeFriends(const std::optional<std::vector<ActiveFriend>>& friends, unsigned question);
    void PopulateActiveInactiveFriendsList(std::vector<ActiveFriend> friends);
    const std::vector<ActiveFriend>& ActiveFriends() const { return m_activeFriends; }
    const std::vector<WQSocialUser>& InactiveFriends() const
    {
        return m_inactiveFriends;
    } // they don't play, or not yet
    const ActiveFriend* FindUser(int64_t playerId) const;
    const ActiveFriend* PickRandomFriend() const;       // none: he has no friends
    int64_t FindUserId(const WQSocialUser* user) const; // the player behind him; 0: he doesn't play
    std::vector<int64_t> GetActiveFriendPlayerIds(WQSocialNetworkType network) const; // those known from there
    std::string GetFacebookID(int64_t playerId) const;   // empty: he isn't known from there
    std::string GetGamecenterID(int64_t playerId) const; // likewise
    std::pair<std::string, WQSocialNetworkType> GetPrimarySocialIDWithNetwork(int64_t playerId) const; // may be empty
    const WQSocialUser* GetPrimarySocialUser(int64_t playerId) const;
    WQSocialNetworkType GetSocialRelationship(int64_t playerId) const; // Max: none, or he is no friend
    using SplitGroupCallback = std::function<void(WQSocialNetworkType, std::vector<int64_t>)>;
    void SplitFriendsIntoSocialGroups(const std::vector<int64_t>& playerIds, const SplitGroupCallback& callback) const;
    // His friends on social networks, whether they play or not. No id stands for people of both.
    static const WQSocialUser* FindFacebookFriend(std::string_view id);
    static const WQSocialUser* FindGameCenterFriend(std::string_view id);
    static const WQSocialUser* FindSocialUser(std::string_view socialId); // a friend, or the player himself
    static Asset<Picture> GetFacebookFriendPicture(std::string_view id);
    static Asset<Picture> GetGamecenterFriendPicture(std::string_view id);

    // --- for leaderboards
    void AddRows(std::vector<EventLeaderboardScore>& rows) const override;
    void DeleteRequest(std::string_view friendCode) override;
    std::string GetSocialName() const override;
    std::string GetFriendName(int64_t playerId) const override;
    Asset<Picture> GetActiveFriendsPicture(int64_t playerId) const override;

    void OnCreate() override;

private:
    void TryAgainLater(const std::string& friendCode); // nobody knows whether the request has arrived
    std::vector<ActiveFriend> m_activeFriends;
    std::vector<WQSocialUser> m_inactiveFriends;
    bool m_friendsUpdated = false; // the server has been told since the last login
    std::optional<VJVazTypes::UpdateFriendsRequest> m_updateFriendsRequest;
    std::optional<std::string> m_pendingAddFriendCode; // of the request under way
    double m_nextTry = 0;                              // real
    bool m_friendLimitReached = false, m_pendingChangeName = false;
    AnswerOrder m_lists, m_tables;        // of friends; of their scores
    std::string m_previousCustomName;     // the last one that the server took
    int m_nameWishes = 0, m_removals = 0; // only the newest one's outcome is told
};

} // namespace Krell
