// EventBanner: a timed event on the page of events: what it is about, how the player stands, what there is to win, and
// whether he can run. It looks again each frame. Parts may be missing.
#pragma once
#include "engine/maths/curve.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/menus/themes/event_screen_themes.h"
#include "game/profile/events/event.h"
#include "game/ui/property_reference.h"

namespace Krell {

class EventBanner : public Component {
    TYPE(EventBanner)
public:
    enum class EventBannerState {
        None,
        NotEligible, // another runner or a higher level is asked for
        Active,
        Finished,
        NotStarted,
        FinishingSoon, // within the hour, or over and not counted yet
        CalculatingRewards
    };
    using enum EventBannerState;
    struct StateToThemeMapping {
        std::string m_name = "default";
        EventBannerState m_eventState{};
        std::string m_themeState = "active"; // of the EventThemeController
    };

    void Setup(std::shared_ptr<Event> event); // without one the banner hides
    void Refresh();
    void UpdateContent(const std::shared_ptr<Event>& event, EventBannerState state);
    void ShowEventInfo();
    const std::shared_ptr<Event>& GetEvent() const { return m_myEvent; }
    static EventBannerState StateOf(const Event* event);

    void OnEnable() override { m_previousState = EventBannerState::None; }
    void OnFrame() override;

private:
    void ShowParts(EventBannerState state);
    void ShowWhatIsMissing(const Event& event);
    void ApplyTheme(const Event* event, EventBannerState state);
    void RefreshTitle();
    void RefreshRanking();
    void RefreshProgress();
    void RefreshPrize();
    void Flash();

    Ref<Image> m_eventSpecialImage, m_prizeImage, m_insertImage, m_fill, m_dailyIcon, m_globalIcon, m_progressIcon,
        m_rankingIcon;
    Ref<Gradient> m_bannerBackgroundImage, m_bannerImage, m_rankingPanel;
    Ref<Text> m_boxTagText, m_titleText, m_eventLabelText, m_timeLeftLabelText, m_timeStartLabelText, m_rankText,
        m_totalText, m_prizeTextLabel;
    Ref<SceneObject> m_boxTag, m_timeLeftLabel, m_timeStartLabel, m_progress, m_progressLabel, m_rankingProgressLabel,
        m_ranking, m_runButton, m_infoButton, m_calculatingRibbon, m_comingSoonRibbon, m_finishedRibbon,
        m_lockedUntilLevelRibbon, m_EventIconParant, m_prizeInfoParant;
    PropertyReference m_prizeText;
    Ref<SceneObject> m_runnerNeededRibbon; // in place of the level's when only the runner is missing
    Ref<Image> m_runnerNeeded;
    Curve m_finishingSoonCurve;                   // the time's visibility over a second
    std::vector<StateToThemeMapping> m_eventStateToThemeMapping;

    std::shared_ptr<Event> m_myEvent;
    float m_flashTime = 0;
    EventBannerState m_previousState = EventBannerState::None;
};
ENUM(EventBanner::EventBannerState, None, NotEligible, Active, Finished, NotStarted, FinishingSoon, CalculatingRewards)
RECORD(EventBanner::StateToThemeMapping, m_name, m_eventState, m_themeState)

// The level that an event asks for, on a text below its banner.
class EventLevelLockedInfo : public Component {
    TYPE(EventLevelLockedInfo)
public:
    void UpdateRequiredLevel(int level);
};

} // namespace Krell
