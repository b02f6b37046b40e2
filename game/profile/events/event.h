// Event: a timed event as it stands on this device: what the server says of it, the player's score, the leaderboard.
//
// Entered by Enrol, it counts the next run. When that ends, its score travels in the run's own transaction. The
// EventsController owns all events; whoever keeps one keeps it alive.
#pragma once
#include "game/profile/events/event_definition.h"
#include "game/profile/events/event_leaderboard.h"
#include "game/profile/events/event_segments.h"
#include "game/profile/state/player_state_writer.h"
#include "game/views/event_view.h"

namespace Krell {

class Event final : public Object, public EventView, public std::enable_shared_from_this<Event> {
    TYPE(Event)
public:
    using Classification = EventDefinition::Classification;
    using Leaderboard = std::vector<VJVazTypes::EventLeaderboardEntry>;

    explicit Event(EventDefinition definition = {});

    // --- what it is
    const EventDefinition& Def() const { return m_definition; }
    Classification EventClassification() const { return m_definition.m_classification; }
    bool HasLeague() const { return m_definition.HasLeague(); }
    bool HasCommonTarget() const { return m_definition.HasCommonTarget(); }
    bool IsDaily() const { return m_definition.IsDaily(); }
    int EventId() const { return m_definition.m_eventId; }
    int Cost() const; // in tickets, at most as many as one can hold
    int64_t Target() const { return m_definition.Target(); }
    TimeSpan Duration() const { return m_definition.Duration(); }
    bool IsOpen() const { return m_definition.IsOpen(); }
    bool IsHidden() const { return m_definition.IsHiddenEvent(); }
    bool ShowInterstitial() const { return m_definition.ShowInterstitial(); }
    bool HasSpecialBoss() const override { return !m_definition.SpecialBoss().empty(); }
    std::string Title() const { return m_definition.Title(); }
    std::string Goal() const { return m_definition.Goal(); }
    std::string Info() const; // the objective, for players
    const std::string& BannerImageName() const { return m_definition.m_bannerImage; }
    Asset<Picture> Image() const;
    Asset<Picture> RankIcon() const { return m_rankImage; }

    // --- when
    TimeSpan TimeRemaining() const; // negative: it is over
    TimeSpan TimeUntilStart() const { return m_definition.TimeUntilStart(); }
    bool HasStarted() const;
    bool HasExpired() const;
    bool HasFinished() const;
    std::string TimeRemainingSimple() const;
    std::string TimeStatus() const;

    // --- taking part
    bool IsEligible() const; // by level and by who leads the team
    void Enrol();            // the next run counts, also when the event ends before it
    void Withdraw();         // it doesn't
    bool Enrolled() const { return m_enrolled; }
    int RankAtStart() const { return m_rankAtStart; } // the league; -1: never entered
    int League() const;                               // where he stands or, before he enters, would stand; from 0

    // --- progress, with what the run under way has brought so far
    int Progress() const; // at most the largest int
    int64_t ProgressEstimate() const;
    float PercentageComplete() const;
    int GetNumProgressRewards() const { return int(m_definition.m_progressRewards.size()); }
    int GetNumRankingRewards() const { return int(m_definition.m_rankingRewards.size()); }
    int GetNumProgressRewardsCompleted() const;
    bool AllProgressRewardsCompleted() const;
    const EventReward* GetProgressReward(int index) const;
    const EventReward* GetRankingReward(int index) const;
    bool IsProgressRewardAwarded(int index) const;
    bool IsRankingRewardAwarded(int index) const;
    EventReward::Prize TopPrize() const;
    const std::string& LatestReward() const { return m_latestReward; } // a product; empty: none yet
    bool PromotionConfirmed() const { return m_promotionConfirmed; }

