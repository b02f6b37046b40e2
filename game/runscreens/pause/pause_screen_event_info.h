// PauseScreenEventInfo: how the player stands in the event that he runs for, on the pause page. In a ranking he sees
// those next to him, at the place that his running score would take; in other events the prize that comes next.
#pragma once
#include "engine/ui/text.h"
#include "game/profile/events/event.h"

namespace Krell {

// The rows of a ranking around the player: which row of the table each shows, -1 being the player, and at which place.
struct RankingNeighbours {
    struct Row {
        int index = -2, rank = 0; // -2: nobody
        bool IsShown() const { return index != -2; }
        bool operator==(const Row&) const = default;
    };
    std::array<Row, 3> rows; // from above
    // Where the table has him, with his score of now; `place` from 1.
    static RankingNeighbours OnBoard(int place, int total);
    // Where he would stand: `stalePlace` is that of an older score of his, or 0.
    static RankingNeighbours Estimated(int rank, int stalePlace, int total);
};

class PauseScreenEventInfo : public Component {
    TYPE(PauseScreenEventInfo)
public:
    void OnEnable() override;
    void OnFrame() override;

private:
    void ShowRanking(const std::shared_ptr<Event>& event);
    void ShowProgress(const Event& event);
    void ShowNextReward(const std::shared_ptr<Event>& event, int rank, const RankingNeighbours& neighbours);

    Ref<Text> m_label, m_timeLeft, m_rankingInfoText;
    Ref<SceneObject> m_scrollPanel, m_progress, m_ranking, m_promotionDivider;
    Ref<SceneObject> m_nextRewardPlayerRankingEntry, m_playerAboveRankingEntry, m_playerRankingEntry,
        m_playerBelowRankingEntry;
    Ref<SceneObject> m_currentProgressPrizeBox, m_nextProgressPrizeBox; // each with an EventPrizebox
};

} // namespace Krell
