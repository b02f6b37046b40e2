/*
 * Fills the event panel of the pause page when it is switched on, and keeps the remaining time up
 * to date each frame. An event without a league shows its progress and two prizes; one with a
 * league shows the player between his neighbours and whom to pass for a better prize. If the board
 * lags behind the score of this run, the place is estimated and the rows are rearranged to fit.
 */
#include "game/runscreens/pause/pause_screen_event_info.h"
#include "game/menus/events/event_progress.h"
#include "game/menus/leaderboards/ranking_event_entry.h"
#include "game/profile/events/events_controller.h"

namespace Krell {

DESCRIBE(PauseScreenEventInfo, Component)
{
    MEMBERS(m_label, m_timeLeft, m_rankingInfoText, m_scrollPanel, m_progress, m_ranking, m_promotionDivider,
            m_nextRewardPlayerRankingEntry, m_playerAboveRankingEntry, m_playerRankingEntry, m_playerBelowRankingEntry,
            m_currentProgressPrizeBox, m_nextProgressPrizeBox)
}

// Two places before the end the player moves down to the last row.
RankingNeighbours RankingNeighbours::OnBoard(int place, int total)
{
    // Places count from 1, indices from 0. Of 10 players, place 5 gives places 4 to 6 and place 9
    // gives 7 to 9. With 2 players, place 2 starts at index -1, so the top row stays empty.
    int first = place == 1 ? 0 : place < total - 1 ? place - 2 : place - 3;
    RankingNeighbours found;
    for (int i = 0; i < 3; ++i)
        if (int index = first + i; index >= 0 && index < total) found.rows[size_t(i)] = {index, index + 1};
    return found;
}

RankingNeighbours RankingNeighbours::Estimated(int rank, int stalePlace, int total)
{
    // Board indices without the player's outdated entry; -1 is put in where he belongs now. Of 5
    // players, with the old place 4 and rank 2, it becomes 0, -1, 1, 2, 4.
    std::vector<int> table;
    for (int i = 0; i < total; ++i)
        if (i != stalePlace - 1) table.push_back(i);
    // The rank may lie beyond the board; he then comes last.
    int own = std::clamp(rank - 1, 0, int(table.size()));
    table.insert(table.begin() + own, -1);

    int first = std::clamp(own - 1, 0, std::max(0, int(table.size()) - 3));
    RankingNeighbours found;
    // Ranks are counted from the player's own: rank 50 after a board of 20 without him gives 48,
    // 49 and 50.
    for (int i = 0; i < 3 && first + i < int(table.size()); ++i)
        found.rows[size_t(i)] = {table[size_t(first + i)], rank + first + i - own};
    return found;
}

void PauseScreenEventInfo::OnFrame()
{
    auto event = *EventsController::m_lastActiveEvent;
    if (event && m_timeLeft) m_timeLeft->text = event->TimeStatus();
}

void PauseScreenEventInfo::OnEnable()
{
    auto event = *EventsController::m_lastActiveEvent;
    if (!event) return;
    bool isRanking = event->HasLeague();
    if (m_label) m_label->text = event->Title();
    if (m_ranking) m_ranking->SetActive(isRanking);
    if (m_progress) m_progress->SetActive(!isRanking);
    if (!isRanking) return ShowProgress(*event);
    if (m_rankingInfoText) m_rankingInfoText->text = event->Info();
    ShowRanking(event);
}

// A negative index hides the box.
static void ShowPrize(const Ref<SceneObject>& object, int index)
{
    auto box = object ? object->Get<EventPrizebox>() : nullptr;
    if (!box) return;
    object->SetActive(index >= 0);
    if (index >= 0) box->SetPrize(index);
}

// The prize that comes next, and the one that was won last.
void PauseScreenEventInfo::ShowProgress(const Event& event)
{
    // Stops at the first prize not yet awarded. With 2 of 4 awarded, next is 2 and the last won is
    // 1; with none the last won is hidden, with all 4 the next.
    int next = 0, count = event.GetNumProgressRewards();
    while (next < count && event.IsProgressRewardAwarded(next)) ++next;
    ShowPrize(m_nextProgressPrizeBox, next < count ? next : -1);
    ShowPrize(m_currentProgressPrizeBox, next - 1);
    if (auto bar = m_progress ? m_progress->GetBelow<EventProgress>() : nullptr) bar->Refresh();
}

// Gives a picker only for a row that is to be seen, so callers fill no hidden ones.
static RankingEventEntryPicker* Shown(const Ref<SceneObject>& row, bool isShown)
{
    if (!row) return nullptr;
    row->SetActive(isShown);
    return isShown ? row->Get<RankingEventEntryPicker>().Get() : nullptr;
}

void PauseScreenEventInfo::ShowRanking(const std::shared_ptr<Event>& event)
{
    auto [place, total] = event->LocalPlayerRanking();
    int score = event->Progress();
    // The board is current if it already holds at least the present score: 900 there against 1000
    // now means estimating. Without a place there is no score to look up.
    bool isCurrent = place >= 1 && event->GetUserScore(place - 1) >= score;
    int rank = isCurrent ? place : event->EstimateRank(score);
    auto found =
        isCurrent ? RankingNeighbours::OnBoard(place, total) : RankingNeighbours::Estimated(rank, place, total);

    const Ref<SceneObject>* rows[] = {&m_playerAboveRankingEntry, &m_playerRankingEntry, &m_playerBelowRankingEntry};
    for (size_t i = 0; i < 3; ++i) {
        auto& row = found.rows[i];
        auto* picker = Shown(*rows[i], row.IsShown());
        // In an estimate the index can be -1, the player himself, and the rank differs from the
        // board's, so both are handed over.
        if (picker) isCurrent ? picker->setup(event, row.index) : picker->FakeEntry(event, row.rank, row.index);
    }
    ShowNextReward(event, rank, found);
}

// Whom to pass for the next better prize: the last one who gets it, unless he is among the neighbours already.
void PauseScreenEventInfo::ShowNextReward(const std::shared_ptr<Event>& event, int rank,
                                          const RankingNeighbours& neighbours)
{
    int tier = event->CalcRewardIndexFromRank(rank - 1);
    auto* better = tier > 0 ? event->GetRankingReward(tier - 1) : nullptr;
    // A threshold of 10 means index 9. In the best tier there is nothing better, and index 0, the
    // leader, is taken.
    int index = better ? better->Threshold() - 1 : 0;
    bool isNeighbour =
        std::ranges::any_of(neighbours.rows, [=](auto& row) { return row.IsShown() && row.index == index; });
    // The index must lie on the board, which may hold fewer players than the prize's threshold.
    bool isShown = rank > 2 && index < event->LocalPlayerRanking().total && !isNeighbour;
    if (auto* picker = Shown(m_nextRewardPlayerRankingEntry, isShown)) picker->setup(event, index);
    if (m_promotionDivider) m_promotionDivider->SetActive(isShown);
}

} // namespace Krell
