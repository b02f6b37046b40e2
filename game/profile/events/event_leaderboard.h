// EventLeaderboard: a short table of players, always in order: the best first. A league of a ranking event, the table
// of a progress event, or the player's friends. Rows count from 0, ranks from 1.
#pragma once
#include "engine/render/picture.h"
#include "game/profile/state/friend_request.h"
#include "game/vaz/team_snapshot.h"

namespace VJVazTypes {
struct EventLeaderboardEntry;
struct GetFriendLeaderboardResponse;
}

namespace Krell {

class QXPropertyList;

class EventLeaderboardScore {
public:
    enum class LeaderboardEntryType {
        Player,     // this one
        Friend,     // any other
        FakeFriend, // made up by the game, so that nobody is alone
        Request     // asked to be a friend, and hasn't answered
    };
    using enum LeaderboardEntryType;

    EventLeaderboardScore() = default;
    explicit EventLeaderboardScore(const VJVazTypes::EventLeaderboardEntry& entry);
    EventLeaderboardScore(int64_t fakeFriend, std::string name, int64_t score);
    explicit EventLeaderboardScore(const PendingFriendRequest& request);

    void UpdatePlayerData(int64_t data1, int64_t data2);
    bool Vip() const { return m_teamSnapShot && m_teamSnapShot->HasVip(); }
    CharacterDefines::Type GetCharacter(int slot) const;
    int GetSprite(int slot) const; // a companion's id; -1: not known
    int GetSpriteLevel(int slot) const;
    int GetXPLevel() const; // his experience, whatever the name says; -1: not known

    LeaderboardEntryType EntryType = Player;
    FriendRequestStatus RequestStatus = FriendRequestStatus::Pending; // of a request
    int64_t m_playerId = 0, m_score = 0;                              // of a request: its id
    std::string m_name;                           // "-": none of his own; of a request: the friend's code
    int m_rank = 0;                               // the league he plays in
    int64_t m_playerData1 = 0, m_playerData2 = 0; // his team, packed
    std::optional<TeamSnapshot> m_teamSnapShot;
};
ENUM(EventLeaderboardScore::LeaderboardEntryType, Player, Friend, FakeFriend, Request)

class EventLeaderboard {
public:
    using Rows = std::vector<EventLeaderboardScore>;

    // --- the whole table
    void CreateFromServerData(const std::vector<VJVazTypes::EventLeaderboardEntry>& entries, int rankUpThreshold);
    // The friends' table: those of the answer, if there is one, with made-up friends and open requests.
    void CreateFromFriendLeaderboardResponse(const VJVazTypes::GetFriendLeaderboardResponse* response);
    void LocalRefresh(); // takes these anew
    void Sort(bool byRank = false);

    // --- one player. Only UpdateScore adds one that isn't there.
    void UpdateScore(int64_t playerId, int64_t score, const std::string& name); // keeps the better score
    void UpdateEntryTypeAndStatus(int64_t playerId, EventLeaderboardScore::LeaderboardEntryType type,
                                  FriendRequestStatus status);
    void UpdateRank(int64_t playerId, int rank);
    void UpdatePlayerData(int64_t playerId, int64_t data1, int64_t data2);
    void RemoveEntry(int index);
    void RemoveRequest(int index); // takes the request back

    // --- reading. Beyond the table everything is neutral: -1, none, an empty text.
    int GetRanking(int64_t playerId) const; // 0: not in it
    int GetPlace(int index) const { return m_placesAbove + index + 1; } // among all, also those who found no room
    int GetNumEntries() const { return m_leaderboard ? int(m_leaderboard->size()) : 0; }
    int GetNumEntriesSafe() const { return m_leaderboard ? GetNumEntries() : -1; } // -1: nothing has come yet
    int GetPromotionRank() const { return m_promotionRank; } // down to which one rises to the next league
    EventLeaderboardScore::LeaderboardEntryType GetEntryType(int index) const;
    std::optional<FriendRequestStatus> GetEntryRequestStatus(int index) const; // none when it is no request
    int64_t GetUserScore(int index) const;
    int GetUserRank(int index) const;
    int64_t GetPlayerId(int index) const;
    int GetUserXP(int index) const;
    bool IsUserVip(int index) const;
    CharacterDefines::Type GetCharacter(int index, int slot) const;
    int GetSprite(int index, int slot) const;
    int GetSpriteLevel(int index, int slot) const;
    std::string GetUserName(int index) const; // always one for a row
    Asset<Picture> GetUserImage(int index) const;
    Rows GetLeaderboardScoresAboveId(int64_t playerId) const;
    Rows GetLeaderboardScoresBelowId(int64_t playerId) const;
    int GetNextLeaderboardScoreAboveScoreIndex(int64_t score) const; // the last row with as much; -1: nobody

    static void OnPropertyStoreSave(const EventLeaderboard* leaderboard, QXPropertyList& list,
                                    const std::string& prefix);
    static std::optional<EventLeaderboard> OnPropertyStoreLoad(const QXPropertyList& list, const std::string& prefix);

private:
    const EventLeaderboardScore* Row(int index) const
    {
        return index >= 0 && index < GetNumEntries() ? &(*m_leaderboard)[size_t(index)] : nullptr;
    }
    EventLeaderboardScore* Find(int64_t playerId);
    Rows& Existing();
    void Merge(const std::vector<VJVazTypes::EventLeaderboardEntry>& entries);
    void MergeNearest(std::vector<VJVazTypes::EventLeaderboardEntry> entries);

    std::optional<Rows> m_leaderboard;
    int m_promotionRank = 4;
    int m_placesAbove = 0;
};

} // namespace Krell
