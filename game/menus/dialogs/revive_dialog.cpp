/*
 * Offers a fallen runner another start and carries out the choice. Price and CanPay work out the
 * cost anew when asked, with VIP revives coming before paid ones. Revive closes the pages and
 * either revives at once or starts a purchase whose callback does so; DontRevive kills the runner.
 * Both share m_reviveRequested, which Show resets, so one showing takes one choice.
 */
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

static PurchaseContext NextRevive()
{
    PurchaseContext revive(Vendor::ProductNames::ReviveProductName);
    auto stats = PlayerStats::Instance();
    // The number of revives already paid for in this run goes into the cost.
    revive.PurchaseIndex = stats ? int(stats->GetStat(PlayerStat::PaidRevive_Run)) : 0;
    revive.Reason = AnalyticsReason::RevivePurchase;
    return revive;
}

static int Cost()
{
    auto product = Vendor::Instance()->GetProduct(Vendor::ProductNames::ReviveProductName);
    return Team::Instance()->CanVipRevive() || !product ? 0 : int(product->CalculateCost(NextRevive()).amount);
}

std::string ReviveDialog::Price() const { return std::to_string(Cost()); }
bool ReviveDialog::CanPay() const
{
    auto team = Team::Instance();
    return team->CanVipRevive() || (team->CanRevive(false) && Vendor::CanPayGarnetRings(Cost()));
}

void ReviveDialog::Show(const Value& parameters)
{
    m_reviveRequested = false;
    DialogPage::Show(parameters);
}

void ReviveDialog::Revive()
{
    if (m_reviveRequested || !CanPay()) return;
    // Set before the pages close: Close is DontRevive here, and with the flag set it returns
    // without killing the runner.
    m_reviveRequested = true;
    DialogSystem::Instance().CloseAllPages();
    if (Team::Instance()->CanVipRevive()) return Team::Instance()->Revive(false);
    auto revive = NextRevive();
    Vendor::Instance()->AttemptPurchase(revive, [](bool success, PlayerStateWriter*, VendorContext& context) {
        auto& purchase = static_cast<PurchaseContext&>(context);
        // Worked out from the purchase's own context, so that Team hears the price of this
        // purchase and not of the next.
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
    // The exchange sets the flag and returns its old value, so a second call, or one after Revive,
    // ends here.
    if (std::exchange(m_reviveRequested, true)) return;
    DialogSystem::Instance().CloseAllPages();
    if (auto runner = Team::Instance()->CurrentCharacter()) runner->KillPlayer();
}

} // namespace Krell
