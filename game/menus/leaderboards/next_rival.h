// NextRival: who stands right above the player among his friends, and how many points are missing. For pages that lead
// to the leaderboard.
#pragma once
#include "engine/render/picture.h"
#include "game/vaz/messages/friend_messages.h"

namespace Krell {

class NextRival : public Component {
    TYPE(NextRival)
public:
    bool IsThere() const { return m_isThere; } // false: the player is first
    const Asset<Picture>& Face() const { return m_face; }
    const std::string& Missing() const { return m_missing; } // "+3,088"

    void OnEnable() override;
    void OnDisable() override;

private:
    void Find();
    void Event_FriendLeaderboardResponse(const VJVazTypes::GetFriendLeaderboardResponse*) { Find(); }
    bool m_isThere = false;
    Asset<Picture> m_face, m_noFace; // m_noFace: of those who have none
    std::string m_missing;
};

} // namespace Krell
