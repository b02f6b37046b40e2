/*
 * Shows the friend whose score the player has to beat next, and counts the missing points down.
 * OnFrame drives it: with nobody shown it looks for a friend, otherwise it updates the number or
 * closes the panel once he is beaten. The end of the closing clip leads to FinishedClosing, which
 * picks the next friend, and Open shows him after a pause. m_changingScore lasts from Close until
 * the next friend opens or none is found, m_isWaiting only for the pause.
 */
#include "game/runscreens/hud/next_score_hud.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/text_of.h"
#include "game/profile/friends/leaderboard_controller.h"
#include "game/run/scoring.h"
#include "game/util/string_extensions.h"

namespace Krell {

DESCRIBE(NextScoreHud, Component)
{
    MEMBERS(m_hudAnimator, m_friendImage, m_friendScore, m_friendScoreBoundary, m_friendName, m_friendNameMaxLength,
            m_waitingTimeBetweenScores, m_aproachingScores)
    PRIVATE_MEMBERS(Event_FriendLeaderboardResponse)
}
DESCRIBE(NextScoreHudAnimHelper, Component) { MEMBERS(m_nextScoreHud, FinishedClosing) }

static std::shared_ptr<EventLeaderboard> Friends()
{
    auto leaderboards = LeaderboardController::Instance();
    return leaderboards ? leaderboards->ScoreLeaderboard() : nullptr;
}
static int64_t CurrentScore() { return Scoring::NotNull() ? Scoring::Instance()->GetTotalScore() : 0; }

void NextScoreHud::OnEnable()
{
    // With nobody shown, the first OnFrame goes straight to ChangeFriend.
    m_shownFriend.reset();
    m_shownMissing = m_aproachingScoreIndex = -1;
    m_changingScore = m_isWaiting = false;
    QXEventDispatch::RegisterInterest("FriendLeaderboardResponse", this);
}
void NextScoreHud::OnDisable() { QXEventDispatch::UnregisterAllInterests(this); }

// Looked up by id on each call. Rankings count from 1 and rows from 0, so a ranking of 0 gives -1.
int NextScoreHud::ShownRow() const
{
    auto board = Friends();
    return board && m_shownFriend ? board->GetRanking(*m_shownFriend) - 1 : -1;
}

void NextScoreHud::OnFrame()
{
    int row = ShownRow();
    if (row < 0) return ChangeFriend();
    int64_t missing = Friends()->GetUserScore(row) - CurrentScore();
    // While the panel closes it keeps its last number, and "close" isn't triggered again every
    // frame.
    if (m_changingScore) return;
    // A tie isn't beaten yet: 5000 against 5000 shows 0, and 5001 closes the panel.
    if (missing < 0)
        Close("0");
    else
        ShowMissing(missing);
}

// An empty lastScore leaves the number as it stands.
void NextScoreHud::Close(const std::string& lastScore)
{
    m_changingScore = true;
    if (m_friendScore && !lastScore.empty()) m_friendScore->text = lastScore;
    if (m_hudAnimator) m_hudAnimator->SetTrigger("close");
}

void NextScoreHud::ShowMissing(int64_t missing)
{
    if (m_friendScore && std::exchange(m_shownMissing, missing) != missing) m_friendScore->text = NumberText(missing);
    if (m_aproachingScoreIndex < 0 || size_t(m_aproachingScoreIndex) >= m_aproachingScores.size()) return;
    int64_t boundary = m_aproachingScores[size_t(m_aproachingScoreIndex)];
    // With 500 as the next boundary, 500 missing points stay silent and 499 announce it. One
    // boundary is announced per call, so a leap over two takes two frames.
    if (missing >= boundary) return;
    if (m_friendScoreBoundary) m_friendScoreBoundary->text = NumberText(boundary);
    if (m_hudAnimator) m_hudAnimator->SetTrigger("boundary");
    ++m_aproachingScoreIndex;
}

// The first one counts as announced: nobody is told of it as soon as the panel opens.
int NextScoreHud::GetStartingIndexForNextScore(int64_t missing) const
{
    // With boundaries of 1000, 500 and 100, 2000 or 700 missing points give 1, 300 give 2, and 50
    // give 3, which is past the end: nothing more is announced.
    int index = 1;
    for (size_t i = 0; i < m_aproachingScores.size(); ++i)
        if (m_aproachingScores[i] > missing) index = int(i) + 1;
    return index;
}

// --- the next friend -------------------------------------------------------------------------------------------------

void NextScoreHud::FinishedClosing()
{
    if (m_changingScore) ChangeFriend();
}

// Whoever has beaten them all sees nobody; new ones may come.
void NextScoreHud::ChangeFriend()
{
    // OnFrame comes here every frame while nobody is shown; without this test each one would start
    // another Open.
    if (m_isWaiting) return;
    m_shownFriend.reset();
    auto board = Friends();
    int row = board ? board->GetNextLeaderboardScoreAboveScoreIndex(CurrentScore()) : -1;
    if (row >= 0)
        StartRoutine(Open(board->GetPlayerId(row)));
    else
        m_changingScore = false;
}

Routine NextScoreHud::Open(int64_t friendId)
{
    m_isWaiting = true;
    co_await Seconds(m_waitingTimeBetweenScores);
    // Cleared before the friend is looked up, so that OnFrame can choose somebody else if he is
    // gone.
    m_isWaiting = m_changingScore = false;
    auto board = Friends();
    int row = board ? board->GetRanking(friendId) - 1 : -1;
    if (row < 0) co_return; // he has gone meanwhile
    m_shownFriend = friendId;
    ShowFriend(*board, row);
}

void NextScoreHud::ShowFriend(const EventLeaderboard& board, int row)
{
    if (m_friendImage) {
        m_friendImage->picture = board.GetUserImage(row);
        m_friendImage->SetEnabled(bool(m_friendImage->picture));
    }
    bool hasName = board.GetEntryType(row) != EventLeaderboardScore::FakeFriend;
    auto name = hasName ? StringExtensions::Shortened(board.GetUserName(row), m_friendNameMaxLength) : "";
    if (m_friendName) m_friendName->text = name;
    // The player may have passed him during the wait. The panel then opens with 0, and OnFrame
    // closes it again.
    int64_t missing = std::max<int64_t>(board.GetUserScore(row) - CurrentScore(), 0);
    m_shownMissing = missing;
    if (m_friendScore) m_friendScore->text = NumberText(missing);
    m_aproachingScoreIndex = GetStartingIndexForNextScore(missing);
    if (m_hudAnimator) m_hudAnimator->SetTrigger("open");
}

// Somebody else may be the next one now.
void NextScoreHud::Event_FriendLeaderboardResponse(const Value&)
{
    auto board = Friends();
    if (!m_shownFriend || m_changingScore || !board) return;
    int next = board->GetNextLeaderboardScoreAboveScoreIndex(CurrentScore());
    if (next < 0 || board->GetPlayerId(next) != *m_shownFriend) Close("");
}

} // namespace Krell
