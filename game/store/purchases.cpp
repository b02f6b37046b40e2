// How a purchase is paid: with rings, by an advert, or in the app store.
#include "engine/app/random.h"
#include "engine/base/text.h"
#include "engine/log/guard.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/time_display.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/platform/analytics/tracking_event.h"
#include "game/platform/plugin_controller.h"
#include "game/profile/progression/player_stats.h"
#include "game/store/ads/ad_format_provider.h"
#include "game/store/ads/krell_ad_settings.h"
#include "game/store/app_store.h"
#include "game/store/vendor.h"
#include "game/store/vip_manager.h"
#include "game/ui/general_information_helper.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"

namespace Krell {

using CostType = VendorProduct::ProductCost::Type;

namespace {

void Fail(const OnPurchaseComplete& callback, VendorContext& context)
{
    if (callback) callback(false, nullptr, context);
}

// What a dialog answers to a waiting purchase, once. A dialog that goes without an answer has said no, whatever closed
// it: on the next frame, since the page stack is at work then, and not at all when the game ends.
class DialogAnswer {
public:
    DialogAnswer(Ref<Vendor> vendor, std::function<void(bool)> tell) : m_vendor(vendor), m_tell(std::move(tell)) {}
    DialogAnswer(const DialogAnswer&) = delete;
    ~DialogAnswer()
    {
        if (m_tell && m_vendor) m_vendor->StartRoutine(SayNo(std::move(m_tell)));
    }
    void Give(bool yes)
    {
        if (auto tell = std::exchange(m_tell, nullptr)) tell(yes);
    }

private:
    static Routine SayNo(std::function<void(bool)> tell)
    {
        co_await NextFrame();
        tell(false);
    }
    Ref<Vendor> m_vendor;
    std::function<void(bool)> m_tell;
};

void TellAndFail(LanguageStringIdentifier title, LanguageStringIdentifier text,
                 std::shared_ptr<PurchaseContext> context, OnPurchaseComplete callback)
{
    auto answer = std::make_shared<DialogAnswer>(Vendor::Instance(), [=](bool) { Fail(callback, *context); });
    GeneralInformationProperties message;
    message.m_titleID = title;
    message.m_informationLabelID = text;
    message.m_positiveButtonLabelID = LanguageStringIdentifier::ACTION_OK;
    message.m_negativeButtonEnabled = message.m_closeButtonEnabled = false;
    message.m_confirmationCallback = [answer] { answer->Give(false); };
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(message), false);
}

int Balance(CostType currency)
{
    auto profile = PlayerState::Instance();
    return currency == CostType::GoldRings ? (*profile)->Rings : profile->GetGarnetRings();
}

} // namespace

void Vendor::ConfirmPurchase(const std::string& productId, Value restored)
{
    m_lastBought = productId;
    auto& dialogs = DialogSystem::Instance();
    auto page = DialogPageIdentifier::purchase_confirmed;
    // He may just be reading that it is on its way: that message mustn't come back after the thanks.
    if (dialogs.CurrentPageID() == int32_t(DialogPageIdentifier::general_information))
        dialogs.EnqueuePageAfterCurrent(page, std::move(restored));
    else
        dialogs.ShowPage(page, std::move(restored));
}

void Vendor::AttemptPurchase(const PurchaseContext& context, OnPurchaseComplete callback, Place asker)
{
    StartRoutine(Attempt(std::make_shared<PurchaseContext>(context), std::move(callback), asker));
}

void Vendor::AttemptPurchase(std::string productId, int priceIndex, bool promptWhenShort, OnPurchaseComplete callback,
                             Place asker)
{
    PurchaseContext context(std::move(productId));
    context.PurchaseIndex = priceIndex;
    context.PromptWhenShortOfFunds = promptWhenShort;
    AttemptPurchase(context, std::move(callback), asker);
}

Routine Vendor::Attempt(Purchase context, OnPurchaseComplete callback, Place asker)
{
    while (!m_loaded) co_await NextFrame();
    auto product = GetProduct(context->ProductID);
    if (!product)
        Log::Error("There is no product \"" + context->ProductID + "\" to buy", asker);
    else if (context->PayWithIncentivisedAd)
        PayWithAdvert(*product, std::move(context), std::move(callback));
    else if (product->PurchaseType() != VendorProduct::ProductType::InGame)
        PayInAppStore(*product, std::move(context), std::move(callback));
    else
        StartRoutine(PayWithRings(std::move(context), std::move(callback)));
}

