#include "game/run/game_flow.h"
#include "engine/app/time.h"
#include "engine/base/text.h"
#include "engine/content/resources.h"
#include "engine/log/log.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/platform.h"
#include "game/foundation/waiting.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/progression/counting.h"
#include "game/profile/progression/mission_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/themes/theme_controller.h"
#include "game/run/boss/boss_loader.h"
#include "game/run/combo.h"
#include "game/run/companions/sprite_loader.h"
#include "game/run/game_swipe.h"
#include "game/run/pause_system.h"
#include "game/run/scoring.h"
#include "game/runner/team/character_loader.h"
#include "game/track/tracks_manager.h"
#include "game/ui/general_information_helper.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_registry.h"
#include "game/ui/page_systems.h"
#include "game/vaz/server_dispatch.h"
#include "game/views/adverts_view.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(GameFlow, SingletonComponent)
{
    MEMBERS(m_longestSwipeIn, StartFreeRun)
    PRIVATE_MEMBERS(Event_EndRunning)
    READONLY(WaitingFor, WaitingFor)
    READONLY(RunIniting, RunIniting)
    READONLY(RunInProgress, RunInProgress)
}

bool CanForceMenuChange::ShouldChangeMenu()
{
    return DialogSystem::Instance().Empty() && !TutorialView::Current().IsFTUEActive() &&
           !FlowView::Current().IsRunInProgress();
}

void GameFlow::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() != this) return;
    FlowView::SetCurrent(this);
    QXEventDispatch::RegisterInterest("EndRunning", this);
}

int64_t GameFlow::GetCurrentScore() const { return Scoring::NotNull() ? Scoring::Instance()->GetTotalScore() : 0; }
int GameFlow::GetLongestCombo() const { return Combo::NotNull() ? Combo::Instance()->MaxComboAmountThisRun() : 0; }
int GameFlow::GetHeldRings() const { return Scoring::NotNull() ? Scoring::Instance()->CurrentHeldRings() : 0; }
VJVazTypes::PlayerSnapshot GameFlow::GetStartingTeam() const
{
    return Scoring::NotNull() ? Scoring::Instance()->GetStartingTeamSnapshot().toServerSnapshot()
                              : VJVazTypes::PlayerSnapshot();
}

void GameFlow::OnFrame() { Waiting::TellLongOnes(); }
std::string GameFlow::WaitingFor() const
{
    auto waits = Waiting::List();
    auto dialog = m_runInProgress ? DialogSystem::Instance().CurrentPage() : nullptr;
    if (dialog) waits.push_back("the player to answer \"" + std::string(dialog->Identifier()) + "\"");
    return Join(waits, "\n");
}

// --- from the wish to play to the first step -------------------------------------------------------------------------

void GameFlow::GameStartSelected(RunType type, std::shared_ptr<Event> currentEvent)
{
    if (m_runIniting || m_runInProgress) return;
    Routines::Stop(m_results); // of the last run: nobody waits for them any more
    StartRoutine(RequestRun(type, std::move(currentEvent)));
}
void GameFlow::StartFreeRun()
{
    CharacterLoader::Instance()->SetRegularCharacterLineUp();
    GameStartSelected(RunType::FreeRun);
}

// Its buttons and the back key lead to other pages.
static void LetTopBarBePressed(bool allowed)
{
    if (auto bar = GuiPageRegistry::GetGuiPageIfLoaded(int32_t(OverlayPageIdentifier::info)))
        bar->SetInteractable(allowed);
}

// What is asked for while a page still opens or closes may never come.
static Routine UntilMenuIsAtRest()
{
    auto isAtRest = [] { return !MenuSystem::Instance().IsTransitioning(); };
    co_await Until(isAtRest);
}

static Routine BackToLanding()
{
    co_await UntilMenuIsAtRest();
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing);
}

// Lives as long as the run is being prepared. When that fails, the player finds himself on the landing page again.
class GameFlow::Request {
public:
    explicit Request(GameFlow& flow) : m_flow(&flow) { flow.m_runIniting = true; }
    ~Request()
    {
        if (!m_flow || !m_flow->IsActiveAndEnabled() || !std::exchange(m_flow->m_runIniting, false)) return;
        if (auto events = EventsController::Instance()) events->CancelEventRun();
        if (auto boss = BossLoader::Instance()) boss->UnLoadBoss(); // else he comes along into the next run
        OverlaySystem::Instance().HidePage(OverlayPageIdentifier::game_swipe);
        LetTopBarBePressed(true);
        Routines::Start(*m_flow, BackToLanding());
    }
    Request(const Request&) = delete;

private:
    Ref<GameFlow> m_flow;
};

