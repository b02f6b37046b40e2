/*
 * Turns texts of the native side into leaderboards and entries, and questions about a leaderboard
 * into routines. Each request registers handlers on the listener, asks the native side, collects
 * what arrives in shared storage and hands it to the callback at the end. The routines copy the
 * leaderboard's text and holder, so the leaderboard itself need not live on. A received text is
 * kept unchanged, because equality, hashes and later questions go by it.
 */
#include "game/gameservices/leaderboard.h"
#include "engine/base/text.h"
#include "game/core/crc32.h"
#include "game/gameservices/leaderboard_listeners.h"

namespace Ostrel::GameServices {

namespace {
std::string JoinFields(std::initializer_list<std::string> fields) { return Join(fields, Separator); }
std::string ToField(DateTime date) { return date.ToText(DateFormatString); }

// A received leaderboard may claim to last for ever.
DateTime EndOf(DateTime start, double seconds)
{
    // A duration of 1e300 seconds, say, leads past the last date and throws; the end then becomes
    // the latest date, or the earliest if the duration is negative. Other exceptions pass through.
    try {
        return start.AddSeconds(seconds);
    } catch (const std::out_of_range&) {
        return seconds < 0 ? DateTime::Min() : DateTime::Max();
    }
}
} // namespace

// --- entries ---------------------------------------------------------------------------------------------------------

LeaderboardEntry::LeaderboardEntry(LeaderboardEntryInitialisationData data, bool isLocalPlayer)
    : LeaderboardEntryInitialisationData(std::move(data)), IsLocalPlayer(isLocalPlayer),
      m_propertiesJoin(JoinFields(
          {ToText(Context), ToField(Date), FormattedScore, ToText(Rank), ToText(Score), ToText(IsLocalPlayer)}))
{}

bool LeaderboardEntry::TryParseProperties(std::string_view text, Ref<IGameCenterLocalPlayerReferencesHolder> holder,
                                          LeaderboardEntry& entry)
{
    // Cleared first, so that a refused text leaves an empty entry and not the caller's old one.
    entry = {};
    auto fields = SplitFields(text, LeaderboardEntryToParsePropertiesCount);
    if (!fields || !holder || !holder->GetNative()) return false;
    auto& f = *fields;
    auto context = Parse<uint64_t>(f[0]);
    auto date = DateTime::Parse(f[1]);
    auto rank = Parse<int64_t>(f[3]), score = Parse<int64_t>(f[4]);
    auto isLocal = Parse<bool>(f[5]);
    // Unlike a leaderboard, an entry is refused when one of these fields can't be read; the
    // formatted score, f[2], is taken as it stands.
    if (!context || !date || !rank || !score || !isLocal) return false;

    auto& native = *holder->GetNative();
    // For the local player the native side gives both identifier and properties. Another player is
    // looked up by the whole text of his entry, so that text must go back exactly as it came.
    std::string identifier = *isLocal ? native.GamePlayerID() : std::string(text);
    GameServices::Player player;
    if (!Player::TryParseProperties(*isLocal ? native.GetLocalPlayerPropertiesJoin()
                                             : native.GetPlayerPropertiesJoin(identifier),
                                    identifier, holder, player))
        return false;
    entry = LeaderboardEntry({*context, *date, f[2], player, *rank, *score}, *isLocal);
    // The constructor has joined a text of its own; the received one replaces it, so that entries
    // are equal when the native side sent the same text.
    entry.m_propertiesJoin = text;
    return true;
}

std::string LeaderboardEntry::ToString() const
{
    return Format("Context:{0} Date:{1} FormattedScore:{2} Player:'{3}' Rank:{4} Score:{5}", Context, Date,
                  FormattedScore, Player.ToString(), Rank, Score);
}

// --- leaderboards ----------------------------------------------------------------------------------------------------

Leaderboard::Leaderboard(LeaderboardInitialisationData data, Ref<IGameCenterLeaderboardReferencesHolder> holder)
    : LeaderboardInitialisationData(std::move(data)), EndDate(EndOf(StartDate, Duration)), m_holder(holder)
{
    std::string type = ToText(int64_t(Type)), start = ToField(StartDate), next = ToField(NextStartDate);
    m_propertiesJoin = JoinFields({BaseLeaderboardID, Title, type, GroupIdentifier, start, next, ToText(Duration)});
    UniqueID = QXCRC32::GenerateInt(JoinFields({BaseLeaderboardID, type, GroupIdentifier, start, next}));
}

bool Leaderboard::TryParseProperties(std::string_view text, Ref<IGameCenterLeaderboardReferencesHolder> holder,
                                     Leaderboard& leaderboard)
{
    leaderboard = {};
    auto fields = SplitFields(text, LeaderboardToParsePropertiesCount);
    if (!fields || !holder) return false;
    auto& f = *fields;
    // Fields that can't be read fall back: the type to 0, which is Classic, dates to a default
    // DateTime, and the duration to 0, which makes EndDate equal StartDate.
    leaderboard = Leaderboard({f[0], f[1], LeaderboardType(EnumOf<LeaderboardType>().Parse(f[2]).value_or(0)), f[3],
                               DateTime::Parse(f[4]).value_or(DateTime()), DateTime::Parse(f[5]).value_or(DateTime()),
                               Parse<double>(f[6]).value_or(0)},
                              holder);
    leaderboard.m_propertiesJoin = text;
    return true;
}

std::string Leaderboard::ToString() const
{
    return Format(
        "BaseLeaderboardID:{0} Title:{1} Type:{2} GroupIdentifier:{3} StartDate:{4} NextStartDate:{5} Duration:{6}",
        BaseLeaderboardID, Title, EnumOf<LeaderboardType>().ToText(int64_t(Type)), GroupIdentifier, StartDate,
        NextStartDate, Duration);
}

// --- requests --------------------------------------------------------------------------------------------------------

using Native = INativeGameCenterLeaderboard;
using Listener = IGameCenterLeaderboardListener;

Routine Leaderboard::LoadPreviousOccurrence(std::function<void(bool, std::optional<Leaderboard>)> onCompleted) const
{
    // Shared by the handler that fills it and the callback that reads it. It stays empty when no
    // occurrence arrives, so the callback must check it even after a success.
    auto previous = std::make_shared<std::optional<Leaderboard>>();
    auto begin = [=, own = m_propertiesJoin](Request& request, Native& native, Listener& listener) {
        // Handlers come before the question: an answer given within the native call would
        // otherwise be missed, and the routine would wait for ever.
        request.On(listener.OnLoadPreviousOccurrence, [=](const Leaderboard& loaded) { *previous = loaded; });
        request.CompletedBy(listener.OnLoadPreviousOccurrenceCompleted);
        native.LoadPreviousOccurrence(request.HashCode(), own);
    };
    return Ask<Native, Listener>(m_holder, begin, [=](bool success) { CallBack(onCompleted, success, *previous); });
}

Routine Leaderboard::LoadImage(std::function<void(bool, Asset<Picture>)> onCompleted) const
{
    auto image = std::make_shared<Asset<Picture>>();
    // The white picture is set only once there is somebody to ask. A load that brings no picture
    // yields it, whereas without a native side or listener the callback gets an empty one.
    auto begin = [=, own = m_propertiesJoin](Request& request, Native& native, Listener& listener) {
        *image = Picture::White();
        request.On(listener.OnLoadImage, [=](Asset<Picture> loaded) { *image = loaded; });
        request.CompletedBy(listener.OnLoadImageCompleted);
        native.LoadImage(request.HashCode(), own);
    };
    return Ask<Native, Listener>(m_holder, begin, [=](bool success) { CallBack(onCompleted, success, *image); });
}

Routine Leaderboard::SubmitScore(int64_t score, uint64_t context, std::string identifier,
                                 std::function<void(bool)> onCompleted) const
{
    auto begin = [=, own = m_propertiesJoin](Request& request, Native& native, Listener& listener) {
        request.CompletedBy(listener.OnSubmitScoreToLeaderboardCompleted);
        native.SubmitScore(request.HashCode(), score, context, identifier, own);
    };
    return Ask<Native, Listener>(m_holder, begin, [=](bool success) { CallBack(onCompleted, success); });
}

Routine Leaderboard::LoadEntriesForPlayerScope(
    LeaderboardPlayerScope playerScope, LeaderboardTimeScope timeScope, uint64_t rangeStartIndex, uint64_t rangeLength,
    Entries loadedEntries, std::function<void(bool, std::optional<LeaderboardEntry>, int64_t)> onCompleted) const
{
    auto entries = ListOrOwn(loadedEntries);
    auto local = std::make_shared<std::optional<LeaderboardEntry>>();
    auto begin = [=, own = m_propertiesJoin](Request& request, Native& native, Listener& listener) {
        // The list is emptied when the native side reports the start, not when the routine begins,
        // so a request that fails earlier leaves the caller's old entries. It then grows entry by
        // entry; give each running request a list of its own.
        request.On(listener.OnLoadEntriesForPlayerScopeStarted, [=] { entries->clear(); });
        request.On(listener.OnLoadLocalEntryForPlayerScope, [=](const LeaderboardEntry& entry) { *local = entry; });
        request.On(listener.OnLoadEntryForPlayerScope,
                   [=](const LeaderboardEntry& entry) { entries->push_back(entry); });
        request.CompletedBy(listener.OnLoadEntriesForPlayerScopeCompleted);
        native.LoadEntriesForPlayerScope(request.HashCode(), playerScope, timeScope, rangeStartIndex, rangeLength, own);
    };
    return Ask<Native, Listener>(m_holder, begin, [=, holder = m_holder](bool success) {
        // The wait can span many frames, in which shutdown may take the listener away, so both
        // sides are checked again. The total comes with no event: it is read after the request has
        // ended, and is 0 when a side is gone.
        bool valid = holder && holder->AreReferencesValid();
        int64_t total = valid ? holder->GetNative()->GetLastLoadEntriesForPlayerScopeTotalPlayerCount() : 0;
        CallBack(onCompleted, success, *local, total);
    });
}

Routine Leaderboard::LoadEntriesForPlayers(std::vector<std::string> identifiers, LeaderboardTimeScope timeScope,
                                           Entries loadedEntries,
                                           std::function<void(bool, std::optional<LeaderboardEntry>)> onCompleted) const
{
    auto entries = ListOrOwn(loadedEntries);
    auto local = std::make_shared<std::optional<LeaderboardEntry>>();
    auto begin = [=, own = m_propertiesJoin](Request& request, Native& native, Listener& listener) {
        request.On(listener.OnLoadEntriesForPlayersStarted, [=] { entries->clear(); });
        // The local player's entry is kept apart and joins the list only if the native side also
        // sends it as an ordinary one.
        request.On(listener.OnLoadLocalEntryForPlayers, [=](const LeaderboardEntry& entry) { *local = entry; });
        request.On(listener.OnLoadEntryForPlayers, [=](const LeaderboardEntry& entry) { entries->push_back(entry); });
        request.CompletedBy(listener.OnLoadEntriesForPlayersCompleted);
        native.LoadEntriesForPlayers(request.HashCode(), identifiers, timeScope, own);
    };
    return Ask<Native, Listener>(m_holder, begin, [=](bool success) { CallBack(onCompleted, success, *local); });
}

} // namespace Ostrel::GameServices