// --- with rings ------------------------------------------------------------------------------------------------------

Routine Vendor::PayWithRings(Purchase context, OnPurchaseComplete callback)
{
    for (;;) {
        if (context->Renew && !context->Renew(*context)) {
            Fail(callback, *context);
            co_return;
        }
        auto product = GetProduct(context->ProductID);
        auto price = product->CalculateCost(*context);
        int64_t total = int64_t(price.amount) * context->Quantity;
        bool possible = context->Quantity >= 0 && total >= 0 && total <= std::numeric_limits<int>::max();
        if (!possible || !AreAllItemsRewardable(context->ProductID) || !HasRoomFor(*product, context->Quantity)) {
            Fail(callback, *context);
            co_return;
        }
        if (int64_t missing = total - Balance(price.currency); missing > 0) {
            if (context->PromptWhenShortOfFunds)
                PromptForExtraFunds(price.currency, missing, std::move(context), std::move(callback));
            co_return;
        }
        if (!PlayerStateWriter::TransationActive()) {
            CompleteRingPurchase(*product, int(total), price.currency, *context, callback);
            co_return;
        }
        // What the other writer does may change all of this: look again afterwards.
        while (PlayerStateWriter::TransationActive()) co_await NextFrame();
    }
}

// Whoever owns all the gold there can be would pay for nothing.
bool Vendor::HasRoomFor(const VendorProduct& product, int quantity) const
{
    int64_t gold = int64_t(product.GetQuantityOfItem(ProductItems::GoldRingsItemName)) * quantity;
    return Balance(CostType::GoldRings) + gold <= std::numeric_limits<int>::max();
}

void Vendor::CompleteRingPurchase(const VendorProduct& product, int total, CostType currency, PurchaseContext& context,
                                  const OnPurchaseComplete& callback)
{
    bool gold = currency == CostType::GoldRings;
    auto charge = [&](PlayerStateWriter& writer) {
        if (gold)
            writer.PlayerState().AddRings(-total);
        else
            writer.PlayerState().SpendGarnetRings(total);
        GameAnalyticsCollector::ResourceUsedEvent(NameOf(currency), context.Reason, total, Balance(currency));
        TrackingEvent::Send("af_spent_credits", {{"af_price", ToText(total)},
                                                 {"af_currency", gold ? "rings" : "garnetrings"},
                                                 {"af_content_type", ToLower(NameOf(product.Category()))},
                                                 {"af_content_id", ToLower(product.ProductID())}});
    };
    auto writerName = (gold ? "GoldRingVendorPurchase: " : "GRNVendorPurchase: ") + product.ProductID();
    WithPlayerStateWriter(writerName, [&](PlayerStateWriter& writer) {
        GrantItems(product, context.Quantity, &context, writer, ProvideContentSource::Purchase);
        bool accepted = true;
        try {
            if (callback) accepted = callback(true, &writer, context);
        } catch (...) {
            charge(writer); // the content is granted: it isn't free because somebody else failed
            throw;
        }
        if (accepted) charge(writer);
    });
    if (context.ShowConfirmDialogForNonIAP) ConfirmPurchase(context.ProductID);
}

// The smallest pack that closes the gap is offered; once it is bought, the purchase begins anew.
void Vendor::PromptForExtraFunds(CostType currency, int64_t missing, Purchase context, OnPurchaseComplete callback)
{
    std::string_view item = NameOf(currency);
    Ref<VendorProduct> pack;
    for (auto& product : m_products)
        if (product->ConsiderWhenShortOfFunds() && product->GetQuantityOfItem(item) >= missing &&
            (!pack || product->GetQuantityOfItem(item) < pack->GetQuantityOfItem(item)))
            pack = product;
    // Two presses are one wish: a second offer would come when the first one has been taken.
    if (!pack || !m_shortOfFunds.insert(context->ProductID).second) {
        Fail(callback, *context);
        return;
    }
    Ref<Vendor> self = this;
    auto answer = std::make_shared<DialogAnswer>(self, [=](bool bought) {
        if (self) self->m_shortOfFunds.erase(context->ProductID);
        if (bought && self)
            self->StartRoutine(self->PayWithRings(context, callback));
        else
            Fail(callback, *context);
    });
    DialogSystem::Instance().AddOneMore(
        int32_t(DialogPageIdentifier::currency_shortfall),
        ShortfallOffer{context, pack->ProductID(), [answer](bool bought) { answer->Give(bought); }});
}

