#include "game/profile/events/event.h"
#include "engine/app/random.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/time_display.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/profile/events/event_limits.h"
#include "game/profile/events/event_texts.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/inventory/ticket_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/util/time_utils.h"
#include "game/vaz/messages/event_messages.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_events.h"
#include "game/views/flow_view.h"
#include "game/views/run_view.h"

namespace Krell {

using enum EventDefinition::Classification;
using EventLimits::Sum;
using TextId = LanguageStringIdentifier;

DESCRIBE(Event, Object)
{
    READONLY(Title, Title)
    READONLY(Info, Info)
    READONLY(ProgressEstimate, ProgressEstimate)
    READONLY(TimeStatus, TimeStatus)
    READONLY(Enrolled, Enrolled)
    PRIVATE_MEMBERS(Event_StartRunning, Event_EndRunning, Event_TeamSwapCharacterSelected)
}

Event::Event(EventDefinition definition) : m_definition(std::move(definition)) { ListenToRuns(); }
void Event::ListenToRuns()
{
    QXEventDispatch::RegisterInterest("EndRunning", this);
    QXEventDispatch::RegisterInterest("StartRunning", this);
}

// --- texts and pictures ----------------------------------------------------------------------------------------------

std::string Event::Info() const { return InfoFor(Target()); }
std::string Event::InfoFor(int64_t target) const
{
    auto& info = m_definition.m_info;
    if (!QXLanguage::Strings()) return info;
    if (!info.empty()) return EventTexts::Resolve(info, target);
    auto* criterion = m_definition.Criteria();
    return criterion && target > 0 ? Format(criterion->InfoText(), NumberText(target)) : "";
}
Asset<Picture> Event::Image() const
{
    if (m_bannerImage) return m_bannerImage;
    auto* criterion = m_definition.Criteria();
    return criterion ? criterion->m_image : nullptr;
}

int Event::Cost() const
{
    auto tickets = TicketManager::Instance();
    return tickets ? std::min(m_definition.m_cost, tickets->MaxPlayerTickets()) : m_definition.m_cost;
}

// --- time ------------------------------------------------------------------------------------------------------------

TimeSpan Event::TimeRemaining() const { return m_definition.m_expiry - QXTime::GetCurrentTime().CurrentTime; }
bool Event::HasStarted() const { return IsOpen() && TimeUntilStart() <= TimeSpan(); }
bool Event::HasExpired() const { return m_definition.IsClosed() || TimeRemaining() < TimeSpan(); }
bool Event::HasFinished() const // by the device's date until the time is known: then it may go on again
{
    return IsConcluded() || (!QXTime::IsTimeKnown() && !m_enrolled && HasExpired());
}

std::string Event::TimeRemainingSimple() const
{
    if (m_definition.IsClosed()) return TextOf(TextId::LABEL_TIME_EXPIRED);
    auto left = TimeRemaining();
    if (left <= TimeSpan()) return "";
    if (left.Days() >= 2)
        return TextOf(TextId::LABEL_DAYS_LEFT_SIMPLE, left.Days(), left.Hours(), left.Minutes(), left.Seconds());
    auto text = left.Days() ? TextId::LABEL_1DAY_LEFT_SIMPLE : TextId::LABEL_TIME_LEFT_SIMPLE;
    return TextOf(text, left.Hours(), left.Minutes(), left.Seconds());
}

std::string Event::TimeStatus() const
{
    if (!m_definition.IsClosed()) {
        if (TimeUntilStart() > TimeSpan()) return TimeDisplayUtility::FormatTimeStartsIn(TimeUntilStart());
        if (TimeRemaining() > TimeSpan()) return TimeDisplayUtility::FormatTimeRemaining(TimeRemaining());
        if (!IsDaily() && EventsController::HasEnteredEvent(EventId()))
            return TextOf(TextId::LABEL_TIME_WAITING); // for the results
    }
    return TextOf(TextId::LABEL_TIME_EXPIRED);
}

// --- what a run brings -----------------------------------------------------------------------------------------------

bool Event::IsEligible() const
{
    auto profile = PlayerState::Instance();
    if (!profile) return false;
    auto required = m_definition.m_requiredCharacter;
    bool leads = required == CharacterDefines::Type::None || profile->GetCharacterSlot(1) == required;
    return leads && profile->GetXPLevel() + 1 >= m_definition.m_requiredXP;
}

int64_t Event::CriteriaProgress() const
{
    auto* criterion = m_definition.Criteria();
    return criterion ? criterion->GetProgress() : 0;
}

bool Event::RightCharacterLeads() const
{
    auto required = m_definition.m_requiredCharacter;
    return required == CharacterDefines::Type::None || required == m_currentCharacterType;
}

int64_t Event::RunCounter() const
{
    if (!m_definition.Criteria()) return 0;
    int64_t now = RightCharacterLeads() ? Sum(m_storedScore, CriteriaProgress() - m_storedProgress) : m_storedScore;
    return std::max(now, m_mostOfRun);
}

void Event::Enrol()
{
    if (std::exchange(m_finished, false)) ListenToRuns(); // it ended while the player was about to enter
    m_enrolled = true;
    if (HasLeague()) m_progress = 0;
    StoreLeaderboardPosition();
    m_rankAtStart = League();
    m_currentCharacterType = RunView::Current().GetCurrentCharacter();
    if (m_definition.m_requiredCharacter != CharacterDefines::Type::None)
        QXEventDispatch::RegisterInterest("TeamSwapCharacterSelected", this);
    auto* criterion = m_definition.Criteria();
    m_storedProgress = criterion ? criterion->GetStartingProgress() : 0;
    m_storedScore = m_mostOfRun = 0;
}

void Event::Withdraw()
{
    m_enrolled = m_running = false;
    QXEventDispatch::UnregisterInterest("TeamSwapCharacterSelected", this);
    if (m_nextDefinition) m_definition = *std::exchange(m_nextDefinition, std::nullopt);
}

// The first ranking prize, or the last one of the progress: what the event is about.
static std::string PrizeForAnalytics(const Event& event)
{
    auto& definition = event.Def();
    if (event.HasLeague() && !definition.m_rankingRewards.empty())
        return definition.m_rankingRewards.front().GetReward(0);
    if (event.EventClassification() == Progress && !definition.m_progressRewards.empty())
        return definition.m_progressRewards.back().GetReward(0);
    return "";
}

void Event::Event_StartRunning()
{
    auto* run = FlowView::Current().GetCurrentRunState();
    if (run && run->RunType != RunType::Event) Withdraw(); // the event's run never came
    if (!m_enrolled) return;
    EventsController::m_lastActiveEvent = weak_from_this().lock();
    m_running = true;
    m_currentCharacterType = RunView::Current().GetCurrentCharacter(); // the team has just been loaded
    m_rewardProgress = GetNumProgressRewardsCompleted();
    int64_t end = TimeUtils::ToUnixTimeSeconds(m_definition.m_expiry);
    GameAnalyticsCollector::EventRunStartEvent(run ? run->RaceId : Guid(), *this, m_definition,
                                               end - int64_t(Duration().TotalSeconds()), end, PrizeForAnalytics(*this));
}

void Event::Event_TeamSwapCharacterSelected()
{
    if (!m_enrolled || m_definition.m_requiredCharacter == CharacterDefines::Type::None) return;
    if (RightCharacterLeads()) m_storedScore = RunCounter();
    m_currentCharacterType = RunView::Current().GetCurrentCharacter();
    if (RightCharacterLeads()) m_storedProgress = CriteriaProgress();
}

void Event::Event_EndRunning(PlayerStateWriter* writer, const std::string& reason)
{
    if (!m_enrolled) return;
    EventsController::m_eventRunEnded = weak_from_this().lock();
    if (reason != "Cancelled" && writer) BookRun(*writer);
    Withdraw();
}

static void CountRunOf(Event::Classification kind)
{
    static constexpr GenericPlayerStat stats[] = {
        GenericPlayerStat::ProgressEventPlayed, GenericPlayerStat::RankingEventPlayed,
        GenericPlayerStat::DailyEventPlayed, GenericPlayerStat::GlobalEventPlayed};
    if (auto counters = PlayerStats::Instance()) counters->IncreaseStatBy(stats[size_t(kind)], 1);
}

void Event::BookRun(PlayerStateWriter& writer)
{
    CountStages(); // rings are banked at the very end
    m_running = false;
    CountRunOf(EventClassification());
    if (!EventsController::HasEverEnteredEvent()) writer.PlayerState().SetFirstEventPlayTime(Time::DeviceLocal());

    int64_t score = RunCounter();
    bool bestCounts = m_definition.UpdateScoreNotAdd();
    int64_t reported = bestCounts ? std::max<int64_t>(0, Sum(score, -std::max<int64_t>(m_progress, 0))) : score;
    writer.AttachEventScoreData({EventId(), reported, FlowView::Current().GetStartingTeam()});
    writer.PlayerState().AddEnteredEvent(EventId());
    SetupNotifications();

    m_progress = bestCounts ? std::max(m_progress, score) : Sum(m_progress, score);
    if (HasCommonTarget())
        m_globalProgress = bestCounts ? std::max(m_globalProgress, double(score)) : m_globalProgress + double(score);
    UpdateOwnRow();
    QXEventDispatch::GenerateEvent("OnEventCompleted");
}

void Event::UpdateOwnRow()
{
    if (IsDaily() && !m_leaderboard) {
        if (m_progress >= Target()) Conclude(false); // the goal of this day is reached
        return;
    }
    if (HasCommonTarget() && !m_leaderboard) return;
    if (!m_leaderboard) m_leaderboard.emplace();
    m_leaderboard->UpdateScore(ServerDispatch::SafeLocalPlayerID(), m_progress, "-");
}

// --- each frame ------------------------------------------------------------------------------------------------------

void Event::Update()
{
    if (IsConcluded()) return;
    if (HasCommonTarget()) {
        double growth = m_globalVelocity / 3600 * double(Time::Delta());
        m_globalProgress =
            m_definition.UpdateScoreNotAdd() ? std::max(m_globalProgress, growth) : m_globalProgress + growth;
    }
    if (m_running) {
        m_mostOfRun = RunCounter();
        AnnounceStages();
    }
    if (HasExpired() && (QXTime::IsTimeKnown() || m_definition.IsClosed()))
        ConcludeEvent(true);
    else
        WarnBeforeTheEnd();
}

// Whether the run has reached more of them.
bool Event::CountStages()
{
    int reached = GetNumProgressRewardsCompleted(), before = m_rewardProgress;
    if (reached <= before) return false;
    m_rewardProgress = reached;
    if (auto server = ServerDispatchEvents::Instance()) server->AddGoalsReached(reached - before);
    return true;
}
void Event::AnnounceStages()
{
    if (!CountStages() || HasLeague()) return;
    QXEventDispatch::GenerateEvent("ShowEventCompleted", TextOf(TextId::EVENT_STAGE_COMPLETE_HUD, m_rewardProgress),
                                   InfoFor(GetProgressReward(m_rewardProgress - 1)->Threshold()));
}

static bool IsOnPage(MenuPageIdentifier page)
{
    auto current = MenuSystem::Instance().CurrentPage();
    return current && current->IdentifierValue() == int32_t(page) && DialogSystem::Instance().Empty();
}

void Event::WarnBeforeTheEnd() const
{
    auto controller = EventsController::Instance();
    if (!controller) return;
    double left = TimeRemaining().TotalSeconds(), warning = controller->EventHurryUpWarningTime();
    if (left < warning && left > warning - 0.25 && IsOnPage(MenuPageIdentifier::events))
        EventsController::ShowPopUp(EventPopUpType::HurryUp);
}

void Event::ConcludeEvent(bool expired)
{
    if (!m_finished && !m_enrolled && !FlowView::Current().IsRunInProgress()) Conclude(expired);
    if (EventsController::HasEnteredEvent(EventId())) EventsController::m_askToEnableEventFinishNotification = true;
}
void Event::Conclude(bool expired)
{
    m_finished = true;
    QXEventDispatch::UnregisterAllInterests(this);
    if (expired && *EventsController::m_shownEvent == weak_from_this().lock() &&
        IsOnPage(MenuPageIdentifier::Events_Info))
        EventsController::ShowPopUp(EventPopUpType::TimesUp);
    // The results stand once the server has had everybody's last run.
    if (auto controller = EventsController::Instance())
        controller->DelayedRefreshEventData(EventId(), 256 + Random::Float(0, 128), true);
}
void Event::CloseEvent()
{
    m_definition.CloseEvent();
    if (m_nextDefinition) m_nextDefinition->CloseEvent();
    ConcludeEvent(true);
}

// --- from the server -------------------------------------------------------------------------------------------------

void Event::UpdateDefinition(EventDefinition definition)
{
    (m_enrolled ? m_nextDefinition.emplace() : m_definition) = std::move(definition);
    m_isDropped = false;
}

void Event::SetProgress(int64_t progress)
{
    // In a league a run begins at nothing, whatever the last one brought.
    if (!m_enrolled || !HasLeague()) m_progress = progress;
    SkipStages();
}
// What the server knows of is nothing that this run has reached.
void Event::SkipStages() { m_rewardProgress = std::max(m_rewardProgress, GetNumProgressRewardsCompleted()); }
void Event::SetGlobalProgress(int64_t progress, int64_t velocity)
{
    m_globalProgress = double(progress);
    m_globalVelocity = double(velocity);
    SkipStages();
}
void Event::SetSegments(const std::vector<VJVazTypes::EventSegmentEntry>& segments)
{
    m_segments = EventSegments::CreateFromServerData(segments);
}

void Event::SetLeaderboard(const Leaderboard& entries, int rankUpThreshold, bool closed)
{
    // What was earned just now stays visible until the server has counted it.
    int64_t own = closed ? 0 : GetLocalPlayerScore();
    m_leaderboard.reset();
    if (entries.empty()) return;
    m_leaderboard.emplace().CreateFromServerData(entries, rankUpThreshold);
    bool takesPart = own > 0 || EventsController::HasEnteredEvent(EventId());
    if (!closed && takesPart) m_leaderboard->UpdateScore(ServerDispatch::SafeLocalPlayerID(), own, "");
}

void Event::SetupNotifications() const
{
    if (PlayerState::Instance())
        m_definition.SetupNotifications(HasStarted(), EventsController::HasEnteredEvent(EventId()));
}

// --- the saved form --------------------------------------------------------------------------------------------------

void Event::OnPropertyStoreSave(QXPropertyList& list, const std::string& prefix) const
{
    m_nextDefinition.value_or(m_definition).OnPropertyStoreSave(list, prefix);
    list.AddProperty(prefix + "Event_Progress", m_progress);
    list.AddProperty(prefix + "Event_RankAtStart", m_rankAtStart);
    EventLeaderboard::OnPropertyStoreSave(GetLeaderboard(), list, prefix);
    EventSegments::OnPropertyStoreSave(m_segments, list, prefix);
}
std::shared_ptr<Event> Event::OnPropertyStoreLoad(const QXPropertyList& list, const std::string& prefix)
{
    auto event = std::make_shared<Event>(EventDefinition::OnPropertyStoreLoad(list, prefix));
    event->m_progress = list.AsLong(prefix + "Event_Progress");
    if (list.PropertyValid(prefix + "Event_RankAtStart"))
        event->m_rankAtStart = list.AsInt(prefix + "Event_RankAtStart");
    event->m_leaderboard = EventLeaderboard::OnPropertyStoreLoad(list, prefix);
    event->m_segments = EventSegments::OnPropertyStoreLoad(list, prefix);
    return event;
}

} // namespace Krell
