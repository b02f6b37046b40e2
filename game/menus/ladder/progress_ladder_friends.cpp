#include "game/menus/ladder/progress_ladder_friends.h"
#include "engine/objects/objects.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/friends/leaderboard_controller.h"
#include "game/ui/general_information_helper.h"
#include "game/vaz/messages/friend_messages.h"
#include "game/vaz/server_dispatch.h"

namespace Krell {

DESCRIBE(ProgressLadderFriendsListManager, SingletonComponent)
{
    MEMBERS(m_maxFriendsPerLevel, m_friendListItemTemplate, m_playerItemTemplate, m_progressLadder, DevPrintValues)
    PRIVATE_MEMBERS(Event_OnPropertyStoreLoad, Event_FriendLeaderboardResponse, Event_LeaderboardFriendRequestChanged,
                    Event_AddCustomFriendResponse)
}

void ProgressLadderFriendsListManager::OnCreate()
{
    SceneSingleton::OnCreate();
    for (auto* event : {"OnPropertyStoreLoad", "FriendLeaderboardResponse", "LeaderboardFriendRequestChanged",
                        "AddCustomFriendResponse"})
        QXEventDispatch::RegisterInterest(event, this);
    auto leaderboards = LeaderboardController::Instance(); // it knows who has come since the state was saved
    if (leaderboards) m_scoreLeaderboard = *leaderboards->ScoreLeaderboard();
}

void ProgressLadderFriendsListManager::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    m_scoreLeaderboard = EventLeaderboard::OnPropertyStoreLoad(*list, SaveProperty_LeaderboardsMenu_Leaderboard)
                             .value_or(EventLeaderboard());
}

void ProgressLadderFriendsListManager::Event_FriendLeaderboardResponse(
    const VJVazTypes::GetFriendLeaderboardResponse* response)
{
    if (!response) return;
    m_scoreLeaderboard.CreateFromFriendLeaderboardResponse(response);
    PopulateFriendsList();
}

// The leaderboard has a row for each request, which tells what becomes of it. Here his face appears, or a dialog says
// why not. Without a server the request waits for one. Without a code there is none: just a row has changed.
void ProgressLadderFriendsListManager::Event_LeaderboardFriendRequestChanged(const std::string& friendCode, bool)
{
    using enum LanguageStringIdentifier;
    if (!friendCode.empty() && !ServerDispatch::IsServerOnline())
        DialogGeneralInformationHelper::DisplayOkDialog(DIALOG_SERVER_ERROR_CONNECTION_TITLE,
                                                        DIALOG_SERVER_ERROR_CONNECTION_BODY, false);
}
void ProgressLadderFriendsListManager::Event_AddCustomFriendResponse(const VJVazTypes::CustomFriendResponse* response,
                                                                     const std::string&)
{
    using enum LanguageStringIdentifier;
    using Code = VJVazTypes::CustomFriendResponse;
    auto leaderboards = LeaderboardController::Instance();
    if (!response || !leaderboards) return;
    bool isFriend = response->Result == Code::OK || response->Result == Code::FriendAlreadyInList;
    if (isFriend) leaderboards->RequestFetchFriendsLeaderboard(0); // he may be new here: the other one was faster
    if (response->Result == Code::OK) return;
    auto why = response->Result == Code::FriendAlreadyInList   ? LABEL_FRIEND_ALREADY_FRIENDS
               : response->Result == Code::FriendsLimitReached ? LABEL_FRIEND_LIMIT_REACHED
                                                               : LABEL_FRIEND_NOT_FOUND;
    DialogGeneralInformationHelper::DisplayOkDialog(LABEL_ADD_FRIEND, why, false);
}

void ProgressLadderFriendsListManager::PopulateFriendsList()
{
    if (!m_progressLadder) return;
    PlacePlayer();
    PlaceFriends();
}

// --- markers ---------------------------------------------------------------------------------------------------------

// A marker stands in the row above, so that no row covers it.
bool ProgressLadderFriendsListManager::Place(ProgressLadderFriendItem& marker, int xp) const
{
    auto [row, level] = m_progressLadder->GetDisplayItemForXP(xp);
    auto next = row ? m_progressLadder->GetDisplayItemForLevel(level + 1) : nullptr;
    if (!next) return false;
    row->AddFriendsListContainer();
    next->AddFriendsListContainer();
    if (!next->GetFriendsContainer()) return false;
    marker.SetXP(xp);
    marker.ChangeParent(next->GetFriendsContainer().Get());
    marker.SetPositionRelativeToParent(row->GetPositionOnDisplayItemForXP(xp) + row->Owner().LocalPosition() -
                                       next->Owner().LocalPosition());
    return true;
}

