// TracksManager's schedule: how fast and how hard the run is, and when junctions, tunnels and ground rails come.
#include "engine/app/random.h"
#include "game/profile/progression/player_stats.h"
#include "game/track/run_events.h"
#include "game/track/tracks_manager.h"
#include "game/track/tunnel_mouth.h"
#include "game/views/tutorial_view.h"

namespace Velox::Track {

static constexpr double kNever = std::numeric_limits<double>::infinity();

// --- speed and difficulty --------------------------------------------------------------------------------------------

static SpeedDescriptor& Speed() { return *TrackResourcesManager::Instance()->GetSpeedDescriptor(); }

float TracksManager::GetDifficultyAtCharacterPoint() const
{
    float localProgress;
    return float(Speed().GetProgressLevel(localProgress) + 1);
}

float TracksManager::GetDifficultyAtNextNegmentGenerationPoint() const
{
    float localProgress;
    return float(Speed().GetProgressLevelWithExtraProgress(GuesstimateExtraProgressAtGenerationPoint(), localProgress) +
                 1);
}

float TracksManager::GuesstimateExtraProgressAtGenerationPoint() const
{
    auto runner = RunnerView::Current();
    auto last = Main()->GetLastSegment();
    float speed = runner ? runner->CurrentBaseSpeed() : 0;
    return last && speed != 0 ? (last->EndPoint(Lane::Middle).m_location.z - runner->CurrentPosition().z) / speed : 0;
}

bool TracksManager::CountsAsProgress() const
{
    auto& run = RunView::Current();
    return m_currentPiece && m_currentSegment && !IsOnTunnelPiece() &&
           m_currentSegment->m_type != TrackSegment::Type::Energy && !run.IsLungeing() &&
           !TutorialView::Current().GameplayTutorialInProgress() &&
           !(run.IsBossLoaded() && TutorialView::Current().ShowBossTutorial()) &&
           !(m_isJunctionLessonAhead && run.GetLoadedTeamSize() >= 2 && !run.IsBossLoaded() &&
             TutorialView::Current().PractisesJunctions());
}

void TracksManager::AdvanceDifficulty()
{
    auto& speed = Speed();
    if (CountsAsProgress()) speed.IncreaseProgress(Time::Delta());
    if (*GeneratingFromEditor && speed.m_overrideLevel >= 0) speed.SetProgressToLevel(speed.m_overrideLevel, false);

    float difficulty = GetDifficultyAtNextNegmentGenerationPoint();
    float highest = std::min(float(MaxDifficultyLevel), float(speed.m_speeds.size()));
    bool fallsBack = m_debugAutoRunResetDiffAndAutoSelectChar && difficulty >= highest;
    if (difficulty != m_pendingDifficulty) {
        if (fallsBack) m_maxDifficultyResetTimer = m_timeAfterMaxDifficultyBeforeReset;
        m_pendingDifficulty = difficulty;
        TrackGenerator::ChangeDifficulty(difficulty);
    } else if (fallsBack && (m_maxDifficultyResetTimer -= Time::Delta()) < 0) {
        m_maxDifficultyResetTimer = 0;
        speed.ResetProgress();
    }
}

// --- when ------------------------------------------------------------------------------------------------------------

void TracksManager::SectionTimer::Draw(float min, float max) { due = elapsed + Random::Float(min, max); }

void TracksManager::AdvanceJunctionTimer()
{
    if (IsOnTunnelPiece())
        DrawNextJunction();
    else if (!TutorialView::Current().GameplayTutorialInProgress())
        m_junctions.elapsed += Time::Delta();
    if (m_junctions.elapsed < m_junctions.due || m_isNextSectionTunnel) return;
    // Nobody to change to, or no way out before a boss. The world has to move back all the same.
    if (RunView::Current().GetLoadedTeamSize() == 1 || RunView::Current().IsBossLoaded()) {
        DrawNextJunction();
        DrawNextGroundRails();
        m_resetToOriginPending = true;
        return;
    }
    if (m_numJunctionsBeforeForcedChange >= m_maxJunctionsBeforeForceChangeZone) {
        m_isNextJunctionForced = true;
        m_numJunctionsBeforeForcedChange = 0;
    }
    m_isNextSectiontJunction = true;
}

void TracksManager::AdvanceGroundRailsTimer()
{
    if (IsOnTunnelPiece()) {
        m_isNextSectionGroundRails = false;
        DrawNextGroundRails();
    } else
        m_groundRails.elapsed += Time::Delta();
    if (m_groundRails.due <= m_groundRails.elapsed && !m_isNextSectionTunnel && !m_isNextSectiontJunction)
        m_isNextSectionGroundRails = true;
}

// --- what comes next on the main track -------------------------------------------------------------------------------

void TracksManager::QueueOnMain(Ref<TemplateSection> section)
{
    MainGenerator()->SetGenerationToSpecific(section, 1, false, true, true);
}

void TracksManager::PrepareJunction()
{
    DrawNextJunction();
    DrawNextGroundRails();
    m_isNextSectiontJunction = false;
    m_resetToOriginPending = true;
    auto runner = RunnerView::Current();
    if (RunView::Current().GetLoadedTeamSize() <= 1 || (runner && runner->isOnGrapnel())) return;
    if (TutorialView::Current().PractisesJunctions()) {
        QueueOnMain(SectionOf(m_junctionFTUESection)); // again and again, until he has taken the tunnel
        m_isJunctionLessonAhead = false;
    } else if (auto junction = SelectRandomJunction())
        QueueOnMain(junction);
}

Ref<TemplateSection> TracksManager::SelectRandomJunction()
{
    auto changesZone = [](auto& section) { return section->ContainsJuntion() == TrackSegment::Type::ForkSplit; };
    int forcing = m_isNextJunctionForced ? int(std::ranges::count_if(m_forkSections, changesZone)) : 0;
    int number = Random::Int(0, std::max(forcing ? forcing : int(m_forkSections.size()), 1));
    for (auto& section : m_forkSections) {
        if ((forcing && !changesZone(section)) || number-- > 0) continue;
        if (changesZone(section)) {
            m_isNextJunctionForced = false;
            m_numJunctionsBeforeForcedChange = 0;
        } else
            ++m_numJunctionsBeforeForcedChange;
        return section;
    }
    Log::Error("There are no junctions to choose from: \"Track/Junctions\" is missing or empty");
    m_junctions.due = kNever;
    return nullptr;
}

void TracksManager::PrepareGroundRails()
{
    using enum TrackGenerator::GenerationType;
    auto generator = MainGenerator();
    if (generator->CurrentGenerationType() != SpecificSection && generator->NextGenerationType() != SpecificSection)
        generator->GenerateGroundRails();
    m_isNextSectionGroundRails = false;
    m_groundRails.due = kNever; // until a junction, a tunnel or a reset draws it anew
}

// --- forks and tunnels -----------------------------------------------------------------------------------------------

bool TracksManager::CanFork() const
{
    auto runner = RunnerView::Current();
    return m_running && runner && m_currentSegment && m_currentSegment->IsFork() &&
           m_currentSegment->SegmentNumber != m_lastForkProcesedSegmentNumber &&
           runner->CurrentSegmentProgression() >= m_segmentRatioToDespawnPrevious;
}

// The runner has taken his way. When it leads into a tunnel, the track goes on there instead of behind the fork.
Routine TracksManager::HandleTunnelSpawning()
{
    using enum TrackSegment::Type;
    if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(GenericPlayerStat::Junctions, 1);
    auto fork = m_currentSegment;
    auto lane = m_currentLane;
    m_lastForkProcesedSegmentNumber = fork->SegmentNumber;

    auto hint = Lane::Middle;
    if (lane == Lane::Right && fork->m_type != ForkLeft) hint = Lane::Right;
    if (lane == Lane::Left && fork->m_type != ForkRight) hint = Lane::Left;
    if (hint != Lane::Middle) RunnerView::Current()->SetToMiddleLaneOnNextSegment();
    if (!lane || (lane != Lane::Left && lane != Lane::Right) || !fork->m_goingToTunnel[size_t(*lane)]) co_return;

    m_isNextSectionTunnel = m_isCharacterSwapPending = true;
    m_isNextSectiontJunction = m_isNextSectionGroundRails = false; // either would end the tunnel before its time
    DrawNextGroundRails();
    while (Main()->GetLastSegment() && Main()->GetLastSegment() != fork)
        Main()->DespawnSegmentAtIndex(int(Main()->m_segments.size()) - 1);
    CloseSideTracksBehind(fork->SegmentNumber);
    MainGenerator()->SetGenerationToSpecific(SectionOf(m_tunnelSection), 0, true, true, false);
    co_await MainGenerator()->GenerateNextSegment(hint, false, true); // at once: he would see a hole
    if (!m_running) co_return;
    if (auto piece = fork->GetPiece(*lane))
        if (auto mouth = piece->Get<TunnelMouth>()) mouth->Open();
    if (auto runner = RunnerView::Current()) runner->FindNextSpline();
    TellRun("StartBankRings");
}

void TracksManager::NoticeTunnels()
{
    if (m_currentSegment == m_previousSegment) return;
    bool isTunnel = m_currentSegment->m_type == TrackSegment::Type::Tunnel;
    bool entered = isTunnel && !m_previousSegmentWasTunnel, left = !isTunnel && m_previousSegmentWasTunnel;
    bool isFirst = !m_previousSegment;
    m_previousSegment = m_currentSegment;
    if (isFirst) return;
    m_previousSegmentWasTunnel = isTunnel;
    if (entered) TellRun("EnterTunnel");
    if (left) TellRun("ExitTunnel");
}

void TracksManager::StartDueTeamSwap(const RunnerView& runner)
{
    if (!m_isCharacterSwapPending || !IsOnTunnelPiece() ||
        runner.CurrentSegmentProgression() < m_segmentRatioToDespawnPrevious)
        return;
    m_isCharacterSwapPending = false;
    TellRun("StartTeamSwap");
}

void TracksManager::GenerateTunnelExit(const Ref<TrackSegment>& currentSegment,
                                       CharacterDefines::Type tutorialCharacter)
{
    if (auto tutorial = TutorialOf(tutorialCharacter))
        QueueOnMain(tutorial);
    else
        MainGenerator()->GenerateTunnelExit();
    m_isNextSectionTunnel = false;
    m_numJunctionsBeforeForcedChange = 0;
    Main()->RemoveTunnelSegmentsUntil(m_numSegmentsVisibleInTunnel, currentSegment);
}

} // namespace Velox::Track
