#include "game/runner/team/team.h"
#include "engine/app/random.h"
#include "engine/log/guard.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/time_scaler.h"
#include "game/foundation/waiting.h"
#include "game/profile/progression/counting.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/boss/boss_loader.h"
#include "game/run/lungeing.h"
#include "game/run/pause_system.h"
#include "game/runner/cameras/camera_controller.h"
#include "game/runner/cameras/camera_state_machine.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/character_loader.h"
#include "game/store/vendor.h"
#include "game/store/vip_manager.h"
#include "game/track/run_events.h"
#include "game/track/tracks_manager.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/views/tutorial_view.h"

namespace Velox::Player {

DESCRIBE(Team, SingletonComponent)
{
    MEMBERS(m_cameraDummy, m_freezeFrameMinimumDuration, m_longestChoiceAnimation, m_videoReviveAlwaysAppears)
    MEMBERS(StartTeamSwap, FreezeGame, FinishedTransitionAnim)
    READONLY(swapState, TeamSwapState)
    READONLY(currentCharacterType, CurrentCharacterType)
    PRIVATE_MEMBERS(Event_StartTeamSwap, Event_EndRunning)
}

void Team::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() != this) return;
    RunView::SetCurrent(this);
    PlayerStats::SetRunningCharacter([] {
        auto team = Instance();
        return team ? team->CurrentCharacterType() : CharacterDefines::Type::None;
    });
    QXEventDispatch::RegisterInterest("StartTeamSwap", this);
    QXEventDispatch::RegisterInterest("EndRunning", this);
}

// --- who is in it ----------------------------------------------------------------------------------------------------

int Team::getStartLane(const Character& character) const
{
    return int(std::ranges::find(m_characters, &character, [](auto& data) { return data.m_character.Get(); }) -
               m_characters.begin());
}
int Team::getStartLane(CharacterDefines::Type type) const
{
    return int(std::ranges::find(m_characters, type, &CharacterData::m_type) - m_characters.begin());
}
int Team::GetLoadedTeamSize() const
{
    auto loader = CharacterLoader::Instance();
    return loader ? loader->LoadedTeamSize() : 1;
}
CharacterDefines::Type Team::GetPendingRunner() const
{
    auto loader = CharacterLoader::Instance();
    return loader ? loader->PendingRunner() : CharacterDefines::Type::None;
}

void Team::InitialiseCharacters(std::array<Ref<SceneObject>, 3> objects, std::array<CharacterDefines::Type, 3> types)
{
    for (size_t slot = 0; slot < m_characters.size(); ++slot) {
        m_characters[slot] = {};
        if (!objects[slot]) continue;
        objects[slot]->SetParent(&Owner());
        auto character = objects[slot]->GetBelow<Character>(true);
        if (character) character->m_characterDefineType = types[slot];
        m_characters[slot] = {types[slot], character};
    }
    ShowCurrentRunner();
    auto current = CurrentCharacter();
    if (!current) return;
    current->SetEnableInput(true);
    if (auto cameras = CameraStateMachine::Instance()) cameras->SetState(CameraStates::Following);
    if (!m_cameraDummy) return;
    m_cameraDummy->SetParent(&current->Owner());
    m_cameraDummy->SetLocalPosition({});
}

void Team::ShowCurrentRunner() const { RunnerView::SetCurrent(CurrentCharacter()); }

void Team::ResetCurrentCharacters()
{
    for (auto& data : m_characters) data.m_type = CharacterDefines::Type::None;
}
void Team::retrieveCameraDummy()
{
    if (m_cameraDummy) m_cameraDummy->SetParent(&Owner());
}
void Team::SwapCharacterSlots(int first, int second)
{
    std::swap(m_characters[size_t(first)], m_characters[size_t(second)]);
    ShowCurrentRunner();
}

// The page of the choice covers everything meanwhile.
static void EnableRunCamera(bool enabled)
{
    if (auto camera = CameraController::Instance()) camera->CameraEnabled = enabled;
}

// --- the swap --------------------------------------------------------------------------------------------------------

void Team::StartTeamSwap()
{
    if (m_swapState == SwapState::None && CurrentCharacter()) StartRoutine(SwapTeam());
}

