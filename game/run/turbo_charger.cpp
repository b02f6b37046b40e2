#include "game/run/turbo_charger.h"
#include "engine/app/random.h"
#include "engine/base/format.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/platform.h"
#include "game/foundation/text_of.h"
#include "game/foundation/time_display.h"
#include "game/profile/progression/player_stats.h"
#include "game/store/ads/advertisement.h"
#include "game/store/vendor.h"
#include "game/vaz/server_dispatch.h"

namespace Krell {

DESCRIBE(TurboCharger, SingletonComponent)
{
    MEMBERS(m_turboChargeDurationInMinutes, m_multiplierPrizes, m_prizeWinningSequence, WatchAdForTurboCharge)
}

// --- the charge that runs --------------------------------------------------------------------------------------------

TimeSpan TurboCharger::Elapsed() const
{
    auto profile = PlayerState::Instance();
    return profile ? m_begin.Elapsed((*profile)->TurboChargeAquiredTime) : TimeSpan::FromDays(1);
}
bool TurboCharger::HasTurboChargeAdditionalMultiplier() const
{
    return Elapsed() < TimeSpan::FromMinutes(m_turboChargeDurationInMinutes);
}
float TurboCharger::GetCurrentTurboChargeAdditionalMultiplier() const
{
    return HasTurboChargeAdditionalMultiplier() ? PlayerState::Instance()->Values().TurboChargeAdditionalMultiplier : 0;
}
TimeSpan TurboCharger::GetRemainingTurboChargeTime() const
{
    return std::max(TimeSpan(), TimeSpan::FromMinutes(m_turboChargeDurationInMinutes) - Elapsed());
}

void TurboCharger::OnFrame()
{
    auto profile = PlayerState::Instance();
    if (!profile) return;
    if (auto begin = m_begin.Correct((*profile)->TurboChargeAquiredTime)) {
        NonCriticalPlayerStateWriter writer;
        writer.PlayerState().SetTurboCharger(*begin, (*profile)->TurboChargeAdditionalMultiplier);
    }
    if (HasTurboChargeAdditionalMultiplier() == m_turboWasChargeActive) return;
    m_turboWasChargeActive = !m_turboWasChargeActive;
    QXEventDispatch::GenerateEvent("OnTurboChargeModified");
}

// --- prizes ----------------------------------------------------------------------------------------------------------

float TurboCharger::GetBestMultiplier() const
{
    float best = 0;
    for (auto& prize : m_multiplierPrizes) best = std::max(best, prize.m_addtionalMultiplier);
    return best;
}
bool TurboCharger::IsCurrentTurboChargeAdditionalMultiplierAtMaximum() const
{
    return HasTurboChargeAdditionalMultiplier() &&
           std::abs(GetBestMultiplier() - GetCurrentTurboChargeAdditionalMultiplier()) < 0.001f;
}

float TurboCharger::GetRandomTurboChargePrize() const
{
    if (m_multiplierPrizes.empty()) return 0;
    auto stats = PlayerStats::Instance();
    size_t grants = stats ? size_t(stats->GetStat(PlayerStats::Stat::TurboChargeRewarded_TotalProfile)) : 0;
    if (grants < m_prizeWinningSequence.size()) {
        size_t prize = size_t(m_prizeWinningSequence[grants]);
        if (prize < m_multiplierPrizes.size()) return m_multiplierPrizes[prize].m_addtionalMultiplier;
    }
    int total = 0;
    for (auto& prize : m_multiplierPrizes) total += prize.m_weight;
    int drawn = total > 0 ? Random::Int(0, total) : 0;
    for (auto& prize : m_multiplierPrizes) {
        if (prize.m_weight > drawn) return prize.m_addtionalMultiplier;
        drawn -= prize.m_weight;
    }
    return m_multiplierPrizes.back().m_addtionalMultiplier;
}

bool TurboCharger::IsTurboChargerPermittedForThisUser() const { return !Platform::IsVuzuzeVadirivi(); }
bool TurboCharger::IsTurboChargeAdReadyForThisUser() const
{
    return IsTurboChargerPermittedForThisUser() && QXAdvertisement::IsRewardedVideoAvailable();
}

void TurboCharger::WatchAdForTurboCharge()
{
    PurchaseContext purchase(Vendor::ProductNames::TurboCharge);
    purchase.PayWithIncentivisedAd = true;
    purchase.AdFullscreenPlacement = AdFullscreenPlacement::TurboChargerDialog;
    Vendor::Instance()->AttemptPurchase(purchase, [](bool success, PlayerStateWriter* writer, VendorContext&) {
        auto charger = Instance();
        return !success || !writer || !charger || charger->Reward(success, *writer);
    });
}

bool TurboCharger::Reward(bool success, PlayerStateWriter& writer)
{
    if (!success) return true;
    float multiplier = std::max(GetRandomTurboChargePrize(), GetCurrentTurboChargeAdditionalMultiplier());
    writer.PlayerState().SetTurboCharger(m_begin.Note(), multiplier);
    QXEventDispatch::GenerateEvent("OnTurboChargeModified");
    if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(PlayerStats::GenericStat::TurboChargeRewarded, 1);
    return true;
}

// --- for screens -----------------------------------------------------------------------------------------------------

DESCRIBE(TurboChargerHelper, Component)
{
    MEMBERS(m_onTurboChargeRewarded, m_onTurboChargeRemoved)
    PRIVATE_MEMBERS(Event_OnTurboChargeModified)
    READONLY(IsTurboChargerPermittedForThisUser, IsTurboChargerPermittedForThisUser)
    READONLY(IsTurboChargeAdReadyForThisUser, IsTurboChargeAdReadyForThisUser)
    READONLY(HasInternetConnection, HasInternetConnection)
    READONLY(HasTurboChargeAdditionalMultiplier, HasTurboChargeAdditionalMultiplier)
    READONLY(CurrentTurboChargeAdditionalMultiplier, CurrentTurboChargeAdditionalMultiplier)
    READONLY(IsCurrentTurboChargeAdditionalMultiplierAtMaximum, IsCurrentTurboChargeAdditionalMultiplierAtMaximum)
    READONLY(IsCurrentTurboChargeAdditionalMultiplierBelowMaximum, IsCurrentTurboChargeAdditionalMultiplierBelowMaximum)
    READONLY(CurrentTurboChargeAdditionalMultiplierString, CurrentTurboChargeAdditionalMultiplierString)
    READONLY(TurboChargeTimeRemainingString, TurboChargeTimeRemainingString)
    READONLY(BaseGlobalMultiplier, BaseGlobalMultiplier)
    READONLY(BoostedGlobalMultiplierString, BoostedGlobalMultiplierString)
}

void TurboChargerHelper::OnCreate() { QXEventDispatch::RegisterInterest("OnTurboChargeModified", this); }
void TurboChargerHelper::Event_OnTurboChargeModified()
{
    if (!IsTurboChargerPermittedForThisUser()) return;
    (HasTurboChargeAdditionalMultiplier() ? m_onTurboChargeRewarded : m_onTurboChargeRemoved).Fire();
}

bool TurboChargerHelper::IsTurboChargerPermittedForThisUser() const
{
    auto charger = TurboCharger::Instance();
    return charger && charger->IsTurboChargerPermittedForThisUser();
}
bool TurboChargerHelper::IsTurboChargeAdReadyForThisUser() const
{
    auto charger = TurboCharger::Instance();
    return charger && charger->IsTurboChargeAdReadyForThisUser();
}
bool TurboChargerHelper::HasInternetConnection() const
{
    return ServerDispatch::GetConnectionState() != ServerDispatch::ConnectionState::NoInternet;
}
bool TurboChargerHelper::HasTurboChargeAdditionalMultiplier() const
{
    auto charger = TurboCharger::Instance();
    return charger && charger->HasTurboChargeAdditionalMultiplier();
}
float TurboChargerHelper::CurrentTurboChargeAdditionalMultiplier() const
{
    auto charger = TurboCharger::Instance();
    return charger ? charger->GetCurrentTurboChargeAdditionalMultiplier() : 0;
}
bool TurboChargerHelper::IsCurrentTurboChargeAdditionalMultiplierAtMaximum() const
{
    auto charger = TurboCharger::Instance();
    return charger && charger->IsCurrentTurboChargeAdditionalMultiplierAtMaximum();
}
bool TurboChargerHelper::IsCurrentTurboChargeAdditionalMultiplierBelowMaximum() const
{
    return !IsCurrentTurboChargeAdditionalMultiplierAtMaximum();
}

std::string TurboChargerHelper::CurrentTurboChargeAdditionalMultiplierString() const
{
    return HasTurboChargeAdditionalMultiplier() ? Format("+{0}", CurrentTurboChargeAdditionalMultiplier()) : "";
}
std::string TurboChargerHelper::TurboChargeTimeRemainingString() const
{
    auto charger = TurboCharger::Instance();
    return charger ? TimeDisplayUtility::FormatTimeRemainingSimple(charger->GetRemainingTurboChargeTime()) : "";
}
static float GlobalMultiplier()
{
    auto profile = PlayerState::Instance();
    return profile ? profile->Values().GlobalMultiplier : 1;
}
std::string TurboChargerHelper::BaseGlobalMultiplier() const { return TimesText(GlobalMultiplier()); }
std::string TurboChargerHelper::BoostedGlobalMultiplierString() const
{
    return TimesText(GlobalMultiplier() + CurrentTurboChargeAdditionalMultiplier());
}

} // namespace Krell