// --- by an advert ----------------------------------------------------------------------------------------------------

void Vendor::PayWithAdvert(const VendorProduct& product, Purchase context, OnPurchaseComplete callback)
{
    if (!CanPurchaseWithIncentivisedVideoAd()) {
        Fail(callback, *context);
        return;
    }
    QXPluginController::AdFullscreenReward = product.ProductID();
    QXPluginController::AdFullscreenPlacement = context->AdFullscreenPlacement;
    m_advertRequest = AdvertRequest{product.ProductID(), std::move(context), std::move(callback)};
    ProcessManager::GetSystem<QXAdvertisement>()->GetEnabledRewardedVideoProvider()->Show();
}

// A video that was given up may come after all, and a word about the reward may be late: who has seen it is paid then.
void Vendor::OnReceivedReward(bool watched)
{
    if (!m_advertRequest || !m_advertRequest->callback) return;
    if (watched) {
        StartRoutine(CompleteAdvertPurchase(*std::exchange(m_advertRequest, std::nullopt)));
        return;
    }
    if (std::exchange(m_advertRequest->hasFailed, true)) return;
    auto request = *m_advertRequest; // he may ask for another one
    Fail(request.callback, *request.context);
}

Routine Vendor::CompleteAdvertPurchase(AdvertRequest request)
{
    while (PlayerStateWriter::TransationActive()) co_await NextFrame();
    auto& context = *request.context;
    WithPlayerStateWriter("IncentiviseAdPurchase: " + request.productId, [&](PlayerStateWriter& writer) {
        context.Reason = AnalyticsReason::IncentivisedAd;
        ProvideContent(*GetProduct(request.productId), context.Quantity, &context, writer, ProvideContentSource::Reward,
                       request.callback);
    });
    if (context.ShowConfirmDialogForNonIAP) ConfirmPurchase(context.ProductID);
}

// --- in the app store ------------------------------------------------------------------------------------------------