void Team::SwitchCharacter(int lane)
{
    auto team = Instance();
    if (team && team->m_swapState == SwapState::Selecting && team->m_selectedIndex == UnselectedIndex && lane >= 0 &&
        lane < NumSlots && team->GetCharacter(lane))
        team->m_selectedIndex = lane;
}

// For runs that play by themselves.
void Team::ChooseAtRandom()
{
    while (m_selectedIndex == UnselectedIndex) SwitchCharacter(Random::Int(0, NumSlots));
    m_waitingForFreeze = false; // no animation follows
}

Routine Team::SwapTeam()
{
    co_await LetOthersComeRunning();
    co_await LetPlayerChoose();
    co_await LoadNextStage();
    co_await ActivateChosen();
    TellRun("TeamSwapCharacterSelected");
    co_await Seconds(1);
    m_swapState = SwapState::None;
    TellRun("EndTeamSwap");
    // His tutorial begins with an empty meter.
    if (auto lunge = Lungeing::Instance(); lunge && m_tutorialCharacter == CharacterDefines::Type::Brund)
        lunge->DepleteLungeMeter();
}

Routine Team::LetOthersComeRunning()
{
    OverlaySystem::Instance().HidePage(OverlayPageIdentifier::ingameHUD);
    CurrentCharacter()->SetEnableInput(false);
    m_swapState = SwapState::Starting;
    auto runsStraight = [this] { return !CurrentCharacter() || !CurrentCharacter()->IsChangingLanes(); };
    Waiting waiting("the others to come running", Waiting::For::Player); // he may pause meanwhile
    co_await Until(runsStraight);
    CurrentCharacter()->m_animationController.Reset();
    CurrentCharacter()->m_animationController.EnterTunnel(); // again: he looks who comes running
    for (int slot = 0; slot < NumSlots; ++slot)
        if (auto character = GetCharacter(slot)) character->StartTeamSwap(TrackPiece::Lane(slot));
    co_await Seconds(2);
}

Routine Team::LetPlayerChoose()
{
    m_selectedIndex = UnselectedIndex;
    m_waitingForFreeze = true;
    m_swapState = SwapState::Selecting;
    OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::ingame_switch);
    co_await Seconds(0.1);
    HoldEverybody(true);
    for (auto& data : m_characters)
        if (data.m_character) SendBelow(data.m_character->Owner(), "Deactivate");
    EnableRunCamera(false);
    if (TracksManager::Instance()->m_debugAutoRunResetDiffAndAutoSelectChar) ChooseAtRandom();
    auto hasChosen = [this] { return m_selectedIndex != UnselectedIndex; };
    {
        Waiting waiting("the player to choose who goes on", Waiting::For::Player);
        co_await Until(hasChosen);
    }
    double latest = Time::Real() + m_longestChoiceAnimation;
    auto mayFreeze = [this, latest] { return !m_waitingForFreeze || Time::Real() >= latest; };
    Waiting waiting("the animation of the choice");
    co_await Until(mayFreeze);
    if (m_waitingForFreeze) Log::Error("No animation of the choice has told the team to load the next stage");
    m_waitingForFreeze = false;
}

// Time stands still while line-up and zone are loaded.
Routine Team::LoadNextStage()
{
    laneSelection = m_selectedIndex;
    m_isFrozen = true;
    TimeScaler::Instance()->FreezeGame();
    CharacterLoader::Instance()->PerformCharacterLoading();
    HoldEverybody(true); // the new ones, too
    TellRun("ChangeZone");
    Waiting waiting("the next stage to be loaded");
    co_await RealSeconds(m_freezeFrameMinimumDuration);
    auto isLoaded = [] { return !TracksManager::Instance()->IsLoading(); };
    co_await Until(isLoaded);
    TimeScaler::Instance()->UnfreezeGame();
    m_isFrozen = false;
}

Routine Team::ActivateChosen()
{
    m_tutorialCharacter = TutorialCharacter();
    TracksManager::Instance()->GenerateTunnelExit(CurrentCharacter()->LastKnownSegment(), m_tutorialCharacter);
    EnableRunCamera(true);
    m_swapState = SwapState::Ending;
    co_await NextFrame();
    for (int slot = 0; slot < NumSlots; ++slot)
        if (auto character = GetCharacter(slot)) character->SetActive(slot == m_selectedIndex);
    if (m_selectedIndex != CurrentSlot) SwapCharacterSlots(m_selectedIndex, CurrentSlot);
    HoldEverybody(false);
    for (auto& listener : std::vector(m_transitionOnAnimationFinished)) Guard("the end of a swap", listener);
    co_await NextFrame();
}

