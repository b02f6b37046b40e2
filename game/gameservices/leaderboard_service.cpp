#include "game/gameservices/leaderboard_service.h"
#include "engine/app/guid.h"
#include "engine/app/time.h"
#include "game/gameservices/leaderboard_listeners.h"

namespace Ostrel::GameServices {

DESCRIBE(GameCenterLeaderboard) {}

// --- the stub --------------------------------------------------------------------------------------------------------

namespace {
// Answers within the call, always with success. It keeps no scores.
class GameCenterLeaderboardStub : public INativeGameCenterLeaderboard {
public:
    static constexpr double OneDayDurationSeconds = 86400.0;

    GameCenterLeaderboardStub(std::shared_ptr<IGameCenterLeaderboardListenerCallbackHandler> handler,
                              Ref<IGameCenterLeaderboardReferencesHolder> leaderboards,
                              Ref<IGameCenterLocalPlayerReferencesHolder> localPlayer)
        : m_handler(std::move(handler)), m_leaderboards(leaderboards), m_localPlayer(localPlayer)
    {}
    bool IsLegacyAPI() override { return false; }
    bool IsAvailable() override { return true; }
    void Initialise(std::string_view, std::string_view) override {}
    void Deinitialise() override {}

    void LoadLeaderboards(int32_t hashCode, const Texts& leaderboardIDs) override
    {
        m_handler->TriggerLoadLeaderboardsStartedEvent(hashCode);
        for (auto& id : leaderboardIDs) {
            DateTime now = Time::DeviceUtc();
            m_handler->TriggerLoadLeaderboardEvent(
                hashCode, Leaderboard({id, "LeaderboardTitle_" + id, LeaderboardType::Classic, "GroupIdentifier_" + id,
                                       now, now.AddSeconds(OneDayDurationSeconds), 6000.0},
                                      m_leaderboards));
            m_leaderboardIDToStartDate.try_emplace(id, now);
        }
        m_handler->TriggerLoadLeaderboardsCompletedEvent(hashCode, true);
    }
    void SubmitScore(int32_t hashCode, int64_t, uint64_t, const std::string&, const Texts&) override
    {
        m_handler->TriggerSubmitScoreToLeaderboardsCompletedEvent(hashCode, true);
    }
    void SubmitScore(int32_t hashCode, int64_t, uint64_t, const std::string&, const std::string&) override
    {
        m_handler->TriggerSubmitScoreToLeaderboardCompletedEvent(hashCode, true);
    }
    // Only the occurrence that was loaded first has one before it.
    void LoadPreviousOccurrence(int32_t hashCode, const std::string& leaderboard) override
    {
        Leaderboard current;
        if (Leaderboard::TryParseProperties(leaderboard, m_leaderboards, current)) {
            auto first = m_leaderboardIDToStartDate.find(current.BaseLeaderboardID);
            if (first != m_leaderboardIDToStartDate.end() && first->second == current.StartDate) {
                LeaderboardInitialisationData previous = current;
                previous.StartDate = current.StartDate.AddSeconds(-OneDayDurationSeconds);
                previous.NextStartDate = current.StartDate;
                previous.Duration = OneDayDurationSeconds;
                m_handler->TriggerLoadPreviousOccurrenceEvent(hashCode, Leaderboard(previous, m_leaderboards));
            }
        }
        m_handler->TriggerLoadPreviousOccurrenceCompletedEvent(hashCode, true);
    }
    void LoadImage(int32_t hashCode, const std::string&) override
    {
        m_handler->TriggerLoadImageEvent(hashCode, Picture::White());
        m_handler->TriggerLoadImageCompletedEvent(hashCode, true);
    }
    int GetLastImageLoadedHeight() override { return 0; }
    int GetLastImageLoadedWidth() override { return 0; }

    void LoadEntriesForPlayerScope(int32_t hashCode, LeaderboardPlayerScope, LeaderboardTimeScope,
                                   uint64_t rangeStartIndex, uint64_t rangeLength, const std::string&) override
    {
        m_totalPlayerCount = int64_t(rangeLength);
        m_handler->TriggerLoadEntriesForPlayerScopeStartedEvent(hashCode);
        auto local = MakeLocalEntry(int64_t(rangeStartIndex));
        m_handler->TriggerLoadLocalEntryForPlayerScopeEvent(hashCode, local);
        for (int64_t i = 0; i < m_totalPlayerCount; ++i)
            m_handler->TriggerLoadEntryForPlayerScopeEvent(
                hashCode, i == 0 ? local : MakeEntry(FindPlayer(Guid::New().ToText()), i + 1, 10000 - i, false));
        m_handler->TriggerLoadEntriesForPlayerScopeCompletedEvent(hashCode, true);
    }
    int64_t GetLastLoadEntriesForPlayerScopeTotalPlayerCount() override { return m_totalPlayerCount; }

    void LoadEntriesForPlayers(int32_t hashCode, const Texts& identifiers, LeaderboardTimeScope,
                               const std::string&) override
    {
        m_handler->TriggerLoadEntriesForPlayersStartedEvent(hashCode);
        m_handler->TriggerLoadLocalEntryForPlayersEvent(hashCode, MakeLocalEntry(1));
        int64_t rank = 1;
        for (auto& identifier : identifiers) {
            ++rank;
            m_handler->TriggerLoadEntryForPlayersEvent(hashCode,
                                                       MakeEntry(FindPlayer(identifier), rank, 10001 - rank, false));
        }
        m_handler->TriggerLoadEntriesForPlayersCompletedEvent(hashCode, true);
    }

private:
    static LeaderboardEntry MakeEntry(Player player, int64_t rank, int64_t score, bool isLocal)
    {
        return LeaderboardEntry({0, Time::DeviceUtc(), ToText(score), std::move(player), rank, score}, isLocal);
    }
    LeaderboardEntry MakeLocalEntry(int64_t rank)
    {
        Player player;
        if (auto* native = NativePlayer())
            Player::TryParseProperties(native->GetLocalPlayerPropertiesJoin(), native->GamePlayerID(), m_localPlayer,
                                       player);
        return MakeEntry(player, rank, 10000, true);
    }
    Player FindPlayer(const std::string& identifier)
    {
        Player player;
        if (auto* native = NativePlayer())
            Player::TryParseProperties(native->GetPlayerPropertiesJoin(identifier), identifier, m_localPlayer, player);
        return player;
    }
    INativeGameCenterLocalPlayer* NativePlayer() const { return m_localPlayer ? m_localPlayer->GetNative() : nullptr; }

