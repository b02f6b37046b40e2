// Vendor: the only way in which the game sells or gives anything.
//
//     PurchaseContext purchase("SkipMission1");
//     purchase.PurchaseIndex = 2;
//     Vendor::Instance()->AttemptPurchase(purchase, [](bool success, PlayerStateWriter* writer, VendorContext&) { ...
//     });
//
// A purchase is paid with rings (a pack is offered when they don't suffice), by watching an advert, or in the app
// store. Its content and price travel in one transaction of the profile, which waits until no other writer is open.
// Rewards are granted into the caller's own writer.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"
#include "game/store/store_answers.h"
#include "game/store/vendor_product.h"
#include <set>
#include <source_location>

namespace Krell {

class Vendor : public SceneSingleton<Vendor> {
    TYPE(Vendor)
public:
    using VendorContext = Krell::VendorContext;
    using PurchaseContext = Krell::PurchaseContext;
    using RewardContext = Krell::RewardContext;
    using OnPurchaseComplete = Krell::OnPurchaseComplete;
    using Place = std::source_location;

    struct ProductNames { // products that the code asks for
        static constexpr const char *GoldRingProductName = "GoldRing", *GarnetRingProductName = "GarnetRing",
                                    *SpriteProductName = "Sprite", *SpecificSpriteProductName = "SpecificSprite",
                                    *SpriteDropProductName = "SpriteDrop", *VIPModePaidProductName = "VIPModePaid",
                                    *VIPModePaidFirstTimeProductName = "VIPModePaidFirstTime",
                                    *SpriteUpgradeProductName = "SpriteUpgrade",
                                    *SpriteInventorySlotProductName = "SpriteRosterSlot",
                                    *SpriteInventoryRowProductName = "SpriteInventoryRow",
                                    *TicketProductName = "Ticket", *XPProductName = "XP",
                                    *DurableSpriteProductName = "DurableSprite",
                                    *ConsumeableProductName = "ConsumeableSprite",
                                    *CharacterUpgradeName = "CharacterUpgrade", *ReviveProductName = "Revive",
                                    *ReviveUsedFreeReviveProductName = "Revive_UsedFreeRevive",
                                    *SkipMission = "SkipMission1", *TurboCharge = "TurboCharge",
                                    *DoubleRings = "DoubleRings";
    };
    struct ProductItems { // what a product's items can be, besides counters of the inventory
        static constexpr const char *GoldRingsItemName = "GoldRings", *GarnetRingsItemName = "GarnetRings",
                                    *SpriteItemName = "Sprite", *SpecificSpriteItemName = "SpecificSprite",
                                    *VIPModeItemName = "VIPMode", *TicketsItemName = "Tickets",
                                    *PrizeBoxItemName = "PrizeBox", *XPItemName = "XP";
    };
    // Handed to the dialog `currency_shortfall` as its data: the pack that would help, for a purchase that waits for
    // it. The dialog buys the pack and answers. Only the first answer counts; when none comes, it is no.
    struct ShortfallOffer {
        std::shared_ptr<PurchaseContext> purchase;
        std::string packId;
        std::function<void(bool bought)> answer;
    };

    // --- catalogue
    bool IsLoaded() const { return m_loaded; }
    Ref<VendorProduct> GetProduct(std::string_view productId) const; // none for an unknown id
    Ref<VendorProduct> GetProductFromAppStoreID(std::string_view appStoreId) const;
    const std::vector<Ref<VendorProduct>>& Products() const { return m_products; } // in the catalogue's order
    bool AreAllItemsRewardable(std::string_view productId) const;                  // false for an owned character

    // --- purchases. An unknown product gets no answer, only an error that names who asked.
    void AttemptPurchase(const PurchaseContext& context, OnPurchaseComplete callback, Place asker = Place::current());
    void AttemptPurchase(std::string productId, int priceIndex, bool promptWhenShort, OnPurchaseComplete callback,
                         Place asker = Place::current());
    bool CanPurchaseWithIncentivisedVideoAd() const;
    bool ConnectionAvailableForIAP() const;
    // The player could pay for it now, whatever its price. In the shipped edition garnet rings can't be bought.
    bool CanBePaid(std::string_view productId) const;
    // There are so many, or the missing ones can be bought. A button that asks for them is switched off otherwise.
    static bool CanPayGarnetRings(int amount);
    void RestorePurchases();
    Ref<VendorProduct> LastBought() const { return GetProduct(m_lastBought); } // what `purchase_confirmed` speaks of
    static bool HasRealMoneyPurchaseBeenMadeThisSession();
    static void MarkPaidWithMoney();

