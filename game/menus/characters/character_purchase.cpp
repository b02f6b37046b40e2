#include "game/menus/characters/character_purchase.h"
#include "engine/base/format.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/characters/character_unlocks.h"

namespace Krell {

DESCRIBE(CharacterPurchase, Component)
{
    MEMBERS(m_characterTitle, m_characterCostQuestionMark, m_characterCost, m_characterJoinedTeam, RefreshTextFields,
            PurchaseCharacter, CancelPurchaseCharacter)
}

void CharacterPurchase::RefreshTextFields()
{
    using enum LanguageStringIdentifier;
    auto unlocks = CharacterUnLocks::Instance();
    auto strings = QXLanguage::Strings();
    if (!unlocks || !strings) return;
    auto text = [&](LanguageStringIdentifier id, const std::string& argument) {
        return Format(strings->GetString(id).value_or(""), argument);
    };
    std::string name(NameOf(unlocks->CurrentPurchaseCharacter));
    m_characterCost = std::to_string(unlocks->CurrentCharacterCost);
    m_characterTitle = text(LABEL_PURCHASE_CHARACTER_1, name);
    m_characterCostQuestionMark = text(LABEL_PURCHASE_CHARACTER_2, m_characterCost);
    m_characterJoinedTeam = text(LABEL_PURCHASE_JOINED_TEAM, name);
}

void CharacterPurchase::PurchaseCharacter()
{
    if (auto unlocks = CharacterUnLocks::Instance())
        unlocks->PurchaseCharacter(unlocks->CurrentPurchaseCharacter, true);
}
void CharacterPurchase::CancelPurchaseCharacter()
{
    if (auto unlocks = CharacterUnLocks::Instance()) unlocks->CancelPurchaseCharacter();
}

} // namespace Krell
