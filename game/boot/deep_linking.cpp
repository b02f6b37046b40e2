#include "game/platform/deep_linking.h"
#include "engine/device/actions.h"
#include "game/boot/gui_initializer.h"
#include "game/run/game_flow.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(OpenURL, Component) { MEMBERS(url, LaunchLink) }
void OpenURL::LaunchLink() { OpenLink(url); }

void DeepLinkingUtilities::HandleReceivedNotifications(bool isColdStart, std::string_view action,
                                                       const NotificationData& data)
{
    auto name = data.find("pageName");
    auto page = name == data.end() ? std::nullopt : ValueOf<MenuPageIdentifier>(name->second);
    if (action != GoToPageNotificationAction || !page || *page == MenuPageIdentifier::None) return;
    if (!isColdStart) {
        if (CanForceMenuChange::ShouldChangeMenu()) MenuSystem::Instance().MoveToPage(*page, true);
    } else if (!TutorialView::Current().IsFTUEActive())
        GuiInitializer::OverrideDefaultPage(*page);
}

} // namespace Krell
