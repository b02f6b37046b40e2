#include "game/vaz/server_dispatch_friends.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/events/event_leaderboard.h"
#include "game/profile/friends/fake_friends_info.h"
#include "game/profile/friends/friend_request_manager.h"
#include "game/vaz/server_dispatch.h"

namespace Krell {

using namespace VJVazTypes;

DESCRIBE(ServerDispatchFriends, SingletonComponent)
{
    PRIVATE_MEMBERS(Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad)
}

void ServerDispatchFriends::OnCreate()
{
    SceneSingleton::OnCreate();
    SetCurrent(this);
    QXEventDispatch::RegisterInterest("OnPropertyStoreSave", this);
    QXEventDispatch::RegisterInterest("OnPropertyStoreLoad", this);
}
void ServerDispatchFriends::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

template<class T> static std::optional<T> Read(const std::shared_ptr<QXVazObjectMap>& answer)
{
    return answer ? FromObject<T>(*answer) : std::nullopt;
}
template<class T> static const T* Pointer(const std::optional<T>& value) { return value ? &*value : nullptr; }

// --- asking the server -----------------------------------------------------------------------------------------------

void ServerDispatchFriends::FetchFriendsLeaderboard()
{
    QXEventDispatch::GenerateEvent("LeaderboardRequest");
    auto answered = [](std::shared_ptr<QXVazObjectMap> answer) {
        auto response = Read<GetFriendLeaderboardResponse>(answer);
        QXEventDispatch::GenerateEvent("FriendLeaderboardResponse", Pointer(response));
    };
    if (ServerDispatch::GetConnectionState() == ServerDispatch::ConnectionState::Disabled)
        answered(nullptr);
    else
        ServerDispatch::Request("GetFriendLeaderboard", nullptr, answered);
}

bool ServerDispatchFriends::IsAddFriendAvailable() const
{
    return ServerDispatch::IsServerOnline() && !m_pendingAddFriend && !m_friendLimitReached;
}
bool ServerDispatchFriends::IsChangeNameAvailable() const
{
    return ServerDispatch::IsServerOnline() && !m_pendingChangeName;
}

bool ServerDispatchFriends::RequestAddCustomFriend(const std::string& friendCode)
{
    if (!ServerDispatch::IsOnline()) return false;
    m_pendingAddFriend = true;
    if (auto requests = FriendRequestManager::Instance())
        requests->ChangeRequestStatus(friendCode, FriendRequestStatus::Sent);
    CustomFriendRequest request{CustomFriendRequest::Add, friendCode, 0};
    ServerDispatch::Request("PostCustomFriend", ToObject(request), [self = Ref(this), friendCode](auto answer) {
        auto response = Read<CustomFriendResponse>(answer);
        if (self) {
            self->m_pendingAddFriend = false;
            if (response && response->Result == CustomFriendResponse::FriendsLimitReached)
                self->m_friendLimitReached = true;
            if (response && response->ActiveFriends) self->PopulateActiveFriends(*response->ActiveFriends);
        }
        QXEventDispatch::GenerateEvent("AddCustomFriendResponse", Pointer(response), friendCode);
    });
    return true;
}

bool ServerDispatchFriends::RequestRemoveCustomFriend(int64_t playerId)
{
    if (!ServerDispatch::IsOnline()) return false;
    m_friendLimitReached = false;
    CustomFriendRequest request{CustomFriendRequest::Remove, "", playerId};
    ServerDispatch::Request("PostCustomFriend", ToObject(request), [self = Ref(this)](auto answer) {
        auto response = Read<CustomFriendResponse>(answer);
        if (self && response && response->ActiveFriends) self->PopulateActiveFriends(*response->ActiveFriends);
        QXEventDispatch::GenerateEvent("RemoveCustomFriendResponse", Pointer(response));
    });
    return true;
}

bool ServerDispatchFriends::RequestChangeName(const std::string& name)
{
    if (!ServerDispatch::IsOnline()) return false;
    m_pendingChangeName = true;
    m_previousCustomName = std::exchange(*ServerDispatch::CustomName, name);
    ServerDispatch::Request("CheckName", ToObject(CheckNameRequest{name}), [self = Ref(this)](auto answer) {
        auto response = Read<CheckNameResponse>(answer);
        if (self) {
            self->m_pendingChangeName = false;
            if (response && response->Result != CheckNameResponse::Accepted)
                *ServerDispatch::CustomName = self->m_previousCustomName;
        }
        QXEventDispatch::GenerateEvent("ChangeNameResponse", Pointer(response));
    });
    return true;
}

void ServerDispatchFriends::DoPostNotification(std::vector<PostNotificationMessage> messages)
{
    PostNotificationRequest request{{}, std::move(messages), {}};
    ServerDispatch::Request("PostNotification", ToObject(request), [](auto) {});
}

// Requests that were made without a connection, or that failed, go out one after the other.
void ServerDispatchFriends::OnFrame()
{
    auto requests = FriendRequestManager::Instance();
    if (!requests || requests->NumPendingRequests == 0 || !IsAddFriendAvailable()) return;
    if (auto code = requests->GetFirstPendingRequestCode()) RequestAddCustomFriend(*code);
}

// --- who they are ----------------------------------------------------------------------------------------------------

void ServerDispatchFriends::PopulateActiveFriends(std::vector<ActiveFriend> friends)
{
    m_activeFriends = std::move(friends);
    QXEventDispatch::GenerateEvent("OnUpdatedFriendsLists");
}

const ActiveFriend* ServerDispatchFriends::FindUser(int64_t playerId) const
{
    auto found = std::ranges::find(m_activeFriends, playerId, &ActiveFriend::PlayerId);
    return found == m_activeFriends.end() ? nullptr : &*found;
}

static const WQSocialUser* FindSocialFriend(const Text& id)
{
    auto& friends = *WQPluginSocial::Friends;
    auto found = std::ranges::find(friends, id.value_or(""), &WQSocialUser::id);
    return found == friends.end() || found->id.empty() ? nullptr : &*found;
}

const WQSocialUser* ServerDispatchFriends::GetPrimarySocialUser(int64_t playerId) const
{
    auto user = FindUser(playerId);
    if (!user) return nullptr;
    auto facebook = FindSocialFriend(user->FacebookId);
    return facebook ? facebook : FindSocialFriend(user->GamecenterId);
}

WQSocialNetworkType ServerDispatchFriends::GetSocialRelationship(int64_t playerId) const
{
    using enum WQSocialNetworkType;
    auto user = FindUser(playerId);
    if (!user) return Max;
    return FindSocialFriend(user->FacebookId) ? Facebook : FindSocialFriend(user->GamecenterId) ? GameCenter : Max;
}

void ServerDispatchFriends::SplitFriendsIntoSocialGroups(const std::vector<int64_t>& playerIds,
                                                         const SplitGroupCallback& callback) const
{
    std::array<std::vector<int64_t>, 3> groups;
    for (auto id : playerIds)
        if (FindUser(id)) groups[size_t(GetSocialRelationship(id))].push_back(id);
    for (size_t i = 0; i < groups.size(); ++i)
        if (!groups[i].empty()) callback(WQSocialNetworkType(i), std::move(groups[i]));
}

// --- who the player is to them: known also without a connection -------------------------------------------------------

void ServerDispatchFriends::Event_OnPropertyStoreSave(QXPropertyList* list)
{
    list->AddProperty("ServerDispatch_LastUsedPlayerID", ServerDispatch::SafeLocalPlayerID());
    if (!FriendCode->empty()) list->AddProperty("ServerDispatch_FriendCode", *FriendCode);
    auto& name = *ServerDispatch::CustomName;
    if (!name.empty()) list->AddProperty("ServerDispatch_CustomName", name);
}
void ServerDispatchFriends::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    if (list->PropertyValid("ServerDispatch_LastUsedPlayerID"))
        ServerDispatch::LastUsedPlayerID = list->AsLong("ServerDispatch_LastUsedPlayerID");
    if (auto code = list->AsString("ServerDispatch_FriendCode")) FriendCode = *code;
    if (auto name = list->AsString("ServerDispatch_CustomName")) ServerDispatch::CustomName = m_previousCustomName = *name;
}

