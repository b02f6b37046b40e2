// What somebody wants from the Vendor: to buy a product, or to get it as a reward.
#pragma once
#include "game/foundation/character_defines.h"
#include "game/platform/advert_types.h"
#include "game/platform/analytics/analytics_reason.h"
#include <memory>
#include <variant>

namespace Krell {

class PlayerStateWriter;
class SpriteInstance;

enum class ProvideContentSource { Purchase, Restored, Reward, Refunded };
ENUM(ProvideContentSource, Purchase, Restored, Reward, Refunded)
enum class PaymentErrorCode { // as the app store's plug-in counts them
    Unknown,
    ClientInvalid,
    PaymentCancelled,
    PaymentInvalid,
    PaymentNotAllowed,
    InvalidReceipt,
    UnverifiedReceipt,
    HaveReachedSpendingLimit
};
ENUM(PaymentErrorCode, Unknown, ClientInvalid, PaymentCancelled, PaymentInvalid, PaymentNotAllowed, InvalidReceipt,
     UnverifiedReceipt, HaveReachedSpendingLimit)

struct VendorContext {
    // The character that was unlocked, or the companion that came. A caller may put a companion here to have that one
    // granted.
    using Granted = std::variant<std::monostate, CharacterDefines::Type, std::shared_ptr<SpriteInstance>>;

    explicit VendorContext(std::string productId) : ProductID(std::move(productId)) {}
    virtual ~VendorContext() = default;
    virtual ProvideContentSource Source() const = 0;

    std::string ProductID;
    int Quantity = 1; // multiplies the price and what is granted
    Granted Metadata;
    AnalyticsReason Reason = AnalyticsReason::None;
};

struct PurchaseContext : VendorContext {
    using VendorContext::VendorContext;
    ProvideContentSource Source() const override { return ProvideContentSource::Purchase; }

    bool PromptWhenShortOfFunds = true; // offer a pack; otherwise a purchase without the means ends in silence
    int PurchaseIndex = 0;              // which price option
    float PriceMultiplier = 1;          // the product is rounded up
    bool IsAutoSuggestedPurchase = false, WasPromptPurchase = false;
    bool PayWithIncentivisedAd = false;
    bool ShowConfirmDialogForNonIAP = false;
    Krell::AdFullscreenPlacement AdFullscreenPlacement{};
    // Asked before each look at the price: while a purchase waits behind the offer of a pack, tickets come, or another
    // profile. The seller sets price option, quantity and the like anew; false: there is nothing to sell any more.
    std::function<bool(PurchaseContext&)> Renew;
};

struct RewardContext : VendorContext {
    explicit RewardContext(std::string productId, int quantity = 1, AnalyticsReason reason = AnalyticsReason::None)
        : VendorContext(std::move(productId))
    {
        Quantity = quantity;
        Reason = reason;
    }
    ProvideContentSource Source() const override { return ProvideContentSource::Reward; }
};

// Told once how a request ended; only an advert that was given up may still be watched to its end, and succeeds then. On
// success within the purchase's own writer, after the content was granted: what the caller adds travels in the same
// transaction, and false means that no currency is taken. On failure without a writer.
// Keep what it needs by value: the page that asked may be gone by then, and the run as well.
using OnPurchaseComplete = std::function<bool(bool success, PlayerStateWriter* writer, VendorContext& context)>;

} // namespace Krell
