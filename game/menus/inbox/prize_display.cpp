#include "game/menus/inbox/prize_display.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/menus/dialogs/dialog_confirmed_purchase.h"
#include "game/menus/dialogs/offer_dialogs.h"
#include "game/profile/characters/character_information.h"
#include "game/profile/companions/sprite_instance.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Velox::UI::Content {

using Category = VendorProduct::ProductCategory;

PrizeDisplay::PrizeDisplay(const PrizeManager::PrizeLogItem& prize) : text(NumberText(prize.Quantity))
{
    auto product = Vendor::NotNull() ? Vendor::Instance()->GetProduct(prize.ProductId) : nullptr;
    type = product ? product->Category() : Category::InGameProduct;
    if (auto* sprite = std::get_if<std::shared_ptr<SpriteInstance>>(&prize.Context->Metadata)) companion = *sprite;
    if (auto* joined = std::get_if<CharacterDefines::Type>(&prize.Context->Metadata)) character = *joined;
    if (companion) {
        text = companion->Parent() ? TextOf(companion->Parent()->NameStringIdentifier) : "";
        picture = companion->DisplayImage();
    } else if (character != CharacterDefines::Type::None) {
        text = TextOf(CharacterDefines::GetLocalisedName(character));
        picture = CharacterDefines::GetIcon(character);
    } else if (type == Category::VIP) {
        vipHours = prize.Quantity;
        using Id = LanguageStringIdentifier;
        text = TextOf(vipHours == 1 ? Id::LABEL_VIP_DURATION_1H : Id::LABEL_VIP_DURATION, vipHours);
    }
}

void PrizeDisplay::ShowOn(InboxPrizeIcon& icon) const
{
    icon.PrizeType = type;
    icon.PrizeText = text;
    icon.CustomSprite = picture;
    if (type == Category::XP) icon.HoldXP();
    icon.Refresh();
}

void PrizeDisplay::OpenDialog(bool wasVip) const
{
    auto& dialogs = DialogSystem::Instance();
    if (companion) {
        *SpriteWonInfo::SpriteWon = companion;
        *SpriteWonInfo::AwardingFTUESprite = false;
        dialogs.EnqueuePage(DialogPageIdentifier::sprite_drop_dialog);
    } else if (character != CharacterDefines::Type::None) {
        DialogConfirmedPurchase::DisplayProperties properties;
        properties.m_characterSpriteLabelID = CharacterDefines::GetLocalisedName(character);
        properties.m_character = character;
        DialogConfirmedPurchaseHelper::GetCharacterAbilityStrings(character, properties);
        DialogConfirmedPurchaseHelper::OpenDialogConfirmedPurchase(properties);
    } else
        dialogs.EnqueuePage(DialogPageIdentifier::won_VIP, VipWon{vipHours, wasVip});
}

} // namespace Velox::UI::Content
