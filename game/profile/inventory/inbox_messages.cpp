// The server's part of the inbox. Its texts come from outside: what can't be read is shown as it stands.
#include "engine/base/format.h"
#include "engine/base/text.h"
#include "game/foundation/language.h"
#include "game/foundation/text_of.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/inventory/inbox_manager.h"

namespace Krell {
namespace {

using TextId = Localisation::LanguageStringIdentifier;
constexpr int PromotionMessage = 2;

// "NAME_OF_A_FORMAT,argument,argument": each part is a number, the name of a text, or stands for itself.
std::string ParseRemoteString(std::string_view message, int flags)
{
    if (flags & 1) return std::string(message);
    std::vector<std::string> parts;
    for (auto part : Split(message, ",")) {
        auto text = ValueOf<TextId>(part);
        if (text)
            parts.push_back(TextOf(*text));
        else {
            parts.emplace_back(part);
            if (!Parse<int64_t>(part))
                Log::Error("Could not parse " + parts.back() + " as Enum: LanguageStringIdentifier");
        }
    }
    return FormatWith(parts[0], std::span<const std::string>(parts).subspan(1));
}

// The runs of digits in a text, as many as asked for; 0 for those that aren't there, the largest for too many digits.
std::array<int64_t, 3> Numbers(std::string_view text)
{
    std::array<int64_t, 3> numbers{};
    auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    for (auto& number : numbers) {
        auto begin = std::ranges::find_if(text, isDigit);
        auto end = std::find_if_not(begin, text.end(), isDigit);
        if (begin == end) break;
        number = Parse<int64_t>(std::string_view(begin, end)).value_or(std::numeric_limits<int64_t>::max());
        text = std::string_view(end, text.end());
    }
    return numbers;
}

std::string PositionText(int64_t position)
{
    if (position < 1 || position > InboxManager::MaxPositionIds) return ToText(position);
    return TextOf(ValueOf<TextId>("EVENT_RANK_POSITION_" + ToText(position)).value_or(TextId::None));
}

void SetupPromotionMessage(InboxItem& item, std::string_view body)
{
    auto [position, score, rank] = Numbers(body);
    item.NewRank = Saturate<int>(rank);
    auto format = ValueOf<TextId>(Split(body, ",").front());
    item.DescriptionString = format ? Format(TextOf(*format), PositionText(position), score,
                                             EventsController::GetEventRankString(item.NewRank))
                                    : std::string(body);
}

} // namespace

void InboxManager::AddRemote(const MessageEntry& message)
{
    m_remoteMessageStringCache[message.MessageID] = ParseRemoteString(message.Body, message.Flags);
    m_remoteMessageCaptionStringCache[message.MessageID] = ParseRemoteString(message.Caption, message.Flags);
    InboxItem item;
    if (message.MessageType == PromotionMessage) SetupPromotionMessage(item, message.Body);
    item.ProductId = message.GiftProductId;
    item.RewardInteger = message.GiftQuantity;
    item.MessageID = message.MessageID;
    item.MessageType = message.MessageType;
    std::erase_if(m_remoteInboxItemCache, [&](auto& other) { return other.MessageID == item.MessageID; });
    m_remoteInboxItemCache.push_back(std::move(item));
}

void InboxManager::RefreshRemoteInboxItems()
{
    m_remoteInboxItemCache.clear();
    m_remoteMessageStringCache.clear();
    m_remoteMessageCaptionStringCache.clear();
    auto profile = PlayerState::Instance();
    auto& messages = *ServerDispatchMessages::Messages;
    if (!profile || !messages) return;

    auto& claimed = (*profile)->ClaimedRemoteInboxItems;
    for (auto& message : *messages)
        if (std::ranges::find(claimed, message.MessageID) == claimed.end()) AddRemote(message);

    // What the server no longer lists needn't be remembered.
    for (int i = int(claimed.size()) - 1; i >= 0; --i)
        if (std::ranges::find(*messages, claimed[size_t(i)], &MessageEntry::MessageID) == messages->end())
            WithPlayerStateWriter("Clean Up Claimed Inbox Items",
                                  [i](PlayerStateWriter& writer) { writer.PlayerState().RemoveClaimedMessage(i); });
}

static std::string LookUp(const std::map<int64_t, std::string>& texts, int64_t messageId)
{
    auto found = texts.find(messageId);
    return found == texts.end() ? TextOf(TextId::INBOX_DEFAULT_MESSAGE) : found->second;
}
std::string InboxManager::LookUpRemoteItemDescription(int64_t messageId) const
{
    return LookUp(m_remoteMessageStringCache, messageId);
}
std::string InboxManager::LookUpRemoteItemCaption(int64_t messageId) const
{
    return LookUp(m_remoteMessageCaptionStringCache, messageId);
}

// --- texts of an entry

std::string InboxItem::GetTitleString() const
{
    if (MessageID <= 0) return TextOf(TitleId);
    return InboxManager::NotNull() ? InboxManager::Instance()->LookUpRemoteItemCaption(MessageID) : "";
}
std::string InboxItem::GetDescriptionString() const
{
    if (MessageID > 0)
        return InboxManager::NotNull() ? InboxManager::Instance()->LookUpRemoteItemDescription(MessageID) : "";
    return DescriptionId != TextId::None ? TextOf(DescriptionId) : DescriptionString.value_or("");
}

} // namespace Krell
