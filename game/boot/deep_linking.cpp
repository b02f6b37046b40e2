#include "game/platform/deep_linking.h"
#include "engine/device/actions.h"
#include "game/boot/gui_initializer.h"
#include "game/run/game_flow.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/util/coroutine_utils.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(EditorNotificationTest, SingletonComponent) {}
DESCRIBE(OpenURL, Component) { MEMBERS(url, LaunchLink) }
void OpenURL::LaunchLink() { OpenLink(url); }

// The first page may be open already: at each start the player's consent has to be looked at first. His link waits for
// that page and what it has to say, and is dropped when he goes elsewhere himself.
static Routine LeaveFirstPageFor(MenuPageIdentifier page)
{
    auto& menus = MenuSystem::Instance();
    int32_t first = menus.CurrentPageID();
    while (menus.IsTransitioning() || !DialogSystem::Instance().Empty()) co_await NextFrame();
    if (menus.CurrentPageID() == first && CanForceMenuChange::ShouldChangeMenu()) menus.MoveToPage(page, true);
}

void DeepLinkingUtilities::HandleReceivedNotifications(bool isColdStart, std::string_view action,
                                                       const NotificationData& data)
{
    auto name = data.find("pageName");
    auto page = ValueOf<MenuPageIdentifier>(name == data.end() ? "" : name->second).value_or(MenuPageIdentifier::None);
    if (action != GoToPageNotificationAction || page == MenuPageIdentifier::None) return;
    bool isBusy = isColdStart ? TutorialView::Current().IsFTUEActive() : !CanForceMenuChange::ShouldChangeMenu();
    if (isBusy) return;
    if (!isColdStart)
        MenuSystem::Instance().MoveToPage(page, true);
    else if (GuiInitializer::IsOpen())
        CoroutineUtils::RunCoroutine(LeaveFirstPageFor(page));
    else
        GuiInitializer::OverrideDefaultPage(page);
}

} // namespace Krell
