// TracksManager: owns the three tracks of a run and keeps them filled ahead of the runner, for as long as he runs.
//
// It decides which track gets the next segment, when, and by which mode of its generator; what a segment looks like is
// the generators' and the segments' business. One routine does all building, RunTracks: fill, then one segment a track
// and physics step at most, until a reset is asked for. Everything else only sets flags that it reads between two
// passes. A zone change is the second routine; the two exclude each other by m_generatingTrack and m_loading.
//
// tracks_manager.cpp: building, clearing away, resets. track_schedule.cpp: speed and difficulty, junctions, tunnels,
// ground rails. side_tracks.cpp: rails and grapple beam.
#pragma once
#include "game/track/runner_view.h"
#include "game/track/scenic_generator.h"
#include "game/track/track_generator.h"
#include "game/track/track_resources_manager.h"
#include "game/views/run_view.h"

namespace Velox::Track {

class TracksManager : public SceneSingleton<TracksManager> {
    TYPE(TracksManager)
public:
    using TrackType = Krell::Track::Type;
    static constexpr int NoSegment = -1, MaxDifficultyLevel = 10;
    static constexpr float TrackLevelHeight = 2;

    struct CharacterTutorialPair {
        CharacterDefines::Type m_character = CharacterDefines::Type::None;
        Asset<Template> m_tutorialSection;
    };

    bool IsRunning() const { return m_running; } // between "StartRunning" and "EndRunning"
    bool IsLoading() const { return m_loading; } // the zone changes
    bool IsGenerating() const { return m_generatingTrack; }
    bool IsReadyForRun() const { return m_spawning && m_isReadyForRun && !m_resetRequested; }

    // --- tracks
    Ref<Krell::Track> GetTrack(TrackType type) const { return m_tracks[size_t(type)]; }
    Ref<TrackGenerator> GetTrackGenerator(TrackType type) const { return m_trackGenerators[size_t(type)]; }
    Quaternion GetTrackRotation(TrackType type) const { return m_trackGenerators[size_t(type)]->Owner().Rotation(); }
    int GetNumSegmentsVisibleForTrack(TrackType type) const { return m_numSegmentsVisible[size_t(type)]; }
    int NumberOfSegmentsAheadOnMainTrack(const Ref<TrackSegment>& segment) const; // itself included; 0 when elsewhere
    int NumberOfSegmentsBehindOnMainTrack(const Ref<TrackSegment>& segment) const;

    // Everything begins anew, in that zone of the list, or in the present one when the list has it. An empty list: the
    // normal one. Ready when IsReadyForRun says so.
    void ResetTrack(int zoneIndex, std::vector<std::string> zones, bool useStandardTemplates);
    // The track builds these sections over and over; an empty list keeps the one that is there.
    void SetOrderedGameplayForTrack(TrackType type, std::vector<Ref<TemplateSection>> sections, bool forceNow,
                                    bool resetToBeginning);
    static inline Session<bool> GeneratingFromEditor; // only what was ordered, without a start

    // --- difficulty, from 1
    float GetDifficultyAtCharacterPoint() const;
    float GetDifficultyAtNextNegmentGenerationPoint() const; // when the runner will get there
    float GuesstimateExtraProgressAtGenerationPoint() const; // seconds until then

    // --- tunnels
    // The way out, behind the runner's segment: the character's tutorial, or any exit.
    void GenerateTunnelExit(const Ref<TrackSegment>& currentSegment, CharacterDefines::Type tutorialCharacter);

    // --- side tracks
    // Whether a spring to the rails, or a power-up of the grapple beam, may be put on the segment that is being built.
    bool CanSpawnRail() const { return CanOpen(m_rails, m_grapnel); }
    bool CanSpawnGrapnel() const { return CanOpen(m_grapnel, m_rails); }
    Vector3 GetRelativePointToSpawnRails() const { return m_relativePointToSpawnRails; } // from the spring
    void SetRailOrGrapnelHasSpawnedThisSegmentFlag() { m_hasSpawnedSpringOrGrapnelThisSegment = true; }
    void RemovePlaceablesNearEndOfGrapnel();
    Routine DeactivatePlaceablesOnMainTrack();

    // Plays by itself: the difficulty falls back some time after its maximum, team swaps choose at random.
    bool m_debugAutoRunResetDiffAndAutoSelectChar = false;

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    using Lane = TrackPiece::Lane;
    Connection m_profileWiped;

    // Time that passes on ordinary track until a special section is due.
    struct SectionTimer {
        double elapsed = 0, due = 0; // seconds
        void Draw(float min, float max);
    };
    // Rails or beam. Numbers are those of segments on the main track.
    struct SideTrack {
        TrackType type;
        int start = NoSegment, aproxEnd = NoSegment; // NoSegment: there is none
        int toSpawn = 0;                             // its length in segments
        bool completed = false;                      // all of them are built
        bool IsOpen() const { return start != NoSegment; }
        void Close() { start = aproxEnd = NoSegment; }
    };

    // --- building
    Routine RunTracks(bool blocking);
    Routine FillForRun(bool blocking);
    Routine TopUp();
    Routine ExtendMain();
    Routine ExtendSideTrack(TrackType type);
    Routine CreateNextSegment(TrackType type, Lane lane, bool blocking);
    Ref<TemplateSection> OpeningTutorial() const;
    Ref<TemplateSection> TutorialOf(CharacterDefines::Type character) const;
    Ref<Krell::Track> Main() const { return m_tracks[size_t(TrackType::Main)]; }
    Ref<TrackGenerator> MainGenerator() const { return m_trackGenerators[size_t(TrackType::Main)]; }
    void ResetGenerators();
    void DespawnBehindRunner(const RunnerView& runner);

