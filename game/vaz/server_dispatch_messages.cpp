/*
 * Fetches the inbox when a login or keep-alive reports messages, and keeps an outbox of messages
 * to send and to delete. A fetched list reaches Messages through OnMessageArrayReceived, unless
 * Forget has outdated its question in between. Outbox entries carry the player who made them, and
 * DoPostMessage and DoDeleteMessage take up the oldest one of whoever is logged in. A sent message
 * leaves the outbox when the server has answered, a deletion when it is turned into a claim. The
 * outbox is saved and loaded with the property store.
 */
#include "game/vaz/server_dispatch_messages.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/property_store.h"
#include "game/profile/events/event_limits.h"
#include "game/profile/state/player_state_writer.h"
#include "game/util/time_utils.h"
#include "game/vaz/request/requests.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_friends.h"

namespace Krell {

using namespace VJVazTypes;
using enum ServerDispatchMessages::OutgoingMessage::OutgoingType;

DESCRIBE(ServerDispatchMessages, SingletonComponent)
{
    PRIVATE_MEMBERS(Event_PlayerStateLoadComplete, Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad)
}

void ServerDispatchMessages::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() != this) return;
    for (auto* event : {"PlayerStateLoadComplete", "OnPropertyStoreSave", "OnPropertyStoreLoad"})
        QXEventDispatch::RegisterInterest(event, this);
}

// --- the inbox -------------------------------------------------------------------------------------------------------

void ServerDispatchMessages::OnLogin(const LoginResponse& answer)
{
    // A login takes over the server's id even when it is smaller, as it may be another player's,
    // and goes by the count. A keep-alive goes by the id: after 40, another 40 fetches nothing and
    // 42 does.
    m_lastMessageId = answer.LatestMessageId;
    if (answer.LatestMessageCount > 0) DoFetchMessages();
}
void ServerDispatchMessages::OnKeepAlive(const KeepAliveResponse& answer)
{
    if (answer.LastMessageId <= m_lastMessageId) return;
    m_lastMessageId = answer.LastMessageId;
    DoFetchMessages();
}
void ServerDispatchMessages::ForgetPlayer()
{
    // 0 stands for no list so far, so the next player's first one isn't announced as a new
    // message.
    m_lastFetchedMessageId = 0;
    Forget();
}
void ServerDispatchMessages::Forget()
{
    // This comes before the test below: a fetch may be under way though there is no list yet, and
    // its answer must not fill the inbox.
    m_lists.Outdate();
    if (!*Messages) return;
    Messages->reset();
    QXEventDispatch::GenerateEvent("OnInboxMessagesFetched");
}
// Another device's profile has come. What was claimed there must not be claimed here once more.
void ServerDispatchMessages::Event_PlayerStateLoadComplete(const Value&)
{
    if (!*Messages && IsListFinal()) return;
    // Forget has to go first, as it outdates the questions asked so far; after the refresh it
    // would discard the new one too.
    Forget();
    RefreshMessageInbox();
}
void ServerDispatchMessages::RefreshMessageInbox()
{
    if (NotNull() && ServerDispatch::IsServerOnline()) Instance()->DoFetchMessages();
}

void ServerDispatchMessages::DoFetchMessages()
{
    ++m_listsUnderWay;
    StartRoutine(VJVazGetMessages::send([this, question = m_lists.Ask()](int, const GetMessagesResponse* answer) {
        // Counted down before the answer is looked at, so a failed or outdated one is no longer
        // under way either.
        --m_listsUnderWay;
        if (answer && m_lists.IsNews(question)) OnMessageArrayReceived(*answer->Messages);
    }));
}

