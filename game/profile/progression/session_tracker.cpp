#include "game/profile/progression/session_tracker.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/platform.h"
#include "game/foundation/property_store.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/profile/progression/player_stats.h"
#include "game/vaz/server_dispatch.h"
#include "game/views/flow_view.h"

namespace Krell {

DESCRIBE(SessionTracker, Object)
{
    PRIVATE_MEMBERS(Event_VJNETLoginComplete, Event_EndRunning, Event_PlayerStateLoadComplete,
                    Event_OnPropertyStoreLoad, Event_OnPropertyStoreSave)
}

static Session<std::unique_ptr<SessionTracker>> s_tracker([] { return std::make_unique<SessionTracker>(); });
SessionTracker& SessionTracker::Instance() { return **s_tracker; }

SessionTracker::SessionTracker()
{
    for (auto* event : {"VJNETLoginComplete", "OnPropertyStoreLoad", "OnPropertyStoreSave"})
        QXEventDispatch::RegisterInterest(event, this);
    QXEventDispatch::RegisterInterest("PlayerStateLoadComplete", this, QXEventDispatch::Priority::Low);
    QXEventDispatch::RegisterInterest("EndRunning", this, QXEventDispatch::Priority::Lowest);
    ProcessManager::RegisterSystem(Ref<ISystem>(this)); // analytics asks there
}
SessionTracker::~SessionTracker() = default;

// --- the number ------------------------------------------------------------------------------------------------------

void SessionTracker::Event_VJNETLoginComplete(bool)
{
    if (m_sessionIDInitialised) return;
    m_loginAttempted = true;
    if (!*ServerDispatch::PlayerStateFetchRequired && !*ServerDispatch::LoginPendingAccountChange) TakeSessionID();
}
void SessionTracker::Event_PlayerStateLoadComplete(PlayerState*)
{
    if (*ServerDispatch::LoginPendingAccountChange) { // another player's: the copy is that of the former one's sessions
        m_backupSessionID = 0;
        m_sessionIDInitialised = false;
    }
    if (!m_sessionIDInitialised && m_loginAttempted) TakeSessionID();
}

static int CountedSessions()
{
    auto stats = PlayerStats::Instance();
    return stats ? Saturate<int>(stats->GetStat(PlayerStat::NumSessions_TotalProfile)) : 0;
}
static void CountSessions(std::string description, int64_t count)
{
    WithPlayerStateWriter(std::move(description), [=](PlayerStateWriter&) {
        if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(GenericPlayerStat::NumSessions, count);
    });
}

void SessionTracker::TakeSessionID()
{
    SessionID = CountedSessions();
    if (SessionID < m_backupSessionID) {
        CountSessions("Resolve session ID conflict", int64_t(m_backupSessionID) - SessionID);
        SessionID = m_backupSessionID;
    }
    m_sessionIDInitialised = true;
    CheckForNewSession();
}

// --- sessions --------------------------------------------------------------------------------------------------------

void SessionTracker::CheckForNewSession()
{
    bool hasNumber = m_sessionIDInitialised, wasSuspended = m_sessionSuspendedTimestamp != 0;
    if (!hasNumber && !Platform::IsVuzuzeVadirivi()) return; // it comes with the login
    int64_t away = wasSuspended ? QXTime::GetUnixTimestampMilliseconds() - m_sessionSuspendedTimestamp : 0;
    if (away > InactiveGracePeriodSeconds * 1000) m_totalMillisecondsSpentInactive += away;
    bool isFirst = SessionID == 0 || !wasSuspended; // or nobody knows of the last one's end
    m_isOver |= away > MaxInactiveSessionTimeMinutes * 60000 || (hasNumber && isFirst);
    if (m_isOver && (hasNumber || !FlowView::Current().IsRunInProgress())) StartNewSession();
}
void SessionTracker::Event_EndRunning(PlayerStateWriter*, const std::string&)
{
    if (m_isOver) StartNewSession();
}

void SessionTracker::StartNewSession()
{
    EndSession();
    m_isOver = false;
    m_sessionStartTimestamp = m_sessionSuspendedTimestamp = QXTime::GetUnixTimestampMilliseconds();
    m_totalMillisecondsSpentInactive = 0;
    if (m_sessionIDInitialised) {
        CountSessions("Starting new session", 1);
        SessionID = CountedSessions();
        GameAnalyticsCollector::SessionStartedEvent(SessionID);
    }
    QXEventDispatch::GenerateEvent("SessionStarted");
}

void SessionTracker::EndSession() const
{
    if (SessionID < LowestValidSessionID) return;
    bool isLengthKnown = m_sessionSuspendedTimestamp != 0;
    int64_t active =
        QXTime::GetUnixTimestampMilliseconds() - m_sessionStartTimestamp - m_totalMillisecondsSpentInactive;
    active = std::max<int64_t>(active, 0); // the clock may have been put back
    GameAnalyticsCollector::SessionEndedEvent(SessionID, isLengthKnown ? active / 1000 : UnknownActiveTime);
}

void SessionTracker::ApplicationPause(bool paused)
{
    if (!paused) return CheckForNewSession();
    m_sessionSuspendedTimestamp = QXTime::GetUnixTimestampMilliseconds();
    QXPropertyStore::Save();
}

// --- on the device ---------------------------------------------------------------------------------------------------

void SessionTracker::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    m_backupSessionID = list->AsInt(BackupSessionID);
    int64_t now = QXTime::GetUnixTimestampMilliseconds();
    auto past = [&](std::string_view name) {
        return std::clamp<int64_t>(list->AsLong(name), 0, std::max<int64_t>(now, 0));
    };
    m_sessionStartTimestamp = past(SessionStartedTimestamp);
    m_sessionSuspendedTimestamp = past(SessionSuspendedTimestamp);
    if (m_sessionStartTimestamp == 0) m_sessionStartTimestamp = now;
}
void SessionTracker::Event_OnPropertyStoreSave(QXPropertyList* list)
{
    // A start without a login must not lose the copy.
    list->AddProperty(BackupSessionID, m_sessionIDInitialised ? SessionID : m_backupSessionID);
    list->AddProperty(SessionStartedTimestamp, m_sessionStartTimestamp);
    list->AddProperty(SessionSuspendedTimestamp, m_sessionSuspendedTimestamp);
}

} // namespace Krell
