// GameCenterSaveGame: saved games that the platform keeps for the player. Their data is a text that nobody here reads.
//
// Make it before the lifecycle action AppInitialise: from then on it passes on what the platform notices by itself.
// Without a native side, as here, only a forced stub answers; it keeps nothing.
#pragma once
#include "game/gameservices/game_service.h"

namespace Ostrel::GameServices {

// What the native side needs to recognise a save. The text comes by reference and must not be used
// after the object is gone.
class ISavedGameIdentifier {
public:
    virtual ~ISavedGameIdentifier() = default;
    virtual const std::string& PropertiesJoinToIdentifySavedGame() const = 0;
};

// A save is told apart by its whole received text: two with the same name but another device or
// date are different. Default ones have an empty text and are equal.
class SavedGame : public ISavedGameIdentifier {
public:
    static constexpr int SavedGameToParsePropertiesCount = 3;

    SavedGame() = default;
    SavedGame(std::string name, std::string deviceName, DateTime modificationDate, std::string propertiesJoin);
    static bool TryParseProperties(std::string_view text, SavedGame& savedGame); // "name|device|date"

    // Changing these fields changes neither equality nor what the native side is told, as both go
    // by m_propertiesJoin.
    std::string Name, DeviceName;
    DateTime ModificationDate;