// --- for leaderboards ------------------------------------------------------------------------------------------------

void ServerDispatchFriends::AddRows(std::vector<EventLeaderboardScore>& rows) const
{
    if (auto made = FakeFriendsInfo::Instance())
        for (auto& one : made->GetFakeFriends()) rows.emplace_back(one.m_playerId, one.m_name, one.m_score);
    if (auto requests = FriendRequestManager::Instance())
        for (auto& request : requests->GetOpenRequests()) rows.emplace_back(request);
}

void ServerDispatchFriends::DeleteRequest(std::string_view friendCode)
{
    if (auto requests = FriendRequestManager::Instance())
        requests->ChangeRequestStatus(std::string(friendCode), FriendRequestStatus::Deleted);
}

std::string ServerDispatchFriends::GetSocialName() const
{
    auto me = WQPluginSocial::Me();
    return me ? me->name : "";
}

std::string ServerDispatchFriends::GetFriendName(int64_t playerId) const
{
    auto user = GetPrimarySocialUser(playerId);
    return user ? user->name : "";
}

Asset<Picture> ServerDispatchFriends::GetPicture(int64_t playerId) const
{
    if (playerId == ServerDispatch::SafeLocalPlayerID()) {
        auto me = WQPluginSocial::Me();
        return me ? me->avatarImage : nullptr;
    }
    if (playerId < 0) {
        auto made = FakeFriendsInfo::Instance();
        return made ? made->GetFakeFriendsPicture(playerId) : nullptr;
    }
    auto user = FindUser(playerId);
    if (!user) return nullptr;
    auto social = FindSocialFriend(user->FacebookId.value_or("").empty() ? user->GamecenterId : user->FacebookId);
    return social ? social->avatarImage : nullptr;
}

} // namespace Krell