Routine GameFlow::RequestRun(RunType type, std::shared_ptr<Event> currentEvent)
{
    Request request(*this);
    co_await CoverMenu();
    MenuSystem::Instance().CloseAllPages();
    OverlaySystem::Instance().LoadInGameOverlays(currentEvent.get());

    m_zones = TrackResourcesManager::NormalZones();
    m_useStandardTemplates = true;
    TrackResourcesManager::SpecialZones().clear();
    if (currentEvent) co_await PrepareEvent(currentEvent);
    if (auto companions = SpriteInventory::Instance()) companions->ChooseForRun(); // some change what the track brings
    TracksManager::Instance()->ResetTrack(0, m_zones, m_useStandardTemplates);
    if (*BossLoader::s_isForced) co_await LoadBoss(false);
    co_await Seconds(GameSwipe::IsForNewcomer() ? 3 : 1); // he reads a tip

    m_currentRunState = RunState{Guid::New(), type};
    GameAnalyticsCollector::RunStartEvent(m_currentRunState->RaceId, type);
    co_await Load(type, currentEvent);
    QXEventDispatch::GenerateEventForAll("StartRunning", {}); // one who fails must not hold up the others
    m_runIniting = false;
    m_runInProgress = true;
    OverlaySystem::Instance().HidePage(OverlayPageIdentifier::game_swipe);
}

// A page or a dialog that was on its way when the menu was closed would lie over the run.
Routine GameFlow::CloseWhatStillOpened()
{
    PageStackSystem* stacks[] = {&MenuSystem::Instance(), &DialogSystem::Instance()};
    auto areEmpty = [&] { return std::ranges::all_of(stacks, [](auto* stack) { return stack->Empty(); }); };
    for (double end = Time::Real() + 3; !areEmpty() && Time::Real() < end;) {
        for (auto* stack : stacks)
            if (!stack->IsTransitioning()) stack->CloseAllPages();
        co_await NextFrame();
    }
}

Routine GameFlow::CoverMenu()
{
    Waiting waiting("the swipe-in to cover the menu");
    if (auto page = MenuSystem::Instance().CurrentPage()) page->SetInteractable(false); // no second wish
    LetTopBarBePressed(false);
    m_waitingForSwipeIn = true;
    OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::game_swipe);
    for (float waited = 0; m_waitingForSwipeIn && waited < m_longestSwipeIn; waited += Time::UnscaledDelta())
        co_await NextFrame(); // in the background nothing moves
    if (std::exchange(m_waitingForSwipeIn, false))
        Log::Error("The swipe-in never told that it covers the menu: the run is loaded without.");
}

// What an event names comes from the server: all that isn't there is passed over.
Routine GameFlow::PrepareEvent(std::shared_ptr<Event> currentEvent)
{
    auto& definition = currentEvent->m_definition;
    TrackResourcesManager::Instance()->ClearOverrideSpeedDescriptor();
    auto names = ReplaceAll(definition.SpecialZones(), " ", "");
    if (!names.empty()) {
        auto zones = Split(names, ",", Empty::Drop);
        TrackResourcesManager::SpecialZones().assign(zones.begin(), zones.end());
        m_zones = TrackResourcesManager::SpecialZones();
    }
    auto characters = CharacterLoader::Instance();
    if (definition.HasSpecialLineUp())
        characters->SetSpecialCharacterLineUp(definition.m_specialLineUp);
    else
        characters->SetRegularCharacterLineUp();
    auto generator = TracksManager::Instance()->GetTrackGenerator(Track::Type::Main);
    m_useStandardTemplates =
        !TrackGeneratorTemplates::TryLoadTrackTemplatesIntoGenerator(definition.Track(), *generator);
    if (!definition.SpecialBoss().empty()) co_await LoadBoss(true);
}

Routine GameFlow::LoadBoss(bool withTemplates)
{
    Waiting waiting("the boss");
    auto boss = BossLoader::Instance();
    if (!boss) co_return;
    co_await boss->LoadBoss(false);
    auto generator = TracksManager::Instance()->GetTrackGenerator(Track::Type::Main);
    if (withTemplates)
        m_useStandardTemplates =
            !TrackGeneratorTemplates::TryLoadTrackTemplatesIntoGenerator(TemplateGroups::Group::Boss, *generator);
    if (auto speed = BossLoader::Instance()->GetSpeedDescriptor())
        TrackResourcesManager::Instance()->OverrideSpeedDescriptor(speed);
}