static ServerDispatchMessages::MessageEntry ToEntry(const MessageItem& item)
{
    ServerDispatchMessages::MessageEntry entry;
    entry.MessageID = item.MessageId;
    entry.FromID = item.FromId;
    // One number carries two values, the type in the lowest four bits and the event above them: 53
    // is type 5 of event 3, as 53 = 3 * 16 + 5.
    entry.MessageType = item.MessageType & 15;
    entry.EventId = item.MessageType / 16;
    entry.Caption = item.MessageCaption.value_or("");
    entry.Body = item.MessageBody.value_or("");
    entry.Flags = item.MessageFlags;
    entry.GiftProductId = item.GiftProductId.value_or("");
    entry.GiftQuantity = item.GiftQuantity;
    return entry;
}

void ServerDispatchMessages::OnMessageArrayReceived(const std::vector<MessageItem>& items)
{
    Messages->emplace();
    int64_t newest = 0;
    // The newest id is sought among all items, before the limit and the addressee leave some out.
    // A message that isn't shown still counts as fetched.
    for (auto& item : items) newest = std::max(newest, item.MessageId);
    // More than anybody reads would only cost time. The rest comes once some of these are claimed.
    for (auto& item : EventLimits::First(items, EventLimits::Messages))
        if (item.ToId == 0 || item.ToId == *ServerDispatch::LocalPlayerID) (*Messages)->push_back(ToEntry(item));
    // A first fetch has 0 as its former id and stays quiet. From 42 to 45 the new message is
    // announced, and 45 once more is not. The list is complete before either event.
    auto former = std::exchange(m_lastFetchedMessageId, newest);
    if (former != 0 && former != newest) QXEventDispatch::GenerateEvent("OnInboxMessagesHasNewMessage");
    QXEventDispatch::GenerateEvent("OnInboxMessagesFetched");
}

const WQSocialUser* ServerDispatchMessages::MessageEntry::FromUser() const
{
    if (FromID == *ServerDispatch::LocalPlayerID) return WQPluginSocial::Me();
    auto friends = ServerDispatchFriends::Instance();
    return friends ? friends->FindSocialUser(friends->GetPrimarySocialIDWithNetwork(FromID).first) : nullptr;
}

// --- the outbox ------------------------------------------------------------------------------------------------------

void ServerDispatchMessages::DeleteMessage(int64_t messageId)
{
    constexpr int64_t bit48 = int64_t(1) << 48;
    OutgoingMessage message;
    message.m_type = Delete;
    message.m_fromPlayerId = *ServerDispatch::LocalPlayerID;
    // In a deletion this field holds the message's id, not a player's; DoDeleteMessage reads it
    // back as such.
    message.m_toPlayerId = messageId;
    // The time is cut to its lowest 48 bits and bit 48 is set on top: a time of 1000 gives
    // 281474976710656 + 1000 = 281474976711656.
    message.m_messageMarker = (TimeUtils::ToUnixTime(Time::DeviceUtc()) & (bit48 - 1)) | bit48;
    m_outbox.push_back(std::move(message));
    // Saved at once, so that the wish outlives the game if it ends before DoDeleteMessage has run.
    QXPropertyStore::Save();
}

// The oldest one of the player who is logged in. What another has left here waits until he is back.
static auto FindNext(auto& outbox, ServerDispatchMessages::OutgoingMessage::OutgoingType type)
{
    return std::ranges::find_if(outbox, [=](auto& message) {
        return message.m_type == type && message.m_fromPlayerId == *ServerDispatch::LocalPlayerID;
    });
}

