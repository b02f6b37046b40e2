#include "game/menus/inbox/inbox_banner.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/menus/dialogs/event_dialogs.h"
#include "game/menus/inbox/inbox_message_box.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/store/ads/offerwall.h"
#include "game/store/vendor.h"
#include "game/ui/general_information_helper.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/vaz/server_dispatch.h"

namespace Velox::UI::Content {

DESCRIBE(InboxBanner, PrizeReveal)
{
    MEMBERS(m_defaultPrizeImage, m_onReset, m_onError, ClaimPrize, ShowMessage)
    MEMBER_AS(TitleString, m_title) // data: bindings compare it without making a text in every frame
    MEMBER_AS(DescriptionString, m_description)
    READONLY(MergedString, MergedString)
    READONLY(HasPrize, HasPrize)
    READONLY(HasNoPrize, HasNoPrize)
    READONLY(PrizeImage, PrizeImage)
    READONLY(PrizeString, PrizeString)
    READONLY(HasPrizeImage, HasPrizeImage)
}

using Category = VendorProduct::ProductCategory;
using TextId = LanguageStringIdentifier;

Ref<VendorProduct> InboxBanner::Product() const
{
    return Vendor::NotNull() ? Vendor::Instance()->GetProduct(ProductId()) : nullptr;
}

void InboxBanner::Setup(const InboxItem& item)
{
    m_myItem = item;
    m_title = item.GetTitleString();
    m_description = item.GetDescriptionString();
    m_setup = true;
    m_claimed = false;
    m_prizeImage = FindPrizeImage();
    m_onReset.Fire();
    Owner().SetActive(true);
    auto product = Product();
    m_IAP = product && !TextOf(product->StoreDescription()).empty();
    m_offerwall = product && product->PurchaseType() == VendorProduct::ProductType::Offerwall;
}

Asset<Picture> InboxBanner::FindPrizeImage() const
{
    if (auto picture = PrizeManager::ProductIdToPrizeImage(ProductId())) return picture;
    auto product = Product();
    return product && product->StoreImage() ? product->StoreImage() : m_defaultPrizeImage;
}

std::string InboxBanner::PrizeString() const
{
    if (m_setup) {
        if (auto text = PrizeManager::ProductIdToPrizeText(ProductId()); !text.empty()) return text;
        if (auto product = Product())
            if (auto text = TextOf(product->StoreDescription()); !text.empty()) return text;
    }
    return TextOf(TextId::LABEL_BRONZE_PRIZE);
}

// --- claiming

bool InboxBanner::AsksForUpdate()
{
    if (!InboxManager::IsForLaterVersion(m_myItem)) return false;
    DialogGeneralInformationHelper::DisplayOkDialog(TextId::LABEL_INBOX, TextId::DIALOG_SERVER_ERROR_UPDATE_AVAILABLE,
                                                    false);
    m_onError.Fire();
    return true;
}

void InboxBanner::ClaimPrize()
{
    if (m_claimed || !m_setup) return;
    if (m_offerwall) return ClaimOfferwall();
    auto inbox = InboxManager::Instance();
    auto prizes = PrizeManager::Instance();
    if (!inbox || !prizes || AsksForUpdate()) return;
    bool wasVip = IsVip();
    m_claimed = true;
    m_onClaimed.Fire();
    prizes->ResetPrizeLog(); // nothing comes when the server has taken the letter back meanwhile
    inbox->ClaimPrize(m_myItem);
    if (prizes->PrizeLog().empty()) return Leave();
    if (m_IAP)
        ClaimIAP(wasVip);
    else
        ListPrizes(prizes->PrizeLog(), wasVip);
    StartRoutine(ShowPrizes());
}

// Goods of the store are one prize, whatever is in them.
void InboxBanner::ClaimIAP(bool wasVip)
{
    auto product = Product();
    auto icon = Icon(0);
    if (!icon || !product) return;
    auto text = product->StoreDescription();
    auto name = NameOf(text);
    auto show = [&](Category type, const char* item) {
        icon->PrizeType = type;
        icon->PrizeText = NumberText(product->GetQuantityOfItem(item));
    };
    icon->PrizeType = product->Category();
    icon->PrizeText = TextOf(text);
    if (product->Category() == Category::InGameProduct) {
        if (name.starts_with("STORE_GOLD_BUNDLE_")) show(Category::GoldRing, Vendor::ProductItems::GoldRingsItemName);
        if (name.starts_with("STORE_GRN_BUNDLE_"))
            show(Category::GarnetRing, Vendor::ProductItems::GarnetRingsItemName);
        if (text == TextId::STORE_VIP_PACK) {
            show(Category::VIP, Vendor::ProductItems::VIPModeItemName);
            PrizeDisplay vip(Category::VIP, product->GetQuantityOfItem(Vendor::ProductItems::VIPModeItemName));
            OpenDialogLater(vip, PrizeManager::Instance()->PrizeLog().size(), wasVip);
        }
    }
    icon->Refresh();
    m_numPrizes = 1;
}

void InboxBanner::Leave()
{
    m_setup = false;
    Owner().SetActive(false);
    if (auto inbox = InboxManager::Instance()) inbox->IsUpdated = true;
}

// --- offerwall

void InboxBanner::ClaimOfferwall()
{
    if (ServerDispatch::GetConnectionState() != ServerDispatch::ConnectionState::Connected) {
        DialogGeneralInformationHelper::DisplayOkDialog(TextId::NO_INTERNET_TITLE, TextId::NO_INTERNET_BODY_OFFER_WALL,
                                                        false);
        return m_onError.Fire();
    }
    m_claimed = true;
    OverlaySystem::OnLoaded claim = [self = Ref(this), item = m_myItem](GuiPage&) {
        InboxManager::Instance()->StartRoutine(ClaimOfferwallInternal(self, item));
    };
    OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::purchase_blocker, claim);
}

