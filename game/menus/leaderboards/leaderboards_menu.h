// LeaderboardsMenu: the page with the friends' list.
#pragma once
#include "game/menus/leaderboards/leaderboard_ui_controller.h"
#include "game/ui/gui_group.h"

namespace Krell {

class LeaderboardsMenu : public MenuPage {
    TYPE(LeaderboardsMenu)
public:
    static inline Session<Ref<LeaderboardsMenu>> Instance; // none while the page isn't loaded

    bool IsAddFriendAvailable() const;

    void Show(const Value& parameters = {}) override;
    void Hide() override;
    void OnCreate() override;

private:
    Ref<LeaderboardUIController> m_leaderboardUIController;
};

} // namespace Krell
