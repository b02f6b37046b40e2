#include "game/profile/friends/fake_friends_info.h"

namespace Krell {

DESCRIBE(FakeFriendsInfo, SingletonComponent) { MEMBERS(m_fakeFriendsList) }

const std::vector<EventLeaderboardScore>& FakeFriendsInfo::GetFakeFriendsScores()
{
    if (m_fakeFriendsScores.empty())
        for (auto& one : m_fakeFriendsList) m_fakeFriendsScores.emplace_back(one.m_playerId, one.m_name, one.m_score);
    return m_fakeFriendsScores;
}
Asset<Picture> FakeFriendsInfo::GetFakeFriendsPicture(int64_t playerId) const
{
    auto found = std::ranges::find(m_fakeFriendsList, playerId, &FakeFriend::m_playerId);
    return found == m_fakeFriendsList.end() ? nullptr : found->m_image;
}

} // namespace Krell
