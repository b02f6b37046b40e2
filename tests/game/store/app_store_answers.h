// The tests play the app store: this is what it says when a payment is through.
#pragma once
#include "game/foundation/event_dispatch.h"
#include "game/store/vendor.h"

namespace Krell {

inline void ProvideContent(const std::string& appStoreId, const std::string& identifier,
                           ProvideContentSource source = ProvideContentSource::Purchase,
                           const std::string& transaction = {}) // empty: one for each identifier
{
    const Value answer[] = {appStoreId,
                            1,
                            source,
                            identifier,
                            transaction.empty() ? "T" + identifier : transaction,
                            std::string("receipt"),
                            std::string("1.99"),
                            std::string("USD"),
                            int64_t(1),
                            std::string("signed")};
    QXEventDispatch::GenerateEvent("ProvideContent", std::span<const Value>(answer));
}

} // namespace Krell
