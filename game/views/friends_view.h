// FriendsView: what leaderboards ask of the player's friends. The friends' side provides it.
#pragma once
#include "engine/app/session.h"
#include "engine/render/picture.h"
#include "game/namespaces.h"

namespace Krell {

class EventLeaderboardScore;

class FriendsView {
public:
    static FriendsView& Current();                    // one without friends while there is no other
    static void SetCurrent(Ref<FriendsView> friends); // of a class derived from Object

    // Rows that only the friends' table has: made-up friends, and those who were asked and haven't answered.
    virtual void AddRows(std::vector<EventLeaderboardScore>&) const {}
    virtual void DeleteRequest(std::string_view /*friendCode*/) {}

    virtual std::string GetSocialName() const { return ""; } // the player's own; empty: he isn't signed in
    virtual std::string GetFriendName(int64_t /*playerId*/) const { return ""; } // empty: no friend of his
    virtual Asset<Picture> GetActiveFriendsPicture(int64_t /*playerId*/) const { return nullptr; }

    static std::string GetFakeNameFor(int64_t playerId); // for those who have none; always the same one

protected:
    ~FriendsView() = default;
};

} // namespace Krell
