// ServerDispatchMessages: messages and gifts that the server holds for the player, and an outbox of those that he sends
// to others or has deleted. The inbox and the events hear of them by "OnInboxMessagesFetched"; a gift is claimed within
// the profile's own transaction.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/property_list.h"
#include "game/platform/social/social_plugin.h"
#include "game/vaz/request/answer_order.h"

namespace VJVazTypes {
struct KeepAliveResponse;
struct LoginResponse;
struct MessageItem;
}

namespace Krell {

class ServerDispatchMessages : public SceneSingleton<ServerDispatchMessages> {
    TYPE(ServerDispatchMessages)
public:
    struct MessageEntry {
        int64_t MessageID = 0;
        int32_t MessageType = 0; // 2: a league's result; 3, 4: an event's prize
        std::string Caption, Body;
        int32_t Flags = 0; // bit 0: the texts stand as they are; otherwise they name texts of the game
        std::string GiftProductId;
        int32_t GiftQuantity = 0;
        int32_t EventId = 0;
        int64_t FromID = 0; // the player who sent it

        const WQSocialUser* FromUser() const; // as he is known on a social network; none: he isn't
    };
    struct OutgoingMessage {
        enum class OutgoingType { Send, Delete };
        OutgoingType m_type{};
        int64_t m_fromPlayerId = 0, m_toPlayerId = 0; // to delete: the message itself
        int64_t m_messageMarker = 0;                  // tells the entry from all others
        int32_t m_messageType = 0, m_messageFlags = 0;
        std::string m_messageData, m_giftProductId;
        int32_t m_giftQuantity = 0;
    };
    static inline Session<std::optional<std::vector<MessageEntry>>> Messages; // none before the first fetch
    // No older list is on its way: what these don't hold is gone for good.
    static bool IsListFinal() { return IsNull() || Instance()->m_listsUnderWay == 0; }
    static int64_t LastFetchedMessageId() { return NotNull() ? Instance()->m_lastFetchedMessageId : 0; }

    // --- the inbox
    void OnLogin(const VJVazTypes::LoginResponse& answer);
    void ForgetPlayer(); // another one has logged in: these were gifts to the former
    void OnKeepAlive(const VJVazTypes::KeepAliveResponse& answer);
    static void RefreshMessageInbox();
    void DoFetchMessages();
    void OnMessageArrayReceived(const std::vector<VJVazTypes::MessageItem>& items);

    // --- the outbox
    void DeleteMessage(int64_t messageId);
    void DoPostMessage();   // the oldest that is to be sent, one at a time
    void DoDeleteMessage(); // likewise

    void OnCreate() override;

private:
    void Forget();
    void Event_PlayerStateLoadComplete(const Value&);
    void Event_OnPropertyStoreSave(QXPropertyList* list);
    void Event_OnPropertyStoreLoad(QXPropertyList* list);

    std::vector<OutgoingMessage> m_outbox; // oldest first
    bool m_isPosting = false;
    AnswerOrder m_lists;
    int m_listsUnderWay = 0;
    int64_t m_lastMessageId = 0, m_lastFetchedMessageId = 0; // the newest that the server has told of; that is here
};

} // namespace Krell
