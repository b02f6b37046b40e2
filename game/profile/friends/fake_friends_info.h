// FakeFriendsInfo: rivals that the game makes up, so that nobody runs alone. They are written by tools/make_friends.py.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/events/event_leaderboard.h"

namespace Krell {

class FakeFriendsInfo : public SceneSingleton<FakeFriendsInfo> {
    TYPE(FakeFriendsInfo)
public:
    struct FakeFriend {
        int64_t m_playerId = 0; // -2 to -9999: others that are negative mean the player, or a request
        Localisation::LanguageStringIdentifier m_name{};
        int64_t m_score = 0;
        Asset<Picture> m_image;
    };
    const std::vector<EventLeaderboardScore>& GetFakeFriendsScores(); // their rows; always the same ones
    std::string GetFakeFriendsName(int64_t playerId) const; // rows that were saved may have it in another language
    Asset<Picture> GetFakeFriendsPicture(int64_t playerId) const;

private:
    const FakeFriend* Find(int64_t playerId) const;

    std::vector<FakeFriend> m_fakeFriendsList;
    std::vector<EventLeaderboardScore> m_fakeFriendsScores;
};
RECORD(FakeFriendsInfo::FakeFriend, m_playerId, m_name, m_score, m_image)

} // namespace Krell
