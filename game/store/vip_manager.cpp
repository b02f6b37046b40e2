#include "game/store/vip_manager.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/platform.h"
#include "game/foundation/time_display.h"
#include "game/platform/notification_scheduler.h"
#include "game/profile/inventory/ticket_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/views/tutorial_view.h"
#include <cmath>

namespace Krell {

DESCRIBE(VipManager, SingletonComponent)
{
    MEMBERS(m_vipSubscriptionDays, m_vipTicketCapIncrease, m_vipFreeRevives)
    PRIVATE_MEMBERS(Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad)
}
DESCRIBE(DailyVipUpsellManager, SingletonComponent) { MEMBERS(m_numberRunsBeforeVIPUpsell, m_firstVipUpsellCount) }
DESCRIBE(VipChecker, Component)
{
    PROPERTY(IsVip, IsVip, Ignore)
    PROPERTY(IsNotVip, IsNotVip, Ignore)
    PROPERTY(ShowVipUpsell, ShowVipUpsell, Ignore)
    PROPERTY(VipTime, VipTime, IgnoreText)
}

namespace {

DateTime Now() { return QXTime::GetCurrentTime().CurrentTime; }

// Hours come from stored profiles, too: a period that would leave the calendar ends with it.
DateTime EndOf(const PlayerState& profile)
{
    auto start = std::min(profile->VipSubscriptionDate, Now());
    int64_t room = DateTime::kMaxTicks - start.Ticks(), hours = std::max(0, profile->VipDurationHours);
    int64_t length = hours > room / TimeSpan::kTicksPerHour ? room : hours * TimeSpan::kTicksPerHour;
    return DateTime(start.Ticks() + length, start.GetKind());
}

} // namespace

void VipManager::OnStart()
{
    for (auto* event : {"OnPropertyStoreSave", "OnPropertyStoreLoad"}) QXEventDispatch::RegisterInterest(event, this);
}
bool VipManager::IsVip() const
{
    auto profile = PlayerState::Instance();
    return profile && (*profile)->VipDurationHours > 0 && Now() <= EndOf(*profile);
}

const char* VipManager::ProductForSale()
{
    auto profile = PlayerState::Instance();
    return profile && (*profile)->VipPurchases <= 0 ? Vendor::ProductNames::VIPModePaidFirstTimeProductName
                                                    : Vendor::ProductNames::VIPModePaidProductName;
}

int VipManager::GetRemainingVIPTimeInSeconds() const
{
    return IsVip() ? Saturate<int>(int64_t((EndOf(*PlayerState::Instance()) - Now()).TotalSeconds())) : 0;
}

DateTime VipManager::GetExpiryTime() const { return IsVip() ? EndOf(*PlayerState::Instance()) : DateTime::Min(); }

void VipManager::PurchaseVipMode(int hours, PlayerStateWriter& writer)
{
    auto& profile = writer.PlayerState();
    auto before = PeriodOf(profile.Instance());
    Prolong(hours, profile);
    if (!QXTime::IsTimeKnown()) {
        if (!m_untimed || m_untimed->now != before) m_untimed = Untimed{before};
        m_untimed->now = PeriodOf(profile.Instance());
        m_untimed->hours = Saturate<int>(int64_t(m_untimed->hours) + hours);
    }
    if (auto tickets = TicketManager::Instance()) profile.SetTickets(tickets->MaxPlayerTickets());
    NotificationScheduler::OnKrellBoostTimeAltered();
}

void VipManager::Prolong(int hours, PlayerState::EditablePlayerState& profile) const
{
    auto period = IsVip() ? PeriodOf(profile.Instance()) : Period{Now()};
    period.hours = Saturate<int>(int64_t(period.hours) + hours);
    Write(period, profile);
}

VipManager::Period VipManager::PeriodOf(const PlayerState& profile)
{
    return {profile->VipSubscriptionDate, profile->VipDurationHours};
}
void VipManager::Write(const Period& period, PlayerState::EditablePlayerState& profile)
{
    profile.SetVipSubscriptionDate(period.start);
    profile.SetVipDurationHours(period.hours);
}

void VipManager::OnFrame()
{
    auto profile = PlayerState::Instance();
    if (!profile || !QXTime::IsTimeKnown()) return;
    auto untimed = std::exchange(m_untimed, std::nullopt);
    auto period = PeriodOf(*profile);
    bool isUntimed = untimed && untimed->now == period; // no other profile has come meanwhile
    if (isUntimed) period = untimed->before;
    bool isAhead = period.hours > 0 && period.start > Now();
    if (!isUntimed && !isAhead) return;
    NonCriticalPlayerStateWriter writer;
    Write({std::min(period.start, Now()), period.hours}, writer.PlayerState());
    if (isUntimed) Prolong(untimed->hours, writer.PlayerState());
    NotificationScheduler::OnKrellBoostTimeAltered();
}

// In the same file as the profile: a game that is killed before its login loses nothing.
void VipManager::Event_OnPropertyStoreSave(QXPropertyList* list)
{
    list->AddProperty("VipManager_UntimedHours", m_untimed ? m_untimed->hours : 0);
    if (!m_untimed) return;
    for (auto& [name, period] : {std::pair("Before", m_untimed->before), {"Now", m_untimed->now}}) {
        list->AddProperty("VipManager_" + std::string(name) + "Start", period.start.Ticks());
        list->AddProperty("VipManager_" + std::string(name) + "Hours", period.hours);
    }
}
void VipManager::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    m_untimed.reset();
    int hours = list->AsInt("VipManager_UntimedHours");
    if (hours <= 0) return;
    auto read = [&](const std::string& name) {
        int64_t ticks = std::clamp<int64_t>(list->AsLong(name + "Start"), 0, DateTime::kMaxTicks);
        return Period{DateTime(ticks, DateTime::Kind::Utc), list->AsInt(name + "Hours")};
    };
    m_untimed = Untimed{read("VipManager_Before"), read("VipManager_Now"), hours};
}