// The player sees himself, whether he is in the table or not.
void ProgressLadderFriendsListManager::PlacePlayer()
{
    auto profile = PlayerState::Instance();
    if (!profile || !m_playerItemTemplate) return;
    if (!m_myself) m_myself = Copy(m_playerItemTemplate, &m_progressLadder->Owner()).Get<ProgressLadderFriendItem>();
    if (!m_myself) return;
    auto runner = CharacterDefines::GetCharacterInfo(profile->GetCharacterSlot(1));
    if (runner) m_myself->SetUserImage(runner->m_characterButtonImage);
    int index = m_scoreLeaderboard.GetRanking(ServerDispatch::SafeLocalPlayerID()) - 1;
    if (index >= 0) {
        m_myself->SetUserLabel(m_scoreLeaderboard.GetUserName(index));
        m_myself->SetUserImage(m_scoreLeaderboard.GetUserImage(index));
    }
    MovePlayer((*profile)->ProgressLadderAnimatedXPAmount);
}

void ProgressLadderFriendsListManager::MovePlayer(int xp)
{
    auto manager = Instance();
    if (!manager || !manager->m_myself || !manager->m_progressLadder) return;
    if (!manager->Place(*manager->m_myself, xp)) DestroyNow(manager->m_myself->Owner());
}
void ProgressLadderFriendsListManager::UpdateFriendsList()
{
    if (auto manager = Instance()) manager->PopulateFriendsList();
}

bool ProgressLadderFriendsListManager::HasRoom(int level)
{
    auto found = std::ranges::find(m_friendsPerLevel, level, &FriendsPerLevel::m_levelNumber);
    if (found == m_friendsPerLevel.end()) found = m_friendsPerLevel.insert(found, {level, 0});
    return found->m_friendsCount++ < m_maxFriendsPerLevel;
}

void ProgressLadderFriendsListManager::PlaceFriends()
{
    m_friendsPerLevel.clear();
    for (auto& marker : std::exchange(m_friendsList, {}))
        if (marker) DestroyNow(marker->Owner());
    for (int i = 0; i < m_scoreLeaderboard.GetNumEntries() && m_friendListItemTemplate; ++i) {
        int xp = m_scoreLeaderboard.GetUserXP(i);
        bool isKnown = xp >= 0; // nobody knows it of the made-up rivals
        if (!isKnown || m_scoreLeaderboard.GetPlayerId(i) == ServerDispatch::SafeLocalPlayerID()) continue;
        if (!HasRoom(m_progressLadder->GetDisplayItemForXP(xp).second)) continue;
        auto& object = Copy(m_friendListItemTemplate, &m_progressLadder->Owner());
        auto marker = object.Get<ProgressLadderFriendItem>();
        if (!marker || !Place(*marker, xp)) {
            DestroyNow(object);
            continue;
        }
        marker->SetUserLabel(m_scoreLeaderboard.GetUserName(i));
        marker->SetUserImage(m_scoreLeaderboard.GetUserImage(i));
        m_friendsList.push_back(marker);
    }
    SpreadFriends();
}

// Those with nearly the same experience stand one above the other, beside the player and not on him. Nobody is moved by
// more than a level: where there are too many, they overlap.
void ProgressLadderFriendsListManager::SpreadFriends()
{
    constexpr float kRoom = 112, kRoomOfPlayer = 128, kMost = 240;
    auto heightOf = [](const ProgressLadderFriendItem& marker) {
        auto& container = *marker.Owner().Parent();
        return container.LocalPosition().y + container.Parent()->LocalPosition().y + marker.Owner().LocalPosition().y;
    };
    auto profile = PlayerState::Instance();
    float player = m_myself ? heightOf(*m_myself) : -kRoomOfPlayer;
    int xp = profile ? (*profile)->ProgressLadderAnimatedXPAmount : 0;
    auto spread = [&](auto friends, float direction) {
        float nearest = player * direction + kRoomOfPlayer;
        for (auto& marker : friends) {
            float height = heightOf(*marker) * direction, moved = std::clamp(nearest - height, 0.f, kMost);
            marker->Owner().SetLocalPosition(marker->Owner().LocalPosition() + Vector3(0, moved * direction, 0));
            nearest = height + moved + kRoom;
        }
    };
    std::ranges::stable_sort(m_friendsList, {}, [](auto& marker) { return marker->XP(); });
    auto above = std::ranges::find_if(m_friendsList, [xp](auto& marker) { return marker->XP() >= xp; });
    spread(std::ranges::subrange(above, m_friendsList.end()), 1);
    spread(std::ranges::subrange(m_friendsList.begin(), above) | std::views::reverse, -1);
}

void ProgressLadderFriendsListManager::DevPrintValues() const
{
    QXOutput::LogError("Here's the leaderboard as loaded from the savegame:");
    DEVELOPMENT(for (int i = 0; i < m_scoreLeaderboard.GetNumEntries(); ++i) QXOutput::Log(
                    ToText(m_scoreLeaderboard.GetPlayerId(i)) + " " + ToText(m_scoreLeaderboard.GetUserXP(i)));)
}

} // namespace Krell
