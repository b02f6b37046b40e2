// Where the player stands in an event: his progress, its prizes, and his place among the others.
#include "game/profile/events/event.h"
#include "game/profile/events/event_limits.h"
#include "game/profile/events/events_controller.h"
#include "game/vaz/messages/event_messages.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_events.h"

namespace Krell {

// --- progress and prizes ---------------------------------------------------------------------------------------------

static int64_t ToWhole(double number)
{
    constexpr double kMost = 9.2e18;
    return int64_t(std::clamp(number, -kMost, kMost));
}

int64_t Event::WithRun(int64_t before) const
{
    int64_t run = m_running ? RunCounter() : 0;
    return m_definition.UpdateScoreNotAdd() ? std::max(before, run) : EventLimits::Sum(before, run);
}
int64_t Event::ProgressEstimate() const { return WithRun(HasCommonTarget() ? ToWhole(m_globalProgress) : m_progress); }
int Event::Progress() const { return Saturate<int>(ProgressEstimate()); }
float Event::PercentageComplete() const
{
    double target = double(Target()), progress = double(ProgressEstimate());
    return target > 0 ? float(std::clamp(progress / target * 100, 0., 100.)) : 0;
}

static const EventReward* At(const EventRewards& rewards, int index)
{
    return index >= 0 && index < int(rewards.size()) ? &rewards[size_t(index)] : nullptr;
}
// The first tier above a number; the number of tiers when it is above them all.
static int FirstAbove(const EventRewards& rewards, int64_t number)
{
    auto above = std::ranges::find_if(rewards, [=](auto& tier) { return tier.Threshold() > number; });
    return int(above - rewards.begin());
}

int Event::GetNumProgressRewardsCompleted() const
{
    int64_t progress = ProgressEstimate();
    return progress ? FirstAbove(m_definition.m_progressRewards, progress) : 0;
}
bool Event::AllProgressRewardsCompleted() const { return IsProgressRewardAwarded(GetNumProgressRewards() - 1); }
const EventReward* Event::GetProgressReward(int index) const { return At(m_definition.m_progressRewards, index); }
const EventReward* Event::GetRankingReward(int index) const { return At(m_definition.m_rankingRewards, index); }
bool Event::IsProgressRewardAwarded(int index) const
{
    auto* tier = GetProgressReward(index);
    return tier && ProgressEstimate() >= tier->Threshold();
}
bool Event::IsRankingRewardAwarded(int index) const
{
    auto* tier = GetRankingReward(index);
    return tier && ProgressEstimate() >= tier->Threshold();
}
EventReward::Prize Event::TopPrize() const
{
    if (!m_definition.m_progressRewards.empty()) return m_definition.m_progressRewards.back().GetTopPrize();
    return m_definition.m_rankingRewards.empty() ? EventReward::Prize()
                                                 : m_definition.m_rankingRewards.front().GetTopPrize();
}

// --- ranks -----------------------------------------------------------------------------------------------------------

int Event::League() const
{
    auto server = ServerDispatchEvents::Instance();
    return m_rankAtStart >= 0 ? m_rankAtStart : server ? server->PlayerRank() : 0;
}
// Above the top league there is none, whatever number the server sends.
int Event::GetPromotionRank() const
{
    bool canRise = HasLeague() && m_leaderboard && League() < EventsController::MaxRankIcons - 1;
    return canRise ? m_leaderboard->GetPromotionRank() : 0;
}

bool Event::IsRankingPlaceRewarded(int rank) const
{
    auto& tiers = m_definition.m_rankingRewards;
    return !tiers.empty() && tiers.back().Threshold() >= rank;
}
int Event::CalcRewardIndexFromRank(int rank) const
{
    auto& tiers = m_definition.m_rankingRewards;
    return tiers.empty() ? -1 : FirstAbove(tiers, rank);
}
int Event::CalcNumRanksForRewardIndex(int index) const
{
    if (HasCommonTarget()) return 1;
    auto *tier = GetRankingReward(index), *previous = GetRankingReward(index - 1);
    if (!tier) return 0;
    return Saturate<int>(int64_t(tier->Threshold()) - (previous ? previous->Threshold() : 0));
}

Event::Ranking Event::LocalPlayerRanking() const
{
    if (HasCommonTarget() && !m_segments.IsEmpty())
        return {m_segments.CalcSegment(WithRun(m_progress)) + 1, m_segments.GetNumEntries()};
    if (HasCommonTarget() || !m_leaderboard) return {};
    return {m_leaderboard->GetRanking(ServerDispatch::SafeLocalPlayerID()), m_leaderboard->GetNumEntries()};
}
void Event::StoreLeaderboardPosition()
{
    if (m_leaderboard) m_currentLeaderboardPosition = m_leaderboard->GetRanking(ServerDispatch::SafeLocalPlayerID());
}
int Event::RankingChange() const
{
    if (!m_leaderboard) return 0;
    int position = m_leaderboard->GetRanking(ServerDispatch::SafeLocalPlayerID());
    if (m_currentLeaderboardPosition) return m_currentLeaderboardPosition - position;
    return position > 0 ? 1 : 0;
}
int Event::EstimateRank(int64_t score) const
{
    int rank = 1;
    while (rank <= GetNumEntriesInLeaderboard() && GetUserScore(rank - 1) > score) ++rank;
    return rank;
}

int Event::GetNumEntriesInLeaderboard() const
{
    if (HasCommonTarget()) return m_segments.GetNumEntries();
    return m_leaderboard ? m_leaderboard->GetNumEntries() : 0;
}
int64_t Event::GetLocalPlayerScore() const
{
    int rank = m_leaderboard ? m_leaderboard->GetRanking(ServerDispatch::SafeLocalPlayerID()) : 0;
    return rank ? m_leaderboard->GetUserScore(rank - 1) : 0;
}
int64_t Event::OwnScore() const { return m_leaderboard ? GetLocalPlayerScore() : m_progress; }
Asset<Picture> Event::GetUserImage(int index) const
{
    return m_leaderboard ? m_leaderboard->GetUserImage(index) : nullptr;
}

bool Event::IsPlayerSegment(int index) const
{
    int64_t own = WithRun(m_progress);
    return own > 0 && !m_segments.IsEmpty() && m_segments.CalcSegment(own) == index;
}
float Event::GetSegmentPercentage(int index) const
{
    return m_segments.IsEmpty() ? 0 : m_segments.GetPercentage(index);
}
float Event::CalcPlayerGlobalPercentage() const { return m_segments.CalcPercentage(WithRun(m_progress)); }

} // namespace Krell
