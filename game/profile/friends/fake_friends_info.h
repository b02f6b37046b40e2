// FakeFriendsInfo: rivals that the game makes up, so that nobody runs alone. They are written by tools/make_friends.py.
#pragma once
#include "engine/render/picture.h"
#include "game/core/scene_singleton.h"
#include "game/namespaces.h"

namespace Krell {

class FakeFriendsInfo : public SceneSingleton<FakeFriendsInfo> {
    TYPE(FakeFriendsInfo)
public:
    struct FakeFriend {
        int64_t m_playerId = 0; // -2 to -9999: others that are negative mean the player, or a request
        std::string m_name;
        int64_t m_score = 0;
        Asset<Picture> m_image;
    };
    const std::vector<FakeFriend>& GetFakeFriends() const { return m_fakeFriendsList; }
    Asset<Picture> GetFakeFriendsPicture(int64_t playerId) const;

private:
    std::vector<FakeFriend> m_fakeFriendsList;
};
RECORD(FakeFriendsInfo::FakeFriend, m_playerId, m_name, m_score, m_image)

} // namespace Krell