// The page may be left before the service has answered.
Routine InboxBanner::ClaimOfferwallInternal(Ref<InboxBanner> self, InboxItem item)
{
    co_await Seconds(0.5f);
    TapjoyOfferwallManager::ClaimReward(item.RewardInteger, [self, item](bool success) {
        OverlaySystem::Instance().HidePage(OverlayPageIdentifier::purchase_blocker);
        if (self && self->m_myItem.MessageID == item.MessageID)
            self->OfferwallAnswered(success);
        else
            InboxManager::Instance()->IsUpdated = true;
    });
}

void InboxBanner::OfferwallAnswered(bool success)
{
    if (!success) {
        m_claimed = false;
        DialogGeneralInformationHelper::DisplayOkDialog(TextId::IAP_ERROR_UNKNOWN_TITLE,
                                                        TextId::OFFER_WALL_UNKNOWN_ERROR_DESC, false);
        return m_onError.Fire();
    }
    m_onClaimed.Fire();
    if (auto icon = Icon(0)) {
        icon->PrizeType = Category::GarnetRing;
        icon->PrizeText = NumberText(m_myItem.RewardInteger);
        icon->Refresh();
    }
    m_numPrizes = 1;
    StartRoutine(ShowPrizes());
}

// --- messages

void InboxBanner::ShowMessage()
{
    constexpr int PromotionMessage = 2;
    if (m_claimed || !m_setup || AsksForUpdate()) return;
    m_claimed = true;
    auto item = m_myItem;
    auto& dialogs = DialogSystem::Instance();
    if (item.MenuPage != MenuPageIdentifier::None)
        MenuSystem::Instance().MoveToPage(item.MenuPage);
    else if (item.MessageType == PromotionMessage)
        dialogs.ShowPage(DialogPageIdentifier::league_ranking,
                         LeaguePromotion{item.GetDescriptionString(), item.NewRank});
    else
        dialogs.ShowPage(DialogPageIdentifier::inbox_message,
                         InboxMessage{item.GetTitleString(), item.GetDescriptionString()});
    if (auto inbox = InboxManager::Instance()) inbox->ClaimPrize(item); // reading it is all
    Leave();
}

} // namespace Velox::UI::Content
