// Leaderboards of the platform and their entries: plain values that know how to ask for more.
//
//     service->StartRoutine(leaderboard.LoadEntriesForPlayers({"ada"}, LeaderboardTimeScope::Week, entries, done));
//
// Lists are shared with the request, which fills them while the caller may be gone.
#pragma once
#include "game/gameservices/local_player.h"
#include "game/util/enum_text.h"

namespace Ostrel::GameServices {

class INativeGameCenterLeaderboard;
class IGameCenterLeaderboardListener;
class IGameCenterLeaderboardReferencesHolder
    : public IReferencesHolder<INativeGameCenterLeaderboard, IGameCenterLeaderboardListener> {
public:
    virtual bool IsStub() const = 0; // one that was forced answers in place of the platform
};

enum class LeaderboardType : int64_t { Classic = 0, Recurring = 1 };
enum class LeaderboardTimeScope : int64_t { Today = 0, Week = 1, AllTime = 2 };
enum class LeaderboardPlayerScope : int64_t { Global = 0, FriendsOnly = 1 };
ENUM(LeaderboardType, Classic, Recurring)

using LeaderboardTypeEqualityComparer = EnumEqualityComparer<LeaderboardType>;
struct EnumComparers {
    static constexpr LeaderboardTypeEqualityComparer LeaderboardTypeComparer{};
};

struct LeaderboardEntryInitialisationData {
    uint64_t Context = 0;
    DateTime Date;
    std::string FormattedScore;
    GameServices::Player Player;
    int64_t Rank = 0, Score = 0;
};

class LeaderboardEntry : public LeaderboardEntryInitialisationData {
public:
    static constexpr int LeaderboardEntryToParsePropertiesCount = 6;

    LeaderboardEntry() = default;
    LeaderboardEntry(LeaderboardEntryInitialisationData data, bool isLocalPlayer);
    // "context|date|formatted score|rank|score|is local". The player is asked for at the native side of the holder.
    static bool TryParseProperties(std::string_view text, Ref<IGameCenterLocalPlayerReferencesHolder> holder,
                                   LeaderboardEntry& entry);

    bool IsLocalPlayer = false;

    const std::string& PropertiesJoin() const { return m_propertiesJoin; }
    std::string ToString() const;
    size_t GetHashCode() const { return std::hash<std::string>()(m_propertiesJoin); }
    friend bool operator==(const LeaderboardEntry& a, const LeaderboardEntry& b)
    {
        return a.m_propertiesJoin == b.m_propertiesJoin;
    }

private:
    std::string m_propertiesJoin; // as received, when it was
};

struct LeaderboardInitialisationData {
    std::string BaseLeaderboardID, Title;
    LeaderboardType Type = LeaderboardType::Classic;
    std::string GroupIdentifier;
    DateTime StartDate, NextStartDate;
    double Duration = 0; // in seconds
};

class Leaderboard : public LeaderboardInitialisationData {
public:
    static constexpr int LeaderboardToParsePropertiesCount = 7;
    using Entries = std::shared_ptr<std::vector<LeaderboardEntry>>;

    Leaderboard() = default;
    Leaderboard(LeaderboardInitialisationData data, Ref<IGameCenterLeaderboardReferencesHolder> holder);
    // "id|title|type|group|start|next start|duration". Only the number of fields has to be right.
    static bool TryParseProperties(std::string_view text, Ref<IGameCenterLeaderboardReferencesHolder> holder,
                                   Leaderboard& leaderboard);

    DateTime EndDate;
    int32_t UniqueID = 0; // of this occurrence, whatever its title and duration

    Routine LoadPreviousOccurrence(std::function<void(bool, std::optional<Leaderboard>)> onCompleted) const;
    Routine LoadImage(std::function<void(bool, Asset<Picture>)> onCompleted) const;
    Routine SubmitScore(int64_t score, uint64_t context, std::string identifier,
                        std::function<void(bool)> onCompleted) const;
    // The local player's entry comes beside the list, then how many players there are in all.
    Routine
    LoadEntriesForPlayerScope(LeaderboardPlayerScope playerScope, LeaderboardTimeScope timeScope,
                              uint64_t rangeStartIndex, uint64_t rangeLength, Entries loadedEntries,
                              std::function<void(bool, std::optional<LeaderboardEntry>, int64_t)> onCompleted) const;
    Routine LoadEntriesForPlayers(std::vector<std::string> identifiers, LeaderboardTimeScope timeScope,
                                  Entries loadedEntries,
                                  std::function<void(bool, std::optional<LeaderboardEntry>)> onCompleted) const;

    const std::string& PropertiesJoin() const { return m_propertiesJoin; }
    std::string ToString() const;
    size_t GetHashCode() const { return std::hash<std::string>()(m_propertiesJoin); }
    friend bool operator==(const Leaderboard& a, const Leaderboard& b)
    {
        return a.m_propertiesJoin == b.m_propertiesJoin;
    }

private:
    std::string m_propertiesJoin; // as received, when it was
    Ref<IGameCenterLeaderboardReferencesHolder> m_holder;
};

} // namespace Ostrel::GameServices
