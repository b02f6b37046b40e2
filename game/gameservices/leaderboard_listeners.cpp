/*
 * Registers the message handlers by name, reads pictures, and passes macOS callbacks to the same
 * handlers through a map from name to method.
 */
#include "game/gameservices/leaderboard_listeners.h"
#include "game/core/output.h"

namespace Ostrel::GameServices {

DESCRIBE(GameCenterLeaderboardListener, Component)
{
    MEMBER_(SetHashCode)
    LEADERBOARD_EVENTS(LISTENER_MEMBER)
}

bool LeaderboardMessages::ReadValue(const std::string& text, Asset<Picture>& image) const
{
    // The text brings only the pixels; the size is that of the native side's last image, so a
    // picture must be read before the next one is loaded.
    if (!m_leaderboards || !m_leaderboards->GetNative()) return false;
    auto& native = *m_leaderboards->GetNative();
    return TryGetImageTexture(text, native.GetLastImageLoadedHeight(), native.GetLastImageLoadedWidth(), image);
}

void GameCenterLeaderboardListenerMacOS::Receive(const std::string& method, const std::string& text)
{
    struct Entry {
        void (LeaderboardMessages::*handler)(std::string);
        bool hasText;
    };
    // Events that carry only the request's number expect an empty text, all others need one:
    // LoadImage with an empty text is logged and raises nothing.
    static const std::map<std::string, Entry> s_callbackMap{{"SetHashCode", {&LeaderboardMessages::SetHashCode, true}},
#define ENTRY(name, ...) {#name, {&LeaderboardMessages::name, !std::is_same_v<void(__VA_ARGS__), void(int32_t)>}},
                                                            LEADERBOARD_EVENTS(ENTRY)
#undef ENTRY
    };
    auto found = s_callbackMap.find(method);
    if (found != s_callbackMap.end() && found->second.hasText == !text.empty())
        (this->*found->second.handler)(text);
    else
        QXOutput::LogError(std::string("[GameCenterLeaderboard] GameCenterLeaderboardCallback - No method with ") +
                           (text.empty() ? "" : "string param and ") + "name '" + method + "'.");
}

} // namespace Ostrel::GameServices