void Team::HoldEverybody(bool hold)
{
    for (auto& data : m_characters)
        if (data.m_character) data.m_character->m_MainTrackMovementController->TrackerPaused = hold;
}

CharacterDefines::Type Team::TutorialCharacter() const
{
    using enum CharacterDefines::Type;
    auto& tutorial = TutorialView::Current();
    auto chosen = GetCharacterType(m_selectedIndex);
    bool isShown = (chosen == Graff && tutorial.ShowGraffTutorial()) ||
                   (chosen == Ossik && tutorial.ShowOssikTutorial()) ||
                   (chosen == Brund && tutorial.ShowBrundTutorial());
    return isShown ? chosen : None;
}

void Team::AddTransitionListener(Callback<> listener)
{
    m_transitionOnAnimationFinished.push_back(std::move(listener));
}
void Team::RemoveTransitionListener(const Callback<>& listener)
{
    std::erase(m_transitionOnAnimationFinished, listener);
}

void Team::Event_EndRunning(const Value&, const Value&)
{
    if (m_swapState != SwapState::None) OverlaySystem::Instance().HidePage(OverlayPageIdentifier::ingame_switch);
    m_swapState = SwapState::None;
    StopRoutines();
    // Or nothing would ever move again in the next run.
    if (std::exchange(m_isFrozen, false)) TimeScaler::Instance()->UnfreezeGame();
    if (auto current = CurrentCharacter()) current->SetEnableInput(false);
    EnableRunCamera(true);
}

// --- revives ---------------------------------------------------------------------------------------------------------

bool Team::CanReviveWithRV() const
{
    return CurrentCharacter() && Counted(PlayerStat::FreeVideoRevive_Run) < CurrentCharacter()->MaxNumAdRevives() &&
           (m_videoReviveAlwaysAppears || Counted(PlayerStat::PaidRevive_Run) <= 0);
}
bool Team::CanRevive(bool advert) const
{
    if (advert)
        return Vendor::NotNull() && Vendor::Instance()->CanPurchaseWithIncentivisedVideoAd() && CanReviveWithRV();
    return CurrentCharacter() && Counted(PlayerStat::PaidRevive_Run) < CurrentCharacter()->MaxNumRevives();
}
bool Team::CanVipRevive() const
{
    return VipManager::NotNull() &&
           Counted(PlayerStat::FreeVIPRevive_Run) < VipManager::Instance()->CurrentVipFreeRevives();
}

void Team::Revive(bool advert, std::optional<Currency> currency, int cost)
{
    if (advert) {
        BringBack();
        Count(GenericPlayerStat::FreeVideoRevive);
    } else if (CanVipRevive()) {
        Count(GenericPlayerStat::FreeVIPRevive);
        FreeRevive("VIP Mode");
    } else
        CompletePaidRevive(currency.value_or(Currency::GoldRings), cost);
}

void Team::CompletePaidRevive(Currency currency, int cost)
{
    BringBack();
    Count(GenericPlayerStat::PaidRevive);
    if (currency == Currency::GarnetRings) Count(GenericPlayerStat::GRNSpentReviving, cost);
}

void Team::FreeRevive(std::string_view) { BringBack(); }

void Team::BringBack()
{
    if (auto pause = PauseSystem::Instance()) pause->ForceUnpauseCountdown();
    if (auto runner = CurrentCharacter()) runner->m_MainTrackMovementController->ResurrectNoDialog();
    if (auto stats = PlayerStats::Instance()) stats->OnUsedRevive();
}

// --- the run around it -----------------------------------------------------------------------------------------------

bool Team::IsLungeing() const
{
    auto lunge = Lungeing::Instance();
    return lunge && lunge->IsLungeing();
}
bool Team::IsBossLoaded() const
{
    auto boss = BossLoader::Instance();
    return boss && boss->IsBossLoaded();
}

} // namespace Velox::Player
