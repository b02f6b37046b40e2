#include "game/menus/leaderboards/leaderboard_ui_controller.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/platform.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/friends/leaderboard_controller.h"
#include "game/ui/general_information_helper.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_friends.h"

namespace Krell {

using Priority = QXEventDispatch::Priority;
using enum EventLeaderboardScore::LeaderboardEntryType;

DESCRIBE(LeaderboardUIController, Component)
{
    MEMBERS(m_isAlwaysFriendsLeaderboard, m_playerLeaderboardEntry, m_friendLeaderboardEntry,
            m_fakeFriendLeaderboardEntry, m_friendRequestLeaderboardEntry, m_leaderboardObject, m_focus, m_rectFocus,
            m_pullDownRefresh, m_refreshAnimation, m_leagueRankIcon)
    MEMBERS(m_rowHeight, m_spacing, m_topPadding, m_bottomPadding, m_upperMarginIncrease,
            m_leaderboardFetchFrequencyInSeconds, m_marginLerpTime, m_onReloadingLeaderboard,
            m_onFinishedReloadingLeaderboard)
    MEMBERS(Rebuild, ShowNews, RefreshLeaderbaord, RefreshAnimationGoingUp, RefreshAnimationFinihed)
    READONLY(FriendCode, FriendCode)
    READONLY(StartedRefreshScroll, StartedRefreshScroll)
    READONLY(RefreshScrollProgress, RefreshScrollProgress)
    READONLY(RefreshReady, RefreshReady)
    READONLY(IsRefreshing, IsRefreshing)
    PRIVATE_MEMBERS(Event_FriendLeaderboardResponse, Event_LeaderboardRequest, Event_AddCustomFriendResponse,
                    Event_LeaderboardFriendRequestChanged, Event_OnSocialLogoutSuccess, Event_OnSocialLoginSuccess)
}

void LeaderboardUIController::OnCreate() { m_originalPadding = m_topPadding; }

void LeaderboardUIController::OnEnable()
{
    QXEventDispatch::RegisterInterest("FriendLeaderboardResponse", this, Priority::Lowest);
    QXEventDispatch::RegisterInterest("LeaderboardRequest", this);
    QXEventDispatch::RegisterInterest("AddCustomFriendResponse", this, Priority::Lowest);
    QXEventDispatch::RegisterInterest("LeaderboardFriendRequestChanged", this);
    QXEventDispatch::RegisterInterest("OnSocialLogoutSuccess", this, Priority::Low);
    QXEventDispatch::RegisterInterest("OnSocialLoginSuccess", this, Priority::Low);
}
void LeaderboardUIController::OnDisable() { QXEventDispatch::UnregisterAllInterests(this); }

static void Fetch(float waitTime)
{
    if (auto leaderboards = LeaderboardController::Instance()) leaderboards->RequestFetchFriendsLeaderboard(waitTime);
}

void LeaderboardUIController::OnFrame()
{
    Fetch(m_leaderboardFetchFrequencyInSeconds);
    if (m_friendRequestTimer <= 0 || (m_friendRequestTimer -= Time::Delta()) > 0) return;
    m_forceNoFocusNext = true;
    m_lastRequestedFriendCode.clear();
}

void LeaderboardUIController::OnAfterFrame() { PlaceRows(); }

// --- what the list shows ---------------------------------------------------------------------------------------------

void LeaderboardUIController::SetupLeaderboard(bool isRefresh, std::shared_ptr<Event> event, bool noFocus)
{
    if (!isRefresh) {
        m_eventToUse = std::move(event);
        TakeBackRows();
    }
    m_leaderboard = ChooseLeaderboard();
    if (!isRefresh) SetupSpecificLeaderboard();
    Focus(noFocus);
    m_forceNoFocusNext = m_refreshing = false;
}

std::shared_ptr<EventLeaderboard> LeaderboardUIController::ChooseLeaderboard()
{
    if (!m_isAlwaysFriendsLeaderboard && *EventsController::m_eventRunEnded && !m_eventToUse)
        m_eventToUse = *EventsController::m_eventRunEnded;
    m_shownEvent = m_eventToUse;
    auto icon = m_shownEvent ? m_shownEvent->RankIcon() : nullptr;
    if (m_leagueRankIcon) {
        m_leagueRankIcon->Owner().SetActive(bool(icon));
        if (icon) m_leagueRankIcon->picture = icon;
    }
    // A table may be sorted anew at any time; a list shows the one that it was built from.
    auto leaderboards = LeaderboardController::Instance();
    auto* board = m_shownEvent ? m_shownEvent->GetLeaderboard()
                  : leaderboards ? leaderboards->ScoreLeaderboard().get()
                                 : nullptr;
    return board ? std::make_shared<EventLeaderboard>(*board) : nullptr;
}

void LeaderboardUIController::SetupSpecificLeaderboard()
{
    m_entries.clear();
    for (int i = 0; m_leaderboard && i < m_leaderboard->GetNumEntries(); ++i)
        if (m_leaderboard->GetEntryRequestStatus(i) != FriendRequestStatus::Deleted) m_entries.push_back(i);
    FitContent();
    PlaceRows();
}

void LeaderboardUIController::FitContent()
{
    auto* rect = m_leaderboardObject ? m_leaderboardObject->GetRect() : nullptr;
    if (rect) rect->SetSize({rect->Size().x, TopOf(int(m_entries.size())) - m_spacing + float(m_bottomPadding)});
    for (auto& used : m_usedEntries)
        if (used.row) used.row->Owner().GetRect()->SetAnchoredPosition({0, -TopOf(used.place)});
}

// --- its rows: those in view, and one more on either side ------------------------------------------------------------

void LeaderboardUIController::PlaceRows()
{
    auto scroll = Get<ScrollView>();
    if (!m_leaderboard || !m_leaderboardObject || !scroll) return;
    float step = m_rowHeight + m_spacing,
          top = m_leaderboardObject->GetRect()->AnchoredPosition().y - float(m_topPadding);
    int first = std::max(0, int(top / step) - 1);
    int last = std::min(int(m_entries.size()), int((top + scroll->Viewport().GetRect()->Height()) / step) + 2);

    std::erase_if(m_usedEntries, [&](Used& used) {
        bool isOut = used.place < first || used.place >= last;
        if (isOut && used.row) TakeBack(*used.row);
        return isOut;
    });
    for (int place = first; place < last; ++place)
        if (std::ranges::find(m_usedEntries, place, &Used::place) == m_usedEntries.end()) ShowRow(place);
}

void LeaderboardUIController::ShowRow(int place)
{
    int index = m_entries[size_t(place)];
    auto type = m_leaderboard->GetEntryType(index);
    auto row = RowFor(type);
    if (!row) return;
    row->SetupEntry(m_leaderboard, index, m_shownEvent);
    row->Owner().GetRect()->SetAnchoredPosition({0, -TopOf(place)});
    row->Owner().SetActive(true);
    m_usedEntries.push_back({place, row});
}

LeaderboardUIController::Pool& LeaderboardUIController::PoolOf(EventLeaderboardScore::LeaderboardEntryType type)
{
    return type == Request      ? m_unusedRequestEntries
           : type == FakeFriend ? m_unusedFakeFriendEntries
                                : m_unusedFriendEntries;
}

Ref<LeaderboardUIEntry> LeaderboardUIController::RowFor(EventLeaderboardScore::LeaderboardEntryType type)
{
    if (type == Player) {
        auto row = m_playerLeaderboardEntry ? m_playerLeaderboardEntry->Get<LeaderboardUIEntry>() : nullptr;
        auto button = row ? row->Get<Button>() : nullptr;
        if (button && Platform::IsVuzuzeVadirivi()) button->interactable = false;
        return row;
    }
    auto& pool = PoolOf(type);
    if (!pool.empty()) {
        auto row = pool.back();
        pool.pop_back();
        return row;
    }
    auto& source = type == Request      ? m_friendRequestLeaderboardEntry
                   : type == FakeFriend ? m_fakeFriendLeaderboardEntry
                                        : m_friendLeaderboardEntry;
    return source ? Copy(source, m_leaderboardObject.Get()).Get<LeaderboardUIEntry>() : nullptr;
}

void LeaderboardUIController::TakeBack(LeaderboardUIEntry& row)
{
    row.Owner().SetActive(false);
    if (row.EntryType() != Player) PoolOf(row.EntryType()).push_back(&row);
}

void LeaderboardUIController::TakeBackRows()
{
    m_existingFriendIds.clear();
    for (int index : m_entries)
        if (m_leaderboard && m_leaderboard->GetEntryType(index) == Friend)
            m_existingFriendIds.push_back(m_leaderboard->GetPlayerId(index));
    std::ranges::sort(m_existingFriendIds);
    for (auto& used : m_usedEntries)
        if (used.row) TakeBack(*used.row);
    m_usedEntries.clear();
    m_entries.clear();
}

// --- whom it scrolls to: who was just asked, a new friend, or the player ---------------------------------------------

void LeaderboardUIController::Focus(bool noFocus)
{
    if (!m_rectFocus || !m_focus || noFocus || m_forceNoFocusNext || !m_leaderboard) return;
    int requested = -1, newFriend = -1, player = -1;
    for (int place = 0; place < int(m_entries.size()); ++place) {
        int index = m_entries[size_t(place)];
        auto type = m_leaderboard->GetEntryType(index);
        if (type == Player) player = place;
        if (m_lastRequestedFriendCode.empty()) continue;
        if (type == Request && m_leaderboard->GetUserName(index) == m_lastRequestedFriendCode) requested = place;
        if (type == Friend && !std::ranges::binary_search(m_existingFriendIds, m_leaderboard->GetPlayerId(index)))
            newFriend = place;
    }
    if (requested < 0 && newFriend >= 0) m_lastRequestedFriendCode.clear();
    int place = requested >= 0 ? requested : newFriend >= 0 ? newFriend : player;
    if (place >= 0) StartRoutine(FocusAtEndOfFrame(place));
}

Routine LeaderboardUIController::FocusAtEndOfFrame(int place)
{
    co_await EndOfFrame();
    if (!m_focus || !m_rectFocus) co_return;
    m_focus->GetRect()->SetAnchoredPosition({0, -TopOf(place)});
    m_rectFocus->SetSelectedItem(m_focus.Get(), false);
}

// --- asking for news -------------------------------------------------------------------------------------------------

void LeaderboardUIController::RefreshLeaderbaord()
{
    if (m_refreshing) return;
    m_forceNoFocusNext = m_refreshing = true;
    StartRoutine(LerpPadding(m_originalPadding, m_originalPadding + m_upperMarginIncrease));
    Fetch(0);
}
// News of the same players leave the list where the player has scrolled it.
void LeaderboardUIController::ShowNews()
{
    if (m_refreshing && m_refreshAnimation && m_refreshAnimation->Play()) return;
    auto news = ChooseLeaderboard();
    bool isSame = news && m_leaderboard && news->GetNumEntries() == m_leaderboard->GetNumEntries();
    SetupLeaderboard(false, m_eventToUse, isSame && m_lastRequestedFriendCode.empty());
}
void LeaderboardUIController::RefreshAnimationGoingUp()
{
    StartRoutine(LerpPadding(m_originalPadding + m_upperMarginIncrease, m_originalPadding));
}
void LeaderboardUIController::RefreshAnimationFinihed() { Rebuild(); }

Routine LeaderboardUIController::LerpPadding(int from, int to)
{
    float elapsed = 0;
    do {
        co_await NextFrame();
        elapsed += Time::Delta();
        m_topPadding = int(float(from) + float(to - from) * std::clamp(elapsed / m_marginLerpTime, 0.f, 1.f));
        FitContent();
    } while (elapsed / m_marginLerpTime <= 1);
}

const std::string& LeaderboardUIController::FriendCode() const { return *ServerDispatch::FriendCode; }
bool LeaderboardUIController::StartedRefreshScroll() const
{
    return !m_refreshing && m_pullDownRefresh && m_pullDownRefresh->StartedScrolledForRefresh;
}
float LeaderboardUIController::RefreshScrollProgress() const
{
    return m_refreshing || !m_pullDownRefresh ? 0 : m_pullDownRefresh->ProgressScrolledForRefresh;
}
bool LeaderboardUIController::RefreshReady() const
{
    return !m_refreshing && m_pullDownRefresh && m_pullDownRefresh->EnoughScrolledForRefresh;
}

// --- what happens meanwhile ------------------------------------------------------------------------------------------

void LeaderboardUIController::Event_FriendLeaderboardResponse(const VJVazTypes::GetFriendLeaderboardResponse*)
{
    m_onFinishedReloadingLeaderboard.Fire();
}
void LeaderboardUIController::Event_LeaderboardRequest() { m_onReloadingLeaderboard.Fire(); }
void LeaderboardUIController::Event_OnSocialLogoutSuccess(const WQSocialUser*) { Fetch(0); }
void LeaderboardUIController::Event_OnSocialLoginSuccess(const WQSocialUser*) { Fetch(0); }

// Each request has a row that tells what becomes of it. Here the row just goes, and nobody new comes.
static void TellThatHeIsAFriend()
{
    using enum LanguageStringIdentifier;
    DialogGeneralInformationHelper::DisplayOkDialog(LABEL_ADD_FRIEND, LABEL_FRIEND_ALREADY_FRIENDS, false);
}

static void LocalRefresh()
{
    if (auto leaderboards = LeaderboardController::Instance()) leaderboards->LocalRefresh();
}

void LeaderboardUIController::Event_AddCustomFriendResponse(const VJVazTypes::CustomFriendResponse* response,
                                                            const std::string& friendCode)
{
    if (!response) return;
    if (friendCode != m_lastRequestedFriendCode) m_lastRequestedFriendCode.clear();
    using Code = VJVazTypes::CustomFriendResponse;
    if (response->Result == Code::FriendAlreadyInList) TellThatHeIsAFriend();
    if (response->Result == Code::OK || response->Result == Code::FriendAlreadyInList) return Fetch(0);
    LocalRefresh();
    Rebuild();
}

void LeaderboardUIController::Event_LeaderboardFriendRequestChanged(const std::string& friendCode, bool noFocus)
{
    LocalRefresh();
    m_lastRequestedFriendCode = friendCode;
    m_friendRequestTimer = 3;
    SetupLeaderboard(false, m_eventToUse, noFocus);
}

} // namespace Krell
