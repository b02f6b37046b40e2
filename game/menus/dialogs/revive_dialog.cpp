#include "game/menus/dialogs/revive_dialog.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/pause_system.h"
#include "game/runner/team/team.h"
#include "game/store/vendor.h"
#include "game/ui/page_systems.h"

namespace Krell {

DESCRIBE(ReviveDialog, DialogPage)
{
    MEMBERS(Revive, DontRevive)
    READONLY(price, Price)
    READONLY(canPay, CanPay)
}

static int Cost()
{
    auto stats = PlayerStats::Instance();
    auto runner = Team::Instance()->CurrentCharacter();
    return stats && runner ? runner->GetReviveCost(int(stats->GetStat(PlayerStat::PaidRevive_Run))) : 0;
}

std::string ReviveDialog::Price() const { return std::to_string(Cost()); }
bool ReviveDialog::CanPay() const { return Team::Instance()->CanRevive(false) && Vendor::CanPayGarnetRings(Cost()); }

void ReviveDialog::Show(const Value& parameters)
{
    m_reviveRequested = false;
    DialogPage::Show(parameters);
}

void ReviveDialog::Revive()
{
    if (m_reviveRequested || !CanPay()) return;
    m_reviveRequested = true;
    DialogSystem::Instance().CloseAllPages();
    PurchaseContext revive(Vendor::ProductNames::ReviveProductName);
    revive.PurchaseIndex = int(PlayerStats::Instance()->GetStat(PlayerStat::PaidRevive_Run));
    revive.Reason = AnalyticsReason::RevivePurchase;
    Vendor::Instance()->AttemptPurchase(revive, [](bool success, PlayerStateWriter*, VendorContext& context) {
        auto& purchase = static_cast<PurchaseContext&>(context);
        auto price = Vendor::Instance()->GetProduct(purchase.ProductID)->CalculateCost(purchase);
        if (success)
            Team::Instance()->Revive(false, price.currency, price.amount);
        else {
            DialogSystem::Instance().EnqueuePage(DialogPageIdentifier::revive); // the offer comes back
            // A message about the payment may have paused the run.
            if (auto pause = PauseSystem::Instance(); pause && pause->IsPaused()) pause->RequestUnpause();
        }
        return true;
    });
}

void ReviveDialog::DontRevive()
{
    if (std::exchange(m_reviveRequested, true)) return;
    DialogSystem::Instance().CloseAllPages();
    if (auto runner = Team::Instance()->CurrentCharacter()) runner->KillPlayer();
}

} // namespace Krell
