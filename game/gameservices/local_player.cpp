#include "game/gameservices/local_player.h"
#include "engine/app/guid.h"
#include "game/core/output.h"
#include "game/gameservices/local_player_listeners.h"

namespace Ostrel::GameServices {

DESCRIBE(GameCenterLocalPlayer) {}

// --- a player --------------------------------------------------------------------------------------------------------

Player::Player(std::string gamePlayerID, std::string displayName, std::string identifier,
               Ref<IGameCenterLocalPlayerReferencesHolder> holder)
    : GamePlayerID(std::move(gamePlayerID)), DisplayName(std::move(displayName)), m_identifier(std::move(identifier)),
      m_holder(holder)
{}

bool Player::TryParseProperties(std::string_view text, std::string_view identifier,
                                Ref<IGameCenterLocalPlayerReferencesHolder> holder, Player& player)
{
    player = {};
    auto fields = SplitFields(text, PlayerToParsePropertiesCount);
    if (!fields || !holder || identifier.empty()) return false;
    player = Player((*fields)[0], (*fields)[1], std::string(identifier), holder);
    return true;
}

Routine Player::LoadPhotoForSize(PhotoSize photoSize, PhotoCallback onLoadPhotoForSizeCompleted) const
{
    auto photo = std::make_shared<Asset<Picture>>();
    auto begin = [=, identifier = m_identifier](Request& request, INativeGameCenterLocalPlayer& native,
                                                IGameCenterLocalPlayerListener& listener) {
        *photo = Picture::White();
        request.On(listener.OnLoadPhotoForSize, [=](Asset<Picture> loaded) { *photo = loaded; });
        request.CompletedBy(listener.OnLoadPhotoForSizeCompleted);
        native.LoadPhotoForSize(request.HashCode(), photoSize, identifier);
    };
    return Ask<INativeGameCenterLocalPlayer, IGameCenterLocalPlayerListener>(
        m_holder, begin, [=](bool success) { CallBack(onLoadPhotoForSizeCompleted, success, *photo); });
}

// --- the stub --------------------------------------------------------------------------------------------------------

namespace {
class GameCenterLocalPlayerStub : public INativeGameCenterLocalPlayer {
public:
    explicit GameCenterLocalPlayerStub(std::shared_ptr<IGameCenterLocalPlayerListenerCallbackHandler> handler)
        : m_handler(std::move(handler))
    {}
    void Initialise(std::string_view, std::string_view) override {}
    void Deinitialise() override {}
    bool Authenticated() override { return true; }
    std::string GamePlayerID() override { return m_gamePlayerID; }
    bool Underage() override { return false; }
    bool MultiplayerGamingRestricted() override { return false; }
    bool PersonalisedCommunicationRestricted() override { return false; }
    void RegisterAuthenticateHandler() override { m_handler->TriggerAuthenticateHandlerEvent(true); }
    void UnregisterAuthenticateHandler() override {}
    std::string GetPlayerPropertiesJoin(std::string_view identifier) override
    {
        return identifier == m_gamePlayerID ? GetLocalPlayerPropertiesJoin() : Guid::New().ToText() + "|Stub Player";
    }
    std::string GetLocalPlayerPropertiesJoin() override { return m_gamePlayerID + "|Stub Local Player"; }
    void LoadPhotoForSize(int32_t hashCode, PhotoSize, std::string_view) override
    {
        m_handler->TriggerLoadPhotoForSizeEvent(hashCode, Picture::White());
        m_handler->TriggerLoadPhotoForSizeCompletedEvent(hashCode, true);
    }
    int GetLastPhotoForSizeLoadedPixelHeight() override { return 0; }
    int GetLastPhotoForSizeLoadedPixelWidth() override { return 0; }

private:
    std::shared_ptr<IGameCenterLocalPlayerListenerCallbackHandler> m_handler;
    std::string m_gamePlayerID = Guid::New().ToText();
};
} // namespace

std::shared_ptr<IGameCenterLocalPlayerListener>
GameCenterLocalPlayerUtility::CreateGameCenterLocalPlayerListener(bool forceStub)
{
    if (forceStub) return std::make_shared<GameCenterLocalPlayerListenerStub>();
    LogUnsupported("[GameCenterLocalPlayer] CreateGameCenterLocalPlayerListener - GameCenter local player listener is "
                   "not supporter on platform '{0}'.");
    return nullptr;
}
std::shared_ptr<INativeGameCenterLocalPlayer> GameCenterLocalPlayerUtility::CreateNativeGameCenterLocalPlayer(
    std::shared_ptr<IGameCenterLocalPlayerListenerCallbackHandler> handler, bool forceStub)
{
    if (forceStub) return std::make_shared<GameCenterLocalPlayerStub>(handler);
    LogUnsupported("[GameCenterLocalPlayer] CreateNativeGameCenterLocalPlayer - Native gameCenter local player is not "
                   "supported on platform '{0}'.");
    return nullptr;
}

// --- the service -----------------------------------------------------------------------------------------------------

GameCenterLocalPlayer::GameCenterLocalPlayer(bool forceStub)
{
    using namespace GameCenterLocalPlayerUtility;
    m_listener = CreateGameCenterLocalPlayerListener(forceStub);
    m_native = CreateNativeGameCenterLocalPlayer(
        std::dynamic_pointer_cast<IGameCenterLocalPlayerListenerCallbackHandler>(m_listener), forceStub);
}

void GameCenterLocalPlayer::ListenTo(IGameCenterLocalPlayerListener& listener)
{
    m_handlers.push_back(
        listener.AddAuthenticateHandler([this](bool authenticated) { CheckAuthentication(authenticated); }));
    m_handlers.push_back(listener.OnPlayerDidChange.Add([this](std::string id) { TriggerPlayerDidChangeEvents(id); }));
}

void GameCenterLocalPlayer::CheckAuthentication(bool authenticated)
{
    if (authenticated) RefreshLocalPlayerCache();
    OnAuthenticateHandler.Fire(authenticated);
}

void GameCenterLocalPlayer::RefreshLocalPlayerCache()
{
    std::string text = m_native->GetLocalPlayerPropertiesJoin();
    m_isLocalPlayerCached = Player::TryParseProperties(text, m_native->GamePlayerID(), this, m_localPlayer);
    if (!m_isLocalPlayerCached)
        QXOutput::LogError("[GameCenterLocalPlayer] RefreshLocalPlayerCache - Local player failed to refresh with "
                           "properties join '" +
                           text + "'.");
    OnLocalPlayerDidChange.Fire();
}

void GameCenterLocalPlayer::TriggerPlayerDidChangeEvents(const std::string& identifier)
{
    Player local;
    if (TryGetLocalPlayer(local) && local.GamePlayerID == identifier) RefreshLocalPlayerCache();
    OnPlayerDidChange.Fire(identifier);
}

bool GameCenterLocalPlayer::GetAuthenticated() const { return AreReferencesValid() && m_native->Authenticated(); }
void GameCenterLocalPlayer::RegisterAuthenticateHandler()
{
    if (AreReferencesValid()) m_native->RegisterAuthenticateHandler();
}
void GameCenterLocalPlayer::UnregisterAuthenticateHandler()
{
    if (AreReferencesValid()) m_native->UnregisterAuthenticateHandler();
}

bool GameCenterLocalPlayer::TryGetLocalPlayer(Player& localPlayer) const
{
    bool known = GetAuthenticated() && m_isLocalPlayerCached;
    localPlayer = known ? m_localPlayer : Player();
    return known;
}
bool GameCenterLocalPlayer::TryGetPlayer(std::string_view identifier, Player& player)
{
    player = {};
    return AreReferencesValid() &&
           Player::TryParseProperties(m_native->GetPlayerPropertiesJoin(identifier), identifier, this, player);
}

bool GameCenterLocalPlayer::TryGetRestriction(bool (INativeGameCenterLocalPlayer::*ask)(), bool& restricted) const
{
    bool known = GetAuthenticated();
    restricted = known ? (m_native.get()->*ask)() : true;
    return known;
}
bool GameCenterLocalPlayer::TryGetUnderage(bool& underage) const
{
    return TryGetRestriction(&INativeGameCenterLocalPlayer::Underage, underage);
}
bool GameCenterLocalPlayer::TryGetMultiplayerGamingRestricted(bool& restricted) const
{
    return TryGetRestriction(&INativeGameCenterLocalPlayer::MultiplayerGamingRestricted, restricted);
}
bool GameCenterLocalPlayer::TryGetPersonalisedCommunicationRestricted(bool& restricted) const
{
    return TryGetRestriction(&INativeGameCenterLocalPlayer::PersonalisedCommunicationRestricted, restricted);
}

} // namespace Ostrel::GameServices
