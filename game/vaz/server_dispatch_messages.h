// ServerDispatchMessages: messages and gifts from the server, for the inbox. Nobody fetches any: tests put them here.
#pragma once
#include "engine/app/session.h"
#include "game/namespaces.h"

namespace Krell {

struct ServerDispatchMessages {
    struct MessageEntry {
        int64_t MessageID = 0;
        int32_t MessageType = 0; // 2: a league's result; 3, 4: an event's prize
        std::string Caption, Body;
        int32_t Flags = 0; // bit 0: the texts stand as they are; otherwise they name texts of the game
        std::string GiftProductId;
        int32_t GiftQuantity = 0;
        int32_t EventId = 0;
    };
    static inline Session<std::optional<std::vector<MessageEntry>>> Messages; // none before the first fetch
};

} // namespace Krell
