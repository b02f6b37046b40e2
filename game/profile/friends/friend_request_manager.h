// FriendRequestManager: friends that the player has asked for by their code. Requests stay in his profile until they
// are accepted or taken back; the server layer sends them one by one, whenever there is a connection.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/events/event_leaderboard.h"
#include "game/profile/state/player_state_writer.h"
#include "game/vaz/messages/friend_messages.h"

namespace Krell {

class FriendRequestManager : public SceneSingleton<FriendRequestManager> {
    TYPE(FriendRequestManager)
public:
    using RequestStatus = FriendRequestStatus;

    void AddRequest(const std::string& friendCode);
    bool ChangeRequestStatus(const std::string& friendCode, RequestStatus status); // false: there is no such request
    std::optional<std::string> GetFirstPendingRequestCode() const;                 // the next one to send
    std::vector<EventLeaderboardScore> GetRequestsScoresForLeaderboard() const;    // neither accepted nor taken back

    // What was on its way when the connection was lost, but for one that still is.
    void SendAgain(const std::optional<std::string>& codeUnderWay);

    int NumPendingRequests = 0;
    std::optional<VJVazTypes::ActiveFriend> LastAddedFriend; // for the server layer

    void OnCreate() override;

private:
    void UpdateNumberPendingRequests();
    void Event_AddCustomFriendResponse(const VJVazTypes::CustomFriendResponse* response, const std::string& friendCode);
    void Event_PlayerStateLoadComplete(PlayerState* profile);

    int64_t idCounter = -10000; // ids from here on down are requests
};

} // namespace Krell
