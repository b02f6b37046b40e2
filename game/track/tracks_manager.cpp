/*
 * Keeps the tracks built ahead of the runner and cleared behind him. One endless routine,
 * RunTracks, fills the track, tops it up pass by pass until a reset is requested, then clears the
 * state, sees to the zone and starts over. OnFrame meanwhile copies the runner's whereabouts into
 * the m_current fields, despawns what he has passed and advances the junction and ground rail
 * timers. ResetTrack only leaves a request for the routine, and the flags m_loading and
 * m_generatingTrack keep ChangeZone and the building passes apart across their waits.
 */
#include "game/track/tracks_manager.h"
#include "game/foundation/device_classes.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/state/player_state_manager.h"
#include "game/track/run_events.h"
#include "game/track/track_section.h"
#include "game/views/tutorial_view.h"

namespace Velox::Track {

DESCRIBE(TracksManager, SingletonComponent)
{
    MEMBERS(m_tracks, m_trackGenerators, m_numSegmentsVisible, m_numSegmentsVisibleInTunnel,
            m_segmentRatioToDespawnPrevious, m_minTimeBeforeJuntcions, m_maxTimeBeforeJuntcions,
            m_maxJunctionsBeforeForceChangeZone, m_minTimeBeforeGroundRails, m_maxTimeBeforeGroundRails)
    MEMBERS(m_startSection, m_tunnelSection, m_FTUESection, m_junctionFTUESection, m_bossTutorial,
            m_characterTutorialPairs, m_grapnelHeightAboveGround, m_grapnelSafeLandingBefore, m_grapnelSafeLandingAfter,
            m_railsSafeLandingBefore, m_railsSafeLandingAfter, m_relativePointToSpawnRails,
            m_timeAfterMaxDifficultyBeforeReset)
    STATES(m_debugAutoRunResetDiffAndAutoSelectChar)
    READONLY(isReadyForRun, IsReadyForRun)
    PRIVATE_MEMBERS(Event_InitialGameLoadComplete, Event_StartRunning, Event_EndRunning, Event_ChangeZone)
}

// --- life ------------------------------------------------------------------------------------------------------------

void TracksManager::OnCreate()
{
    SceneSingleton::OnCreate();
    // An instance that is not the registered one stops here and loads no forks.
    if (Instance() != this) return;
    m_forkList = TemplateSectionList::Load(TemplateGroups::Group::Junctions);
    if (m_forkList) m_forkSections = m_forkList->Sections();
}

void TracksManager::OnStart()
{
    using QXEventDispatch::Priority;
    for (auto* event : {"InitialGameLoadComplete", "StartRunning", "EndRunning"})
        QXEventDispatch::RegisterInterest(event, this, Priority::Highest);
    QXEventDispatch::RegisterInterest("ChangeZone", this);
    // The empty list makes ResetTrack fall back on the normal zones.
    m_profileWiped = PlayerStateManager::OnProfileWiped().Add([this] { ResetTrack(0, {}, true); });
    DrawNextJunction();
    DrawNextGroundRails();
}

void TracksManager::Event_InitialGameLoadComplete()
{
    m_isReadyForRun = false;
    if (auto speed = TrackResourcesManager::Instance()->GetSpeedDescriptor()) speed->ResetProgress();
    // RunTracks does not end by itself, so a repeated event must not start a second one building
    // on the same tracks.
    if (!m_building) m_building = StartRoutine(RunTracks(false));
    for (auto& destroyer : Owner().GetAllBelow<SceneObjectDestroyer>(true))
        if (destroyer) destroyer->Evaluate();
}

void TracksManager::Event_StartRunning()
{
    m_running = true;
    m_grapnelCount = 0;
}
// Ending the run also withdraws a pending reset to the origin.
void TracksManager::Event_EndRunning(const Value&, const Value&) { m_running = m_resetToOriginPending = false; }

void TracksManager::OnFrame()
{
    auto runner = RunnerView::Current();
    // With the runner gone or dead nothing below runs, and the m_current fields keep their last
    // values.
    if (!m_running || !runner || runner->IsDead()) return;
    AdvanceDifficulty();
    auto previousTrack = std::exchange(m_currentTrack, runner->CurrentTrack());
    // Landings are forgotten on stepping onto a side track, not on coming back to the main one.
    if (m_currentTrack && m_currentTrack != previousTrack && m_currentTrack != Main()) ClearLandings();
    m_currentSegment = runner->CurrentSegment();
    m_currentPiece = runner->CurrentPiece();
    // What follows relies on these; DespawnBehindRunner uses m_currentTrack without a check.
    if (!m_currentTrack || !m_currentSegment || !m_currentPiece) return;
    m_currentLane = runner->CurrentLane();
    NoticeTunnels();
    DespawnBehindRunner(*runner);
    StartDueTeamSwap(*runner);
    AdvanceJunctionTimer();
    AdvanceGroundRailsTimer();
}

int TracksManager::NumberOfSegmentsBehindOnMainTrack(const Ref<TrackSegment>& segment) const
{
    // A segment that is not on the main track counts as having none behind it.
    return std::max(Main()->IndexOf(segment), 0);
}
int TracksManager::NumberOfSegmentsAheadOnMainTrack(const Ref<TrackSegment>& segment) const
{
    int index = Main()->IndexOf(segment);
    // The segment itself is included: at index 3 of 10 there are 7 ahead and 3 behind.
    return index < 0 ? 0 : int(Main()->m_segments.size()) - index;
}

// --- building --------------------------------------------------------------------------------------------------------

Routine TracksManager::RunTracks(bool blocking)
{
    // The first fill goes as the caller wishes; those after a reset are blocking.
    for (;; blocking = true) {
        co_await NextFrame();
        co_await FillForRun(blocking);
        co_await NextFrame();
        m_isReadyForRun = true;
        while (!m_resetRequested || m_loading) co_await TopUp();
        // Reached only with a reset requested and no zone loading, so a ChangeZone under way
        // finishes first. The run is told last, when the zone is settled and before the track is
        // filled again.
        ResetRunning();
        co_await ChangeZoneForReset();
        TellRun("ResetRunning");
    }
}

void TracksManager::ResetGenerators()
{
    // Generators and order flags are matched by index, which is the TrackType.
    for (size_t i = 0; i < m_trackGenerators.size(); ++i) m_trackGenerators[i]->Reset(m_areTracksOrdered[i]);
}

Routine TracksManager::FillForRun(bool blocking)
{
    auto areLoaded = [this] {
        return TrackResourcesManager::IsLoaded() &&
               std::ranges::all_of(m_trackGenerators, [](auto& generator) { return generator && generator->IsLoaded; });
    };
    // After a reset the zone or a generator may still be loading, and nothing can be built before
    // both are there.
    co_await Until(areLoaded);
    ResetGenerators();
    m_spawning = true;
    if (!*GeneratingFromEditor) {
        if (auto start = SectionOf(m_startSection)) {
            MainGenerator()->SetGenerationToSpecific(start, 1, true, true, true);
            // The whole start section is built before a tutorial is requested, so the tutorial
            // follows it.
            for (int i = 0; i < start->SegmentCount(); ++i)
                co_await CreateNextSegment(TrackType::Main, Lane::Middle, blocking);
        }
        if (auto tutorial = OpeningTutorial()) MainGenerator()->SetGenerationToSpecific(tutorial, 1, true, true, true);
    }
    // Counts from 1 and comes on top of the start section: with 8 visible, 7 more segments are
    // built.
    for (int i = 1; i < m_numSegmentsVisible[size_t(TrackType::Main)]; ++i)
        co_await CreateNextSegment(TrackType::Main, Lane::Middle, blocking);
}

Ref<TemplateSection> TracksManager::OpeningTutorial() const
{
    using enum CharacterDefines::Type;
    // The general tutorial goes before a boss's, and that before a character's. With a boss loaded
    // no character tutorial is considered, even if the boss needs none.
    if (TutorialView::Current().GameplayTutorialInProgress()) return SectionOf(m_FTUESection);
    auto& run = RunView::Current();
    if (run.IsBossLoaded()) return TutorialView::Current().ShowBossTutorial() ? SectionOf(m_bossTutorial) : nullptr;
    auto character = run.GetPendingRunner(); // nobody is loaded yet
    bool isDue = (character == Brund && TutorialView::Current().ShowBrundTutorial()) ||
                 (character == Graff && TutorialView::Current().ShowGraffTutorial()) ||
                 (character == Ossik && TutorialView::Current().ShowOssikTutorial());
    return isDue ? TutorialOf(character) : nullptr;
}

Ref<TemplateSection> TracksManager::TutorialOf(CharacterDefines::Type character) const
{
    auto pair = std::ranges::find(m_characterTutorialPairs, character, &CharacterTutorialPair::m_character);
    // A character without a pair has no tutorial; of several pairs the first counts.
    return pair == m_characterTutorialPairs.end() ? nullptr : SectionOf(pair->m_tutorialSection);
}

// One pass. Between two of them lies at least one physics step, in which the team may ask for another section.
Routine TracksManager::TopUp()
{
    // Checked again after the wait, during which the run may have ended, a zone change begun or
    // the runner jumped.
    if (m_resetToOriginPending && IsSafeToResetToOrigin()) {
        co_await EndOfFrame();
        if (m_resetToOriginPending && !m_loading && IsSafeToResetToOrigin()) PerformResetToOrigin();
    }
    if (!m_loading) {
        // Stays set across the waits below, so ChangeZone does not unload the zone in the middle
        // of a segment.
        m_generatingTrack = true;
        // A segment may take most of a second, and so does the rest of a fork: it has to be noticed before each.
        if (CanFork()) co_await HandleTunnelSpawning();
        co_await ExtendMain();
        if (CanFork()) co_await HandleTunnelSpawning();
        co_await ExtendSideTrack(TrackType::Rails);
        co_await ExtendSideTrack(TrackType::Grapnel);
        m_generatingTrack = false;
    }
    // Taken while loading too; otherwise RunTracks would circle without ever giving way.
    co_await PhysicsStep();
}

Routine TracksManager::ExtendMain()
{
    // With 8 visible, a ninth segment is still built and at 9 it stops, so one more than the
    // number is kept.
    if (int(Main()->m_segments.size()) > m_numSegmentsVisible[size_t(TrackType::Main)]) co_return;
    co_await CreateNextSegment(TrackType::Main, Lane::Middle, false);
    ClearLandings();
    if (RunView::Current().IsLungeing()) Main()->HideObjectsWhenLungeing(false);
}

Routine TracksManager::CreateNextSegment(TrackType type, Lane lane, bool blocking)
{
    bool isMain = type == TrackType::Main;
    // Gaps are closed only on the main track, where the runner may come down from the grapnel or
    // the rails.
    bool restrictGaps = isMain && (IsLandingZone(m_grapnel) || IsLandingZone(m_rails));
    if (isMain) {
        OpenSideTracks();
        // A track with a set order gets neither junctions nor ground rails from the timers.
        if (!m_areTracksOrdered[size_t(type)]) {
            // What was asked for by name is built whole first.
            using enum TrackGenerator::GenerationType;
            if (m_isNextSectiontJunction && MainGenerator()->CurrentGenerationType() != SpecificSection)
                PrepareJunction();
            else if (m_isNextSectionGroundRails)
                PrepareGroundRails();
        }
    }
    auto generator = GetTrackGenerator(type);
    co_await generator->GenerateNextSegment(lane, restrictGaps, blocking);
    // Cleared once the generator is done, so the flag speaks for a single segment.
    m_hasSpawnedSpringOrGrapnelThisSegment = false;
    auto section = generator->LastSection();
    auto segment = GetTrack(type)->GetLastSegment();
    // If nothing was built, neither scenery nor the run hears of it.
    if (!section || !segment) co_return;
    if (type == TrackType::Grapnel) TellRun("OnGrapnelSegmentSpawned");
    if (!isMain) co_return;
    auto scenery = ScenicGenerator::Instance();
    // The tunnel section gets no scenery. The wait comes before the message below, so listeners
    // find the scenery attempt finished.
    if (scenery && section != SectionOf(m_tunnelSection))
        co_await scenery->TryBuildScenic(segment, section, GetNumSegmentsVisibleForTrack(type), blocking);
    TellRun("OnSegmentSpawned");
}

// --- clearing away ---------------------------------------------------------------------------------------------------

void TracksManager::DespawnBehindRunner(const RunnerView& runner)
{
    int index = m_currentTrack->IndexOf(m_currentSegment);
    // Index 0 means nothing lies behind him, a negative one that the segment is not on this track.
    // During a zone change ChangeZone does the clearing.
    if (m_loading || index <= 0) return;
    // The tutorial may throw him back.
    bool allowed = TutorialView::Current().GameplayTutorialInProgress()
                       ? index != 1
                       : runner.CurrentSegmentProgression() >= m_segmentRatioToDespawnPrevious;
    // With a ratio of 0.5 the previous segment stays until he is halfway through the present one.
    // In the tutorial the ratio does not count: a single segment behind him is kept, and clearing
    // starts from index 2.
    if (!allowed) return;
    DespawnSideTrack(m_rails, runner);
    DespawnSideTrack(m_grapnel, runner);
    MainGenerator()->DespawnFirstSegment();
}

// --- resets and zones ------------------------------------------------------------------------------------------------

void TracksManager::ResetTrack(int zoneIndex, std::vector<std::string> zones, bool useStandardTemplates)
{
    // Nothing is torn down here; RunTracks acts after its current pass. A second call before that
    // replaces the zones of the first.
    m_spawning = false;
    m_resetRequested = true;
    m_zoneIndexAfterReset = zoneIndex;
    m_zonesAfterReset = zones.empty() ? TrackResourcesManager::NormalZones() : std::move(zones);
    // False leaves the generator as it is; it does not switch the standard templates off.
    if (useStandardTemplates) MainGenerator()->UseStandardTemplates(true);
}

void TracksManager::SetOrderedGameplayForTrack(TrackType type, std::vector<Ref<TemplateSection>> sections,
                                               bool forceNow, bool resetToBeginning)
{
    GetTrackGenerator(type)->SetGenerationToOrdered(std::move(sections), forceNow, resetToBeginning);
    // The flag outlives a reset: ResetRunning leaves it set and ResetGenerators hands it to the
    // generator.
    m_areTracksOrdered[size_t(type)] = true;
}

void TracksManager::ResetRunning()
{
    // The request is cleared before ChangeZoneForReset waits, so one made during that wait
    // survives and brings another round. With m_running off, OnFrame does not refill the fields
    // emptied below.
    m_resetRequested = m_isReadyForRun = m_running = false;
    m_junctions = m_groundRails = {};
    DrawNextJunction();
    DrawNextGroundRails();
    m_numJunctionsBeforeForcedChange = 0;
    m_isNextJunctionForced = m_isNextSectiontJunction = m_isNextSectionTunnel = m_isNextSectionGroundRails = false;
    m_isCharacterSwapPending = m_previousSegmentWasTunnel = false;
    m_isJunctionLessonAhead = true;
    m_lastForkProcesedSegmentNumber = NoSegment;
    m_currentTrack = nullptr;
    m_currentSegment = m_previousSegment = nullptr;
    m_currentPiece = nullptr;
    m_currentLane = std::nullopt;
    m_rails.Close();
    m_grapnel.Close();
    m_grapnelCount = 0;
    m_pendingDifficulty = 1;
    m_maxDifficultyResetTimer = 0;
    TrackGenerator::ChangeDifficulty(1);
    if (auto speed = TrackResourcesManager::Instance()->GetSpeedDescriptor()) speed->ResetProgress();
    if (auto scenery = ScenicGenerator::Instance()) scenery->DespawnAll();
    ResetGenerators();
}

Routine TracksManager::ChangeZoneForReset()
{
    auto resources = TrackResourcesManager::Instance();
    // Taken out of the member, so the list serves one reset only.
    auto zones = std::exchange(m_zonesAfterReset, {});
    // If the loaded zone is among those wanted it stays loaded, whatever index was asked for; only
    // the list and index are rebased.
    if (std::ranges::find(zones, resources->CurrentZoneID()) != zones.end()) {
        resources->RebaseZone(m_zoneIndexAfterReset, zones);
        co_return;
    }
    if (auto scenery = ScenicGenerator::Instance()) scenery->Unload();
    co_await resources->UnLoadZone();
    co_await resources->LoadZone(m_zoneIndexAfterReset, zones);
}

// The runner is in a tunnel meanwhile, which is built from the common pieces and stays.
Routine TracksManager::ChangeZone()
{
    auto isAlone = [this] { return !m_loading; };
    co_await Until(isAlone);
    if (!m_running) co_return; // there is no tunnel any more: a reset has taken its place, and chooses the zone
    // Set before waiting for idle: the pass under way runs to its end, and TopUp starts no further
    // one.
    m_loading = true;
    auto isIdle = [this] { return !m_generatingTrack; };
    co_await Until(isIdle);
    Main()->DespawnEverythingBeforeTunnel();
    if (auto scenery = ScenicGenerator::Instance()) scenery->Unload();
    auto resources = TrackResourcesManager::Instance();
    co_await resources->UnLoadZone();
    co_await NextFrame();
    auto zones = resources->CurrentZones();
    co_await resources->LoadZone(resources->GetNextZone(), zones);
    co_await EndOfFrame();
    PerformResetToOrigin();
    // Released last, so building resumes only with the new zone loaded and the tracks moved.
    m_loading = false;
}

bool TracksManager::IsSafeToResetToOrigin() const
{
    // A side track with segments rules the move out; so does a runner in the middle of a jump,
    // fall or lane change. Without a runner it may go ahead.
    if (GetTrack(TrackType::Rails)->GetFirstSegment() || GetTrack(TrackType::Grapnel)->GetFirstSegment()) return false;
    auto runner = RunnerView::Current();
    return !runner || (!runner->IsSpringJumping() && !runner->IsFalling() && !runner->IsJumpingToGrapnel() &&
                       !runner->IsChangingLanes());
}

void TracksManager::PerformResetToOrigin()
{
    m_resetToOriginPending = false;
    auto first = Main()->GetFirstSegment();
    if (!first) return;
    // Carries the first segment to the origin. If that lies unturned at 500 along the track, a
    // segment at 530 ends at 30. Tracks, scenery and listeners get the same matrix, which keeps
    // their distances to one another.
    Matrix4 reset = first->Owner().WorldToLocal();
    for (auto& track : m_tracks) track->MoveBy(reset);
    if (auto scenery = ScenicGenerator::Instance()) scenery->MoveBy(reset);
    TellRun("ResetToOrigin", reset);
}

} // namespace Velox::Track
