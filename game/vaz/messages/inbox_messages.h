// Messages and gifts: those that the server holds for the player, and those that he sends to others.
#pragma once
#include "game/vaz/messages/session_messages.h"

namespace VJVazTypes {

struct MessageItem {
    enum Types { Admin = 1, EventRank, EventRewardProgress, EventRewardFinal, OfferReward, PromoReward };
    enum Flags { IsLocalised = 1, Bulletin = 2, Refund = 4 };

    int64_t MessageId = 0; // grows from message to message
    int64_t FromId = 0, ToId = 0;
    int32_t MessageType = 0; // its lowest four bits are one of Types, the rest is an event's id
    int32_t MessageFlags = 0;
    OptionalText GiftProductId;
    int32_t GiftQuantity = 0;
    OptionalText MessageCaption, MessageBody;
    int64_t MessageMarker = 0; // the sender's
    VAZ_FIELDS(FIELD(messageId, MessageId) && FIELD(fromId, FromId) && FIELD(toId, ToId) &&
               FIELD(messageType, MessageType) && FIELD(messageFlags, MessageFlags) &&
               OPTIONAL(giftProductId, GiftProductId) && FIELD(giftQuantity, GiftQuantity) &&
               FIELD(messageCaption, MessageCaption) && FIELD(messageBody, MessageBody) &&
               FIELD(messageMarker, MessageMarker))
};

struct GetMessagesResponse {
    int32_t Status = 0;
    std::optional<std::vector<MessageItem>> Messages; // all that wait
    OptionalText AuthenticationToken;                 // not used: other requests may be under way
    VAZ_FIELDS(FIELD(status, Status) && FIELD(messages, Messages) && FIELD(authenticationToken, AuthenticationToken))
};

struct PostMessageRequest {
    OptionalText BuildType, PlayerFullName; // the latter: of the sender, on his social network
    int64_t Marker = 0;
    std::optional<MessageItem> Message;
    VAZ_FIELDS(OPTIONAL(buildType, BuildType) && FIELD(playerFullName, PlayerFullName) && FIELD(marker, Marker) &&
               FIELD(message, Message))
};

} // namespace VJVazTypes
