#include "game/store/vendor.h"
#include "engine/device/device.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/platform.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/plugin_controller.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/store/ads/advertisement.h"
#include "game/store/app_store.h"
#include "game/vaz/server_dispatch.h"

namespace Krell {

DESCRIBE(Vendor, SingletonComponent)
{
    MEMBERS(m_standardCurrency, m_vadiriviCurrency, m_maxTimeToHonourChainPurchasesAndBlock, Event_PaymentFailed)
}

namespace {
Session<bool> s_paidWithMoney;
}
bool Vendor::HasRealMoneyPurchaseBeenMadeThisSession() { return *s_paidWithMoney; }
void Vendor::MarkPaidWithMoney() { s_paidWithMoney = true; }

void Vendor::OnStart()
{
    QXEventDispatch::RegisterInterest(StoreEvents::PaymentFailed, this);
    ProcessManager::GetSystemRef<QXAdvertisement>()->InvokeOnValid([self = Ref(this)](Ref<QXAdvertisement> adverts) {
        if (!self) return;
        self->m_advertResult = adverts->AdCallback().OnReceivedReward.Add(
            [self](AdProviderType, bool watched) { self->OnReceivedReward(watched); });
    });
    auto stopListening = [self = Ref(this)] {
        if (!self) return;
        self->m_advertResult.Cut();
        QXEventDispatch::UnregisterAllInterests(self.Get());
    };
    QXPluginController::OnGameApplicationQuit().Add(stopListening).Keep();
    s_paidWithMoney = false;
    LoadCatalogue();
    StartRoutine(AskForPrices());
}

void Vendor::LoadCatalogue()
{
    auto root = Platform::IsVuzuzeVadirivi() ? m_vadiriviCurrency : m_standardCurrency;
    if (root)
        for (auto& product : root->GetAllBelow<VendorProduct>()) {
            if (GetProduct(product->ProductID()))
                QXOutput::LogError("The catalogue has two products \"" + product->ProductID() +
                                   "\": the first one counts.");
            else
                m_products.push_back(product);
        }
    m_loaded = true;
}

// What is won or paid with rings waits for nobody's consent; the app store hears of him only afterwards.
Routine Vendor::AskForPrices()
{
    while (!LungeLegalPlugin::AccessGranted()) co_await NextFrame();
    for (auto& product : m_products)
        if (product && product->IsAppStoreProduct())
            Store::GetProductState(product->AppStoreID()); // it fetches what is asked for
}

Ref<VendorProduct> Vendor::GetProduct(std::string_view productId) const
{
    for (auto& product : m_products)
        if (product && product->ProductID() == productId) return product;
    return nullptr;
}

Ref<VendorProduct> Vendor::GetProductFromAppStoreID(std::string_view appStoreId) const
{
    for (auto& product : m_products)
        if (product && product->AppStoreID() == appStoreId) return product;
    return nullptr;
}

bool Vendor::AreAllItemsRewardable(std::string_view productId) const
{
    auto product = GetProduct(productId);
    if (!product) return false;
    if (product->Category() != VendorProduct::ProductCategory::Character) return true;
    if (product->InventoryItems().empty()) return false;
    auto character = CharacterDefines::GetCharacterTypeFromString(product->InventoryItems().front().m_inventoryId);
    return !CharacterUnLocks::GetIsUnlocked(character);
}

bool Vendor::CanPurchaseWithIncentivisedVideoAd() const
{
    return Platform::AreAdvertsEnabled() && QXAdvertisement::IsRewardedVideoAvailable();
}

bool Vendor::ConnectionAvailableForIAP() const
{
    return !Platform::IsVuzuzeVadirivi() && Device().reachability != Reachability::None &&
           !*ServerDispatch::LoginPendingAccountChange; // whose purchase would it be?
}

bool Vendor::CanBePaid(std::string_view productId) const
{
    auto product = GetProduct(productId);
    if (!product || !AreAllItemsRewardable(productId)) return false;
    if (product->PurchaseType() != VendorProduct::ProductType::InGame)
        return !Platform::IsVuzuzeVadirivi() && product->GetFormattedCost(0) != "??"; // nobody knows its price yet
    if (product->GetCostIndexCount() == 0) return false;
    auto price = product->CalculateCost(0);
    return price.currency == VendorProduct::ProductCost::Type::GoldRings || CanPayGarnetRings(price.amount);
}

bool Vendor::CanPayGarnetRings(int amount)
{
    auto profile = PlayerState::Instance();
    return profile && (profile->GetGarnetRings() >= amount || !Platform::IsVuzuzeVadirivi());
}

void Vendor::RestorePurchases() { Store::RestorePurchases(); }

} // namespace Krell
