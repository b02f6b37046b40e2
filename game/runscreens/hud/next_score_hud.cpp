#include "game/runscreens/hud/next_score_hud.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/scoring.h"
#include "game/services/leaderboard_controller.h"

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

static std::string Shortened(const std::string& name, int letters)
{
    size_t end = 0;
    for (int count = 0; end < name.size(); ++end)
        if ((name[end] & 0xc0) != 0x80 && ++count > letters) return name.substr(0, end) + "…";
    return name;
}

void NextScoreHud::OnEnable()
{
    m_shownFriend.reset();
    m_shownMissing = m_aproachingScoreIndex = -1;
    m_noNextScore = m_changingScore = m_isWaiting = false;
    QXEventDispatch::RegisterInterest("FriendLeaderboardResponse", this);
}
void NextScoreHud::OnDisable() { QXEventDispatch::UnregisterAllInterests(this); }

int NextScoreHud::ShownRow() const
{
    auto board = Friends();
    return board && m_shownFriend ? board->GetRanking(*m_shownFriend) - 1 : -1;
}

void NextScoreHud::OnFrame()
{
    int row = ShownRow();
    if (row < 0) return StartChange();
    int64_t missing = Friends()->GetUserScore(row) - CurrentScore();
    if (m_changingScore || m_noNextScore) return;
    if (missing < 0) {
        m_changingScore = true;
        if (m_friendScore) m_friendScore->text = "0";
        if (m_hudAnimator) m_hudAnimator->SetTrigger("close");
    } else
        ShowMissing(missing);
}

void NextScoreHud::ShowMissing(int64_t missing)
{
    if (m_friendScore && std::exchange(m_shownMissing, missing) != missing) m_friendScore->text = ToText(missing);
    if (m_aproachingScoreIndex < 0 || size_t(m_aproachingScoreIndex) >= m_aproachingScores.size()) return;
    int64_t boundary = m_aproachingScores[size_t(m_aproachingScoreIndex)];
    if (missing >= boundary) return;
    if (m_friendScoreBoundary) m_friendScoreBoundary->text = ToText(boundary);
    if (m_hudAnimator) m_hudAnimator->SetTrigger("boundary");
    ++m_aproachingScoreIndex;
}

// The first one counts as announced: nobody is told of it as soon as the panel opens.
int NextScoreHud::GetStartingIndexForNextScore(int64_t missing) const
{
    int index = 1;
    for (size_t i = 0; i < m_aproachingScores.size(); ++i)
        if (m_aproachingScores[i] > missing) index = int(i) + 1;
    return index;
}

// --- the next friend -------------------------------------------------------------------------------------------------

void NextScoreHud::FinishedClosing()
{
    if (m_changingScore) StartChange();
}
void NextScoreHud::StartChange()
{
    if (!m_isWaiting) StartRoutine(ChangeFriend());
}

Routine NextScoreHud::ChangeFriend()
{
    auto board = Friends();
    int row = board ? board->GetNextLeaderboardScoreAboveScoreIndex(CurrentScore()) : -1;
    m_noNextScore = row < 0;
    m_shownFriend.reset();
    if (m_noNextScore) {
        m_changingScore = false;
        co_return;
    }
    int64_t id = board->GetPlayerId(row);
    m_isWaiting = true;
    co_await Seconds(m_waitingTimeBetweenScores);
    m_isWaiting = m_changingScore = false;
    board = Friends();
    row = board ? board->GetRanking(id) - 1 : -1;
    if (row < 0) co_return; // he has gone meanwhile
    m_shownFriend = id;
    ShowFriend(*board, row);
}

void NextScoreHud::ShowFriend(const EventLeaderboard& board, int row)
{
    if (m_friendImage) {
        m_friendImage->picture = board.GetUserImage(row);
        m_friendImage->SetEnabled(bool(m_friendImage->picture));
    }
    bool hasName = board.GetEntryType(row) != EventLeaderboardScore::FakeFriend;
    if (m_friendName) m_friendName->text = hasName ? Shortened(board.GetUserName(row), m_friendNameMaxLength) : "";
    int64_t missing = std::max<int64_t>(board.GetUserScore(row) - CurrentScore(), 0);
    m_shownMissing = missing;
    if (m_friendScore) m_friendScore->text = ToText(missing);
    m_aproachingScoreIndex = GetStartingIndexForNextScore(missing);
    if (m_hudAnimator) m_hudAnimator->SetTrigger("open");
}

// Somebody else may be the next one now.
void NextScoreHud::Event_FriendLeaderboardResponse(const Value&)
{
    auto board = Friends();
    if (!m_shownFriend || m_changingScore || !board) return;
    int next = board->GetNextLeaderboardScoreAboveScoreIndex(CurrentScore());
    if (next >= 0 && board->GetPlayerId(next) == *m_shownFriend) return;
    m_changingScore = true;
    if (m_hudAnimator) m_hudAnimator->SetTrigger("close");
}

} // namespace Krell
