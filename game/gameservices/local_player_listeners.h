// How the native side of the local player answers: by messages to an object of the scene, by a function that macOS
// calls, or, for the stub, directly.
#pragma once
#include "game/gameservices/local_player.h"

namespace Ostrel::GameServices {

// The first number is that of the request.
#define LOCAL_PLAYER_EVENTS(E)                                                                                         \
    E(LoadPhotoForSize, int32_t, Asset<Picture>)                                                                       \
    E(LoadPhotoForSizeCompleted, int32_t, bool)                                                                        \
    E(AuthenticateHandler, bool)                                                                                       \
    E(PlayerDidChange, std::string)

class IGameCenterLocalPlayerListener : public IGameServiceListener {
public:
    virtual Connection AddAuthenticateHandler(std::function<void(bool)> handler)
    {
        return OnAuthenticateHandler.Add(std::move(handler));
    }
    LOCAL_PLAYER_EVENTS(LISTENER_EVENT)
};

class IGameCenterLocalPlayerListenerCallbackHandler {
public:
    virtual ~IGameCenterLocalPlayerListenerCallbackHandler() = default;
    LOCAL_PLAYER_EVENTS(LISTENER_TRIGGER)
};

class GameCenterLocalPlayerListenerStub : public IGameCenterLocalPlayerListener,
                                          public IGameCenterLocalPlayerListenerCallbackHandler {
public:
    Connection
    AddAuthenticateHandler(std::function<void(bool)> handler) override; // all hear at once that he is signed in
    LOCAL_PLAYER_EVENTS(LISTENER_FIRE)
};

class LocalPlayerMessages : public MessageListener<IGameCenterLocalPlayerListener, LocalPlayerMessages> {
public:
    void SetGameCenterLocalPlayerReferencesHolder(Ref<IGameCenterLocalPlayerReferencesHolder> holder)
    {
        if (!m_holder) m_holder = holder;
    }
    void Clear() override { m_holder = nullptr; }
    bool ReadValue(const std::string& text, Asset<Picture>& photo) const;
    LOCAL_PLAYER_EVENTS(LISTENER_HANDLER)

private:
    Ref<IGameCenterLocalPlayerReferencesHolder> m_holder;
};

class GameCenterLocalPlayerListener : public Component, public LocalPlayerMessages {
    TYPE(GameCenterLocalPlayerListener)
public:
    std::string Name() const override { return Owner().Name(); }
};

class GameCenterLocalPlayerListenerMacOS : public MacOSListener<LocalPlayerMessages> {
    void Receive(const std::string& method, const std::string& text) override;
};

} // namespace Ostrel::GameServices
