#include "game/profile/friends/fake_friends_info.h"

namespace Krell {

DESCRIBE(FakeFriendsInfo, SingletonComponent) { MEMBERS(m_fakeFriendsList) }

Asset<Picture> FakeFriendsInfo::GetFakeFriendsPicture(int64_t playerId) const
{
    auto found = std::ranges::find(m_fakeFriendsList, playerId, &FakeFriend::m_playerId);
    return found == m_fakeFriendsList.end() ? nullptr : found->m_image;
}

} // namespace Krell
