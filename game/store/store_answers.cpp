#include "game/store/store_answers.h"
#include "engine/device/device.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/time_display.h"
#include "game/platform/device_utils.h"
#include "game/store/app_store.h"

namespace Krell {

DESCRIBE(StoreAnswers, Object) { PRIVATE_MEMBERS(Event_ProvideContent) }

static Session<std::unique_ptr<StoreAnswers>> s_answers([] { return std::make_unique<StoreAnswers>(); });

void StoreAnswers::Listen() { *s_answers; }
StoreAnswers::StoreAnswers() { QXEventDispatch::RegisterInterest(StoreEvents::ProvideContent, this); }

std::optional<StoreAnswers::Answer> StoreAnswers::Take()
{
    auto& waiting = (*s_answers)->m_waiting;
    if (waiting.empty()) return std::nullopt;
    auto answer = std::move(waiting.front());
    waiting.pop_front();
    return answer;
}

void StoreAnswers::Event_ProvideContent(const std::string& appStoreId, int quantity, ProvideContentSource source,
                                        const std::string& identifier, const std::string& transactionId,
                                        const std::string& receipt, const std::string& price,
                                        const std::string& currency, int64_t timestamp, const std::string& signature)
{
    VJVazTypes::IAPTransactionInfo payment;
    payment.IapCurrency = currency;
    payment.IapPrice = price;
    payment.TransactionId = transactionId;
    payment.ProductId = appStoreId;
    payment.Receipt = receipt;
    payment.Signature = signature;
    payment.PurchaseTimestamp = timestamp;
    payment.DeviceId = QXPlugin::Utils::GetDeviceIdBackup();
    payment.Device = Device().model;
    payment.Platform = "android";
    payment.UserData = "";
    payment.ClientVersion = VersionIdentifiers::Version();
    payment.OsVersion = QXPlugin::Utils::GetDeviceOS();
    payment.Locale = QXPlugin::Utils::GetDeviceLocale();
    m_waiting.push_back({quantity, source, identifier, std::move(payment)});
}

} // namespace Krell
