// Where experience is shown outside the ladder: the display in the bar above the menus, the page after a higher
// multiplier, and the team's page.
#pragma once
#include "engine/ui/text.h"
#include "game/menus/ladder/progress_ladder.h"
#include "game/ui/gui_group.h"
#include "game/ui/property_reference.h"

namespace Krell {

class XPProgressManager;

// The level and its bar. On the ladder's page it opens up and also tells the numbers.
class XPProgress : public Component {
    TYPE(XPProgress)
public:
    bool ShowNormalLevelButton() const; // no level waits for the ladder
    void OnCreate() override;
    void OnEnable() override { Refresh(); }
    void OnFrame() override { Refresh(); }
    void OnDisable() override;

private:
    void Refresh();
    void NoticeExperience(const XPProgressManager& progress, bool onLadder);
    void ShowNumbers();
    static bool IsLadderShown();
    PropertyReference m_currentLevelText, m_experienceProgressBar;
    CallbackList m_onExpand, m_onCollapse;
    CallbackList m_onExperience; // more has come, and the bar sets out; not on the ladder, which fills it by itself
    Ref<Text> XPProgressText;
    bool m_isShowing = false, m_isFilling = false;
    std::optional<int> m_knownXP;
};

// The multiplier before and after a new level. It is told the experience with which that was reached.
class MultiplierUp : public MenuPage {
    TYPE(MultiplierUp)
public:
    void OnShow(const Value& xp);

private:
    Ref<Text> m_multiplierLabel, m_previousMultiplierLabel;
};

// Three runners whose levels rise; when all have told that they are done, the missions' prizes follow.
class TeamXpPage : public MenuPage {
    TYPE(TeamXpPage)
public:
    void ExperienceLevelReached(int slot);
    void SkipDelay();
    void Show(const Value& parameters = {}) override;

private:
    Routine GoOn();
    float m_closePageDelay = 1;
    int m_iReadyToClose = 0; // a bit for each slot, and one for being on the way out
};

} // namespace Krell