void ServerDispatchMessages::DoPostMessage()
{
    auto next = FindNext(m_outbox, Send);
    // The order matters: the flag is set only when there is something to send, or nobody would
    // clear it. While it is set, no second message leaves.
    if (next == m_outbox.end() || std::exchange(m_isPosting, true)) return;
    MessageItem item;
    item.MessageCaption = "";
    item.MessageBody = next->m_messageData;
    item.MessageType = next->m_messageType;
    item.MessageFlags = next->m_messageFlags;
    item.GiftProductId = next->m_giftProductId;
    item.GiftQuantity = next->m_giftQuantity;
    item.MessageMarker = next->m_messageMarker;
    item.FromId = next->m_fromPlayerId;
    item.ToId = next->m_toPlayerId;
    PostMessageRequest request;
    request.PlayerFullName = WQPluginSocial::Me() ? WQPluginSocial::Me()->name : "";
    request.Message = item;
    // The marker is captured instead of the iterator, because the outbox can grow or be loaded
    // anew before the answer comes. Without an answer the entry stays, and the next call sends it
    // again with the same marker.
    StartRoutine(VJVazPostMessage::send(request, [this, marker = item.MessageMarker](int, auto* answer) {
        m_isPosting = false;
        if (answer) std::erase_if(m_outbox, [=](auto& message) { return message.m_messageMarker == marker; });
    }));
}

// The server lists a message until it is claimed: so this is a claim that brings the player nothing.
void ServerDispatchMessages::DoDeleteMessage()
{
    auto next = FindNext(m_outbox, Delete);
    if (next == m_outbox.end()) return;
    // Copied first, since the erasure ends the iterator's life.
    int64_t id = next->m_toPlayerId;
    m_outbox.erase(next);
    WithPlayerStateWriter("Delete Message", [id](PlayerStateWriter& writer) {
        MessageClaim claim;
        claim.MessageId = id;
        writer.AttachMessageClaim(claim);
        writer.PlayerState().RecordClaimedMessage(id);
    });
}

// --- the saved state -------------------------------------------------------------------------------------------------

// Each property of an entry, with the name that it is saved under.
template<class Message, class F> static void ForEachProperty(Message& message, size_t index, F&& each)
{
    // The entry at index 2 has its type under "ServerDispatch_Outbox2_Type". Saving and loading
    // both go through here, so their names can't differ; a changed name, however, no longer finds
    // what was saved under the old one.
    auto prefix = "ServerDispatch_Outbox" + ToText(index) + "_";
    each(prefix + "Type", message.m_type);
    each(prefix + "FromPlayerId", message.m_fromPlayerId);
    each(prefix + "ToPlayerId", message.m_toPlayerId);
    each(prefix + "MessageType", message.m_messageType);
    each(prefix + "MessageFlags", message.m_messageFlags);
    each(prefix + "MessageData", message.m_messageData);
    each(prefix + "GiftProductId", message.m_giftProductId);
    each(prefix + "GiftQuantity", message.m_giftQuantity);
    each(prefix + "MsgMarker", message.m_messageMarker);
}

void ServerDispatchMessages::Event_OnPropertyStoreSave(QXPropertyList* list)
{
    list->AddProperty("ServerDispatch_OutboxCount", int(m_outbox.size()));
    for (size_t i = 0; i < m_outbox.size(); ++i)
        ForEachProperty(m_outbox[i], i, [list]<class T>(const std::string& name, const T& value) {
            if constexpr (std::is_enum_v<T>)
                list->AddProperty(name, int(value));
            else
                list->AddProperty(name, value);
        });
}

void ServerDispatchMessages::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    m_outbox.clear();
    for (int i = 0, count = list->AsInt("ServerDispatch_OutboxCount"); i < count; ++i) {
        OutgoingMessage message;
        bool isThere = false;
        ForEachProperty(message, size_t(i), [&]<class T>(const std::string& name, T& value) {
            // A property that is missing leaves the entry's default in place, and a single one
            // that is found is enough to keep the entry.
            if (!list->PropertyValid(name)) return;
            isThere = true;
            // Strings are read as they are; numbers and the type come as a long and are cast back,
            // which matches the int that saving made of the type.
            if constexpr (std::is_same_v<T, std::string>)
                value = *list->AsString(name);
            else
                value = T(list->AsLong(name));
        });
        if (!isThere) break; // the count is damaged
        m_outbox.push_back(std::move(message));
    }
}

} // namespace Krell
