/*
 * Sends the player's requests about friends to the game server and keeps two lists: active
 * friends, whom the server reports, and inactive ones, the social friends not among them. An
 * answer that lists friends goes through TakeFriends, which tests its question number, to
 * PopulateActiveInactiveFriendsList, which rebuilds both lists together. Lookups by player id lead
 * through FindUser to a social id, and from there to the social plugin's friends. Requests to add
 * a friend wait in FriendRequestManager until SendNextRequest finds none under way. Leaderboards
 * get names and pictures from the same lookups, and those of made-up friends from FakeFriendsInfo.
 */
#include "game/vaz/server_dispatch_friends.h"
#include "engine/app/random.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/events/event_leaderboard.h"
#include "game/profile/friends/fake_friends_info.h"
#include "game/profile/friends/friend_request_manager.h"
#include "game/vaz/request/requests.h"
#include "game/vaz/server_dispatch.h"
#include <algorithm>
#include <array>
#include <unordered_set>

namespace Krell {

using namespace VJVazTypes;

DESCRIBE(ServerDispatchFriends, SingletonComponent) {}

void ServerDispatchFriends::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() == this) SetCurrent(this);
}

// --- asking the server -----------------------------------------------------------------------------------------------

void ServerDispatchFriends::FetchFriendsLeaderboard()
{
    QXEventDispatch::GenerateEvent("LeaderboardRequest");
    StartRoutine(VJVazGetFriendLeaderboard::send([this, question = m_tables.Ask()](int, auto* response) {
        // A failed request is told with a null response, whatever its order; an answer that is no
        // longer news is dropped.
        if (!response || m_tables.IsNews(question))
            QXEventDispatch::GenerateEvent("FriendLeaderboardResponse", response);
    }));
}

bool ServerDispatchFriends::IsAddFriendAvailable() const
{
    return ServerDispatch::IsServerOnline() && !m_pendingAddFriendCode && !m_friendLimitReached;
}
bool ServerDispatchFriends::IsChangeNameAvailable() const
{
    return ServerDispatch::IsServerOnline() && !m_pendingChangeName;
}

bool ServerDispatchFriends::RequestAddCustomFriend(const std::string& friendCode)
{
    if (!ServerDispatch::IsOnline()) return false;
    // While this holds a code, IsAddFriendAvailable is false, and so SendNextRequest sends nothing
    // more.
    m_pendingAddFriendCode = friendCode;
    if (auto requests = FriendRequestManager::Instance())
        requests->ChangeRequestStatus(friendCode, FriendRequestStatus::Sent);
    auto take = [this, friendCode, question = m_lists.Ask()](int, const CustomFriendResponse* response) {
        // The code is given up first, so a listener of the response finds no request under way.
        // Without a response TryAgainLater makes the request pending again, to be sent once more
        // by SendNextRequest.
        m_pendingAddFriendCode.reset();
        if (!response) TryAgainLater(friendCode);
        m_friendLimitReached |= response && response->Result == CustomFriendResponse::FriendsLimitReached;
        QXEventDispatch::GenerateEvent("AddCustomFriendResponse", response, friendCode);
        if (response) TakeFriends(response->ActiveFriends, question);
    };
    StartRoutine(VJVazPostCustomFriend::send({CustomFriendRequest::Add, friendCode, 0}, std::move(take)));
    return true;
}

bool ServerDispatchFriends::RequestRemoveCustomFriend(int64_t playerId)
{
    if (!ServerDispatch::IsOnline()) return false;
    // The limit is forgotten when the removal is asked for, not when it is answered. Should the
    // removal fail, the next request to add a friend meets the server's refusal and sets the flag
    // again.
    m_friendLimitReached = false;
    auto take = [this, question = m_lists.Ask()](int, const CustomFriendResponse* response) {
        const CustomFriendResponse none;
        QXEventDispatch::GenerateEvent("RemoveCustomFriendResponse", response ? response : &none);
        if (response) TakeFriends(response->ActiveFriends, question);
    };
    StartRoutine(VJVazPostCustomFriend::send({CustomFriendRequest::Remove, "", playerId}, std::move(take)));
    return true;
}

