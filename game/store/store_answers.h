// StoreAnswers: what the app store has delivered, until the Vendor takes it. An answer may come while the game still
// starts: the payment of a game that was killed, for example.
#pragma once
#include "game/store/vendor_context.h"
#include "game/vaz/messages/player_state_messages.h"
#include <deque>

namespace Krell {

class StoreAnswers : public Object {
    TYPE(StoreAnswers)
public:
    struct Answer {
        int quantity = 1;
        ProvideContentSource source{};
        std::string identifier; // of the request
        VJVazTypes::IAPTransactionInfo payment;
    };
    static void Listen();                // from the start of the program on
    static std::optional<Answer> Take(); // the oldest one

    StoreAnswers();

private:
    void Event_ProvideContent(const std::string& appStoreId, int quantity, ProvideContentSource source,
                              const std::string& identifier, const std::string& transactionId,
                              const std::string& receipt, const std::string& price, const std::string& currency,
                              int64_t timestamp, const std::string& signature);
    std::deque<Answer> m_waiting;
};

} // namespace Krell
