// DeepLinkingUtilities: what a notification asks for when the player opens the game by it. Pages stand on higher
// floors: see game/boot/deep_linking.cpp.
#pragma once
#include "game/core/scene_singleton.h"
#include <map>

namespace Krell {

namespace DeepLinkingUtilities {
inline constexpr const char* GoToPageNotificationAction = "GoToPage"; // "pageName" names the menu page
using NotificationData = std::map<std::string, std::string>;

// At a cold start the page is the first one to open; while the game runs it opens unless the player is busy.
void HandleReceivedNotifications(bool isColdStart, std::string_view action, const NotificationData& data);
} // namespace DeepLinkingUtilities

// For a button that leads out of the game.
class OpenURL : public Component {
    TYPE(OpenURL)
public:
    void LaunchLink();
    std::string url;
};

// For authors who try notifications out: tells whether their scene is loaded.
class EditorNotificationTest : public SceneSingleton<EditorNotificationTest> {
    TYPE(EditorNotificationTest)
};

} // namespace Krell