bool ServerDispatchFriends::RequestChangeName(const std::string& name)
{
    if (!ServerDispatch::IsOnline()) return false;
    auto& current = *ServerDispatch::CustomName;
    // The first of several wishes under way saves the name to go back to; later ones must not, as
    // current then holds a name that nobody has accepted. From A to B and then C,
    // m_previousCustomName stays A. If B is accepted it becomes B, and a refusal of C gives back
    // B; if both are refused in turn, A returns. The answer to B leaves CustomName and the pending
    // flag alone, since C is the newer wish.
    if (!std::exchange(m_pendingChangeName, true)) m_previousCustomName = current;
    current = name;
    auto take = [this, name, wish = ++m_nameWishes](int, const CheckNameResponse* response) {
        bool isTaken = response && response->Result == CheckNameResponse::Accepted;
        if (isTaken) m_previousCustomName = name;
        if (wish == m_nameWishes) { // he may have wished for another one since
            m_pendingChangeName = false;
            if (!isTaken) ServerDispatch::CustomName = m_previousCustomName;
        }
        QXEventDispatch::GenerateEvent("ChangeNameResponse", response);
    };
    StartRoutine(VJVazCheckName::send({name}, std::move(take)));
    return true;
}

// --- for the session -------------------------------------------------------------------------------------------------

void ServerDispatchFriends::SendNextRequest()
{
    auto requests = FriendRequestManager::Instance();
    if (!requests || requests->NumPendingRequests == 0 || !IsAddFriendAvailable() || Time::Real() < m_nextTry) return;
    // The result can be ignored: without a connection the call returns before it changes the
    // status, so the request is still pending next time.
    if (auto code = requests->GetFirstPendingRequestCode()) RequestAddCustomFriend(*code);
}

void ServerDispatchFriends::TryAgainLater(const std::string& friendCode)
{
    constexpr double kSeconds = 60;
    // A failure at 100 seconds holds SendNextRequest back until 160. A direct call of
    // RequestAddCustomFriend doesn't look at this time, and OnLogin sets it to 0.
    m_nextTry = Time::Real() + kSeconds;
    if (auto requests = FriendRequestManager::Instance())
        requests->ChangeRequestStatus(friendCode, FriendRequestStatus::Pending);
}

void ServerDispatchFriends::OnLogin()
{
    m_nextTry = 0;
    if (auto requests = FriendRequestManager::Instance()) requests->SendAgain(m_pendingAddFriendCode);
}

void ServerDispatchFriends::UpdateFriends(const std::vector<WQSocialUser>& socialFriends)
{
    if (std::exchange(m_friendsUpdated, true)) return;
    // The vector is given explicitly so that the optional holds one: push_back below needs it, and
    // a player without social friends still makes a request, with an empty list.
    UpdateFriendsRequest request{0, std::vector<FriendEntry>()};
    for (auto& user : socialFriends)
        request.SocialFriends->push_back(
            {user.network == WQSocialNetworkType::Facebook ? FriendEntry::Facebook : FriendEntry::Gamecenter, user.id});
    m_updateFriendsRequest = std::move(request);
}
std::optional<UpdateFriendsRequest> ServerDispatchFriends::TakeUpdate()
{
    // The exchange leaves nothing behind, so a second call gets no update until UpdateFriends
    // makes a new one or GiveBackUpdate returns this one. Moving out of the optional would leave
    // it filled.
    return std::exchange(m_updateFriendsRequest, std::nullopt);
}
void ServerDispatchFriends::GiveBackUpdate(UpdateFriendsRequest update)
{
    // An update made in the meantime is the newer one and stays.
    if (!m_updateFriendsRequest) m_updateFriendsRequest = std::move(update);
}

void ServerDispatchFriends::ForgetPlayer()
{
    UpdateAgain();
    m_friendLimitReached = m_pendingChangeName = false;
    // The answer to a former wish now carries a smaller number than m_nameWishes, so it neither
    // ends the new player's pending change nor puts a name back over his.
    ++m_nameWishes; // the former player's
    if (!m_activeFriends.empty()) PopulateActiveInactiveFriendsList({});
}
void ServerDispatchFriends::OnSocialLogout()
{
    m_activeFriends.clear();
    m_inactiveFriends.clear();
}

// --- who they are ----------------------------------------------------------------------------------------------------