    // --- resets and zones
    void ResetRunning();
    Routine ChangeZoneForReset();
    Routine ChangeZone();
    bool IsSafeToResetToOrigin() const;
    void PerformResetToOrigin();

    // --- the schedule
    void AdvanceDifficulty();
    bool CountsAsProgress() const; // the time spent where the runner was in the last frame
    void NoticeTunnels();
    void StartDueTeamSwap(const RunnerView& runner);
    void AdvanceJunctionTimer();
    void AdvanceGroundRailsTimer();
    void DrawNextJunction() { m_junctions.Draw(m_minTimeBeforeJuntcions, m_maxTimeBeforeJuntcions); }
    void DrawNextGroundRails() { m_groundRails.Draw(m_minTimeBeforeGroundRails, m_maxTimeBeforeGroundRails); }
    void PrepareJunction();
    void PrepareGroundRails();
    Ref<TemplateSection> SelectRandomJunction();
    void QueueOnMain(Ref<TemplateSection> section); // once, after the present one
    bool CanFork() const;
    Routine HandleTunnelSpawning();
    bool IsOnTunnelPiece() const { return m_currentPiece && m_currentPiece->m_type == TrackPiece::Type::Tunnel; }

    // --- side tracks
    bool CanOpen(const SideTrack& wanted, const SideTrack& other) const;
    void OpenSideTracks();
    void SpawnRailTrack(TrackObject& spring, int segmentNumber);
    void SpawnGrapnelTrack(TrackObject& powerUp, int segmentNumber);
    bool IsLandingZone(const SideTrack& side) const; // where the main track has to be without gaps
    void CompleteSideTrack(SideTrack& side, float safeBefore, float safeAfter);
    void ClearLandings();
    void CloseSideTracksBehind(int segmentNumber);
    void DespawnSideTrack(SideTrack& side, const RunnerView& runner);
    bool MayGrow(const SideTrack& side) const;

    void Event_InitialGameLoadComplete();
    void Event_StartRunning();
    void Event_EndRunning(const Value& writer, const Value& reason);
    void Event_ChangeZone() { StartRoutine(ChangeZone()); }

    // --- what designers set. Arrays go by TrackType.
    std::array<Ref<Krell::Track>, 3> m_tracks;
    std::array<Ref<TrackGenerator>, 3> m_trackGenerators;
    std::array<int, 3> m_numSegmentsVisible{12, 6, 6};                  // ahead of the runner
    int m_numSegmentsVisibleInTunnel = 4;                               // kept when the exit is built
    float m_segmentRatioToDespawnPrevious = 0.5f;                       // of its segment that the runner has covered
    float m_minTimeBeforeJuntcions = 25, m_maxTimeBeforeJuntcions = 35; // seconds
    int m_maxJunctionsBeforeForceChangeZone = 2;
    float m_minTimeBeforeGroundRails = 15, m_maxTimeBeforeGroundRails = 25; // seconds
    Asset<Template> m_startSection, m_tunnelSection, m_FTUESection, m_junctionFTUESection, m_bossTutorial;
    std::vector<CharacterTutorialPair> m_characterTutorialPairs;
    float m_grapnelHeightAboveGround = 30;
    float m_grapnelSafeLandingBefore = 15, m_grapnelSafeLandingAfter = 45;
    float m_railsSafeLandingBefore = 15, m_railsSafeLandingAfter = 45;
    Vector3 m_relativePointToSpawnRails{0, 25, 22.5f};
    float m_timeAfterMaxDifficultyBeforeReset = 30; // seconds, when it plays by itself

    Asset<TemplateSectionList> m_forkList;
    std::vector<Ref<TemplateSection>> m_forkSections;
    std::array<bool, 3> m_areTracksOrdered{};

    // --- building
    RoutineHandle m_building; // RunTracks
    bool m_running = false, m_loading = false, m_spawning = false, m_generatingTrack = false;
    bool m_isReadyForRun = false; // the first fill is complete
    bool m_resetRequested = false, m_resetToOriginPending = false;
    int m_zoneIndexAfterReset = 0;
    std::vector<std::string> m_zonesAfterReset;

    // --- the runner's place, copied each frame
    Ref<Krell::Track> m_currentTrack;
    Ref<TrackSegment> m_currentSegment, m_previousSegment;
    Ref<TrackPiece> m_currentPiece;
    std::optional<Lane> m_currentLane;

    // --- the schedule
    SectionTimer m_junctions, m_groundRails;
    int m_numJunctionsBeforeForcedChange = 0; // since the last one that changed the zone
    bool m_isNextJunctionForced = false, m_isNextSectiontJunction = false, m_isNextSectionTunnel = false;
    bool m_isNextSectionGroundRails = false, m_isCharacterSwapPending = false, m_previousSegmentWasTunnel = false;
    bool m_isJunctionLessonAhead = true; // if it is due at all: until then the run stays slow
    int m_lastForkProcesedSegmentNumber = NoSegment;
    float m_pendingDifficulty = 1, m_maxDifficultyResetTimer = 0;

    // --- side tracks
    SideTrack m_rails{TrackType::Rails}, m_grapnel{TrackType::Grapnel};
    int m_grapnelCount = 0; // in this run
    bool m_hasSpawnedSpringOrGrapnelThisSegment = false;
};
RECORD(TracksManager::CharacterTutorialPair, m_character, m_tutorialSection)

// Sections that managers name are templates of their own.
inline Ref<TemplateSection> SectionOf(const Asset<Template>& source)
{
    return source ? source->Get<TemplateSection>() : nullptr;
}

} // namespace Velox::Track

namespace Krell {
using Velox::Track::TracksManager;
}
