// What the Vendor grants: a product's items, into an open writer.
#include "engine/app/random.h"
#include "engine/base/text.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/platform/analytics/tracking_event.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/profile/companions/sprite_database.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/inventory/prize_box_manager.h"
#include "game/store/targetted_offer_manager.h"
#include "game/store/vendor.h"
#include "game/store/vip_manager.h"

namespace Krell {
namespace {

using Items = Vendor::ProductItems;

bool IsCompanion(std::string_view item)
{
    return item == Items::SpriteItemName || item == Items::SpecificSpriteItemName;
}

// Everything that is no character and no companion.
void GrantItem(std::string_view item, const std::string& productId, int quantity, int amount, AnalyticsReason reason,
               PlayerStateWriter& writer, ProvideContentSource source)
{
    auto& profile = writer.PlayerState();
    if (item == Items::GarnetRingsItemName) {
        if (source == ProvideContentSource::Purchase)
            profile.AddPurchasedGarnetRings(amount);
        else
            profile.AddFreeGarnetRings(amount);
    } else if (item == Items::GoldRingsItemName)
        profile.AddRings(amount);
    else if (item == Items::VIPModeItemName) {
        if (auto vip = VipManager::Instance()) vip->PurchaseVipMode(amount, writer);
        if (source == ProvideContentSource::Purchase) profile.IncrementVipPurchases(); // the first one is cheaper
    } else if (item == Items::TicketsItemName)
        profile.AddTickets(amount);
    else if (item == Items::PrizeBoxItemName) {
        if (auto boxes = PrizeBoxManager::Instance()) boxes->AwardPrizeBox(productId, reason, writer, quantity, false);
    } else if (item == Items::XPItemName)
        profile.AddXP(amount);
    else
        profile.AddToInventory(item, amount);
}

void ReportGivenResourceToAnalytics(const std::string& productId, const std::string& item, AnalyticsReason reason,
                                    const SpriteInstance* companion, int amount)
{
    if (amount <= 0 || (IsCompanion(item) && !companion)) return;
    auto profile = PlayerState::Instance();
    std::string name = item;
    int64_t total = 0;
    if (item == Items::GarnetRingsItemName)
        total = profile->GetGarnetRings();
    else if (item == Items::GoldRingsItemName)
        total = (*profile)->Rings;
    else if (item == Items::XPItemName)
        total = (*profile)->XP;
    else if (item == Items::PrizeBoxItemName)
        name = productId;
    else if (companion) {
        if (auto behaviour = companion->Behaviour()) name = behaviour->Owner().Name();
        total = SpriteInventory::Instance()->GetNumSpritesOfBehaviour(*companion);
    }
    GameAnalyticsCollector::ResourceGivenEvent(name, reason, amount, total);
}

std::shared_ptr<SpriteInstance> MakeCompanion(const std::string& productId, std::string_view item, int quantity)
{
    auto inventory = SpriteInventory::Instance();
    if (!inventory) return nullptr;
    if (item == Items::SpecificSpriteItemName) {
        auto database = SpriteDatabase::Instance();
        auto companion = database ? database->GetSpriteByUniqueId(quantity) : nullptr;
        return companion ? inventory->CreateSpriteInstance(companion->Definition()) : nullptr;
    }
    if (productId == Vendor::ProductNames::DurableSpriteProductName)
        return inventory->CreateRandomDurableSpriteInstance(quantity == -1 ? Random::Int(0, 14) : quantity);
    if (productId == Vendor::ProductNames::ConsumeableProductName)
        return quantity == -1 ? inventory->CreateRandomConsumableSpriteInstance()
                              : inventory->CreateRandomConsumableSpriteInstance(quantity);
    return inventory->CreateRandomSpriteInstance();
}

} // namespace

std::shared_ptr<SpriteInstance> Vendor::GrantCompanion(const VendorProduct& product, std::string_view item,
                                                       int quantity, VendorContext* context, PlayerStateWriter& writer)
{
    std::shared_ptr<SpriteInstance> companion;
    if (item == Items::SpriteItemName && context && context->Metadata.index() != 0)
        companion = std::get<std::shared_ptr<SpriteInstance>>(context->Metadata); // anything else is the caller's slip
    else
        companion = MakeCompanion(product.ProductID(), item, quantity);
    if (!companion) return nullptr;

    VendorProduct::Price price{0, VendorProduct::ProductCost::Type::GarnetRings};
    if (auto purchase = dynamic_cast<PurchaseContext*>(context)) price = product.CalculateCost(*purchase);
    auto definition = companion->Definition();
    TrackingEvent::Send("tq_gacha", {{"af_content_type", ToLower(NameOf(definition.Type))},
                                     {"af_content_id", ToLower(definition.Name.value_or(""))},
                                     {"af_price", ToText(price.amount)},
                                     {"af_currency", ToLower(NameOf(price.currency))}});
    if (context) context->Metadata = companion;
    SpriteInventory::Instance()->Add(companion, writer);
    return companion;
}

void Vendor::GrantItems(const VendorProduct& product, int quantity, VendorContext* context, PlayerStateWriter& writer,
                        ProvideContentSource source)
{
    auto reason = context ? context->Reason : AnalyticsReason::None;
    for (auto& item : product.InventoryItems()) {
        int amount = std::max(0, Saturate<int>(int64_t(quantity) * item.m_quantity)); // a gift takes nothing away
        std::shared_ptr<SpriteInstance> companion;
        if (product.Category() == VendorProduct::ProductCategory::Character) {
            auto character = CharacterDefines::GetCharacterTypeFromString(item.m_inventoryId);
            if (context) context->Metadata = character;
            CharacterUnLocks::UnLock(character, reason, &writer);
        } else if (IsCompanion(item.m_inventoryId)) {
            companion = GrantCompanion(product, item.m_inventoryId, quantity, context, writer);
            amount = 1; // one, whatever the quantity says of it
        } else
            GrantItem(item.m_inventoryId, product.ProductID(), quantity, amount, reason, writer, source);
        ReportGivenResourceToAnalytics(product.ProductID(), item.m_inventoryId, reason, companion.get(), amount);
    }
    auto offers = TargettedOfferManager::Instance();
    if (source == ProvideContentSource::Purchase && offers && offers->FindAvailableOffer(product.ProductID()) >= 0)
        writer.PlayerState().IncreaseTargettedOfferPurchaseHistory(product.ProductID());
    if (product.ProductID() == ProductNames::TurboCharge)
        TrackingEvent::Send("tq_spin", {{"af_content_type", ToLower(NameOf(product.Category()))},
                                        {"af_content_id", ToLower(product.ProductID())}});
}

bool Vendor::ProvideContent(const VendorProduct& product, int quantity, VendorContext* context,
                            PlayerStateWriter& writer, ProvideContentSource source, const OnPurchaseComplete& callback)
{
    GrantItems(product, quantity, context, writer, source);
    RewardContext nobody(product.ProductID());
    return !callback || callback(true, &writer, context ? *context : nobody);
}

bool Vendor::RewardContent(VendorContext& context, PlayerStateWriter& writer, const OnPurchaseComplete& callback)
{
    auto product = GetProduct(context.ProductID);
    return product &&
           ProvideContent(*product, context.Quantity, &context, writer, ProvideContentSource::Reward, callback);
}

} // namespace Krell
