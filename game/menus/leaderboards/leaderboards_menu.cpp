/*
 * Runs the page with the friends' list: showing it opens the info overlay if needed, rebuilds the
 * list and requests fresh scores.
 */
#include "game/menus/leaderboards/leaderboards_menu.h"
#include "game/profile/friends/leaderboard_controller.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/vaz/server_dispatch_friends.h"

namespace Krell {

DESCRIBE(LeaderboardsMenu, MenuPage)
{
    MEMBERS(m_leaderboardUIController)
    READONLY(IsAddFriendAvailable, IsAddFriendAvailable)
}

void LeaderboardsMenu::OnCreate()
{
    MenuPage::OnCreate();
    *Instance = this;
}

bool LeaderboardsMenu::IsAddFriendAvailable() const
{
    auto friends = ServerDispatchFriends::Instance();
    // Without the friends service nobody can be added.
    return friends && friends->IsAddFriendAvailable();
}

void LeaderboardsMenu::Show(const Value& parameters)
{
    MenuPage::Show(parameters);
    auto& overlays = OverlaySystem::Instance();
    if (!overlays.IsOpen(OverlayPageIdentifier::info)) overlays.ShowPage(OverlayPageIdentifier::info);
    // The list is built from the scores at hand before new ones are requested, so it need not wait
    // for the answer.
    if (m_leaderboardUIController) m_leaderboardUIController->Rebuild();
    if (auto leaderboards = LeaderboardController::Instance()) leaderboards->RequestFetchFriendsLeaderboard(0);
}

void LeaderboardsMenu::Hide()
{
    MenuPage::Hide();
    // The overlay stays open for the page that follows, except on the way to the results page.
    if (MenuSystem::Instance().NextPageID() == int32_t(MenuPageIdentifier::results))
        OverlaySystem::Instance().HidePage(OverlayPageIdentifier::info);
}

} // namespace Krell
