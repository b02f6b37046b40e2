/*
 * Fills the texts of the purchase panel and passes its buttons on to CharacterUnLocks, which holds
 * the character and the price; without that instance all three methods do nothing.
 */
#include "game/menus/characters/character_purchase.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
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
    if (!unlocks) return;
    auto name = TextOf(CharacterDefines::GetLocalisedName(unlocks->CurrentPurchaseCharacter));
    // Has to be set before the question below, which puts this text into its sentence.
    m_characterCost = std::to_string(unlocks->CurrentCharacterCost);
    m_characterTitle = TextOf(LABEL_PURCHASE_CHARACTER_1, name);
    m_characterCostQuestionMark = TextOf(LABEL_PURCHASE_CHARACTER_2, m_characterCost);
    m_characterJoinedTeam = TextOf(LABEL_PURCHASE_JOINED_TEAM, name);
}

void CharacterPurchase::PurchaseCharacter()
{
    // Buys whoever is current at the moment of the tap, even if the texts were filled for another
    // character before.
    if (auto unlocks = CharacterUnLocks::Instance())
        unlocks->PurchaseCharacter(unlocks->CurrentPurchaseCharacter, true);
}
void CharacterPurchase::CancelPurchaseCharacter()
{
    if (auto unlocks = CharacterUnLocks::Instance()) unlocks->CancelPurchaseCharacter();
}

} // namespace Krell
