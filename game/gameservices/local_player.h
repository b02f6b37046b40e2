// GameCenterLocalPlayer: who plays on this device, as the platform knows him, what the platform forbids him, and what
// other players are called.
//
// Make it before the lifecycle action AppInitialise: from then on it listens. Without a native side, as here, only a
// forced stub answers.
#pragma once
#include "game/gameservices/game_service.h"

namespace Ostrel::GameServices {

class INativeGameCenterLocalPlayer;
class IGameCenterLocalPlayerListener;
class IGameCenterLocalPlayerListenerCallbackHandler;
using IGameCenterLocalPlayerReferencesHolder =
    IReferencesHolder<INativeGameCenterLocalPlayer, IGameCenterLocalPlayerListener>;

enum class PhotoSize : int64_t { PhotoSizeSmall = 0, PhotoSizeNormal = 1 };

class Player {
public:
    static constexpr int PlayerToParsePropertiesCount = 2;
    using PhotoCallback = std::function<void(bool success, Asset<Picture> photo)>;

    Player() = default;
    Player(std::string gamePlayerID, std::string displayName, std::string identifier,
           Ref<IGameCenterLocalPlayerReferencesHolder> holder);
    // "id|name". The identifier is the name under which the native side finds the player again.
    static bool TryParseProperties(std::string_view text, std::string_view identifier,
                                   Ref<IGameCenterLocalPlayerReferencesHolder> holder, Player& player);

    std::string GamePlayerID, DisplayName;

    bool MatchIdentifier(std::string_view identifier) const
    {
        return !m_identifier.empty() && m_identifier == identifier;
    }
    Routine LoadPhotoForSize(PhotoSize photoSize, PhotoCallback onLoadPhotoForSizeCompleted) const;
    std::string ToString() const { return "GamePlayerID:" + GamePlayerID + " DisplayName:" + DisplayName; }
    size_t GetHashCode() const { return std::hash<std::string>()(m_identifier); }
    friend bool operator==(const Player& a, const Player& b) { return a.m_identifier == b.m_identifier; }

private:
    std::string m_identifier;
    Ref<IGameCenterLocalPlayerReferencesHolder> m_holder;
};

class INativeGameCenterLocalPlayer {
public:
    virtual ~INativeGameCenterLocalPlayer() = default;
    virtual void Initialise(std::string_view listener, std::string_view separator) = 0;
    virtual void Deinitialise() = 0;
    virtual bool Authenticated() = 0;
    virtual std::string GamePlayerID() = 0;
    virtual bool Underage() = 0;
    virtual bool MultiplayerGamingRestricted() = 0;
    virtual bool PersonalisedCommunicationRestricted() = 0;
    virtual void RegisterAuthenticateHandler() = 0; // the listener hears whether somebody is signed in
    virtual void UnregisterAuthenticateHandler() = 0;
    virtual std::string GetPlayerPropertiesJoin(std::string_view identifier) = 0;
    virtual std::string GetLocalPlayerPropertiesJoin() = 0;
    virtual void LoadPhotoForSize(int32_t hashCode, PhotoSize photoSize, std::string_view identifier) = 0;
    virtual int GetLastPhotoForSizeLoadedPixelHeight() = 0;
    virtual int GetLastPhotoForSizeLoadedPixelWidth() = 0;
};

// Makes the two sides of the service.
namespace GameCenterLocalPlayerUtility {
std::shared_ptr<IGameCenterLocalPlayerListener> CreateGameCenterLocalPlayerListener(bool forceStub);
std::shared_ptr<INativeGameCenterLocalPlayer>
CreateNativeGameCenterLocalPlayer(std::shared_ptr<IGameCenterLocalPlayerListenerCallbackHandler> handler,
                                  bool forceStub);
} // namespace GameCenterLocalPlayerUtility

class GameCenterLocalPlayer : public GameService<IGameCenterLocalPlayerReferencesHolder> {
    TYPE(GameCenterLocalPlayer)
public:
    explicit GameCenterLocalPlayer(bool forceStub);

    Signal<bool> OnAuthenticateHandler;
    Signal<> OnLocalPlayerDidChange;
    Signal<std::string> OnPlayerDidChange; // its identifier

    bool IsGameCenterLocalPlayerValid() const { return AreReferencesValid(); }
    bool GetAuthenticated() const;
    void RegisterAuthenticateHandler();
    void UnregisterAuthenticateHandler();

    bool TryGetLocalPlayer(Player& localPlayer) const;
    bool TryGetPlayer(std::string_view identifier, Player& player);
    // True, the safe answer, is handed out as long as nobody knows better.
    bool TryGetUnderage(bool& underage) const;
    bool TryGetMultiplayerGamingRestricted(bool& multiplayerGamingRestricted) const;
    bool TryGetPersonalisedCommunicationRestricted(bool& personalisedCommunicationRestricted) const;

private:
    void ListenTo(IGameCenterLocalPlayerListener& listener) override;
    void CheckAuthentication(bool authenticated);
    void RefreshLocalPlayerCache();
    void TriggerPlayerDidChangeEvents(const std::string& identifier);
    bool TryGetRestriction(bool (INativeGameCenterLocalPlayer::*ask)(), bool& restricted) const;

    Player m_localPlayer;
    bool m_isLocalPlayerCached = false;
};

} // namespace Ostrel::GameServices