Routine GameFlow::Load(RunType type, std::shared_ptr<Event> currentEvent)
{
    {
        Waiting waiting("the zone to be loaded");
        co_await Until(&TrackResourcesManager::IsLoaded);
    }
    {
        Waiting waiting("the track to be built");
        auto isReady = [] { return TracksManager::Instance()->IsReadyForRun(); };
        co_await Until(isReady);
    }
    CharacterLoader::Instance()->SetupDefault();
    CharacterLoader::Instance()->PerformCharacterLoading();
    {
        Waiting waiting("the companions");
        if (auto companions = SpriteLoader::Instance()) co_await companions->PerformSpriteLoading();
    }
    Resources::ReleaseUnused();
    co_await CloseWhatStillOpened(); // now: missions must not measure the last run meanwhile
    m_hasQuitFromRun = false;
    m_currentEvent = nullptr;
    auto missions = MissionManager::Instance();
    switch (type) {
    case RunType::FreeRun:
    case RunType::Mission:
        if (missions) missions->StartMissions();
        break;
    case RunType::Event:
        m_currentEvent = currentEvent;
        if (missions) missions->ProcessEndRun(MissionManager::BothChains); // a reminder has led away from the results
        break;
    default: Log::Error("Invalid run type: " + std::to_string(int(type)));
    }
}

// --- from the end to the results -------------------------------------------------------------------------------------

void GameFlow::Event_EndRunning(PlayerStateWriter* writer, const std::string& reason)
{
    auto pause = PauseSystem::Instance();
    if (pause && pause->IsPaused() && !pause->IsUnpausing()) m_hasQuitFromRun = true;
    if (auto missions = MissionManager::Instance(); missions && writer) missions->EndMissions(*writer);
    if (auto boss = BossLoader::Instance()) boss->UnLoadBoss();
    SendAppsflyerEvent(reason);
    m_currentEvent = nullptr;
    m_results = StartRoutine(ShowResults(0.25f));
    m_runInProgress = false;
    m_currentRunState.reset();
}

static Routine UntilDialogsAreClosed()
{
    Waiting waiting("the player to answer", Waiting::For::Player);
    auto areClosed = [] { return DialogSystem::Instance().Empty(); };
    co_await Until(areClosed);
}

// A notification may have led the player to another page since the run ended: then they follow after it.
static void OpenResults()
{
    auto& menus = MenuSystem::Instance();
    auto pause = int32_t(MenuPageIdentifier::pause);
    if (menus.NextPageID() != 0 || (!menus.Empty() && menus.CurrentPageID() != pause))
        menus.AddPageBeforeCurrent(int32_t(MenuPageIdentifier::results), {}, nullptr);
    else
        menus.MoveToPage(MenuPageIdentifier::results, true);
}

Routine GameFlow::ShowResults(float delay)
{
    if (delay >= 0) co_await RealSeconds(delay);
    auto dialog = DialogSystem::Instance().CurrentPage();
    if (dialog && dialog->Identifier() == "revive") DialogSystem::Instance().CloseCurrentPage();
    co_await UntilDialogsAreClosed();
    m_noInternetDetected = false;
    if (*EventsController::m_eventRunEnded) CheckForNoInternet();
    while (m_noInternetDetected) {
        co_await NextFrame();
        co_await UntilDialogsAreClosed();
    }
    auto stats = PlayerStats::Instance();
    if (stats && stats->GetStat(PlayerStat::FreeVideoRevive_Run) == 0) { // else he has seen one already
        AdvertsView::Current().RequestAd();
        co_await NextFrame();
    }
    {
        Waiting waiting("a new theme");
        co_await ThemeController::Instance().TryApplyThemes();
    }
    co_await UntilMenuIsAtRest();
    OpenResults();
    if (auto companions = SpriteLoader::Instance()) co_await companions->PerformSpriteUnloading();
}

void GameFlow::CheckForNoInternet()
{
    if (Platform::IsVuzuzeVadirivi() || ServerDispatch::IsServerContactable()) return;
    m_noInternetDetected = true;
    StartRoutine(AskToReconnect());
}

Routine GameFlow::AskToReconnect()
{
    co_await RealSeconds(0.5);
    co_await UntilDialogsAreClosed();
    AskToTryAgain();
    m_noInternetDetected = false;
}
void GameFlow::AskToTryAgain()
{
    using Text = LanguageStringIdentifier;
    DialogGeneralInformationHelper::DisplayProperties properties;
    properties.m_titleID = Text::NO_INTERNET_TITLE;
    properties.m_informationLabelID = Text::NO_INTERNET_END_RUN;
    properties.m_positiveButtonLabelID = Text::LABEL_FTUE_TRY_AGAIN;
    properties.m_negativeButtonLabelID = Text::ACTION_SKIP;
    properties.m_confirmationCallback = [flow = Ref(this)] {
        if (flow) flow->CheckForNoInternet();
    };
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(properties, false);
}

} // namespace Krell