    // --- grants, into the caller's writer
    bool RewardContent(VendorContext& context, PlayerStateWriter& writer, const OnPurchaseComplete& callback = nullptr);
    bool RewardContent(RewardContext&& context, PlayerStateWriter& writer, const OnPurchaseComplete& callback = nullptr)
    {
        return RewardContent(static_cast<VendorContext&>(context), writer, callback);
    }
    bool ProvideContent(const VendorProduct& product, int quantity, VendorContext* context, PlayerStateWriter& writer,
                        ProvideContentSource source, const OnPurchaseComplete& callback);
    // What a transaction paid with money brought, onto a profile that doesn't know of it.
    void GrantAgain(const VJVazTypes::PlayerStateDataTransaction& paid);
    // The garnet rings that were paid on the device whose profile is given up.
    void GrantPaidElsewhere(const PlayerState& other);

    void OnStart() override;
    void OnFrame() override;

private:
    using Purchase = std::shared_ptr<PurchaseContext>;
    struct IAPRecord { // one at a time
        Purchase Context;
        OnPurchaseComplete Callback;
        std::string Identifier;
        float Timer = 0; // seconds left for the store's answer
    };
    struct AdvertRequest {
        std::string productId;
        Purchase context;
        OnPurchaseComplete callback;
        bool hasFailed = false; // and its buyer has heard of it
    };

    void LoadCatalogue();
    Routine AskForPrices();
    Routine Attempt(Purchase context, OnPurchaseComplete callback, Place asker);
    // By advert
    void PayWithAdvert(const VendorProduct& product, Purchase context, OnPurchaseComplete callback);
    void OnReceivedReward(bool watched);
    Routine CompleteAdvertPurchase(AdvertRequest request);
    // With rings
    Routine PayWithRings(Purchase context, OnPurchaseComplete callback);
    bool HasRoomFor(const VendorProduct& product, int quantity) const;
    void ConfirmPurchase(const std::string& productId, Value restored = {});
    void CompleteRingPurchase(const VendorProduct& product, int total, VendorProduct::ProductCost::Type currency,
                              PurchaseContext& context, const OnPurchaseComplete& callback);
    void PromptForExtraFunds(VendorProduct::ProductCost::Type currency, int64_t missing, Purchase context,
                             OnPurchaseComplete callback);
    // In the app store
    void PayInAppStore(const VendorProduct& product, Purchase context, OnPurchaseComplete callback);
    void TakeStoreAnswers();
    void CompleteAppStorePurchase(const StoreAnswers::Answer& answer);
    void GrantPaid(const VendorProduct& product, int quantity, PurchaseContext& context,
                   const VJVazTypes::IAPTransactionInfo& payment, PlayerStateWriter& writer);
    void AnnouncePaid(const VendorProduct& product, const StoreAnswers::Answer& answer, const PurchaseContext& context);
    void ClearAppStorePurchase();
    void Event_PaymentFailed(const std::string& appStoreId, PaymentErrorCode error);
    // Grants
    void GrantItems(const VendorProduct& product, int quantity, VendorContext* context, PlayerStateWriter& writer,
                    ProvideContentSource source);
    std::shared_ptr<SpriteInstance> GrantCompanion(const VendorProduct& product, std::string_view item, int quantity,
                                                   VendorContext* context, PlayerStateWriter& writer);

    Ref<SceneObject> m_standardCurrency, m_vadiriviCurrency; // roots of the two editions' catalogues
    float m_maxTimeToHonourChainPurchasesAndBlock = 10;      // seconds
    bool m_loaded = false;
    std::vector<Ref<VendorProduct>> m_products;
    std::set<std::string, std::less<>> m_shortOfFunds; // products whose buyer is asked whether he wants a pack
    std::optional<IAPRecord> m_currentIAPPurchase;
    std::set<std::string> m_unanswered; // what the app store was asked for, by its id: nobody asks for it twice
    std::string m_lastBought;
    std::optional<AdvertRequest> m_advertRequest;
    Connection m_advertResult;
};

} // namespace Krell
