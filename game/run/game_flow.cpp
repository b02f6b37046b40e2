#include "game/run/game_flow.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/waiting.h"
#include "game/run/pause_system.h"
#include "game/runner/team/character_loader.h"
#include "game/track/tracks_manager.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_systems.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(GameFlow, SingletonComponent)
{
    MEMBERS(m_longestSwipeIn, StartFreeRun, CheckForNoInternet)
    PRIVATE_MEMBERS(Event_EndRunning)
    READONLY(WaitingFor, WaitingFor)
    READONLY(RunInProgress, RunInProgress)
}

bool CanForceMenuChange::ShouldChangeMenu()
{
    return DialogSystem::Instance().Empty() && !TutorialView::Current().GameplayTutorialInProgress() &&
           !FlowView::Current().IsRunInProgress();
}

void GameFlow::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() != this) return;
    FlowView::SetCurrent(this);
    QXEventDispatch::RegisterInterest("EndRunning", this);
}
void GameFlow::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

void GameFlow::OnFrame() { Waiting::TellLongOnes(); }
std::string GameFlow::WaitingFor() const
{
    std::string text;
    for (auto& wait : Waiting::List()) text += (text.empty() ? "" : "\n") + wait;
    return text;
}

void GameFlow::GameStartSelected(RunType type, std::shared_ptr<Event> currentEvent)
{
    if (!m_runIniting && !m_runInProgress) StartRoutine(RequestRun(type, std::move(currentEvent)));
}

Routine GameFlow::RequestRun(RunType type, std::shared_ptr<Event> currentEvent)
{
    m_runIniting = true;
    MenuSystem::Instance().CloseAllPages();
    TracksManager::Instance()->ResetTrack(0, {}, true);
    co_await Seconds(1);
    m_currentRunState = RunState{Guid::New(), type};
    co_await Load(type, currentEvent);
    QXEventDispatch::GenerateEvent("StartRunning");
    m_runIniting = false;
    m_runInProgress = true;
}

Routine GameFlow::Load(RunType, std::shared_ptr<Event> currentEvent)
{
    Waiting waiting("the track");
    auto isReady = [] { return TracksManager::Instance()->IsReadyForRun(); };
    co_await Until(isReady);
    auto characters = CharacterLoader::Instance();
    characters->SetRegularCharacterLineUp();
    characters->SetupDefault();
    characters->PerformCharacterLoading();
    m_hasQuitFromRun = false;
    m_currentEvent = currentEvent;
}

void GameFlow::Event_EndRunning(PlayerStateWriter*, const std::string& reason)
{
    auto pause = PauseSystem::Instance();
    if (pause && pause->IsPaused()) m_hasQuitFromRun = true;
    SendAppsflyerEvent(reason);
    m_currentEvent = nullptr;
    StartRoutine(ShowResults(0.25f));
    m_runInProgress = false;
    m_currentRunState.reset();
}

Routine GameFlow::ShowResults(float delay)
{
    co_await RealSeconds(delay);
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::results, true);
}

void GameFlow::SendAppsflyerEvent(const std::string&) {}
void GameFlow::CheckForNoInternet() {}

} // namespace Krell
