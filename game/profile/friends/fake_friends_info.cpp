#include "game/profile/friends/fake_friends_info.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"

namespace Krell {

DESCRIBE(FakeFriendsInfo, SingletonComponent) { MEMBERS(m_fakeFriendsList) }

const std::vector<EventLeaderboardScore>& FakeFriendsInfo::GetFakeFriendsScores()
{
    if (m_fakeFriendsScores.empty())
        for (auto& one : m_fakeFriendsList)
            m_fakeFriendsScores.emplace_back(one.m_playerId, TextOf(one.m_name), one.m_score);
    return m_fakeFriendsScores;
}
const FakeFriendsInfo::FakeFriend* FakeFriendsInfo::Find(int64_t playerId) const
{
    auto found = std::ranges::find(m_fakeFriendsList, playerId, &FakeFriend::m_playerId);
    return found == m_fakeFriendsList.end() ? nullptr : &*found;
}
std::string FakeFriendsInfo::GetFakeFriendsName(int64_t playerId) const
{
    auto* found = Find(playerId);
    return found ? TextOf(found->m_name) : "";
}
Asset<Picture> FakeFriendsInfo::GetFakeFriendsPicture(int64_t playerId) const
{
    auto* found = Find(playerId);
    return found ? found->m_image : nullptr;
}

} // namespace Krell
