#include "game/profile/inventory/inbox_manager.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/inventory/prize_manager.h"
#include "game/store/vendor.h"

namespace Krell {

DESCRIBE(InboxManager, SingletonComponent) { MEMBERS(IsUpdated) }

static const std::vector<InboxItem>& Items()
{
    static const std::vector<InboxItem> none;
    auto profile = PlayerState::Instance();
    return profile ? (*profile)->LocalInboxItems : none;
}
static int Find(const std::function<bool(const InboxItem&)>& wanted)
{
    auto& items = Items();
    auto found = std::ranges::find_if(items, wanted);
    return found == items.end() ? -1 : int(found - items.begin());
}

int InboxManager::NumItems() const { return int(Items().size()); }
InboxItem InboxManager::GetItem(int index) const
{
    return index >= 0 && index < NumItems() ? Items()[size_t(index)] : InboxItem();
}
int InboxManager::FindItemLinkedToMenuPage(MenuPageIdentifier page) const
{
    return Find([=](auto& item) { return item.MenuPage == page; });
}
int InboxManager::FindItemByTitleId(TextId title) const
{
    return Find([=](auto& item) { return item.TitleId == title; });
}

// --- adding

InboxItem InboxManager::Add(InboxItem item, PlayerStateWriter& writer)
{
    auto& profile = writer.PlayerState();
    auto append = [&](InboxItem entry) {
        entry.MessageID = -profile.Instance()->NextInboxId;
        profile.AddToInbox(entry);
        profile.IncrementNextInboxId();
    };
    item.MessageID = -profile.Instance()->NextInboxId;
    auto vendor = Vendor::Instance();
    auto product = vendor && item.ProductId ? vendor->GetProduct(*item.ProductId) : nullptr;
    if (product && product->Category() == VendorProduct::ProductCategory::PrizeBox) {
        InboxItem single = item;
        single.RewardInteger = 1;
        for (int i = 0; i < item.RewardInteger; ++i) append(single);
    } else
        append(item);
    return item;
}

void InboxManager::AddItem(TextId title, TextId description, MenuPageIdentifier page, AnalyticsReason reason)
{
    WithPlayerStateWriter("Add Inbox Item",
                          [&](PlayerStateWriter& writer) { AddItem(title, description, page, writer, reason); });
}
void InboxManager::AddItem(TextId title, TextId description, MenuPageIdentifier page, PlayerStateWriter& writer,
                           AnalyticsReason reason)
{
    InboxItem item;
    item.TitleId = title;
    item.DescriptionId = description;
    item.MenuPage = page;
    item.Reason = reason;
    Add(item, writer);
}
void InboxManager::AddItem(TextId title, TextId description, const std::string& productId, int quantity,
                           AnalyticsReason reason)
{
    WithPlayerStateWriter("Add Inbox Item", [&](PlayerStateWriter& writer) {
        AddItem(title, description, productId, quantity, writer, reason);
    });
}
void InboxManager::AddItem(TextId title, TextId description, const std::string& productId, int quantity,
                           PlayerStateWriter& writer, AnalyticsReason reason)
{
    InboxItem item;
    item.TitleId = title;
    item.DescriptionId = description;
    item.ProductId = productId;
    item.RewardInteger = quantity;
    item.Reason = reason;
    Add(item, writer);
}
InboxItem InboxManager::AddItem(TextId title, const std::string& description, const std::string& productId,
                                int quantity, PlayerStateWriter& writer, AnalyticsReason reason)
{
    InboxItem item;
    item.TitleId = title;
    item.DescriptionString = description;
    item.ProductId = productId;
    item.RewardInteger = quantity;
    item.Reason = reason;
    return Add(item, writer);
}

void InboxManager::AddTestRewards()
{
    for (auto* box : {"CharacterOssikBox", "SpriteBox", "SilverBox", "GoldBox"})
        AddItem(TextId::INBOX_DEFAULT_TITLE, TextId::INBOX_DEFAULT_MESSAGE, box, 1, AnalyticsReason::Debug);
}

// --- claiming

void InboxManager::ClaimPrize(const InboxItem& item)
{
    auto prizes = PrizeManager::Instance();
    int index = Find([id = item.MessageID](auto& other) { return other.MessageID == id; });
    if (index >= 0 && prizes) {
        InboxItem claimed = Items()[size_t(index)]; // what is stored counts, not the caller's copy
        prizes->ResetPrizeLog();
        WithPlayerStateWriter("Claim Inbox Item", [&](PlayerStateWriter& writer) {
            if (claimed.ProductId && !claimed.ProductId->empty())
                prizes->AwardPrizeType(*claimed.ProductId, claimed.RewardInteger, claimed.Reason, writer, false);
            writer.PlayerState().RemoveFromInbox(index);
        });
    }
    QXEventDispatch::GenerateEvent("OnInboxMessageClaimed", false);
}

} // namespace Krell
