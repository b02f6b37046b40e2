#include "game/profile/inventory/inbox_manager.h"
#include "engine/base/text.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/companions/sprite_database.h"
#include "game/profile/inventory/prize_box_manager.h"
#include "game/profile/inventory/prize_manager.h"
#include "game/store/vendor.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(InboxManager, SingletonComponent)
{
    MEMBERS(IsUpdated, AddTestRewards, Event_OnInboxMessagesFetched, Event_OnInboxMessagesHasNewMessage)
}

void InboxManager::OnStart()
{
    QXEventDispatch::RegisterInterest("OnInboxMessagesFetched", this);
    QXEventDispatch::RegisterInterest("OnInboxMessagesHasNewMessage", this);
}

// --- reading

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

int InboxManager::NumItems() const { return int(Items().size() + m_remoteInboxItemCache.size()); }
InboxItem InboxManager::GetItem(int index) const
{
    if (index < 0 || index >= NumItems()) return {};
    size_t place = size_t(index), local = Items().size();
    return place < local ? Items()[place] : m_remoteInboxItemCache[place - local];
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

// In a crowded inbox equal prizes share an entry: each one is written with every change of the profile.
static bool JoinEqualOne(const InboxItem& item, const VendorProduct& product, EditablePlayerState& profile)
{
    using enum VendorProduct::ProductCategory;
    constexpr size_t kCrowded = 200;
    auto& items = profile.Instance()->LocalInboxItems;
    bool isCounted = product.Category() == PrizeBox || product.Category() == GoldRing ||
                     product.Category() == GarnetRing || product.Category() == XP;
    if (items.size() < kCrowded || !isCounted) return false; // a companion's number is his level
    auto what = [](const InboxItem& one) {
        return std::tie(one.ProductId, one.TitleId, one.DescriptionId, one.DescriptionString, one.MenuPage, one.Reason);
    };
    int most = product.Category() == PrizeBox ? PrizeBoxManager::MostAtOnce : std::numeric_limits<int>::max();
    auto equal = std::ranges::find_if(items, [&](auto& other) {
        return what(other) == what(item) && int64_t(other.RewardInteger) + item.RewardInteger <= most;
    });
    if (equal == items.end()) return false;
    InboxItem joined = *equal;
    joined.RewardInteger += item.RewardInteger;
    profile.RemoveFromInbox(int(equal - items.begin()));
    profile.AddToInbox(std::move(joined));
    return true;
}

InboxItem InboxManager::Add(InboxItem item, PlayerStateWriter& writer)
{
    auto& profile = writer.PlayerState();
    if (NotNull()) Instance()->IsUpdated = true;
    auto vendor = Vendor::Instance();
    auto product = vendor && item.ProductId ? vendor->GetProduct(*item.ProductId) : nullptr;
    auto append = [&](InboxItem entry) {
        if (product && JoinEqualOne(entry, *product, profile)) return;
        entry.MessageID = -profile.Instance()->NextInboxId;
        profile.AddToInbox(entry);
        profile.IncrementNextInboxId();
    };
    item.MessageID = -profile.Instance()->NextInboxId;
    if (product && product->Category() == VendorProduct::ProductCategory::PrizeBox) {
        InboxItem single = item;
        single.RewardInteger = 1;
        for (int i = 0; i < std::min(item.RewardInteger, PrizeBoxManager::MostAtOnce); ++i) append(single);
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
                           PlayerStateWriter& writer, AnalyticsReason reason, std::initializer_list<int64_t> numbers)
{
    InboxItem item;
    item.TitleId = title;
    if (numbers.size() == 0)
        item.DescriptionId = description;
    else {
        item.DescriptionSource = NameOf(description);
        for (int64_t number : numbers) *item.DescriptionSource += "," + ToText(number);
        item.DescriptionString = item.GetDescriptionString();
    }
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

bool InboxManager::IsForLaterVersion(const InboxItem& item)
{
    if (NameOf(item.MenuPage).empty()) return true;
    if (item.ProductId.value_or("").empty()) return NameOf(item.TitleId).empty() || NameOf(item.DescriptionId).empty();
    if (Vendor::IsNull()) return false;
    auto product = Vendor::Instance()->GetProduct(*item.ProductId);
    if (!product) return true;
    auto companions = SpriteDatabase::Instance(); // of these the number says which one comes, or of which rank
    if (!companions) return false;
    if (product->ProductID() == Vendor::ProductNames::ConsumeableProductName)
        return companions->GetEnabledConsumeableSpritesInDatabase(item.RewardInteger).empty();
    return product->ContainsItems(Vendor::ProductItems::SpecificSpriteItemName, 1) &&
           !companions->GetSpriteByUniqueId(item.RewardInteger);
}

void InboxManager::ClaimPrize(const InboxItem& item)
{
    if (IsForLaterVersion(item)) return; // it stays for the day when the game knows it
    bool remote = item.MessageID > 0;
    if (remote)
        ClaimRemote(item);
    else
        ClaimLocal(item);
    QXEventDispatch::GenerateEvent("OnInboxMessageClaimed", remote);
}

// Whoever has claimed his first mission's prize has learned what the inbox is for; other prizes may wait beside it.
// Told in the claim's own writer: otherwise the tutorial would give its prize once more after a kill.
static void TellTutorial(PlayerStateWriter& writer)
{
    constexpr auto phase = TutorialView::Phase::FTUE_Inbox_First_Prize;
    auto& tutorial = TutorialView::Current();
    bool isLeft = Find([](auto& item) { return item.Reason == AnalyticsReason::MissionPrizeBox; }) >= 0;
    if (!isLeft && tutorial.IsPhaseActive(phase)) tutorial.CompletePhaseImmediately(phase, writer);
}

static void Award(const InboxItem& item, AnalyticsReason reason, PlayerStateWriter& writer)
{
    if (item.ProductId && !item.ProductId->empty())
        PrizeManager::Instance()->AwardPrizeType(*item.ProductId, item.RewardInteger, reason, writer, false);
}

void InboxManager::ClaimLocal(const InboxItem& item)
{
    int index = Find([id = item.MessageID](auto& other) { return other.MessageID == id; });
    if (index < 0 || PrizeManager::IsNull()) return;
    InboxItem claimed = Items()[size_t(index)]; // what is stored counts, not the caller's copy
    PrizeManager::Instance()->ResetPrizeLog();
    WithPlayerStateWriter("Claim Inbox Item", [&](PlayerStateWriter& writer) {
        Award(claimed, claimed.Reason, writer);
        writer.PlayerState().RemoveFromInbox(index);
        TellTutorial(writer);
    });
}

void InboxManager::ClaimRemote(const InboxItem& item)
{
    auto same = [id = item.MessageID](auto& other) { return other.MessageID == id; };
    auto found = std::ranges::find_if(m_remoteInboxItemCache, same);
    if (found == m_remoteInboxItemCache.end() || PrizeManager::IsNull()) return;
    InboxItem claimed = *found;
    PrizeManager::Instance()->ResetPrizeLog();
    WithPlayerStateWriter("Claim Remote Inbox Item", [&](PlayerStateWriter& writer) {
        Award(claimed, AnalyticsReason::EventPrize, writer);
        VJVazTypes::MessageClaim claim;
        claim.MessageId = claimed.MessageID;
        writer.AttachMessageClaim(claim);
        writer.PlayerState().RecordClaimedMessage(claimed.MessageID);
    });
    std::erase_if(m_remoteInboxItemCache, same);
}

} // namespace Krell
