// NextScoreHud: how many points are missing to the next friend's best score. When he is beaten, the panel closes and
// opens with the next one.
#pragma once
#include "engine/animation/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/profile/events/event_leaderboard.h"

namespace Krell {

class NextScoreHud : public Component {
    TYPE(NextScoreHud)
public:
    void FinishedClosing();

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void ChangeFriend();
    Routine Open(int64_t friendId);
    void Close(const std::string& lastScore);
    int ShownRow() const; // -1: nobody is shown
    void ShowFriend(const EventLeaderboard& board, int row);
    void ShowMissing(int64_t missing);
    int GetStartingIndexForNextScore(int64_t missing) const;
    void Event_FriendLeaderboardResponse(const Value& response);

    Ref<Animator> m_hudAnimator; // with the triggers "open", "close" and "boundary"
    Ref<Image> m_friendImage;
    Ref<Text> m_friendScore, m_friendScoreBoundary, m_friendName;
    int m_friendNameMaxLength = 10;          // letters
    float m_waitingTimeBetweenScores = 0.5f; // seconds
    std::vector<int64_t> m_aproachingScores; // announced when so many points are left; the highest first
    int m_aproachingScoreIndex = -1;         // the next of them
    std::optional<int64_t> m_shownFriend;    // his id: the table may be sorted anew at any time
    int64_t m_shownMissing = -1;
    bool m_changingScore = false, m_isWaiting = false;
};

// On the animated object, whose closing clip calls it.
class NextScoreHudAnimHelper : public Component {
    TYPE(NextScoreHudAnimHelper)
public:
    void FinishedClosing()
    {
        if (m_nextScoreHud) m_nextScoreHud->FinishedClosing();
    }

private:
    Ref<NextScoreHud> m_nextScoreHud;
};

} // namespace Krell
