// The server's part of the inbox. Its texts come from outside: what can't be read is shown as it stands.
#include "engine/base/format.h"
#include "engine/base/text.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/vaz/server_dispatch.h"
#include <set>

namespace Krell {
namespace {

constexpr int PromotionMessage = 2;

// More is no letter, and would only cost memory.
std::string_view Shortened(std::string_view text) { return Utf16Part(text, 0, 3000); }

// "NAME_OF_A_FORMAT,argument,argument": each part is a number, the name of a text, or stands for itself.
std::string ParseRemoteString(std::string_view message, int flags)
{
    message = Shortened(message);
    if (flags & 1) return std::string(message);
    std::vector<std::string> parts;
    for (auto part : Split(message, ",")) {
        auto text = ValueOf<LanguageStringIdentifier>(part);
        if (text)
            parts.push_back(TextOf(*text));
        else {
            parts.emplace_back(part);
            if (!Parse<int64_t>(part))
                Log::Error("Could not parse " + parts.back() + " as Enum: LanguageStringIdentifier");
        }
    }
    return std::string(Shortened(FormatWith(parts[0], std::span<const std::string>(parts).subspan(1))));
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
    return TextOf(ValueOf<LanguageStringIdentifier>("EVENT_RANK_POSITION_" + ToText(position)).value_or(LanguageStringIdentifier::None));
}

void SetupPromotionMessage(InboxItem& item, std::string_view body)
{
    auto [position, score, rank] = Numbers(body);
    item.NewRank = Saturate<int>(rank);
    auto format = ValueOf<LanguageStringIdentifier>(Split(body, ",").front());
    item.DescriptionString = format ? Format(TextOf(*format), PositionText(position), NumberText(score),
                                             EventsController::GetEventRankString(item.NewRank))
                                    : std::string(Shortened(body));
}

// Of one without a title, or with one that only a later version knows.
std::string DefaultTitle(std::string_view productId)
{
    using enum LanguageStringIdentifier;
    return TextOf(productId.empty() ? LABEL_INBOX : INBOX_DEFAULT_TITLE);
}

} // namespace

void InboxManager::AddRemote(const MessageEntry& message)
{
    if (m_remoteMessageStringCache.contains(message.MessageID)) // listed twice: the later one counts
        std::erase_if(m_remoteInboxItemCache, [&](auto& other) { return other.MessageID == message.MessageID; });
    m_remoteMessageStringCache[message.MessageID] = ParseRemoteString(message.Body, message.Flags);
    auto& caption = m_remoteMessageCaptionStringCache[message.MessageID];
    caption = ParseRemoteString(message.Caption, message.Flags);
    if (IsBlank(caption)) caption = DefaultTitle(message.GiftProductId);
    InboxItem item;
    if (message.MessageType == PromotionMessage) {
        SetupPromotionMessage(item, message.Body);
        m_remoteMessageStringCache[message.MessageID] = *item.DescriptionString;
    }
    item.ProductId = message.GiftProductId;
    item.RewardInteger = message.GiftQuantity;
    item.MessageID = message.MessageID;
    item.MessageType = message.MessageType;
    m_remoteInboxItemCache.push_back(std::move(item));
}

void InboxManager::RefreshRemoteInboxItems()
{
    m_remoteInboxItemCache.clear();
    m_remoteMessageStringCache.clear();
    m_remoteMessageCaptionStringCache.clear();
    auto profile = PlayerState::Instance();
    auto& messages = *ServerDispatchMessages::Messages;
    // While another player's profile is still to come, his gifts would go to the one that is here.
    bool isOwn = *ServerDispatch::LocalPlayerID == *ServerDispatch::LastUsedPlayerID;
    if (!profile || !messages || !isOwn) return;

    auto& claimed = (*profile)->ClaimedRemoteInboxItems;
    const std::set<int64_t> alreadyClaimed(claimed.begin(), claimed.end());
    std::set<int64_t> listed;
    for (auto& message : *messages) {
        listed.insert(message.MessageID);
        if (message.MessageID <= 0) // would be taken for a letter of the device's own
            Log::Error("The server's message " + ToText(message.MessageID) + " is left out: ids begin with 1");
        else if (!alreadyClaimed.contains(message.MessageID))
            AddRemote(message);
    }

    // What the server no longer lists needn't be remembered, unless a list from before the claim is still to come.
    if (!ServerDispatchMessages::IsListFinal()) return;
    auto isGone = [&](int64_t id) { return !listed.contains(id); };
    if (std::ranges::none_of(claimed, isGone)) return;
    WithPlayerStateWriter("Clean Up Claimed Inbox Items", [&](PlayerStateWriter& writer) {
        for (int i = int(claimed.size()) - 1; i >= 0; --i)
            if (isGone(claimed[size_t(i)])) writer.PlayerState().RemoveClaimedMessage(i);
    });
}

// Also for a page that shows the list right now.
void InboxManager::TakeNews()
{
    Refresh();
    IsUpdated = true;
}

static std::string LookUp(const std::map<int64_t, std::string>& texts, int64_t messageId)
{
    auto found = texts.find(messageId);
    return found == texts.end() ? TextOf(LanguageStringIdentifier::INBOX_DEFAULT_MESSAGE) : found->second;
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
    if (MessageID <= 0) return NameOf(TitleId).empty() ? DefaultTitle(ProductId.value_or("")) : TextOf(TitleId);
    return InboxManager::NotNull() ? InboxManager::Instance()->LookUpRemoteItemCaption(MessageID) : "";
}
std::string InboxItem::GetDescriptionString() const
{
    if (MessageID > 0)
        return InboxManager::NotNull() ? InboxManager::Instance()->LookUpRemoteItemDescription(MessageID) : "";
    if (DescriptionId != LanguageStringIdentifier::None)
        return NameOf(DescriptionId).empty() ? "" : TextOf(DescriptionId);
    std::string source = DescriptionSource.value_or("");
    auto parts = Split(source, ",");
    auto text = ValueOf<LanguageStringIdentifier>(parts.front());
    if (!text) return DescriptionString.value_or("");
    std::vector<std::string> numbers;
    for (size_t i = 1; i < parts.size(); ++i) numbers.push_back(NumberText(Parse<int64_t>(parts[i]).value_or(0)));
    return FormatWith(TextOf(*text), numbers);
}

} // namespace Krell
