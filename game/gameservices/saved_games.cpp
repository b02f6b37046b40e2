/*
 * Runs the saved game requests and makes the two sides they need, a listener with events and a
 * native side that triggers them. A request subscribes to its events first and calls the native
 * side last, because the stub answers inside that call and an answer without a subscriber would be
 * lost. What the events bring gathers in shared memory, which the closing step hands to the
 * caller's callback. News that the platform sends unasked goes through ListenTo instead.
 */
#include "game/gameservices/saved_games.h"
#include "engine/base/text.h"
#include "game/util/collections.h"

namespace Ostrel::GameServices {

DESCRIBE(GameCenterSaveGame) {}
DESCRIBE(GameCenterSaveGameListener, Component){MEMBER_(SetHashCode) SAVED_GAME_EVENTS(LISTENER_MEMBER)}

SavedGame::SavedGame(std::string name, std::string deviceName, DateTime modificationDate, std::string propertiesJoin)
    : Name(std::move(name)), DeviceName(std::move(deviceName)), ModificationDate(modificationDate),
      m_propertiesJoin(std::move(propertiesJoin))
{}

bool SavedGame::TryParseProperties(std::string_view text, SavedGame& savedGame)
{
    // Emptied first, so a text that can't be parsed leaves a default saved game and not the
    // caller's old one.
    savedGame = {};
    auto fields = SplitFields(text, SavedGameToParsePropertiesCount);
    // The date is read only if the split worked. A text slot1|Mac|date gives the name slot1 and
    // the device Mac; without a valid date the whole text is refused.
    auto date = fields ? DateTime::Parse((*fields)[2]) : std::nullopt;
    if (!date) return false;
    // The whole text is kept beside its parts, because LoadGameData and
    // ResolveConflictingSavedGames send it back to name this save.
    savedGame = SavedGame((*fields)[0], (*fields)[1], *date, std::string(text));
    return true;
}

std::string SavedGame::ToString() const
{
    return Format("Name:{0} DeviceName:{1} ModificationDate:{2}", Name, DeviceName, ModificationDate);
}

namespace {
// Answers within the call, always with success.
class StubNativeGameCenterSaveGame : public INativeGameCenterSaveGame {
public:
    explicit StubNativeGameCenterSaveGame(std::shared_ptr<IGameCenterSaveGameListenerCallbacksHandler> handler)
        : m_handler(std::move(handler))
    {}
    bool IsAvailable() override { return true; }
    void Initialise(std::string_view, std::string_view) override {}
    void Deinitialise() override {}
    void FetchSavedGames(int32_t hashCode) override
    {
        // The start event empties the caller's list and no game follows, so a fetch ends with
        // success and an empty list.
        m_handler->TriggerFetchSavedGamesStartedEvent(hashCode);
        m_handler->TriggerFetchSavedGamesCompletedEvent(hashCode, true);
    }
    void SaveGameData(int32_t hashCode, const std::string&, const std::string&) override
    {
        m_handler->TriggerSaveGameDataCompletedEvent(hashCode, true);
    }
    void LoadGameData(int32_t hashCode, const std::string&) override
    {
        m_handler->TriggerLoadGameDataCompletedEvent(hashCode, true);
    }
    void DeleteSavedGamesWithName(int32_t hashCode, const std::string&) override
    {
        m_handler->TriggerDeleteSavedGamesWithNameCompletedEvent(hashCode, true);
    }
    void ResolveConflictingSavedGames(int32_t hashCode, const std::string&, const std::string&) override
    {
        m_handler->TriggerResolveConflictingSavedGamesStartedEvent(hashCode);
        m_handler->TriggerResolveConflictingSavedGamesCompletedEvent(hashCode, true);
    }

private:
    std::shared_ptr<IGameCenterSaveGameListenerCallbacksHandler> m_handler;
};
} // namespace

std::shared_ptr<IGameCenterSaveGameListener> GameCenterSaveGameUtility::CreateGameCenterSaveGameListener(bool forceStub)
{
    if (forceStub) return std::make_shared<StubGameCenterSaveGameListener>();
    LogUnsupported("[GameCenterSaveGame] CreateGameCenterSaveGameListener - GameCenter save game listener is not "
                   "supporter on platform '{0}'.");
    return nullptr;
}
std::shared_ptr<INativeGameCenterSaveGame> GameCenterSaveGameUtility::CreateNativeGameCenterSaveGame(
    std::shared_ptr<IGameCenterSaveGameListenerCallbacksHandler> handler, bool forceStub)
{
    if (forceStub) return std::make_shared<StubNativeGameCenterSaveGame>(handler);
    LogUnsupported("[GameCenterSaveGame] CreateNativeGameCenterSaveGame - Native gameCenter save game is not supporter "
                   "on platform '{0}'.");
    return nullptr;
}

GameCenterSaveGame::GameCenterSaveGame(bool forceStub)
{
    using namespace GameCenterSaveGameUtility;
    m_listener = CreateGameCenterSaveGameListener(forceStub);
    // The listener has to exist by now, as it becomes the native side's handler. The cast goes
    // from the event interface across to the trigger interface of the same object; it gives null
    // for a null listener and for one without triggers.
    m_native = CreateNativeGameCenterSaveGame(
        std::dynamic_pointer_cast<IGameCenterSaveGameListenerCallbacksHandler>(m_listener), forceStub);
}

void GameCenterSaveGame::ListenTo(IGameCenterSaveGameListener& from)
{
    // The handlers hold a bare pointer to this object, so none may run after it is gone; their
    // connections are kept in m_handlers.
    auto call = [this](auto method) { return std::bind_front(method, this); };
    using Self = GameCenterSaveGame;
    m_handlers.push_back(from.OnDidModifySavedGame.Add(call(&Self::TriggerOnDidModifySavedGameEvent)));
    // Conflicts come as a series: the start empties the list, each game is added, and the
    // completion fires the whole list once. Without the start, conflicts of the last series would
    // be reported again.
    m_handlers.push_back(from.OnHasConflictingSavedGamesStarted.Add(call(&Self::ClearConflictingSavedGames)));
    m_handlers.push_back(from.OnHasConflictingSavedGame.Add(call(&Self::AddConflictingSavedGame)));
    m_handlers.push_back(from.OnHasConflictingSavedGamesCompleted.Add(call(&Self::TriggerOnHasConflictingSavedGames)));
}

// --- requests --------------------------------------------------------------------------------------------------------

using NativeSaves = INativeGameCenterSaveGame;
using SavesListener = IGameCenterSaveGameListener;

Routine GameCenterSaveGame::FetchSavedGames(SavedGamesCallback onFetchSavedGamesCompleted)
{
    // Two pointers deep: the outer one is shared by begin and the closing step, the inner one
    // stays null until begin runs. The callback thus gets null if the request never got that far.
    auto result = std::make_shared<std::shared_ptr<SavedGames>>();
    // Captures the list itself and not the member, so the list lives on as long as a request or a
    // callback uses it.
    auto begin = [=, games = m_fetchedSavedGames](Request& request, NativeSaves& native, SavesListener& listener) {
        *result = games;
        // Emptied only when the native side reports the start; until then it holds the previous
        // answer.
        request.On(listener.OnFetchSavedGamesStarted, [=] { games->clear(); });
        request.On(listener.OnFetchSavedGame, [=](const SavedGame& game) { games->push_back(game); });
        request.CompletedBy(listener.OnFetchSavedGamesCompleted);
        native.FetchSavedGames(request.HashCode());
    };
    return Ask<NativeSaves, SavesListener>(
        this, begin, [=](bool success) { CallBack(onFetchSavedGamesCompleted, success, *result); });
}

Routine GameCenterSaveGame::SaveGameData(std::string saveGameName, std::string saveGameData,
                                         std::function<void(bool, SavedGame)> onSaveGameDataCompleted)
{
    // Shared, because the lambdas copy what they capture and must reach one object.
    auto saved = std::make_shared<SavedGame>();
    auto begin = [=](Request& request, NativeSaves& native, SavesListener& listener) {
        request.On(listener.OnSaveGameData, [=](const SavedGame& game) { *saved = game; });
        request.CompletedBy(listener.OnSaveGameDataCompleted);
        native.SaveGameData(request.HashCode(), saveGameName, saveGameData);
    };
    return Ask<NativeSaves, SavesListener>(this, begin,
                                           [=](bool success) { CallBack(onSaveGameDataCompleted, success, *saved); });
}

Routine GameCenterSaveGame::LoadGameData(SavedGame savedGameToLoad,
                                         std::function<void(bool, std::optional<std::string>)> onLoadGameDataCompleted)
{
    // An optional tells missing data from an empty text.
    auto data = std::make_shared<std::optional<std::string>>();
    auto begin = [=](Request& request, NativeSaves& native, SavesListener& listener) {
        request.On(listener.OnLoadGameData, [=](const std::string& loaded) { *data = loaded; });
        request.CompletedBy(listener.OnLoadGameDataCompleted);
        // The save is named by the text it came with, so savedGameToLoad should stem from an
        // earlier answer; a default one has an empty text.
        native.LoadGameData(request.HashCode(), savedGameToLoad.PropertiesJoinToIdentifySavedGame());
    };
    return Ask<NativeSaves, SavesListener>(this, begin,
                                           [=](bool success) { CallBack(onLoadGameDataCompleted, success, *data); });
}

Routine GameCenterSaveGame::DeleteSavedGame(std::string savedGameName,
                                            std::function<void(bool)> onDeleteSavedGameCompleted)
{
    auto begin = [=](Request& request, NativeSaves& native, SavesListener& listener) {
        request.CompletedBy(listener.OnDeleteSavedGamesWithNameCompleted);
        native.DeleteSavedGamesWithName(request.HashCode(), savedGameName);
    };
    return Ask<NativeSaves, SavesListener>(this, begin,
                                           [=](bool success) { CallBack(onDeleteSavedGameCompleted, success); });
}

Routine GameCenterSaveGame::ResolveConflictingSavedGames(std::string saveGameData,
                                                         SavedGamesCallback onResolveConflictingSavedGamesCompleted,
                                                         SavedGames savedGames)
{
    // Each save turns back into the text it came as, and the texts are joined with the separator:
    // a|Mac|d1 and b|iPad|d2 become a|Mac|d1|b|iPad|d2, which the reader must cut into groups of
    // three.
    auto texts = Krell::ReadOnlyListExtensions::ConvertAll(
        savedGames, &GameCenterSaveGame::SavedGameToPropertiesJoinToIdentifySavedGame);
    auto result = std::make_shared<std::shared_ptr<SavedGames>>();
    auto begin = [=, conflicting = Join(texts, Separator), games = m_resolveConflictingSavedGames](
                     Request& request, NativeSaves& native, SavesListener& listener) {
        *result = games;
        request.On(listener.OnResolveConflictingSavedGamesStarted, [=] { games->clear(); });
        request.On(listener.OnResolveConflictingSavedGame, [=](const SavedGame& game) { games->push_back(game); });
        request.CompletedBy(listener.OnResolveConflictingSavedGamesCompleted);
        native.ResolveConflictingSavedGames(request.HashCode(), conflicting, saveGameData);
    };
    return Ask<NativeSaves, SavesListener>(
        this, begin, [=](bool success) { CallBack(onResolveConflictingSavedGamesCompleted, success, *result); });
}

} // namespace Ostrel::GameServices