void ServerDispatchFriends::TakeFriends(const std::optional<std::vector<ActiveFriend>>& friends, unsigned question)
{
    // No list at all means that the answer says nothing about friends, and the present ones stay.
    // An empty list is an answer too, and leaves no active friends.
    if (friends && m_lists.IsNews(question)) PopulateActiveInactiveFriendsList(*friends);
}

void ServerDispatchFriends::PopulateActiveInactiveFriendsList(std::vector<ActiveFriend> friends)
{
    m_activeFriends = std::move(friends);
    // The views point into the strings of m_activeFriends, so they are taken after the new list
    // has moved in, and that list must not change until the copying below is done.
    std::unordered_set<std::string_view> active;
    for (auto& one : m_activeFriends)
        for (auto* id : {&one.FacebookId, &one.GamecenterId})
            if (*id) active.insert(**id);
    m_inactiveFriends.clear();
    // With social friends a, b and c, and an active friend known as b, the inactive ones are a and
    // c.
    std::ranges::copy_if(*WQPluginSocial::Friends, std::back_inserter(m_inactiveFriends),
                         [&](auto& user) { return !active.contains(user.id); });
    QXEventDispatch::GenerateEvent("OnUpdatedFriendsLists");
}

// The pointer leads into m_activeFriends and holds until that list is replaced or cleared.
const ActiveFriend* ServerDispatchFriends::FindUser(int64_t playerId) const
{
    auto found = std::ranges::find(m_activeFriends, playerId, &ActiveFriend::PlayerId);
    return found == m_activeFriends.end() ? nullptr : &*found;
}

const ActiveFriend* ServerDispatchFriends::PickRandomFriend() const { return Random::Pick(m_activeFriends); }

static std::string KnownAs(const ActiveFriend* user, WQSocialNetworkType network)
{
    if (!user) return "";
    return (network == WQSocialNetworkType::Facebook ? user->FacebookId : user->GamecenterId).value_or("");
}
std::string ServerDispatchFriends::GetFacebookID(int64_t playerId) const
{
    return KnownAs(FindUser(playerId), WQSocialNetworkType::Facebook);
}
std::string ServerDispatchFriends::GetGamecenterID(int64_t playerId) const
{
    return KnownAs(FindUser(playerId), WQSocialNetworkType::GameCenter);
}

std::vector<int64_t> ServerDispatchFriends::GetActiveFriendPlayerIds(WQSocialNetworkType network) const
{
    std::vector<int64_t> ids;
    for (auto& one : m_activeFriends)
        if (!KnownAs(&one, network).empty()) ids.push_back(one.PlayerId);
    return ids;
}

int64_t ServerDispatchFriends::FindUserId(const WQSocialUser* user) const
{
    // An empty id has to stop here: it would match an active friend whose stored id is an empty
    // string.
    if (!user || user->id.empty() || m_activeFriends.empty()) return 0;
    auto me = WQPluginSocial::Me();
    if (me && me->id == user->id) return *VJVaz::LocalPlayerId;
    auto found = std::ranges::find_if(
        m_activeFriends, [&](auto& one) { return one.FacebookId == user->id || one.GamecenterId == user->id; });
    return found == m_activeFriends.end() ? 0 : found->PlayerId;
}

static const WQSocialUser* FindSocialFriend(std::string_view id)
{
    auto& friends = *WQPluginSocial::Friends;
    auto found = std::ranges::find(friends, id, &WQSocialUser::id);
    // An empty id finds nobody, even if someone in the list has none. Callers rely on it: they
    // pass on what GetFacebookID returns for a stranger without testing it.
    return found == friends.end() || id.empty() ? nullptr : &*found;
}
const WQSocialUser* ServerDispatchFriends::FindFacebookFriend(std::string_view id) { return FindSocialFriend(id); }
const WQSocialUser* ServerDispatchFriends::FindGameCenterFriend(std::string_view id) { return FindSocialFriend(id); }

const WQSocialUser* ServerDispatchFriends::FindSocialUser(std::string_view socialId)
{
    if (auto user = FindSocialFriend(socialId)) return user;
    auto me = WQPluginSocial::Me();
    return me && me->id == socialId ? me : nullptr;
}

