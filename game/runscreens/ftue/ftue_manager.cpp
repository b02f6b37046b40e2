/*
 * Leads a new player through tutorial phases, kept as bits in an active and a completed mask of
 * the profile, and reports his steps to analytics. Completing a phase clears its active bit, sets
 * its completed bit and starts whatever the sequence table ties to it. During a run completions
 * are only collected in m_pendingCompletedPhases; the end of the run stores them through the
 * writer it is given. Telemetry steps that count once go a similar way: their IDs wait in a list,
 * saved with the property store, until PostTelemetryEvents hands them to the profile.
 */
#include "game/runscreens/ftue/ftue_manager.h"
#include "engine/base/text.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/time_scaler.h"
#include "game/menus/ladder/xp_progress_manager.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/platform/analytics/tracking_event.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/profile/progression/mission_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/game_flow.h"
#include "game/runner/team/character_loader.h"
#include "game/vaz/server_dispatch.h"

namespace Krell {

DESCRIBE(FTUEManager, SingletonComponent)
{
    MEMBERS(m_phaseSequences, m_intialActiveFTUEPhases, m_phasesThatRequireServer, m_lungeMultiplier,
            m_firstRunDeathTelemetry, m_purchase3rdCharacterTelemetry, m_intialGarnetRingBalance,
            m_initialGoldRingBalance, TutorialCompletedThisRun, ReplayTutorial, SkipFTUETutorials, ResetFTUETutorials)
    PRIVATE_MEMBERS(Event_PlayerStateCreated, Event_PlayerStateLoadComplete, Event_PlayerStateMigrated,
                    Event_StartRunning, Event_EndRunning, Event_TeamSwapCharacterSelected, Event_OnUnlockCharacter,
                    Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad)
    READONLY(ActivePhases, ActivePhases)
}
DESCRIBE(FTUEHelper, Component) { MEMBERS(StartGame, ResetFTUETutorials, SkipFTUE) }
DESCRIBE(FTUEDebugButtonManager, Component) { MEMBERS(m_phaseToReset, Click) }

void FTUEManager::OnCreate()
{
    // The base class goes first, since the next line asks who the singleton is. A duplicate must
    // not replace the current tutorial view.
    SceneSingleton::OnCreate();
    if (Instance() == this) TutorialView::SetCurrent(this);
}
void FTUEManager::OnStart()
{
    // Each name has its handler above, with Event_ in front. An event added here needs one there
    // too.
    for (auto* event :
         {"EndRunning", "PlayerStateCreated", "PlayerStateLoadComplete", "OnUnlockCharacter", "StartRunning",
          "PlayerStateMigrated", "TeamSwapCharacterSelected", "OnPropertyStoreSave", "OnPropertyStoreLoad"})
        QXEventDispatch::RegisterInterest(event, this);
}

// Without a profile no phase counts as active, so callers needn't check for one.
static int StoredActive()
{
    auto profile = PlayerState::Instance();
    return profile ? (*profile)->ActiveFTUEPhases : 0;
}
static int StoredCompleted()
{
    auto profile = PlayerState::Instance();
    return profile ? (*profile)->CompletedFTUEPhases : 0;
}

// --- questions -------------------------------------------------------------------------------------------------------

int FTUEManager::ActivePhases() const
{
    // Works on a copy of the stored mask. Online the phases finished in this run are left out,
    // offline those that need the server: stored 6 with 4 needing the server gives 2 offline.
    return StoredActive() & ~(ServerDispatch::IsOnline() ? m_pendingCompletedPhases : int(m_phasesThatRequireServer));
}
bool FTUEManager::IsPhaseComplete(Phase phase) const
{
    // A phase finished during the run counts at once, before it is stored.
    return HasAll(StoredCompleted(), phase) || HasAll(m_pendingCompletedPhases, phase);
}
bool FTUEManager::IsAnyPhaseComplete(Phase phases) const
{
    // One shared bit is enough here, while IsPhaseComplete wants all bits of its argument.
    return (StoredCompleted() | m_pendingCompletedPhases) & int(phases);
}
bool FTUEManager::LevelUpShownSinceLastRun() const { return *XPProgressManager::LevelUpShownSinceLastRun; }
bool FTUEManager::GameplayTutorialInProgress() const
{
    // A replay counts even when the phase was completed long ago. Otherwise the tutorial is over
    // as soon as its phase is pending, still within the run.
    return m_replayingTutorial ||
           (IsPhaseActive(Phase::Tutorial_Gameplay) && !IsPhaseComplete(Phase::Tutorial_Gameplay));
}

// --- phases ----------------------------------------------------------------------------------------------------------

void FTUEManager::Announce(bool hasStarted) const
{
    QXEventDispatch::GenerateEvent(OnPhaseComplete);
    if (hasStarted) QXEventDispatch::GenerateEvent(OnPhaseStart);
}

// Empty outside a run; the analytics events are sent all the same.
static std::string CurrentRaceId()
{
    auto flow = GameFlow::Instance();
    auto* run = flow ? flow->CurrentRunState() : nullptr;
    return run ? run->RaceId.ToText() : "";
}

// With force a phase can be completed that isn't active. Analytics hear of it at once, even when
// the profile has to wait for the end of the run.
void FTUEManager::CompletePhase(Phase phase, bool force)
{
    if (!force && !IsPhaseActive(phase)) return;
    if (auto flow = GameFlow::Instance(); flow && flow->RunInProgress())
        m_pendingCompletedPhases |= int(phase);
    else
        WithPlayerStateWriter("Completing FTUE stage",
                              [&](PlayerStateWriter& writer) { CompletePhaseImmediately(phase, writer); });
    GameAnalyticsCollector::FTUEEventFromPhase(phase, CurrentRaceId());
    TrackingEvent::Send("af_tutorial_completion", {{"af_content_id", ToLower(EnumOf<Phase>().ToText(int64_t(phase)))}});
}

// Needs an open writer and changes the profile straight away, run or no run. Callers who may be in
// a run go through CompletePhase.
void FTUEManager::CompletePhaseImmediately(Phase phase, PlayerStateWriter& writer)
{
    auto& profile = writer.PlayerState();
    // Both masks are copied before anything is set: the old active mask is needed below to tell
    // which phases have just begun.
    int completedBefore = profile.Instance()->CompletedFTUEPhases, activeBefore = profile.Instance()->ActiveFTUEPhases;
    int active = activeBefore & ~int(phase);
    bool hasStarted = false;
    for (auto& step : m_phaseSequences) {
        if (!(int(step.m_completedPhase) & int(phase))) continue;
        // What was completed earlier doesn't start again. With 1 active, 4 completed and a step
        // from 1 to 2 and 4, completing 1 gives (0 | 6) & ~4 = 2.
        active = (active | int(step.m_phasesToActivate)) & ~completedBefore;
        hasStarted = true;
    }
    profile.SetCompletedFTUEPhases(completedBefore | int(phase));
    profile.SetActiveFTUEPhases(active);
    // Only bits that are new count as begun, so a phase that was active already brings no second
    // gift of rings.
    FTUEHackSafetyVaz(writer, active & ~activeBefore);
    Announce(hasStarted);
    // This can call back into this method for the purchase phase, if a step has just started it
    // for somebody who needs no purchase. By then both masks are set, so the inner call builds on
    // them.
    EndPurchaseIfOwned(writer);
}

// The stored phases stay as they are: those that wait for the server come back with it.
bool FTUEManager::Activate(EditablePlayerState& profile, Phase phase)
{
    // False means that nothing was changed and no event sent. ActivatePhases has no such check and
    // starts completed phases as well.
    if (IsPhaseActive(phase) || IsPhaseComplete(phase)) return false;
    profile.SetActiveFTUEPhases(profile.Instance()->ActiveFTUEPhases | int(phase));
    QXEventDispatch::GenerateEvent(OnPhaseStart);
    return true;
}

void FTUEManager::ActivatePhases(int mask, PlayerStateWriter& writer)
{
    auto& profile = writer.PlayerState();
    int before = profile.Instance()->ActiveFTUEPhases;
    profile.SetActiveFTUEPhases(before | mask);
    // With a mask of 6 and 2 active before, only 4 is passed on as begun.
    FTUEHackSafetyVaz(writer, mask & ~before);
    QXEventDispatch::GenerateEvent(OnPhaseStart);
    EndPurchaseIfOwned(writer);
}

// The run that is under way stays as it is.
void FTUEManager::ReplayTutorial()
{
    auto flow = GameFlow::Instance();
    (flow && flow->RunInProgress() ? m_replayAfterThisRun : m_replayingTutorial) = true;
}
void FTUEManager::TutorialCompletedThisRun()
{
    // Ends a replay too. If the phase was completed before, it isn't active and nothing is
    // reported a second time.
    m_replayingTutorial = false;
    if (IsPhaseActive(Phase::Tutorial_Gameplay)) CompletePhase(Phase::Tutorial_Gameplay, false);
}

void FTUEManager::StartTurboChargerFTUE()
{
    NonCriticalPlayerStateWriter writer;
    ActivatePhase(writer, Phase::FTUE_TurboCharger);
}

// --- the second character --------------------------------------------------------------------------------------------

static bool OwnsSecondCharacter()
{
    // Jorrin doesn't count as a second character, and types with a negative ID are passed over.
    return std::ranges::any_of(EnumOf<CharacterDefines::Type>().Members(), [](auto& member) {
        auto type = CharacterDefines::Type(member.value);
        return type != CharacterDefines::Type::None && type != CharacterDefines::Type::Jorrin &&
               CharacterDefines::GetCharacterID(type) >= 0 && CharacterUnLocks::GetIsUnlocked(type);
    });
}

// Tops the balance up to the lowest character cost when the purchase phase begins, or the player
// could be stuck in it. At a cost of 100 and a balance of 30 he would get 70; with enough rings,
// or a second character, nothing.
void FTUEManager::FTUEHackSafetyVaz(PlayerStateWriter& writer, int begunPhases)
{
    int balance = writer.PlayerState().Instance().GetGarnetRings();
    if (HasAll(begunPhases, Phase::FTUE_Character_Purchase) && balance < LowestCharacterCost && !OwnsSecondCharacter())
        writer.PlayerState().AddFreeGarnetRings(LowestCharacterCost - balance);
}

// Who has somebody already needn't buy a third one.
void FTUEManager::EndPurchaseIfOwned(PlayerStateWriter& writer)
{
    if (HasAll(writer.PlayerState().Instance()->ActiveFTUEPhases, Phase::FTUE_Character_Purchase) &&
        OwnsSecondCharacter())
        CompletePhaseImmediately(Phase::FTUE_Character_Purchase, writer);
}

// --- the first prize -------------------------------------------------------------------------------------------------

void FTUEManager::OnFrame() { CheckInbox(); }

// The phase ends with the claim of the first prize: without one the player could never go on.
void FTUEManager::CheckInbox()
{
    // Called every frame, so all conditions are checked before a writer is opened. An item in the
    // inbox means there is something to claim already.
    auto flow = GameFlow::Instance();
    auto profile = PlayerState::Instance();
    if (!flow || flow->RunInProgress() || !profile || !IsPhaseActive(Phase::FTUE_Inbox_First_Prize) ||
        !(*profile)->LocalInboxItems.empty())
        return;
    auto missions = MissionManager::Instance();
    auto mission = missions ? missions->GetFTUEMission(0) : nullptr;
    if (!mission || !mission->Get<Reward>()) return;
    WithPlayerStateWriter("FTUE Inbox Safety Check ", [&](PlayerStateWriter& writer) { mission->AwardReward(writer); });
}

// --- runs ------------------------------------------------------------------------------------------------------------

void FTUEManager::SetControlLocks(bool locked) { LeftDisabled = RightDisabled = JumpDisabled = RollDisabled = locked; }

void FTUEManager::Event_StartRunning()
{
    // Must come before the locks: GameplayTutorialInProgress looks at the pending phases, and a
    // tutorial bit left there would count as completed.
    m_pendingCompletedPhases = 0;
    SetControlLocks(GameplayTutorialInProgress());
}

void FTUEManager::Event_EndRunning(PlayerStateWriter* writer, const std::string&)
{
    TimeScaler::SetGame(1);
    SetControlLocks(false);
    // Done before the writer is checked, so a replay asked for during the run isn't lost when
    // there is none.
    if (std::exchange(m_replayAfterThisRun, false)) m_replayingTutorial = true;
    if (!writer) return;
    // Bit by bit from the lowest, not as one mask. If 1 and 4 are pending and 1 starts 4, then 4
    // is started first and completed after; in one call it would be left active. The unsigned bit
    // becomes 0 after the highest one, which ends the loop.
    for (uint32_t bit = 1; bit; bit <<= 1)
        if (uint32_t(m_pendingCompletedPhases) & bit) CompletePhaseImmediately(Phase(bit), *writer);
    m_pendingCompletedPhases = 0;
}

// --- telemetry -------------------------------------------------------------------------------------------------------

bool FTUEManager::HasTelemetryEventBeenSent(const std::string& stepId) const
{
    // Looks in both places, as an ID moves from the pending list to the profile when it is posted.
    auto profile = PlayerState::Instance();
    auto contains = [&](auto& steps) { return std::ranges::find(steps, stepId) != steps.end(); };
    return contains(m_pendingTelemetryEvents) || (profile && contains((*profile)->FTUEActionsTriggered));
}

void FTUEManager::SendStep(FTUEActionTelemetryEvent& step)
{
    bool isDue = !step.m_requiresFTUEToBeActive || IsAnyPhaseActive(step.m_PhasesToSendOn);
    if (!step.Owner().IsActive() || step.m_StepID.empty() || step.m_StepName.empty() || !isDue ||
        HasTelemetryEventBeenSent(step.m_StepID))
        return;
    GameAnalyticsCollector::FTUEEventFromStep(step.m_StepName, step.m_StepID, CurrentRaceId());
    // Only logged steps are held back next time; the others are sent whenever they are due.
    if (step.m_OnlyTriggerOnce) LogFTUETelemetryEvent(step.m_StepID);
}

// An exact match, so a first-run step no longer fires from the second run on. False without stats.
static bool Is(PlayerStat stat, int64_t value)
{
    auto stats = PlayerStats::Instance();
    return stats && stats->GetStat(stat) == value;
}
void FTUEManager::FirstRunTelemetry()
{
    if (m_firstRunDeathTelemetry && Is(PlayerStat::NumberOfRuns_TotalProfile, 1))
        m_firstRunDeathTelemetry->TriggerFTUEActionTelemetryEvent();
}
void FTUEManager::Event_OnUnlockCharacter(PlayerStateWriter*)
{
    if (m_purchase3rdCharacterTelemetry && Is(PlayerStat::CharactersUnlocked_TotalProfile, 2))
        m_purchase3rdCharacterTelemetry->TriggerFTUEActionTelemetryEvent();
}

void FTUEManager::LogFTUETelemetryEvent(const std::string& stepId)
{
    // Keeps each ID once, however often it is logged before the next posting.
    if (std::ranges::find(m_pendingTelemetryEvents, stepId) == m_pendingTelemetryEvents.end())
        m_pendingTelemetryEvents.push_back(stepId);
}
void FTUEManager::PostTelemetryEvents(PlayerStateWriter& writer)
{
    for (auto& stepId : m_pendingTelemetryEvents) writer.PlayerState().LogFTUEActionTriggered(stepId);
    m_pendingTelemetryEvents.clear();
}

static std::string SavedStep(size_t index) { return "FTUEEvent" + ToText(index); }

void FTUEManager::Event_OnPropertyStoreSave(QXPropertyList* list)
{
    // The count goes along with numbered keys, FTUEEvent0 onwards, because loading asks for them
    // one by one.
    list->AddProperty("FTUEEventListCount", int(m_pendingTelemetryEvents.size()));
    for (size_t i = 0; i < m_pendingTelemetryEvents.size(); ++i)
        list->AddProperty(SavedStep(i), m_pendingTelemetryEvents[i]);
}
void FTUEManager::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    m_pendingTelemetryEvents.clear();
    // The stored count is capped by the number of properties: 1000 in a list of three means three
    // tries. A negative one loads nothing, and a missing key is skipped.
    int count = std::min(list->AsInt("FTUEEventListCount"), int(list->Properties.size()));
    for (int i = 0; i < count; ++i)
        if (auto step = list->AsString(SavedStep(size_t(i)))) m_pendingTelemetryEvents.push_back(*step);
}

