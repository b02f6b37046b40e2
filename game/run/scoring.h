// Scoring: books everything that scores in a run, with the multipliers of that moment, and keeps the rings that the
// runner holds until a junction banks them.
//
//     Scoring::Instance()->AddScore(ScoreCriteria::Hoop, 1);
//
// Points are kept for each character that ran; they stay readable after the run, until the next one starts.
#pragma once
#include "engine/base/signal.h"
#include "game/core/scene_singleton.h"
#include "game/foundation/character_defines.h"
#include "game/profile/state/player_state_writer.h"
#include "game/vaz/team_snapshot.h"
#include "game/views/score_criteria.h"

namespace Krell {

class Scoring : public SceneSingleton<Scoring> {
    TYPE(Scoring)
public:
    using ScoreCriteria = Krell::ScoreCriteria;

    struct CharacterScore {
        std::array<float, ScoreCriteriaCount> m_scoringEventsAmount{}, m_scoringEventsValues{};
        int64_t GetScoringEventsAmount(ScoreCriteria criteria) const; // to the nearest, halves to even
        int64_t GetScore(ScoreCriteria criteria) const;
        int64_t GetTotalScore() const;
    };

    // --- booking; nothing changes while no run is under way
    void AddScore(ScoreCriteria criteria, float quantity);
    // With a score of its own for each unit. Returns by how much the score grew.
    int32_t AddSpecificScoreBeforeMultipliers(ScoreCriteria criteria, float quantity, float scorePerUnit);
    Signal<ScoreCriteria, float, int32_t> OnScoreAdded; // quantity, growth of the score; after every booking

    // --- the score
    int64_t GetTotalScore() const { return m_currentScore; }
    int64_t GetTotalScoreFromCriteria(ScoreCriteria criteria) const;
    int64_t GetCharacterScore(CharacterDefines::Type character) const; // 0 when he did not run
    int64_t GetCharacterScoreComponent(CharacterDefines::Type character, ScoreCriteria criteria) const;
    const CharacterScore* FindCharacterScore(CharacterDefines::Type character) const;
    bool CurrentScoreIsBestScore() const { return m_currentScore == BestScore(); }
    int64_t BestScore() const;                                        // of the profile
    bool NewBestScore() const { return m_newBestScore; }              // the last run beat it
    int64_t PreviousBestScore() const { return m_previousBestScore; } // before this run
    bool CanBeBestScore() const { return m_canBeBestScore; }          // an event's run can't
    float TeamScoreMultiplier() const { return 1; }
    float TurboBoostScoreForThisRunOnly() const { return m_turboBoostScore; }
    const TeamSnapshot& GetStartingTeamSnapshot() const { return m_startingTeamSnapshot; }

    // --- rings
    int32_t CurrentHeldRings() const { return m_currentHeldRings; } // since they were last banked or lost
    void BankRings() { BankRingsAmount(m_currentHeldRings); }
    void BankRingsAmount(int amount);
    int MaxRingsBankingMultiplier() const { return m_maxRingsBankingMultiplier; }
    void ResetCurrentHeldRings() { m_currentHeldRings = 0; } // they were scattered

    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    float Multipliers(ScoreCriteria criteria, float& lineUp) const;
    int32_t Refresh(ScoreCriteria criteria, float quantity);
    CharacterScore& ScoreOfRunner();
    void CountTime();
    void CountDistance();
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    void Event_StartRunning();
    void Event_EndRunning(PlayerStateWriter* writer, const std::string& reason);
    void Event_StartTeamSwap() { m_swapping = true; }
    void Event_EndTeamSwap();
    void Event_StartBankRings();
    void Event_ExitTunnel();

    std::vector<float> m_baseScoreValues; // by criterion; 1 beyond the end
    int m_maxRingsBankingMultiplier = 5;

    std::map<CharacterDefines::Type, CharacterScore> m_characterScores; // of those who have run
    int64_t m_currentScore = 0, m_previousBestScore = 0;
    int32_t m_currentHeldRings = 0;
    float m_turboBoostScore = 0, m_pendingTime = 0, m_pendingDistance = 0;
    bool m_running = false, m_swapping = false, m_newBestScore = false, m_canBeBestScore = true;
    TeamSnapshot m_startingTeamSnapshot;
};

} // namespace Krell
