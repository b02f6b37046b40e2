// EventInfo: the page "Events_Info": one timed event with its goals and prizes or its table, and the way into a run.
//
//     EventInfo::Open(event); // from a page
//     StartEvent → tickets missing: the dialog "tickets" → entered before: the run → else the dialog "event_enter"
#pragma once
#include "engine/objects/template.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/menus/events/event_banner.h"
#include "game/menus/events/event_top_bar.h"
#include "game/menus/leaderboards/leaderboard_ui_controller.h"
#include "game/menus/themes/event_screen_themes.h"
#include "game/ui/gui_group.h"
#include "game/ui/property_reference.h"

namespace Krell {

class EventPrizebox;

class EventInfo : public MenuPage {
    TYPE(EventInfo)
public:
    using EventPtr = std::shared_ptr<Event>;
    static inline Session<Ref<EventInfo>> Instance; // none while the page isn't loaded

    static void Open(EventPtr event); // none: the page shows the event whose run ended last
    static void SetEvent(EventPtr event);
    static EventPtr ShownEvent(); // the one that was set, or else that of the last run

    static void WarnAboutNoInternetConfirm(); // the way out when the server has gone
    // How far down the player's row stands in a table that leaves a gap above the places of each prize.
    static float CalcPlayersRankPosition(const Event& event, float entryHeight, float awardGap);

    void Setup();                                // when the page shows
    void StartEvent();                           // the run button
    void ShowTable(bool isTable);                // in place of the prizes, for an event that has both
    int GetRefresh() const { return m_refresh; } // how often it has looked again since Setup

    void OnCreate() override;
    void OnFrame() override;
    void Show(const Value& parameters = {}) override;
    void Hide() override;

private:
    void ShowHead(const Event& event);
    void ShowContent(const EventPtr& event);
    bool ShowTutorial(const Event& event);
    void ShowRewards(const EventPtr& event);
    void ShowSegments(const EventPtr& event);
    void ShowPlaces(Event& event);
    void Event_EventDataUpdated(const VJVazTypes::EventDataResponse* response);
    void ApplyTheme(const Event& event);
    void UpdateRunButton(const Event* event);

    Ref<EventInfoThemeUpdater> m_themeUpdater;
    Ref<Text> m_label, m_timeLeft, m_topTutorialText, m_bottomTutorialText;
    Ref<Image> m_picture, m_leagueRankIcon;
    Ref<SceneObject> m_progressScrollPanel; // the scroll view's content, with the three panels
    Ref<SceneObject> m_progress, m_daily, m_global;
    Ref<SceneObject> m_leaderboardPanel; // with a LeaderboardUIController
    Ref<SceneObject> m_run, m_tutorialContent;
    Ref<EventBanner> m_lock; // only its ribbons: why there is no run button
    PropertyReference m_runCost, m_leagueRank, m_leagueRankText, m_toggleLeaderboardButton, m_topContentRankingText;
    CallbackList m_OnOutOfTickets; // the last ones are spent

    Asset<Template> m_eventRewardTemplate, m_segmentTemplate; // the second one: a row of the world's ranking
    Ref<SceneObject> m_eventRewardParent, m_segmentPanel, m_segmentParent;
    std::vector<Ref<EventPrizebox>> m_eventRewardList;
    std::vector<Ref<SceneObject>> m_segmentRows;
    Asset<Template> m_placesTemplate; // what some places of the table bring, with a RankingPrizeBoxEntry
    Ref<SceneObject> m_placesPanel;
    std::vector<Ref<SceneObject>> m_placesBoxes;
    EventPtr m_lastEventProcessed; // whose boxes they are

    float m_refreshTime = 0;
    int m_refresh = 0;
    bool m_showsTable = false;
    int m_tableSize = 0; // when it was last set up
    EventTopBar m_topBar;
};

} // namespace Krell
