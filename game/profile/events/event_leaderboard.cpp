/*
 * Builds, orders, changes and saves a table of players' scores. Rows come from the server's
 * entries, from FriendsView or from a saved property list, and server entries and saved rows pass
 * a lookup by id, so a player named twice gets one row. Nearly every change ends in a sort, which
 * moves rows, so an index or row pointer taken before it must not be used afterwards. The table is
 * optional: until something creates it, readers find no rows, while the lookup for writing creates
 * an empty one.
 */
#include "game/profile/events/event_leaderboard.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/property_list.h"
#include "game/profile/events/event_limits.h"
#include "game/profile/events/event_texts.h"
#include "game/profile/state/player_state.h"
#include "game/vaz/messages/friend_messages.h"
#include "game/vaz/server_dispatch.h"
#include "game/views/friends_view.h"

namespace Krell {

using enum EventLeaderboardScore::LeaderboardEntryType;
using Character = CharacterDefines::Type;

// --- a row -----------------------------------------------------------------------------------------------------------

EventLeaderboardScore::EventLeaderboardScore(const VJVazTypes::EventLeaderboardEntry& entry)
    : EntryType(entry.PlayerId == *ServerDispatch::LocalPlayerID ? Player : Friend), m_playerId(entry.PlayerId),
      m_score(entry.Score), m_name(EventLimits::Short(entry.Name)), m_rank(entry.PlayerRating)
{
    // An entry without a team takes the same path with a default snapshot, so the raw numbers and
    // the decoded team are always set together.
    auto team = entry.Snapshot.value_or(VJVazTypes::PlayerSnapshot());
    UpdatePlayerData(team.PlayerData1, team.PlayerData2);
}
// No team is set here, so the getters below answer None or -1 for such a row.
EventLeaderboardScore::EventLeaderboardScore(int64_t fakeFriend, std::string name, int64_t score)
    : EntryType(FakeFriend), m_playerId(fakeFriend), m_score(score), m_name(std::move(name))
{}
// The friend's code goes into the name because RemoveRequest later hands that name to FriendsView
// to find the request again. The id is the request's, so looking up a player's id is not the way
// to reach this row.
EventLeaderboardScore::EventLeaderboardScore(const PendingFriendRequest& request)
    : EntryType(Request), RequestStatus(request.RequestCurrentStatus), m_playerId(request.RequestId),
      m_name(request.FriendCode.value_or(""))
{}

// Keeps the packed numbers beside the team decoded from them: the getters read the team, but only
// the numbers are saved. Change them only together, or a loaded row would show another team than
// before.
void EventLeaderboardScore::UpdatePlayerData(int64_t data1, int64_t data2)
{
    m_playerData1 = data1;
    m_playerData2 = data2;
    m_teamSnapShot = TeamSnapshot::fromServerSnapshot({data1, data2});
}
Character EventLeaderboardScore::GetCharacter(int slot) const
{
    return m_teamSnapShot ? m_teamSnapShot->CharacterForSlot(slot) : Character::None;
}
int EventLeaderboardScore::GetSprite(int slot) const
{
    return m_teamSnapShot ? m_teamSnapShot->SpriteForSlot(slot) : -1;
}
int EventLeaderboardScore::GetSpriteLevel(int slot) const
{
    return m_teamSnapShot ? m_teamSnapShot->SpriteLevelForSlot(slot) : -1;
}
int EventLeaderboardScore::GetXPLevel() const { return m_teamSnapShot ? m_teamSnapShot->XP() : -1; }

// --- the table -------------------------------------------------------------------------------------------------------

void EventLeaderboard::Sort(bool byRank)
{
    // Names decide only between two that have one; those without come last, so that the order is one.
    auto isBefore = [byRank](const EventLeaderboardScore& a, const EventLeaderboardScore& b) {
        // The larger rank number comes first; equal ranks fall through to the score.
        if (byRank && a.m_rank != b.m_rank) return a.m_rank > b.m_rank;
        if (a.m_score != b.m_score) return a.m_score > b.m_score;
        // True only when a has a name and b has none. Two nameless rows are thus equal in both
        // directions, as the sort demands of its comparison, and being a stable sort it leaves
        // them in the order they had.
        if (a.m_name.empty() || b.m_name.empty()) return !a.m_name.empty() && b.m_name.empty();
        return CompareNames(a.m_name, b.m_name) < 0;
    };
    if (m_leaderboard) std::ranges::stable_sort(*m_leaderboard, isBefore);
}

// Creates the table on first use. From then on GetNumEntriesSafe says 0 instead of -1, even if no
// row is added.
EventLeaderboard::Rows& EventLeaderboard::Existing()
{
    return m_leaderboard ? *m_leaderboard : m_leaderboard.emplace();
}
// The pointer leads into the vector: it holds only until the next row is added or removed, or the
// table is sorted. As it goes through Existing, even a search that fails leaves a table behind.
EventLeaderboardScore* EventLeaderboard::Find(int64_t playerId)
{
    auto& rows = Existing();
    auto row = std::ranges::find(rows, playerId, &EventLeaderboardScore::m_playerId);
    return row == rows.end() ? nullptr : &*row;
}

// A player already in the table only has his score raised; his name, rank and team stay as they
// were. With 500 in the row, an entry of 300 changes nothing and one of 700 makes it 700. Doesn't
// sort: the callers do so once all rows are in.
void EventLeaderboard::Merge(const std::vector<VJVazTypes::EventLeaderboardEntry>& entries)
{
    for (auto& entry : EventLimits::First(entries, EventLimits::Rows))
        if (auto* row = Find(entry.PlayerId))
            row->m_score = std::max(row->m_score, entry.Score);
        else
            Existing().emplace_back(entry);
}

void EventLeaderboard::CreateFromServerData(const std::vector<VJVazTypes::EventLeaderboardEntry>& entries,
                                            int rankUpThreshold)
{
    // The old rows must go first, as Merge would otherwise keep their better scores. An empty
    // answer leaves no table at all, and the promotion rank as it was.
    m_leaderboard.reset();
    if (entries.empty()) return;
    Merge(entries);
    m_promotionRank = rankUpThreshold;
    Sort();
}

// With more friends than a table holds, those who stand next to the player.
void EventLeaderboard::MergeNearest(std::vector<VJVazTypes::EventLeaderboardEntry> entries)
{
    constexpr int room = EventLimits::Rows;
    auto profile = PlayerState::Instance();
    int64_t score = profile ? (*profile)->BestScore : 0;
    // Takes the entries by value because it reorders them; the window below only makes sense on a
    // list with the best score first.
    std::ranges::stable_sort(entries, std::greater(), &VJVazTypes::EventLeaderboardEntry::Score);
    int place = int(std::ranges::count_if(entries, [&](auto& entry) { return entry.Score > score; }));
    // Puts the player near the middle of the window, but never lets it reach beyond either end. If
    // the room were 20, with 100 friends of whom 50 have more, it starts at 50 - 10 = 40 and takes
    // entries 40 to 59; with 95 above him, 85 is cut to 80. The upper bound would be negative with
    // fewer entries than room, so the caller must make sure there are more.
    m_placesAbove = std::clamp(place - room / 2, 0, int(entries.size()) - room);
    Merge({entries.begin() + m_placesAbove, entries.begin() + m_placesAbove + room});
}

void EventLeaderboard::CreateFromFriendLeaderboardResponse(const VJVazTypes::GetFriendLeaderboardResponse* response)
{
    // Made even without an answer, since AddRows below needs a table to write to.
    m_leaderboard.emplace();
    // Only MergeNearest sets this, so an offset from an earlier, longer answer would otherwise
    // shift every place.
    m_placesAbove = 0;
    if (response && response->Entries)
        int(response->Entries->size()) > EventLimits::Rows ? MergeNearest(*response->Entries)
                                                           : Merge(*response->Entries);
    FriendsView::Current().AddRows(*m_leaderboard);
    Sort();
}

void EventLeaderboard::LocalRefresh()
{
    // Drops the rows that AddRows brings, so that old ones don't remain beside the new; players
    // from the server stay. Existing also guarantees the table that the next line dereferences.
    std::erase_if(Existing(), [](auto& row) { return row.EntryType == FakeFriend || row.EntryType == Request; });
    FriendsView::Current().AddRows(*m_leaderboard);
    Sort();
}

// --- one player ------------------------------------------------------------------------------------------------------

void EventLeaderboard::UpdateScore(int64_t playerId, int64_t score, const std::string& name)
{
    // For a new row the constructor decides by the id whether this is the local player or a
    // friend; rank 0 and no team stand until UpdateRank and UpdatePlayerData bring them.
    if (auto* row = Find(playerId))
        row->m_score = std::max(row->m_score, score);
    else
        Existing().emplace_back(VJVazTypes::EventLeaderboardEntry{score, playerId, name, 0, std::nullopt});
    Sort();
}
void EventLeaderboard::UpdateEntryTypeAndStatus(int64_t playerId, EventLeaderboardScore::LeaderboardEntryType type,
                                                FriendRequestStatus status)
{
    if (auto* row = Find(playerId)) {
        row->EntryType = type;
        row->RequestStatus = status;
    }
    Sort();
}
void EventLeaderboard::UpdateRank(int64_t playerId, int rank)
{
    if (auto* row = Find(playerId)) row->m_rank = rank;
    Sort();
}
void EventLeaderboard::UpdatePlayerData(int64_t playerId, int64_t data1, int64_t data2)
{
    // No sort here, because the team plays no part in the order.
    if (auto* row = Find(playerId)) row->UpdatePlayerData(data1, data2);
}
void EventLeaderboard::RemoveEntry(int index)
{
    // Row gives null for a missing table as well as for a bad index, so the erase needs no further
    // check.
    if (Row(index)) m_leaderboard->erase(m_leaderboard->begin() + index);
}
void EventLeaderboard::RemoveRequest(int index)
{
    // An index beyond the table counts as Player and ends here too, which makes the direct access
    // below valid.
    if (GetEntryType(index) != Request) return;
    auto& row = (*m_leaderboard)[size_t(index)];
    FriendsView::Current().DeleteRequest(row.m_name);
    // The row stays, marked as deleted, so the indices of the others don't shift. It goes when the
    // table is next refreshed or built anew.
    row.RequestStatus = FriendRequestStatus::Deleted;
}

// --- reading ---------------------------------------------------------------------------------------------------------

int EventLeaderboard::GetRanking(int64_t playerId) const
{
    // The rank is simply the position plus one, so it is right only while the table is sorted.
    for (int i = 0; i < GetNumEntries(); ++i)
        if (Row(i)->m_playerId == playerId) return i + 1;
    return 0;
}
EventLeaderboardScore::LeaderboardEntryType EventLeaderboard::GetEntryType(int index) const
{
    auto* row = Row(index);
    return row ? row->EntryType : Player;
}
std::optional<FriendRequestStatus> EventLeaderboard::GetEntryRequestStatus(int index) const
{
    // Only an existing row can be a Request, so Row can't be null in the first branch.
    return GetEntryType(index) == Request ? std::optional(Row(index)->RequestStatus) : std::nullopt;
}
int64_t EventLeaderboard::GetUserScore(int index) const { return Row(index) ? Row(index)->m_score : -1; }
int EventLeaderboard::GetUserRank(int index) const { return Row(index) ? Row(index)->m_rank : -1; }
int64_t EventLeaderboard::GetPlayerId(int index) const { return Row(index) ? Row(index)->m_playerId : -1; }
int EventLeaderboard::GetUserXP(int index) const { return Row(index) ? Row(index)->GetXPLevel() : -1; }
bool EventLeaderboard::IsUserVip(int index) const { return Row(index) && Row(index)->Vip(); }
Character EventLeaderboard::GetCharacter(int index, int slot) const
{
    return Row(index) ? Row(index)->GetCharacter(slot) : Character::None;
}
int EventLeaderboard::GetSprite(int index, int slot) const { return Row(index) ? Row(index)->GetSprite(slot) : -1; }
int EventLeaderboard::GetSpriteLevel(int index, int slot) const
{
    return Row(index) ? Row(index)->GetSpriteLevel(slot) : -1;
}

// For the local player the social name goes first, then the name he chose, then a general label
// when that is "-". For others it is the name FriendsView knows, then the one in the row, and at
// last one made from the id.
std::string EventLeaderboard::GetUserName(int index) const
{
    auto* row = Row(index);
    if (!row) return "";
    auto& friends = FriendsView::Current();
    if (row->m_playerId == ServerDispatch::SafeLocalPlayerID()) {
        if (auto name = friends.GetSocialName(); !name.empty()) return name;
        auto& custom = *ServerDispatch::CustomName;
        return custom != "-" ? custom : TextOf(LanguageStringIdentifier::LABEL_YOUR_SCORE);
    }
    if (auto name = friends.GetFriendName(row->m_playerId); !name.empty()) return name;
    return IsBlank(row->m_name) || row->m_name == "-" ? FriendsView::GetFakeNameFor(row->m_playerId) : row->m_name;
}
Asset<Picture> EventLeaderboard::GetUserImage(int index) const
{
    return Row(index) ? FriendsView::Current().GetActiveFriendsPicture(Row(index)->m_playerId) : nullptr;
}

EventLeaderboard::Rows EventLeaderboard::GetLeaderboardScoresAboveId(int64_t playerId) const
{
    int rank = GetRanking(playerId);
    // The player himself is left out: at rank 3 these are rows 0 and 1, at rank 1 or when he is
    // missing none. A rank above 0 also proves that the table exists.
    return rank > 1 ? Rows(m_leaderboard->begin(), m_leaderboard->begin() + rank - 1) : Rows();
}
EventLeaderboard::Rows EventLeaderboard::GetLeaderboardScoresBelowId(int64_t playerId) const
{
    int rank = GetRanking(playerId);
    // Rank counts from 1 and rows from 0, so rank is already the index of the row after the
    // player: at rank 3 the copy starts with row 3.
    return rank > 0 ? Rows(m_leaderboard->begin() + rank, m_leaderboard->end()) : Rows();
}
// Stops at the first lower score, so it needs the order by score, not the one by rank. With 900,
// 700, 700, 400 a score of 700 gives 2, 1000 gives -1 and 100 gives 3.
int EventLeaderboard::GetNextLeaderboardScoreAboveScoreIndex(int64_t score) const
{
    int index = -1;
    while (index + 1 < GetNumEntries() && Row(index + 1)->m_score >= score) ++index;
    return index;
}

// --- the saved form --------------------------------------------------------------------------------------------------

void EventLeaderboard::OnPropertyStoreSave(const EventLeaderboard* leaderboard, QXPropertyList& list,
                                           const std::string& prefix)
{
    int count = leaderboard ? leaderboard->GetNumEntries() : 0;
    // Written even when it is 0 or there is no table, so that loading finds the size and an older,
    // larger one doesn't live on.
    list.AddProperty(prefix + "Event_LeaderboardSize", count);
    if (!count) return;
    for (int i = 0; i < count; ++i) {
        auto& row = *leaderboard->Row(i);
        // Each field has a key of its own ending in the row's index, such as prefix +
        // "Event_LeaderboardScore0". Loading builds the same keys, so change both together.
        auto add = [&](const char* name, auto value) {
            list.AddProperty(prefix + "Event_Leaderboard" + name + ToText(i), value);
        };
        add("PlayerId", row.m_playerId);
        if (!row.m_name.empty()) add("Name", row.m_name);
        add("Score", row.m_score);
        add("Rank", row.m_rank);
        add("PlayerData1", row.m_playerData1);
        add("PlayerData2", row.m_playerData2);
        add("EntryType", int(row.EntryType));
        add("RequestStatus", int(row.RequestStatus));
    }
    list.AddProperty(prefix + "Event_LeaderboardRankUp", leaderboard->m_promotionRank);
}

std::optional<EventLeaderboard> EventLeaderboard::OnPropertyStoreLoad(const QXPropertyList& list,
                                                                      const std::string& prefix)
{
    // The size comes from the store, so it is capped before it drives the loop; zero or less means
    // no table.
    int count = std::min(list.AsInt(prefix + "Event_LeaderboardSize"), EventLimits::Rows);
    if (count <= 0) return std::nullopt;
    EventLeaderboard leaderboard;
    for (int i = 0; i < count; ++i) {
        auto name = [&](const char* name) { return prefix + "Event_Leaderboard" + name + ToText(i); };
        auto number = [&](const char* of) { return list.AsLong(name(of)); };
        int64_t id = number("PlayerId"), score = number("Score");
        // An id saved twice ends in one row: the better score stays, while type, status, rank and
        // team come from the later one.
        auto* row = leaderboard.Find(id);
        if (!row)
            row = &leaderboard.Existing().emplace_back(
                VJVazTypes::EventLeaderboardEntry{score, id, list.AsString(name("Name")), 0, std::nullopt});
        row->m_score = std::max(row->m_score, score);
        // Without a saved type the row counts as a friend, whatever the constructor chose by the
        // id.
        int type = list.PropertyValid(name("EntryType")) ? list.AsInt(name("EntryType")) : int(Friend);
        // Numbers outside the enum are drawn to its ends: -1 becomes Player, 7 becomes Request.
        // New types must lie between these two or the bound must move, and their order must stay,
        // since it is the number that is saved.
        row->EntryType = EventLeaderboardScore::LeaderboardEntryType(std::clamp(type, int(Player), int(Request)));
        row->RequestStatus = FriendRequestStatus(std::clamp(list.AsInt(name("RequestStatus")), 0, 5));
        row->m_rank = list.AsInt(name("Rank"));
        row->UpdatePlayerData(number("PlayerData1"), number("PlayerData2"));
        // UpdatePlayerData has just decoded a team from the saved numbers, so this must come after
        // it; the row is then as its constructor had made it.
        if (row->EntryType == FakeFriend || row->EntryType == Request) row->m_teamSnapShot.reset(); // they have no team
    }
    // Without a saved value the default from the class stays.
    if (list.PropertyValid(prefix + "Event_LeaderboardRankUp"))
        leaderboard.m_promotionRank = list.AsInt(prefix + "Event_LeaderboardRankUp");
    // One sort at the end is enough, and the row pointers used in the loop are no longer needed by
    // then.
    leaderboard.Sort();
    return leaderboard;
}

} // namespace Krell
