#include "game/runscreens/hud/ingame_mission.h"
#include "engine/app/random.h"
#include "game/foundation/event_dispatch.h"
#include "game/menus/missions/mission_box.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/progression/mission_manager.h"
#include "game/runscreens/hud/banner_clip.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(IngameMission, Component)
{
    MEMBERS(m_singleMission, m_leftMission, m_rightMission, m_garnetRings, m_timeBetweenPanels, m_timePanelsOnScreen,
            m_showGRNRemaining)
    MEMBERS(ShowMissions, Close, ActivateFriendScoreOverlay, ActivateGarnetRingsOverlay)
    PRIVATE_MEMBERS(Event_EndRunning)
}
DESCRIBE(MissionComplete, OverlayPage) { MEMBERS(ChainA, Refresh) }
DESCRIBE(IngameEvent, Component)
{
    MEMBERS(m_singleEvent, m_timePanelsOnScreen, ShowEvents, HideEvents)
    READONLY(EventName, EventName)
}

float PlayBannerClip(SceneObject& object, const Asset<Clip>& clip)
{
    auto player = object.Get<ClipPlayer>();
    if (!player || !clip) return 0;
    auto name = clip->ShortName();
    if (!player->Find(name)) player->Add(clip);
    player->Rewind(name);
    player->Play(name);
    return clip->length;
}

// --- missions --------------------------------------------------------------------------------------------------------

void IngameMission::OnStart()
{
    QXEventDispatch::RegisterInterest("EndRunning", this, QXEventDispatch::Priority::Lowest);
}

void IngameMission::ShowMissions()
{
    Routines::StopAll(*this);
    m_closing = false;
    m_activeMissions.clear();
    m_showMissions = true;
    auto missions = MissionManager::Instance();
    auto has = [&](const MissionDetails& banner, bool chainA) {
        return banner.m_mission && missions && missions->GetCurrentMission(chainA);
    };
    bool both = has(m_leftMission, true) && has(m_rightMission, false);
    if (!both && !m_singleMission.m_mission) return;
    MissionDetails first = m_singleMission, second;
    if (both) {
        bool leftFirst = Random::Float(0, 1) < 0.5f;
        first = leftFirst ? m_leftMission : m_rightMission;
        second = leftFirst ? m_rightMission : m_leftMission;
    }
    StartRoutine(Show(first, second));
    StartRoutine(Hide(first)); // both leave at the same time
    if (both) StartRoutine(Hide(second));
    if (m_showGRNRemaining && m_garnetRings.m_mission) {
        StartRoutine(ShowGarnetRings(both ? m_timeBetweenPanels / 2 : m_timeBetweenPanels));
        StartRoutine(Hide(m_garnetRings));
    }
    if (m_activeMissions.empty()) StartRoutine(FollowWithFriendScore());
}

void IngameMission::Close()
{
    m_showMissions = false;
    m_closing = true;
    Routines::StopAll(*this);
    m_activeMissions.clear();
    for (auto* banner : {&m_singleMission, &m_leftMission, &m_rightMission, &m_garnetRings})
        if (banner->m_mission) banner->m_mission->SetActive(false);
}
void IngameMission::Event_EndRunning(const Value&, const Value&) { Close(); }

Routine IngameMission::Show(MissionDetails banner, MissionDetails follower)
{
    for (; banner.m_mission && m_showMissions; banner = std::exchange(follower, {})) {
        banner.m_mission->SetActive(true);
        if (banner.m_startAnim) {
            if (auto box = banner.m_mission->Get<Velox::UI::Content::MissionBox>()) box->Refresh(true);
            PlayBannerClip(*banner.m_mission, banner.m_startAnim);
            m_activeMissions.push_back(banner.m_mission);
        }
        if (!follower.m_mission) co_return;
        co_await Seconds(m_timeBetweenPanels);
    }
}

Routine IngameMission::Hide(MissionDetails banner)
{
    co_await Seconds(m_timePanelsOnScreen);
    if (banner.m_mission) {
        float length = PlayBannerClip(*banner.m_mission, banner.m_leaveAnim);
        if (length > 0) co_await Seconds(length);
    }
    if (banner.m_mission) banner.m_mission->SetActive(false);
    std::erase(m_activeMissions, banner.m_mission);
    if (m_activeMissions.empty() && !m_closing) StartRoutine(FollowWithFriendScore());
}

Routine IngameMission::ShowGarnetRings(float delay)
{
    co_await Seconds(delay);
    ActivateGarnetRingsOverlay();
}
void IngameMission::ActivateGarnetRingsOverlay()
{
    if (m_garnetRings.m_mission) StartRoutine(Show(m_garnetRings, {}));
}

Routine IngameMission::FollowWithFriendScore()
{
    co_await Seconds(1);
    ActivateFriendScoreOverlay();
}
void IngameMission::ActivateFriendScoreOverlay()
{
    if (TutorialView::Current().IsPhaseComplete(TutorialView::Phase::FTUE_Run_With_Second_Character))
        OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::ingame_friend_score);
}

void MissionComplete::Refresh()
{
    if (auto missions = MissionManager::Instance()) ChainA = missions->LastCompleteChainA();
}

// --- the event -------------------------------------------------------------------------------------------------------

std::string IngameEvent::EventName() const
{
    auto& event = *EventsController::m_lastActiveEvent;
    return event ? event->Title() : "";
}

void IngameEvent::ShowEvents()
{
    Routines::StopAll(*this);
    if (m_singleEvent.m_event) StartRoutine(ShowAndHide());
}
void IngameEvent::HideEvents()
{
    Routines::StopAll(*this);
    if (m_singleEvent.m_event) m_singleEvent.m_event->SetActive(false);
}

Routine IngameEvent::ShowAndHide()
{
    m_singleEvent.m_event->SetActive(true);
    PlayBannerClip(*m_singleEvent.m_event, m_singleEvent.m_startAnim);
    co_await Seconds(m_timePanelsOnScreen);
    if (!m_singleEvent.m_event) co_return;
    float length = PlayBannerClip(*m_singleEvent.m_event, m_singleEvent.m_leaveAnim);
    if (length > 0) co_await Seconds(length);
    if (m_singleEvent.m_event) m_singleEvent.m_event->SetActive(false);
}

} // namespace Krell
