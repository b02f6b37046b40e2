#include "game/store/vip_manager.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/platform.h"
#include "game/foundation/time_display.h"
#include "game/platform/notification_scheduler.h"
#include "game/profile/inventory/ticket_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/views/tutorial_view.h"
#include <cmath>

namespace Krell {

DESCRIBE(VipManager, SingletonComponent)
{
    MEMBERS(m_vipSubscriptionDays, m_vipTicketCapIncrease, m_vipFreeRevives)
    PRIVATE_MEMBERS(Event_PlayerStateLoadComplete)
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

// Hours come from stored profiles, too: a period that would leave the calendar ends with it.
DateTime EndOf(const PlayerState& profile)
{
    auto start = profile->VipSubscriptionDate;
    int64_t room = DateTime::kMaxTicks - start.Ticks(), hours = std::max(0, profile->VipDurationHours);
    int64_t length = hours > room / TimeSpan::kTicksPerHour ? room : hours * TimeSpan::kTicksPerHour;
    return DateTime(start.Ticks() + length, start.GetKind());
}

DateTime Now() { return QXTime::GetCurrentTime().CurrentTime; }

} // namespace

void VipManager::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateLoadComplete", this); }

// Bought while the device's date was wrong, a period may lie years ahead: it begins now.
void VipManager::Event_PlayerStateLoadComplete(PlayerState* profile)
{
    if ((*profile)->VipDurationHours <= 0 || (*profile)->VipSubscriptionDate <= Now()) return;
    NonCriticalPlayerStateWriter writer;
    writer.PlayerState().SetVipSubscriptionDate(Now());
}

bool VipManager::IsVip() const
{
    auto profile = PlayerState::Instance();
    if (!profile || (*profile)->VipDurationHours < 0) return false;
    return Now() >= (*profile)->VipSubscriptionDate && Now() <= EndOf(*profile);
}

int VipManager::GetRemainingVIPTimeInSeconds() const
{
    return IsVip() ? Saturate<int>(int64_t((EndOf(*PlayerState::Instance()) - Now()).TotalSeconds())) : 0;
}

DateTime VipManager::GetExpiryTime() const { return IsVip() ? EndOf(*PlayerState::Instance()) : DateTime::Min(); }

void VipManager::PurchaseVipMode(int hours, PlayerStateWriter& writer)
{
    auto& profile = writer.PlayerState();
    if (!IsVip()) {
        // A period that is still to come was bought before the clock went back: nothing of it is used up.
        bool unused = profile.Instance()->VipSubscriptionDate > Now() && profile.Instance()->VipDurationHours > 0;
        profile.SetVipSubscriptionDate(Now());
        if (!unused) profile.SetVipDurationHours(0);
    }
    profile.SetVipDurationHours(Saturate<int>(int64_t(profile.Instance()->VipDurationHours) + hours));
    if (auto tickets = TicketManager::Instance()) profile.SetTickets(tickets->MaxPlayerTickets());
    NotificationScheduler::OnKrellBoostTimeAltered();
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
        PlayerStats::Instance()->GetStat(PlayerStat::NumberOfRuns_TotalProfile) < m_numberRunsBeforeVIPUpsell)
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