// --- for developers --------------------------------------------------------------------------------------------------

void FTUEManager::ResetFTUETutorials()
{
    WithPlayerStateWriter("ResettingFTUETutorials", [&](PlayerStateWriter& writer) {
        auto& profile = writer.PlayerState();
        profile.SetActiveFTUEPhases(int(m_intialActiveFTUEPhases));
        profile.SetCompletedFTUEPhases(0);
        if (auto loader = Velox::Player::CharacterLoader::Instance()) loader->SetupFTUETeam();
        if (auto missions = MissionManager::Instance()) missions->SetFTUEMission(0, writer);
        CharacterUnLocks::ResetCharacterUnlocks(writer);
    });
    // Sent after the writer's work, so listeners aren't called in the middle of the reset.
    Announce(true);
}

void FTUEManager::SkipFTUETutorials()
{
    SetControlLocks(false);
    WithPlayerStateWriter("skipping tutorials", [&](PlayerStateWriter& writer) {
        writer.PlayerState().SetActiveFTUEPhases(0);
        // -1 sets every bit, so each phase counts as completed and Activate refuses to start it.
        writer.PlayerState().SetCompletedFTUEPhases(-1);
        if (auto missions = MissionManager::Instance()) missions->SetFTUEMission(-1, writer);
    });
    Announce(true);
}

void FTUEManager::DebugResetPhases(int phases)
{
    WithPlayerStateWriter("Debug Reset FTUE Phases", [&](PlayerStateWriter& writer) {
        ActivatePhases(phases, writer);
        auto& profile = writer.PlayerState();
        // Clears just the given bits: 7 completed and 2 reset leaves 5. It comes after
        // ActivatePhases, so a completion made in there for one of these phases is cleared too.
        profile.SetCompletedFTUEPhases(profile.Instance()->CompletedFTUEPhases & ~phases);
    });
}

void FTUEHelper::StartGame()
{
    if (auto flow = GameFlow::Instance()) flow->GameStartSelected(RunType::FreeRun);
}
void FTUEHelper::ResetFTUETutorials()
{
    if (auto tutorial = FTUEManager::Instance()) tutorial->ResetFTUETutorials();
}
void FTUEHelper::SkipFTUE()
{
    if (auto tutorial = FTUEManager::Instance()) tutorial->SkipFTUETutorials();
}
void FTUEDebugButtonManager::Click()
{
    if (auto tutorial = FTUEManager::Instance()) tutorial->DebugResetPhases(int(m_phaseToReset));
}

} // namespace Krell
