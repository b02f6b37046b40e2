// The banners at the start of a run: what the player is to do, and in which event. They come and leave by clips.
#pragma once
#include "engine/animation/clip.h"
#include "game/ui/gui_group.h"

namespace Krell {

// On the overlay `ingame_mission`. Afterwards comes the next friend's score.
class IngameMission : public Component {
    TYPE(IngameMission)
public:
    struct MissionDetails {
        Ref<SceneObject> m_mission;
        Asset<Clip> m_startAnim, m_leaveAnim;
    };

    void ShowMissions();
    void Close();
    void ActivateFriendScoreOverlay();
    void ActivateGarnetRingsOverlay();

    void OnStart() override;

private:
    Routine Show(MissionDetails banner, MissionDetails follower);
    Routine Hide(MissionDetails banner);
    Routine ShowGarnetRings(float delay);
    Routine FollowWithFriendScore();
    void Event_EndRunning(const Value& writer, const Value& reason);

    MissionDetails m_singleMission, m_leftMission, m_rightMission, m_garnetRings;
    float m_timeBetweenPanels = 1, m_timePanelsOnScreen = 3; // seconds
    bool m_showMissions = false, m_showGRNRemaining = true, m_closing = false;
    std::vector<Ref<SceneObject>> m_activeMissions; // banners that are to be seen
};
RECORD(IngameMission::MissionDetails, m_mission, m_startAnim, m_leaveAnim)

// A page for the mission that was completed last. No page has its name yet.
class MissionComplete : public OverlayPage {
    TYPE(MissionComplete)
public:
    bool ChainA = true; // as of the last Refresh
    void Refresh();
};

// On the overlay `ingame_event`.
class IngameEvent : public Component {
    TYPE(IngameEvent)
public:
    struct EventDetails {
        Ref<SceneObject> m_event;
        Asset<Clip> m_startAnim, m_leaveAnim;
    };

    void ShowEvents();
    void HideEvents();
    std::string EventName() const; // of the event that is being played

private:
    Routine ShowAndHide();
    EventDetails m_singleEvent;
    float m_timePanelsOnScreen = 3; // seconds
};
RECORD(IngameEvent::EventDetails, m_event, m_startAnim, m_leaveAnim)

} // namespace Krell
