// How the native side of the leaderboards answers: by messages to an object of the scene, by a function that macOS
// calls, or, for the stub, directly. Before the messages of a request comes "SetHashCode" with its number.
#pragma once
#include "game/gameservices/leaderboard_service.h"

namespace Ostrel::GameServices {

// The first number is that of the request.
#define LEADERBOARD_EVENTS(E)                                                                                          \
    E(LoadLeaderboardsStarted, int32_t)                                                                                \
    E(LoadLeaderboard, int32_t, Leaderboard)                                                                           \
    E(LoadLeaderboardsCompleted, int32_t, bool)                                                                        \
    E(SubmitScoreToLeaderboardsCompleted, int32_t, bool)                                                               \
    E(LoadPreviousOccurrence, int32_t, Leaderboard)                                                                    \
    E(LoadPreviousOccurrenceCompleted, int32_t, bool)                                                                  \
    E(SubmitScoreToLeaderboardCompleted, int32_t, bool)                                                                \
    E(LoadImage, int32_t, Asset<Picture>)                                                                              \
    E(LoadImageCompleted, int32_t, bool)                                                                               \
    E(LoadEntriesForPlayerScopeStarted, int32_t)                                                                       \
    E(LoadLocalEntryForPlayerScope, int32_t, LeaderboardEntry)                                                         \
    E(LoadEntryForPlayerScope, int32_t, LeaderboardEntry)                                                              \
    E(LoadEntriesForPlayerScopeCompleted, int32_t, bool)                                                               \
    E(LoadEntriesForPlayersStarted, int32_t)                                                                           \
    E(LoadLocalEntryForPlayers, int32_t, LeaderboardEntry)                                                             \
    E(LoadEntryForPlayers, int32_t, LeaderboardEntry)                                                                  \
    E(LoadEntriesForPlayersCompleted, int32_t, bool)

// The row for LoadImage becomes the event OnLoadImage with a number and a picture; requests
// compare the number with their own.
class IGameCenterLeaderboardListener : public IGameServiceListener {
public:
    LEADERBOARD_EVENTS(LISTENER_EVENT)
};

// The same rows become operations, so whoever answers directly can call
// TriggerLoadImageEvent(number, picture) without knowing the events.
class IGameCenterLeaderboardListenerCallbackHandler {
public:
    virtual ~IGameCenterLeaderboardListenerCallbackHandler() = default;
    LEADERBOARD_EVENTS(LISTENER_TRIGGER)
};

// Values pass straight from trigger to event with no text to read. The number comes with each
// call, so no SetHashCode has to precede it.
class GameCenterLeaderboardListenerStub : public IGameCenterLeaderboardListener,
                                          public IGameCenterLeaderboardListenerCallbackHandler {
public:
    LEADERBOARD_EVENTS(LISTENER_FIRE)
};

// A message gets the number that was set last, which stays until the next SetHashCode. Messages of
// two requests may therefore alternate only if the number is sent again at each change.
class LeaderboardMessages : public MessageListener<IGameCenterLeaderboardListener, LeaderboardMessages> {
public:
    void SetGameCenterLeaderboardReferencesHolder(Ref<IGameCenterLeaderboardReferencesHolder> holder)
    {
        // The first holder stays until Clear(); later calls change nothing.
        if (!m_leaderboards) m_leaderboards = holder;
    }
    void SetGameCenterLocalPlayerReferencesHolder(Ref<IGameCenterLocalPlayerReferencesHolder> holder)
    {
        if (!m_localPlayer) m_localPlayer = holder;
    }
    // Afterwards leaderboards, entries and pictures can't be read and raise no event, while starts
    // and outcomes still do. New holders can then be set.
    void Clear() override
    {
        m_leaderboards = nullptr;
        m_localPlayer = nullptr;
    }
    bool ReadValue(const std::string& text, Leaderboard& value) const
    {
        // The holder also goes into the leaderboard, which sends its own requests through it.
        return Leaderboard::TryParseProperties(text, m_leaderboards, value);
    }
    bool ReadValue(const std::string& text, LeaderboardEntry& value) const
    {
        // Reading an entry also asks the holder's native side for the player; if that fails, the
        // whole entry is dropped.
        return LeaderboardEntry::TryParseProperties(text, m_localPlayer, value);
    }
    bool ReadValue(const std::string& text, Asset<Picture>& image) const;
    // Each handler bears the name of its message: LoadImageCompleted with a readable bool fires
    // OnLoadImageCompleted with the stored number.
    LEADERBOARD_EVENTS(LISTENER_HANDLER)

private:
    Ref<IGameCenterLeaderboardReferencesHolder> m_leaderboards;
    Ref<IGameCenterLocalPlayerReferencesHolder> m_localPlayer;
};

// Being a Component, it is released at AppShutdown by a GameService that holds it. The name of its
// object is what Initialise() gives the native side as the address for messages.
class GameCenterLeaderboardListener : public Component, public LeaderboardMessages {
    TYPE(GameCenterLeaderboardListener)
public:
    std::string Name() const override { return Owner().Name(); }
};

// Name() stays empty here, because calls come through the static Callback, which picks the
// instance made last and runs Receive on the main thread.
class GameCenterLeaderboardListenerMacOS : public MacOSListener<LeaderboardMessages> {
    void Receive(const std::string& method, const std::string& text) override;
};

} // namespace Ostrel::GameServices
