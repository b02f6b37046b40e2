#include "game/menus/companions/sprite_drop_screen.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/platform.h"
#include "game/foundation/text_of.h"
#include "game/menus/companions/sprite_dialogs.h"
#include "game/menus/companions/sprite_select_page.h"
#include "game/menus/product_price_helper.h"
#include "game/profile/companions/sprite_drop_manager.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/store/vendor.h"
#include "game/store/vip_manager.h"
#include "game/ui/general_information_helper.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/parts.h"
#include "game/vaz/server_dispatch.h"
#include "game/views/tutorial_view.h"

namespace Krell {

using TextId = LanguageStringIdentifier;

DESCRIBE(SpriteDropScreenController, MenuPage)
{
    MEMBERS(m_onOpenBox, m_contentToggle, m_buyButton, m_fullHint, m_fullText, m_vipModeButton,
            SetWantDurableFTUESprite, SetWantConsumeableFTUESprite, OnPressBuyButton, OnPressOpenButton,
            WarnAboutUntrustedTime, DialogGeneralInformationConfirm)
    PROPERTY(WantDurableFTUESprite, WantDurableFTUESprite, SetWantDurableFTUESprite)
    PROPERTY(WantConsumeableFTUESprite, WantConsumeableFTUESprite, SetWantConsumeableFTUESprite)
    READONLY(NextSpriteTimeString, NextSpriteTimeString)
    READONLY(NextSpriteTimeStringVip, NextSpriteTimeStringVip)
    READONLY(CurrentPurchaseIndex, CurrentPurchaseIndex)
    READONLY(ShowVipTimer, ShowVipTimer)
    READONLY(IsReady, IsReady)
}

std::string SpriteDropScreenController::Countdown(TimeSpan left)
{
    left = std::max(left, TimeSpan());
    auto two = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    if (left.Hours() > 0)
        return TextOf(TextId::LABEL_SPRITE_COUNTDOWN, left.Hours(), two(left.Minutes()), two(left.Seconds()));
    if (left.Minutes() > 0) return TextOf(TextId::LABEL_SPRITE_COUNTDOWN_MS, two(left.Minutes()), two(left.Seconds()));
    return TextOf(TextId::LABEL_SPRITE_COUNTDOWN_S, two(left.Seconds()));
}

bool SpriteDropScreenController::ShowVipTimer() const { return !VipChecker::IsPlayerVip(); }

bool SpriteDropScreenController::IsReady() const
{
    auto drops = SpriteDropManager::Instance();
    return WantsTutorialCompanion() || (drops && drops->IsSpriteDropReady());
}

void SpriteDropScreenController::Show(const Value& parameters)
{
    MenuPage::Show(parameters);
    auto drops = SpriteDropManager::Instance();
    if (!drops) return;
    if (!drops->IsTimeTrusted() && !TutorialView::Current().IsFTUEActive())
        ServerDispatch::EnsureConnectionNotifyUser();
    TakePriceIndex(drops->GetCurrentPurchaseIndex());
    ShowWait();
}

void SpriteDropScreenController::OnFrame()
{
    if (MenuSystem::Instance().CurrentPage() == this && SpriteDropManager::NotNull()) ShowWait();
}

// A companion who finds none stays behind a lock.
static bool HasPlace()
{
    auto owned = SpriteInventory::Instance();
    return owned && owned->GetNumSprites() < owned->NumUnlockedSlots();
}

void SpriteDropScreenController::ShowWait()
{
    auto drops = SpriteDropManager::Instance();
    auto left = drops->GetTimeUntilNextSpriteDrop(), leftForVip = left - drops->VipTimeReduction();
    m_nextSpriteTimeString = Countdown(left);
    m_nextSpriteTimeStringVip = leftForVip <= TimeSpan() ? TextOf(TextId::LABEL_SPRITE_READY) : Countdown(leftForVip);
    if (m_contentToggle) m_contentToggle->SetActive(!IsReady());
    bool hasPlace = HasPlace();
    SafeSetActive(m_buyButton, hasPlace);
    SafeSetActive(m_fullHint, !hasPlace);
    if (m_fullText && !hasPlace)
        m_fullText->text = TextOf(SpriteSelectPage::IsRowForSale() ? TextId::TEXT_NO_PLACE_FOR_COMPANION
                                                                   : TextId::TEXT_NO_PLACE_NOR_ROW);
    if (m_vipModeButton.IsValid()) m_vipModeButton.Set(!VipChecker::IsPlayerVip() && Platform::IsKrellBoostEnabled());
    if (int index = drops->GetCurrentPurchaseIndex(); index != m_currentPurchaseIndex) TakePriceIndex(index);
}

void SpriteDropScreenController::TakePriceIndex(int index)
{
    m_currentPurchaseIndex = index;
    if (auto price = Owner().GetBelow<Velox::UI::ProductPriceHelper>(true)) price->RefreshFields();
}

// --- opening ---------------------------------------------------------------------------------------------------------

void SpriteDropScreenController::OnPressBuyButton()
{
    auto drops = SpriteDropManager::Instance();
    auto vendor = Vendor::Instance();
    if (!drops || !vendor || m_buying || !DialogSystem::Instance().Empty()) return; // the last one is on its way
    if (!HasPlace()) return;
    if (!drops->IsTimeTrusted()) {
        ServerDispatch::EnsureConnectionNotifyUser();
        return;
    }
    if (WantsTutorialCompanion()) drops->SetupFTUESpriteDrop(m_wantDurable);
    PurchaseContext purchase(Vendor::ProductNames::SpriteDropProductName);
    purchase.Reason = AnalyticsReason::SpritePurchase;
    purchase.Renew = [](PurchaseContext& now) {
        auto current = SpriteDropManager::Instance();
        if (!current || !current->AwardedSprite()) return false;
        now.PurchaseIndex = current->GetCurrentPurchaseIndex();
        now.Metadata = current->AwardedSprite();
        return true;
    };
    m_buying = true;
    vendor->AttemptPurchase(purchase, Completion());
}

void SpriteDropScreenController::OnPressOpenButton()
{
    auto drops = SpriteDropManager::Instance();
    auto vendor = Vendor::Instance();
    if (!drops || !vendor || m_buying || !IsReady()) return;
    if (WantsTutorialCompanion())
        drops->SetupFTUESpriteDrop(m_wantDurable);
    else if (!QXTime::IsTrustedTime()) {
        ServerDispatch::EnsureConnectionNotifyUser();
        return;
    }
    WithPlayerStateWriter("SpriteDropOnPressOpenButton", [&](PlayerStateWriter& writer) {
        RewardContext reward(Vendor::ProductNames::SpriteDropProductName, 1, AnalyticsReason::SpriteDrop);
        reward.Metadata = drops->AwardedSprite();
        vendor->RewardContent(reward, writer, Completion());
    });
}

// A purchase may be done after the page has gone: the companion is shown and the next wait begins all the same.
OnPurchaseComplete SpriteDropScreenController::Completion()
{
    return [page = Ref<SpriteDropScreenController>(this), forTutorial = WantsTutorialCompanion(),
            isSecond = m_wantDurable](bool success, PlayerStateWriter* writer, VendorContext& context) {
        if (page) page->m_buying = false;
        auto drops = SpriteDropManager::Instance();
        auto* companion = std::get_if<std::shared_ptr<SpriteInstance>>(&context.Metadata);
        if (!success || !drops || !companion) return true;
        SpriteDropDialog::SpriteWon = *companion;
        SpriteDropDialog::AwardingFTUESprite = forTutorial;
        if (page) {
            page->m_wantDurable = page->m_wantConsumable = false; // it gives one, not one for each press
            page->m_onOpenBox.Fire();
        }
        DialogSystem::Instance().EnqueuePageAfterCurrent(DialogPageIdentifier::sprite_drop_dialog);
        drops->SetupNewSpriteDrop(*writer);
        using enum TutorialView::Phase; // ends with the companion, or a start after a kill would give another
        if (forTutorial)
            TutorialView::Current().CompletePhaseImmediately(
                isSecond ? FTUE_Sprite_Get_Second_Drop : FTUE_Sprite_Get_First_Drop, *writer);
        return true;
    };
}

// --- a clock that nobody vouches for ---------------------------------------------------------------------------------

void SpriteDropScreenController::WarnAboutUntrustedTime()
{
    DialogGeneralInformationHelper::DisplayProperties question;
    question.m_titleID = TextId::TRUSTED_TIME_TITLE;
    question.m_informationLabelID = TextId::TRUSTED_TIME_INFO;
    question.m_confirmationLabelID = TextId::LABEL_TIME_EXPIRED;
    question.m_positiveButtonLabelID = question.m_negativeButtonLabelID = TextId::ACTION_OK;
    question.m_negativeButtonEnabled = question.m_closeButtonEnabled = false;
    question.m_confirmationCallback = [page = Ref<SpriteDropScreenController>(this)] {
        if (page) page->DialogGeneralInformationConfirm();
    };
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(question), false);
}

void SpriteDropScreenController::DialogGeneralInformationConfirm()
{
    if (auto back = Owner().GetBelow<OpenPreviousMenuPage>(true)) back->OpenPage();
}

} // namespace Krell
