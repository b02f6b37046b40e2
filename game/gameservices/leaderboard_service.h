// GameCenterLeaderboard: the platform's leaderboards. See leaderboard.h for what one of them can do.
//
//     GameCenterLocalPlayer player(forceStub);
//     GameCenterLeaderboard leaderboards(&player, nullptr, forceStub);
//     leaderboards.Initialise();
//
// Without a native side, as here, only a forced stub answers, or a debug implementation in its place.
#pragma once
#include "game/gameservices/leaderboard.h"

namespace Ostrel::GameServices {

class IGameCenterLeaderboardListenerCallbackHandler;

// All requests answer through the listener.
class INativeGameCenterLeaderboard {
public:
    using Texts = std::vector<std::string>;
    virtual ~INativeGameCenterLeaderboard() = default;
    virtual bool IsLegacyAPI() = 0;
    virtual bool IsAvailable() = 0;
    virtual void Initialise(std::string_view listener, std::string_view separator) = 0;
    virtual void Deinitialise() = 0;
    virtual void LoadLeaderboards(int32_t hashCode, const Texts& leaderboardIDs) = 0;
    virtual void SubmitScore(int32_t hashCode, int64_t score, uint64_t context, const std::string& identifier,
                             const Texts& leaderboardIDs) = 0;
    virtual void LoadPreviousOccurrence(int32_t hashCode, const std::string& leaderboard) = 0;
    virtual void SubmitScore(int32_t hashCode, int64_t score, uint64_t context, const std::string& identifier,
                             const std::string& leaderboard) = 0;
    virtual void LoadImage(int32_t hashCode, const std::string& leaderboard) = 0;
    virtual int GetLastImageLoadedHeight() = 0;
    virtual int GetLastImageLoadedWidth() = 0;
    virtual void LoadEntriesForPlayerScope(int32_t hashCode, LeaderboardPlayerScope playerScope,
                                           LeaderboardTimeScope timeScope, uint64_t rangeStartIndex,
                                           uint64_t rangeLength, const std::string& leaderboard) = 0;
    virtual int64_t GetLastLoadEntriesForPlayerScopeTotalPlayerCount() = 0;
    virtual void LoadEntriesForPlayers(int32_t hashCode, const Texts& identifiers, LeaderboardTimeScope timeScope,
                                       const std::string& leaderboard) = 0;
};

// Takes the place of the native side; it is told where its answers go before the first request.
class IDebugGameCenterLeaderboard : public INativeGameCenterLeaderboard {
public:
    virtual void SetGameCenterLeaderboardReferencesHolder(Ref<IGameCenterLeaderboardReferencesHolder> holder) = 0;
    virtual void SetGameCenterLocalPlayerReferencesHolder(Ref<IGameCenterLocalPlayerReferencesHolder> holder) = 0;
    virtual void SetGameCenterLeaderboardListenerCallbackHandler(
        std::shared_ptr<IGameCenterLeaderboardListenerCallbackHandler> handler) = 0;
};

// Makes the two sides of the service.
namespace GameCenterLeaderboardUtility {
inline bool IsStubNeeded(bool forceStub) { return forceStub; }
std::shared_ptr<IGameCenterLeaderboardListener>
CreateGameCenterLeaderboardListener(Ref<IGameCenterLeaderboardReferencesHolder> leaderboards,
                                    Ref<IGameCenterLocalPlayerReferencesHolder> localPlayer, bool forceStub);
std::shared_ptr<INativeGameCenterLeaderboard>
CreateNativeGameCenterLeaderboard(std::shared_ptr<IDebugGameCenterLeaderboard> debugGameCenterLeaderboard,
                                  std::shared_ptr<IGameCenterLeaderboardListenerCallbackHandler> handler,
                                  Ref<IGameCenterLeaderboardReferencesHolder> leaderboards,
                                  Ref<IGameCenterLocalPlayerReferencesHolder> localPlayer, bool forceStub);
} // namespace GameCenterLeaderboardUtility

class GameCenterLeaderboard : public GameService<IGameCenterLeaderboardReferencesHolder> {
    TYPE(GameCenterLeaderboard)
public:
    using Leaderboards = std::shared_ptr<std::vector<Leaderboard>>;

    GameCenterLeaderboard(Ref<IGameCenterLocalPlayerReferencesHolder> localPlayer,
                          std::shared_ptr<IDebugGameCenterLeaderboard> debugGameCenterLeaderboard, bool forceStub);

    bool IsStub() const override { return m_isStub; }
    bool IsGameCenterLeaderboardValid() const { return AreReferencesValid(); }
    bool IsAvailable() const { return AreReferencesValid() && m_native->IsAvailable(); }
    bool IsLegacyAPI() const { return AreReferencesValid() && m_native->IsLegacyAPI(); }

    Routine LoadLeaderboards(std::vector<std::string> leaderboardIDs, Leaderboards loadedLeaderboards,
                             std::function<void(bool)> onLoadLeaderboardsCompleted);
    Routine SubmitScore(int64_t score, uint64_t context, std::string identifier,
                        std::vector<std::string> leaderboardIDs, std::function<void(bool)> onSubmitScoreCompleted);

private:
    bool m_isStub;
};

} // namespace Ostrel::GameServices