std::pair<std::string, WQSocialNetworkType> ServerDispatchFriends::GetPrimarySocialIDWithNetwork(int64_t playerId) const
{
    auto facebook = GetFacebookID(playerId);
    if (!facebook.empty()) return {std::move(facebook), WQSocialNetworkType::Facebook};
    // This is also the way out for a player known from neither network, so a caller has to test
    // the id; the network alone doesn't tell that there is one.
    return {GetGamecenterID(playerId), WQSocialNetworkType::GameCenter};
}

const WQSocialUser* ServerDispatchFriends::GetPrimarySocialUser(int64_t playerId) const
{
    // The plugin's friends decide, not the ids alone: a player with a Facebook id who isn't among
    // them is still looked for by his Game Center id.
    auto facebook = FindFacebookFriend(GetFacebookID(playerId));
    return facebook ? facebook : FindGameCenterFriend(GetGamecenterID(playerId));
}

WQSocialNetworkType ServerDispatchFriends::GetSocialRelationship(int64_t playerId) const
{
    if (FindFacebookFriend(GetFacebookID(playerId))) return WQSocialNetworkType::Facebook;
    return FindGameCenterFriend(GetGamecenterID(playerId)) ? WQSocialNetworkType::GameCenter : WQSocialNetworkType::Max;
}

void ServerDispatchFriends::SplitFriendsIntoSocialGroups(const std::vector<int64_t>& playerIds,
                                                         const SplitGroupCallback& callback) const
{
    // The network's value is the index, so it has to stay below 3, Max included. Ids that FindUser
    // doesn't know are left out, while a friend not found among the social friends comes under
    // Max. Of the friends 1, 2 and 3, with 1 and 3 from Facebook and 2 from nowhere, the callback
    // gets {1, 3} and {2}; an empty group makes no call.
    std::array<std::vector<int64_t>, 3> groups;
    for (auto id : playerIds)
        if (FindUser(id)) groups[size_t(GetSocialRelationship(id))].push_back(id);
    for (size_t i = 0; i < groups.size(); ++i)
        if (!groups[i].empty()) callback(WQSocialNetworkType(i), std::move(groups[i]));
}

// --- for leaderboards ------------------------------------------------------------------------------------------------

void ServerDispatchFriends::AddRows(std::vector<EventLeaderboardScore>& rows) const
{
    // Rows are added behind those that the caller already has, and a source that doesn't exist
    // adds none.
    if (auto made = FakeFriendsInfo::Instance())
        std::ranges::copy(made->GetFakeFriendsScores(), std::back_inserter(rows));
    if (auto requests = FriendRequestManager::Instance())
        std::ranges::move(requests->GetRequestsScoresForLeaderboard(), std::back_inserter(rows));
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
    // Negative ids belong to made-up friends, whom neither the server's list nor the social plugin
    // is asked about. GetActiveFriendsPicture draws the same line.
    if (playerId < 0) {
        auto made = FakeFriendsInfo::Instance();
        return made ? made->GetFakeFriendsName(playerId) : "";
    }
    auto user = GetPrimarySocialUser(playerId);
    return user ? user->name : "";
}

static Asset<Picture> PictureOf(const WQSocialUser* user) { return user ? user->avatarImage : nullptr; }
Asset<Picture> ServerDispatchFriends::GetFacebookFriendPicture(std::string_view id)
{
    return PictureOf(FindFacebookFriend(id));
}
Asset<Picture> ServerDispatchFriends::GetGamecenterFriendPicture(std::string_view id)
{
    return PictureOf(FindGameCenterFriend(id));
}

Asset<Picture> ServerDispatchFriends::GetActiveFriendsPicture(int64_t playerId) const
{
    if (playerId == ServerDispatch::SafeLocalPlayerID()) return PictureOf(WQPluginSocial::Me());
    if (playerId < 0) {
        auto made = FakeFriendsInfo::Instance();
        return made ? made->GetFakeFriendsPicture(playerId) : nullptr;
    }
    // For a stranger the id is empty, the search finds nobody, and the picture is null.
    auto [id, network] = GetPrimarySocialIDWithNetwork(playerId);
    return network == WQSocialNetworkType::Facebook ? GetFacebookFriendPicture(id) : GetGamecenterFriendPicture(id);
}

} // namespace Krell
