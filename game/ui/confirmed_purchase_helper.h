// Opens the dialog that tells who joined the team, or which ability got better.
#pragma once
#include "game/foundation/character_defines.h"
#include "game/foundation/language_string_identifier.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Krell {

// The ability texts start out as LABEL_UPGRADE_INFO, so a caller that skips
// GetCharacterAbilityStrings shows that label in all four places.
struct ConfirmedPurchaseProperties {
    using Text = Localisation::LanguageStringIdentifier;
    Text m_characterSpriteLabelID = Text::NAME_JORRIN, m_subTitleID = Text::LABEL_UPGRADE_INFO,
         m_Ability1NameID = Text::LABEL_UPGRADE_INFO, m_Ability1DescID = Text::LABEL_UPGRADE_INFO,
         m_Ability2NameID = Text::LABEL_UPGRADE_INFO, m_Ability2DescID = Text::LABEL_UPGRADE_INFO;
    float m_upgradeNumber = -1; // the new factor; negative for a new character
    bool m_evolve = false;
    CharacterDefines::Type m_character{};
};

struct DialogConfirmedPurchaseHelper {
    using DisplayProperties = ConfirmedPurchaseProperties;

    // Takes its own copy and moves it into the queue, so properties must be complete before the
    // call: what the caller changes in its own object afterwards does not reach the page.
    static void OpenDialogConfirmedPurchase(DisplayProperties properties) // below the dialogs that are there
    {
        DialogSystem::Instance().EnqueuePage(DialogPageIdentifier::upgrade_confirm, std::move(properties));
    }
    // Fills in the four ability texts and nothing else; character, sprite label, subtitle, upgrade
    // number and m_evolve stay as the caller set them. The second argument chooses the text: false
    // for the name, true for the description.
    static void GetCharacterAbilityStrings(CharacterDefines::Type character, DisplayProperties& properties)
    {
        properties.m_Ability1NameID = CharacterDefines::GetLocalisedSignatureAbility(character, false, false);
        properties.m_Ability1DescID = CharacterDefines::GetLocalisedSignatureAbility(character, true, false);
        properties.m_Ability2NameID = CharacterDefines::GetLocalisedScoreBonusDescription(character, false, false);
        properties.m_Ability2DescID = CharacterDefines::GetLocalisedScoreBonusDescription(character, true, false);
    }
};

} // namespace Krell