    const std::string& PropertiesJoinToIdentifySavedGame() const override { return m_propertiesJoin; } // as received
    std::string ToString() const;
    // Hashes the same text that operator== compares, so equal saves have equal hashes.
    size_t GetHashCode() const { return std::hash<std::string>()(m_propertiesJoin); }
    friend bool operator==(const SavedGame& a, const SavedGame& b) { return a.m_propertiesJoin == b.m_propertiesJoin; }

private:
    std::string m_propertiesJoin;
};

// All requests answer through the listener.
class INativeGameCenterSaveGame {
public:
    virtual ~INativeGameCenterSaveGame() = default;
    virtual bool IsAvailable() = 0;
    virtual void Initialise(std::string_view listener, std::string_view separator) = 0;
    virtual void Deinitialise() = 0;
    // hashCode comes back with the events of the answer and ties them to the request that asked.
    virtual void FetchSavedGames(int32_t hashCode) = 0;
    virtual void SaveGameData(int32_t hashCode, const std::string& saveGameName, const std::string& saveGameData) = 0;
    // savedGame is the received text with its three fields, not the name.
    virtual void LoadGameData(int32_t hashCode, const std::string& savedGame) = 0;
    // Goes by the name alone, which can't tell apart saves of one name from several devices.
    virtual void DeleteSavedGamesWithName(int32_t hashCode, const std::string& saveGameName) = 0;
    // The texts of the saved games one after the other: three fields each.
    virtual void ResolveConflictingSavedGames(int32_t hashCode, const std::string& savedGames,
                                              const std::string& saveGameData) = 0;
};

// The first number is that of the request; what the platform notices by itself has none.
#define SAVED_GAME_EVENTS(E)                                                                                           \
    E(FetchSavedGamesStarted, int32_t)                                                                                 \
    E(FetchSavedGame, int32_t, SavedGame)                                                                              \
    E(FetchSavedGamesCompleted, int32_t, bool)                                                                         \
    E(SaveGameData, int32_t, SavedGame)                                                                                \
    E(SaveGameDataCompleted, int32_t, bool)                                                                            \
    E(LoadGameData, int32_t, std::string)                                                                              \
    E(LoadGameDataCompleted, int32_t, bool)                                                                            \
    E(DeleteSavedGamesWithNameCompleted, int32_t, bool)                                                                \
    E(ResolveConflictingSavedGamesStarted, int32_t)                                                                    \
    E(ResolveConflictingSavedGame, int32_t, SavedGame)                                                                 \
    E(ResolveConflictingSavedGamesCompleted, int32_t, bool)                                                            \
    E(DidModifySavedGame, SavedGame)                                                                                   \
    E(HasConflictingSavedGamesStarted)                                                                                 \
    E(HasConflictingSavedGame, SavedGame)                                                                              \
    E(HasConflictingSavedGamesCompleted)

// The side to listen on: the row FetchSavedGame becomes the event OnFetchSavedGame, for example,
// and GameCenterSaveGame connects its handlers there.
class IGameCenterSaveGameListener : public IGameServiceListener {
public:
    SAVED_GAME_EVENTS(LISTENER_EVENT)
};

// The side to report on: a native side calls, for example, TriggerFetchSavedGamesStartedEvent with
// the number it was given. It needs to know nothing of who listens.
class IGameCenterSaveGameListenerCallbacksHandler {
public:
    virtual ~IGameCenterSaveGameListenerCallbacksHandler() = default;
    SAVED_GAME_EVENTS(LISTENER_TRIGGER)
};

// Both sides in one object, which lets the constructor of GameCenterSaveGame cast the listener to
// the handler that the native stub calls.
class StubGameCenterSaveGameListener : public IGameCenterSaveGameListener,
                                       public IGameCenterSaveGameListenerCallbacksHandler {
public:
    SAVED_GAME_EVENTS(LISTENER_FIRE)
};

class SavedGameMessages : public MessageListener<IGameCenterSaveGameListener, SavedGameMessages> {
public:
    bool ReadValue(const std::string& text, SavedGame& value) const
    {
        return SavedGame::TryParseProperties(text, value);
    }
    SAVED_GAME_EVENTS(LISTENER_HANDLER)
};

// Native messages to its scene object.
class GameCenterSaveGameListener : public Component, public SavedGameMessages {
    TYPE(GameCenterSaveGameListener)
public:
    // Messages go to the scene object, so the listener bears its name and not one of its own.
    std::string Name() const override { return Owner().Name(); }
};

// Makes the two sides of the service.
namespace GameCenterSaveGameUtility {
std::shared_ptr<IGameCenterSaveGameListener> CreateGameCenterSaveGameListener(bool forceStub);
// Answers reach a request only if handler is the listener that the request subscribes to.
std::shared_ptr<INativeGameCenterSaveGame>
CreateNativeGameCenterSaveGame(std::shared_ptr<IGameCenterSaveGameListenerCallbacksHandler> handler, bool forceStub);
} // namespace GameCenterSaveGameUtility

// The service that the game calls. A request returns a Routine and reports through its callback;
// unasked news comes through the two signals. The lists handed out belong to the service and are
// filled again later, so who wants to keep one must copy it.
class GameCenterSaveGame
    : public GameService<IReferencesHolder<INativeGameCenterSaveGame, IGameCenterSaveGameListener>> {
    TYPE(GameCenterSaveGame)
public:
    using SavedGames = std::vector<SavedGame>;
    // None on failure without an answer. The next request of the same kind fills the same list anew.
    using SavedGamesCallback = std::function<void(bool success, std::shared_ptr<const SavedGames> savedGames)>;

    // With false, both Create functions give null for the listener and the native side.
    explicit GameCenterSaveGame(bool forceStub);

    Signal<SavedGame> OnDidModifySavedGame;
    // Hands out the service's own list by reference; the next series of conflicts empties it.
    Signal<const SavedGames&> OnHasConflictingSavedGames;

    bool IsGameCenterSaveGameValid() const { return AreReferencesValid(); }
    // The order matters: m_native may be used only after AreReferencesValid has agreed.
    bool IsAvailable() const { return AreReferencesValid() && m_native->IsAvailable(); }

    Routine FetchSavedGames(SavedGamesCallback onFetchSavedGamesCompleted);
    // The SavedGame is a default one if the native side sent none, even on success.
    Routine SaveGameData(std::string saveGameName, std::string saveGameData,
                         std::function<void(bool, SavedGame)> onSaveGameDataCompleted);
    // The optional is empty if no data came, which can happen on success, too.
    Routine LoadGameData(SavedGame savedGameToLoad,
                         std::function<void(bool, std::optional<std::string>)> onLoadGameDataCompleted);
    Routine DeleteSavedGame(std::string savedGameName, std::function<void(bool)> onDeleteSavedGameCompleted);
    // One text takes the place of all these.
    Routine ResolveConflictingSavedGames(std::string saveGameData,
                                         SavedGamesCallback onResolveConflictingSavedGamesCompleted,
                                         SavedGames savedGames = {});
    static std::string SavedGameToPropertiesJoinToIdentifySavedGame(const SavedGame& savedGame)
    {
        return savedGame.PropertiesJoinToIdentifySavedGame();
    }

    // What the platform notices by itself.
    void TriggerOnDidModifySavedGameEvent(SavedGame savedGame) { OnDidModifySavedGame.Fire(savedGame); }
    // These three belong in this order: clear, add for each conflict, then fire. The list stays
    // filled after the last one until the next series starts.
    void ClearConflictingSavedGames() { m_conflictingSavedGames.clear(); }
    void AddConflictingSavedGame(SavedGame savedGame) { m_conflictingSavedGames.push_back(std::move(savedGame)); }
    void TriggerOnHasConflictingSavedGames() { OnHasConflictingSavedGames.Fire(m_conflictingSavedGames); }

private:
    void ListenTo(IGameCenterSaveGameListener& listener) override;

    // Shared, since a request under way or a callback's receiver may hold the list longer than the
    // service lives.
    std::shared_ptr<SavedGames> m_fetchedSavedGames = std::make_shared<SavedGames>();
    // Apart from the fetched list, so that the two kinds of request don't empty each other's
    // answers.
    std::shared_ptr<SavedGames> m_resolveConflictingSavedGames = std::make_shared<SavedGames>();
    SavedGames m_conflictingSavedGames;
};

} // namespace Ostrel::GameServices