    std::shared_ptr<IGameCenterLeaderboardListenerCallbackHandler> m_handler;
    Ref<IGameCenterLeaderboardReferencesHolder> m_leaderboards;
    Ref<IGameCenterLocalPlayerReferencesHolder> m_localPlayer;
    std::map<std::string, DateTime> m_leaderboardIDToStartDate; // of the first load
    int64_t m_totalPlayerCount = 0;
};
} // namespace

std::shared_ptr<IGameCenterLeaderboardListener> GameCenterLeaderboardUtility::CreateGameCenterLeaderboardListener(
    Ref<IGameCenterLeaderboardReferencesHolder>, Ref<IGameCenterLocalPlayerReferencesHolder>, bool forceStub)
{
    if (IsStubNeeded(forceStub)) return std::make_shared<GameCenterLeaderboardListenerStub>();
    LogUnsupported("[GameCenterLeaderboard] CreateGameCenterLeaderboardListener - GameCenter leaderboard listener is "
                   "not supported on platform '{0}'.");
    return nullptr;
}

std::shared_ptr<INativeGameCenterLeaderboard> GameCenterLeaderboardUtility::CreateNativeGameCenterLeaderboard(
    std::shared_ptr<IDebugGameCenterLeaderboard> debugGameCenterLeaderboard,
    std::shared_ptr<IGameCenterLeaderboardListenerCallbackHandler> handler,
    Ref<IGameCenterLeaderboardReferencesHolder> leaderboards, Ref<IGameCenterLocalPlayerReferencesHolder> localPlayer,
    bool forceStub)
{
    if (debugGameCenterLeaderboard) {
        debugGameCenterLeaderboard->SetGameCenterLeaderboardReferencesHolder(leaderboards);
        debugGameCenterLeaderboard->SetGameCenterLocalPlayerReferencesHolder(localPlayer);
        debugGameCenterLeaderboard->SetGameCenterLeaderboardListenerCallbackHandler(handler);
        return debugGameCenterLeaderboard;
    }
    if (IsStubNeeded(forceStub)) return std::make_shared<GameCenterLeaderboardStub>(handler, leaderboards, localPlayer);
    LogUnsupported("[GameCenterLeaderboard] CreateNativeGameCenterLeaderboard - Native gameCenter leaderboard is not "
                   "supporter on platform '{0}'.");
    return nullptr;
}

// --- the service -----------------------------------------------------------------------------------------------------

GameCenterLeaderboard::GameCenterLeaderboard(Ref<IGameCenterLocalPlayerReferencesHolder> localPlayer,
                                             std::shared_ptr<IDebugGameCenterLeaderboard> debugGameCenterLeaderboard,
                                             bool forceStub)
    : m_isStub(forceStub)
{
    using namespace GameCenterLeaderboardUtility;
    m_listener = CreateGameCenterLeaderboardListener(this, localPlayer, forceStub);
    m_native = CreateNativeGameCenterLeaderboard(
        std::move(debugGameCenterLeaderboard),
        std::dynamic_pointer_cast<IGameCenterLeaderboardListenerCallbackHandler>(m_listener), this, localPlayer,
        forceStub);
}

Routine GameCenterLeaderboard::LoadLeaderboards(std::vector<std::string> leaderboardIDs,
                                                Leaderboards loadedLeaderboards,
                                                std::function<void(bool)> onLoadLeaderboardsCompleted)
{
    auto loaded = ListOrOwn(loadedLeaderboards);
    auto begin = [=](Request& request, INativeGameCenterLeaderboard& native, IGameCenterLeaderboardListener& listener) {
        request.On(listener.OnLoadLeaderboardsStarted, [=] { loaded->clear(); });
        request.On(listener.OnLoadLeaderboard, [=](const Leaderboard& leaderboard) { loaded->push_back(leaderboard); });
        request.CompletedBy(listener.OnLoadLeaderboardsCompleted);
        native.LoadLeaderboards(request.HashCode(), leaderboardIDs);
    };
    return Ask<INativeGameCenterLeaderboard, IGameCenterLeaderboardListener>(
        this, begin, [=](bool success) { CallBack(onLoadLeaderboardsCompleted, success); });
}

Routine GameCenterLeaderboard::SubmitScore(int64_t score, uint64_t context, std::string identifier,
                                           std::vector<std::string> leaderboardIDs,
                                           std::function<void(bool)> onSubmitScoreCompleted)
{
    auto begin = [=](Request& request, INativeGameCenterLeaderboard& native, IGameCenterLeaderboardListener& listener) {
        request.CompletedBy(listener.OnSubmitScoreToLeaderboardsCompleted);
        native.SubmitScore(request.HashCode(), score, context, identifier, leaderboardIDs);
    };
    return Ask<INativeGameCenterLeaderboard, IGameCenterLeaderboardListener>(
        this, begin, [=](bool success) { CallBack(onSubmitScoreCompleted, success); });
}

} // namespace Ostrel::GameServices