void VipManager::PurchaseVipModeSubscription(PlayerStateWriter& writer)
{
    PurchaseVipMode(m_vipSubscriptionDays * 24, writer);
}

void VipManager::TakeOver(const PlayerState& other, int subscriptions, PlayerStateWriter& writer)
{
    for (int i = 0; i < subscriptions; ++i) writer.PlayerState().IncrementVipPurchases();
    double left = std::ceil((EndOf(other) - Now()).TotalHours());
    int hours = int(std::min(left, double(subscriptions) * m_vipSubscriptionDays * 24));
    if (hours > 0) PurchaseVipMode(hours, writer);
}

bool DailyVipUpsellManager::TryShowVipUpsell()
{
    auto vip = VipManager::Instance();
    if (Platform::IsVuzuzeVadirivi() || TutorialView::Current().LevelUpShownSinceLastRun() || (vip && vip->IsVip()) ||
        !TutorialView::Current().IsPhaseComplete(TutorialView::Phase::FTUE_Events) ||
        PlayerStats::Instance()->GetStat(PlayerStat::NumberOfRuns_TotalProfile) < m_numberRunsBeforeVIPUpsell ||
        !Vendor::Instance()->CanBePaid(VipManager::ProductForSale()))
        return false;
    NonCriticalPlayerStateWriter writer;
    auto& profile = writer.PlayerState();
    auto today = Time::DeviceLocal().Date();
    if (profile.Instance()->CurrentVipUpsellDailyDate.Date() != today)
        profile.ResetVipUpsellDailyDate(today);
    else
        profile.IncrementVipUpsellDailyCounter();
    if (profile.Instance()->CurrentVipUpsellDailyCounter != m_firstVipUpsellCount) return false;
    DialogSystem::Instance().EnqueuePage(DialogPageIdentifier::vip_main);
    return true;
}

bool VipChecker::ShowVipUpsell() const { return !IsVip() && Platform::IsKrellBoostEnabled(); }

std::string VipChecker::VipTime() const
{
    return IsVip() ? TimeDisplayUtility::FormatTimeRemaining(VipManager::Instance()->GetExpiryTime() - Now()) : "";
}

} // namespace Krell