    // --- among the others
    struct Ranking {
        int position = 0, total = 0; // from 1; 0: not known
    };
    Ranking LocalPlayerRanking() const; // of a global event: among its segments, by his own score
    int RankingChange() const;          // places won since StoreLeaderboardPosition
    void StoreLeaderboardPosition();
    int EstimateRank(int64_t score) const; // the place that this score would take
    bool IsRankingPlaceRewarded(int rank) const;
    int CalcRewardIndexFromRank(int rank) const; // rank from 0
    int CalcNumRanksForRewardIndex(int index) const;
    const EventLeaderboard* GetLeaderboard() const { return m_leaderboard ? &*m_leaderboard : nullptr; }
    int GetNumEntriesInLeaderboard() const;
    int64_t GetLocalPlayerScore() const; // in the table
    int64_t OwnScore() const;            // the same, or without a table what the player himself has brought
    int GetPromotionRank() const;        // down to which place one rises to the next league; 0: nobody
    std::string GetUserName(int index) const { return m_leaderboard ? m_leaderboard->GetUserName(index) : ""; }
    Asset<Picture> GetUserImage(int index) const;
    int64_t GetPlayerId(int index) const { return m_leaderboard ? m_leaderboard->GetPlayerId(index) : -1; }
    int64_t GetUserScore(int index) const { return m_leaderboard ? m_leaderboard->GetUserScore(index) : -1; }
    bool IsUserVip(int) const { return false; } // events don't show it
    bool IsPlayerSegment(int index) const;
    float GetSegmentPercentage(int index) const;
    float CalcPlayerGlobalPercentage() const; // he is among the best so many percent

    // --- from the controller
    void Update();
    void ConcludeEvent(bool expired);
    void CloseEvent();
    void SetProgress(int64_t progress);
    void SetGlobalProgress(int64_t progress, int64_t velocity);
    void SetSegments(const std::vector<VJVazTypes::EventSegmentEntry>& segments);
    void SetLeaderboard(const Leaderboard& entries, int rankUpThreshold, bool closed);
    void SetBannerImage(Asset<Picture> image) { m_bannerImage = std::move(image); }
    void SetRankImage(Asset<Picture> image) { m_rankImage = std::move(image); }
    void SetLatestReward(std::string productId) { m_latestReward = std::move(productId); }
    void SetPromotionConfirmed() { m_promotionConfirmed = true; }
    void UpdateDefinition(EventDefinition definition); // a run under way goes on by the rules that it began with
    void Drop() { m_isDropped = true; }                // the server knows it no more
    bool IsDropped() const { return m_isDropped; }
    void SetupNotifications() const;
    void OnPropertyStoreSave(QXPropertyList& list, const std::string& prefix) const;
    static std::shared_ptr<Event> OnPropertyStoreLoad(const QXPropertyList& list, const std::string& prefix);

    EventDefinition m_definition;
    std::string m_latestReward;

private:
    void ListenToRuns();
    int64_t CriteriaProgress() const;
    bool RightCharacterLeads() const;
    int64_t RunCounter() const;
    int64_t WithRun(int64_t before) const;
    std::string InfoFor(int64_t target) const;
    bool CountStages();
    void SkipStages();
    void AnnounceStages();
    void WarnBeforeTheEnd() const;
    void Conclude(bool expired);
    void BookRun(PlayerStateWriter& writer);
    void UpdateOwnRow();
    void Event_StartRunning();
    void Event_EndRunning(PlayerStateWriter* writer, const std::string& reason);
    void Event_TeamSwapCharacterSelected();
    bool IsConcluded() const { return m_finished || m_definition.IsClosed(); }

    int m_rewardProgress = 0;                          // stages announced so far
    int64_t m_progress = 0;                            // the score
    int64_t m_storedProgress = 0;                      // of the criterion, when counting began
    int64_t m_storedScore = 0;                         // of this run, up to where the required character left the lead
    int64_t m_mostOfRun = 0;                           // a hit sets the distance without one back
    double m_globalProgress = 0, m_globalVelocity = 0; // everybody's, and how much it grows in an hour
    int m_currentLeaderboardPosition = 0, m_rankAtStart = -1;
    bool m_finished = false, m_enrolled = false, m_running = false, m_promotionConfirmed = false, m_isDropped = false;
    std::optional<EventDefinition> m_nextDefinition; // from the end of the run on
    std::optional<EventLeaderboard> m_leaderboard;
    EventSegments m_segments;
    CharacterDefines::Type m_currentCharacterType = CharacterDefines::Type::None; // who leads
    Asset<Picture> m_bannerImage, m_rankImage;
};

} // namespace Krell
