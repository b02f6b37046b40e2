/*
 * Brings answers about the local player from the native side to the game's events. A message is a
 * method name with a text: the macOS listener looks the name up in a table and calls the handler
 * of that name. The stub needs no messages and fires its event directly.
 */
#include "game/gameservices/local_player_listeners.h"
#include "game/core/output.h"

namespace Ostrel::GameServices {

DESCRIBE(GameCenterLocalPlayerListener, Component){MEMBER_(SetHashCode) LOCAL_PLAYER_EVENTS(LISTENER_MEMBER)}

Connection GameCenterLocalPlayerListenerStub::AddAuthenticateHandler(std::function<void(bool)> handler)
{
    auto connection = OnAuthenticateHandler.Add(std::move(handler));
    // Fires after the handler was added, else the new one would miss it.
    OnAuthenticateHandler.Fire(true);
    return connection;
}

bool LocalPlayerMessages::ReadValue(const std::string& text, Asset<Picture>& photo) const
{
    // Without a native object there is no size to decode the picture with, so photo stays
    // untouched.
    if (!m_holder || !m_holder->GetNative()) return false;
    auto& native = *m_holder->GetNative();
    return TryGetImageTexture(text, native.GetLastPhotoForSizeLoadedPixelHeight(),
                              native.GetLastPhotoForSizeLoadedPixelWidth(), photo);
}

void GameCenterLocalPlayerListenerMacOS::Receive(const std::string& method, const std::string& text)
{
    using Handler = void (LocalPlayerMessages::*)(std::string);
    static const std::map<std::string, Handler> s_callbackMap{{"SetHashCode", &LocalPlayerMessages::SetHashCode},
#define ENTRY(name, ...) {#name, &LocalPlayerMessages::name},
                                                              LOCAL_PLAYER_EVENTS(ENTRY)
#undef ENTRY
    };
    // The match is exact; an unknown name is logged and its text dropped.
    auto found = s_callbackMap.find(method);
    if (found == s_callbackMap.end())
        QXOutput::LogError("[GameCenterLocalPlayer] GameCenterLocalPlayerCallback - No method with name '" + method +
                           "'.");
    else
        (this->*found->second)(text);
}

} // namespace Ostrel::GameServices
