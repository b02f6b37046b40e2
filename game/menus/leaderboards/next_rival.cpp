/*
 * Works out who stands right above the player in the friends' table and how many points it takes
 * to pass him, once when enabled and again on each response with that table.
 */
#include "game/menus/leaderboards/next_rival.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language.h"
#include "game/profile/friends/leaderboard_controller.h"
#include "game/vaz/server_dispatch.h"

namespace Krell {

DESCRIBE(NextRival, Component)
{
    MEMBERS(m_noFace)
    READONLY(IsThere, IsThere)
    READONLY(Face, Face)
    READONLY(Missing, Missing)
    PRIVATE_MEMBERS(Event_FriendLeaderboardResponse)
}

void NextRival::OnEnable()
{
    QXEventDispatch::RegisterInterest("FriendLeaderboardResponse", this, QXEventDispatch::Priority::Low);
    Find();
}
void NextRival::OnDisable() { QXEventDispatch::UnregisterAllInterests(this); }

void NextRival::Find()
{
    auto leaderboards = LeaderboardController::Instance();
    if (!leaderboards) return;
    auto board = leaderboards->ScoreLeaderboard();
    // Turns a ranking that counts from 1 into an index from 0. First place gives 0, which leaves
    // no row above.
    int own = board->GetRanking(ServerDispatch::SafeLocalPlayerID()) - 1;
    m_isThere = own > 0;
    if (!m_isThere) return;
    auto face = board->GetUserImage(own - 1);
    m_face = face ? face : m_noFace;
    // The extra point is for passing the rival, not just drawing level: 500 against 480 gives 21.
    auto missing = board->GetUserScore(own - 1) - board->GetUserScore(own) + 1;
    auto language = QXLanguage::Utilities();
    m_missing = "+" + (language ? language->FormatNumber(missing) : ToText(missing));
}

} // namespace Krell
