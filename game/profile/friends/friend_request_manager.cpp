#include "game/profile/friends/friend_request_manager.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

using enum FriendRequestStatus;

DESCRIBE(FriendRequestManager, SingletonComponent)
{
    PRIVATE_MEMBERS(Event_AddCustomFriendResponse, Event_PlayerStateLoadComplete)
}

void FriendRequestManager::OnCreate()
{
    SceneSingleton::OnCreate();
    QXEventDispatch::RegisterInterest("AddCustomFriendResponse", this);
    QXEventDispatch::RegisterInterest("PlayerStateLoadComplete", this);
    UpdateNumberPendingRequests();
}

static const std::vector<PendingFriendRequest>& Requests()
{
    static const std::vector<PendingFriendRequest> none;
    auto profile = PlayerState::Instance();
    return profile ? (*profile)->FriendsRequests : none;
}

void FriendRequestManager::AddRequest(const std::string& friendCode)
{
    if (!ChangeRequestStatus(friendCode, Pending)) {
        while (std::ranges::count(Requests(), idCounter, &PendingFriendRequest::RequestId)) --idCounter;
        NonCriticalPlayerStateWriter().PlayerState().AddFriendRequest({idCounter--, friendCode, Pending});
        UpdateNumberPendingRequests();
    }
    QXEventDispatch::GenerateEvent("LeaderboardFriendRequestChanged", friendCode, false);
}

bool FriendRequestManager::ChangeRequestStatus(const std::string& friendCode, RequestStatus status)
{
    if (std::ranges::find(Requests(), friendCode, &PendingFriendRequest::FriendCode) == Requests().end()) return false;
    NonCriticalPlayerStateWriter().PlayerState().ChangeFriendRequestStatus(friendCode, status);
    UpdateNumberPendingRequests();
    return true;
}

void FriendRequestManager::UpdateNumberPendingRequests()
{
    NumPendingRequests = int(std::ranges::count(Requests(), Pending, &PendingFriendRequest::RequestCurrentStatus));
}

std::optional<std::string> FriendRequestManager::GetFirstPendingRequestCode() const
{
    auto first = std::ranges::find(Requests(), Pending, &PendingFriendRequest::RequestCurrentStatus);
    return first == Requests().end() ? std::nullopt : first->FriendCode;
}

std::vector<EventLeaderboardScore> FriendRequestManager::GetRequestsScoresForLeaderboard() const
{
    std::vector<EventLeaderboardScore> rows;
    for (auto& request : Requests())
        if (request.RequestCurrentStatus != Accepted && request.RequestCurrentStatus != Deleted)
            rows.emplace_back(request);
    return rows;
}

void FriendRequestManager::Event_AddCustomFriendResponse(const VJVazTypes::CustomFriendResponse* response,
                                                         const std::string& friendCode)
{
    using Code = VJVazTypes::CustomFriendResponse;
    if (!response) return;
    switch (response->Result) {
    case Code::OK:
    case Code::FriendAlreadyInList: ChangeRequestStatus(friendCode, Accepted); break;
    case Code::FriendsLimitReached: ChangeRequestStatus(friendCode, Error_Limit); break;
    default: ChangeRequestStatus(friendCode, Error_NotFound);
    }
}

// Perhaps it was never received. If it was, the answer will be that he is a friend already.
void FriendRequestManager::SendAgain(const std::optional<std::string>& codeUnderWay)
{
    std::vector<std::string> sent;
    for (auto& request : Requests())
        if (request.RequestCurrentStatus == Sent && request.FriendCode && request.FriendCode != codeUnderWay)
            sent.push_back(*request.FriendCode);
    for (auto& code : sent) ChangeRequestStatus(code, Pending);
    UpdateNumberPendingRequests();
}
void FriendRequestManager::Event_PlayerStateLoadComplete(PlayerState*) { SendAgain({}); }

} // namespace Krell