void Vendor::PayInAppStore(const VendorProduct& product, Purchase context, OnPurchaseComplete callback)
{
    using enum LanguageStringIdentifier;
    if (!ConnectionAvailableForIAP()) {
        TellAndFail(IAP_ERROR_NO_INTERNET_TITLE, IAP_ERROR_NO_INTERNET_INFO, std::move(context), std::move(callback));
        return;
    }
    if (product.GetFormattedCost(0) == "??") {
        TellAndFail(IAP_ERROR_UNKNOWN_TITLE, IAP_ERROR_UNKNOWN_INFO, std::move(context), std::move(callback));
        return;
    }
    if (m_currentIAPPurchase) { // a second press: nobody wants to pay twice
        Fail(callback, *context);
        return;
    }
    if (m_unanswered.contains(product.AppStoreID())) {
        TellAndFail(IAP_ERROR_PURCHASE_PENDING_TITLE, IAP_ERROR_PURCHASE_PENDING_INFO, std::move(context),
                    std::move(callback));
        return;
    }
    // Its time runs from now on: should the blocker never come, he may try again.
    auto identifier = ToText(Random::Int(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
    m_currentIAPPurchase = IAPRecord{context, callback, identifier, m_maxTimeToHonourChainPurchasesAndBlock};
    OverlaySystem::OnLoaded askStore = [=, self = Ref(this), appStoreId = product.AppStoreID()](OverlayPage&) {
        if (!self || !self->m_currentIAPPurchase || self->m_currentIAPPurchase->Identifier != identifier) return;
        Store::RequestPayment(appStoreId, context->Quantity, identifier);
        self->m_unanswered.insert(appStoreId);
    };
    OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::purchase_blocker, std::move(askStore));
}

// In real time: leaving the game for the payment pauses a run, and the screen must not stay blocked. The answer may
// come hours later, when a parent has approved it.
void Vendor::OnFrame()
{
    using enum LanguageStringIdentifier;
    TakeStoreAnswers();
    if (!m_currentIAPPurchase || (m_currentIAPPurchase->Timer -= TimeDelta::Independent()) > 0) return;
    auto record = *m_currentIAPPurchase;
    ClearAppStorePurchase();
    if (m_unanswered.contains(GetProduct(record.Context->ProductID)->AppStoreID()))
        TellAndFail(IAP_ERROR_PURCHASE_PENDING_TITLE, IAP_ERROR_PURCHASE_PENDING_INFO, record.Context, record.Callback);
    else
        Fail(record.Callback, *record.Context); // the store was never asked
}

void Vendor::ClearAppStorePurchase()
{
    m_currentIAPPurchase.reset();
    OverlaySystem::Instance().HidePage(OverlayPageIdentifier::purchase_blocker);
}

// The profile's inventory counts each payment, wherever it was made: it is granted once. The count is 1, and 1 more for
// each garnet ring that it brought.
static constexpr std::string_view kPayment = "Payment ";
static std::string CounterOf(const VJVazTypes::IAPTransactionInfo& payment)
{
    return std::string(kPayment) + payment.TransactionId.value_or("");
}
static bool WasGranted(const VJVazTypes::IAPTransactionInfo& payment)
{
    return !payment.TransactionId.value_or("").empty() &&
           PlayerState::Instance()->GetInventoryCount(CounterOf(payment)) > 0;
}

bool Vendor::HasEverPaid()
{
    auto profile = PlayerState::Instance();
    return profile &&
           std::ranges::any_of((*profile)->Inventory, [](auto& entry) { return entry.first.starts_with(kPayment); });
}

// Answers wait for the end of any change of the profile. While another account's profile is on its way they are saved
// in the old one, so that no killed game loses them: what was paid goes along to the new profile.
void Vendor::TakeStoreAnswers()
{
    while (m_loaded && PlayerState::Instance() && !PlayerStateWriter::TransationActive()) {
        auto answer = StoreAnswers::Take();
        if (!answer) return;
        CompleteAppStorePurchase(*answer);
    }
}

void Vendor::CompleteAppStorePurchase(const StoreAnswers::Answer& answer)
{
    using enum ProvideContentSource;
    auto& payment = answer.payment;
    auto product = GetProductFromAppStoreID(payment.ProductId.value_or(""));
    if (!product || (answer.source != Purchase && answer.source != Restored)) return;
    auto context = std::make_shared<PurchaseContext>(product->ProductID());
    if (answer.source == Purchase) context->Reason = AnalyticsReason::RingStorePurchase;
    OnPurchaseComplete callback; // restored and late purchases are granted without reaching any caller
    bool isNew = !WasGranted(payment);
    bool isAwaited = m_currentIAPPurchase && m_currentIAPPurchase->Identifier == answer.identifier;
    if (isNew || isAwaited) m_unanswered.erase(product->AppStoreID()); // a store that repeats itself answers nothing
    if (isAwaited) {
        context = m_currentIAPPurchase->Context;
        callback = m_currentIAPPurchase->Callback;
        ClearAppStorePurchase();
    }
    if (!isNew && !callback) return;
    WithPlayerStateWriter("IAPPurchase: " + product->ProductID(), [&](PlayerStateWriter& writer) {
        if (isNew) GrantPaid(*product, answer.quantity, *context, payment, writer);
        // He may fail: the purchase is counted and thanked for all the same.
        if (callback)
            Guard("the answer to who bought " + product->ProductID(), [&] { callback(true, &writer, *context); });
        if (isNew) AnnouncePaid(*product, answer, *context);
    });
}

void Vendor::GrantPaid(const VendorProduct& product, int quantity, PurchaseContext& context,
                       const VJVazTypes::IAPTransactionInfo& payment, PlayerStateWriter& writer)
{
    writer.AttachIAPData(payment);
    int64_t rings = int64_t(product.GetQuantityOfItem(ProductItems::GarnetRingsItemName)) * std::max(quantity, 0);
    writer.PlayerState().AddToInventory(CounterOf(payment), Saturate<int>(1 + rings));
    GrantItems(product, quantity, &context, writer, ProvideContentSource::Purchase);
    PlayerStats::Instance()->IncreaseStatBy(GenericPlayerStat::RealMoneyPurchases, 1);
}

void Vendor::GrantAgain(const VJVazTypes::PlayerStateDataTransaction& paid)
{
    auto& payment = *paid.IapInfo;
    auto product = GetProductFromAppStoreID(payment.ProductId.value_or(""));
    if (!product || WasGranted(payment)) return;
    int rings = product->GetQuantityOfItem(ProductItems::GarnetRingsItemName); // the record doesn't name the quantity
    int quantity = rings > 0 ? std::max(paid.GarnetRingsPurchasedDelta / rings, 1) : 1;
    PurchaseContext context(product->ProductID());
    context.Reason = AnalyticsReason::RingStorePurchase;
    WithPlayerStateWriter(paid.TransactionName.value_or(""),
                          [&](PlayerStateWriter& writer) { GrantPaid(*product, quantity, context, payment, writer); });
}

void Vendor::GrantPaidElsewhere(const PlayerState& other)
{
    WithPlayerStateWriter("Paid on another device", [&](PlayerStateWriter& writer) {
        auto& profile = writer.PlayerState();
        int subscriptions = 0; // all that is sold for money and brings no rings
        for (auto& [counter, count] : other->Inventory) {
            if (!counter.starts_with(kPayment) || profile.Instance().GetInventoryCount(counter) > 0) continue;
            profile.AddPurchasedGarnetRings(std::max(count - 1, 0));
            profile.AddToInventory(counter, std::max(count, 1));
            subscriptions += count <= 1;
        }
        if (auto vip = VipManager::Instance()) vip->TakeOver(other, subscriptions, writer);
    });
}

void Vendor::AnnouncePaid(const VendorProduct& product, const StoreAnswers::Answer& answer,
                          const PurchaseContext& context)
{
    auto& payment = answer.payment;
    bool first = !HasRealMoneyPurchaseBeenMadeThisSession();
    MarkPaidWithMoney();
    if (first && !*KrellAdSettings::HasUserPaid) QXEventDispatch::GenerateEvent("OnRemoveAdsUpdated");
    GameAnalyticsCollector::IAPCompleteEvent(product, context.WasPromptPurchase, payment);
    ConfirmPurchase(product.ProductID(), answer.source == ProvideContentSource::Restored);
    if (answer.source != ProvideContentSource::Purchase) return;
    auto price = ToLower(payment.IapPrice.value_or(""));
    TrackingEvent::Send("af_purchase", {{"af_revenue", price},
                                        {"af_content_type", ToLower(NameOf(product.Category()))},
                                        {"af_content_id", ToLower(product.ProductID())},
                                        {"af_price", price},
                                        {"af_currency", ToLower(payment.IapCurrency.value_or(""))},
                                        {"af_validated", "false"},
                                        {"af_receipt_id", ToLower(payment.Receipt.value_or(""))}});
}

void Vendor::Event_PaymentFailed(const std::string& appStoreId, PaymentErrorCode error)
{
    using enum LanguageStringIdentifier;
    m_unanswered.erase(appStoreId);
    if (!m_currentIAPPurchase) return;
    auto product = GetProduct(m_currentIAPPurchase->Context->ProductID);
    if (!product || product->AppStoreID() != appStoreId) return;
    auto record = *m_currentIAPPurchase;
    ClearAppStorePurchase();
    auto tell = [&](auto title, auto text) { TellAndFail(title, text, record.Context, record.Callback); };
    switch (error) {
    case PaymentErrorCode::PaymentCancelled: return tell(IAP_ERROR_PAYMENT_TITLE, IAP_PURCHASE_CANCELLED);
    case PaymentErrorCode::HaveReachedSpendingLimit:
        return tell(IAP_ERROR_REACHED_SPENDING_LIMIT_TITLE, IAP_ERROR_REACHED_SPENDING_LIMIT_INFO);
    case PaymentErrorCode::ClientInvalid:
    case PaymentErrorCode::PaymentInvalid:
    case PaymentErrorCode::PaymentNotAllowed:
    case PaymentErrorCode::InvalidReceipt:
    case PaymentErrorCode::UnverifiedReceipt: return tell(IAP_ERROR_PAYMENT_TITLE, IAP_ERROR_PAYMENT_INFO);
    default: return tell(IAP_ERROR_UNKNOWN_TITLE, IAP_ERROR_UNKNOWN_INFO);
    }
}

} // namespace Krell
