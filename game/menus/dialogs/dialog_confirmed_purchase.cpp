/*
 * Fills the purchase dialog from the properties it is shown with, in one of two forms: a newly
 * joined character with two named abilities, or one improved ability. SetProperties picks the
 * form, writes the bound strings and switches the widgets; ShowCharacter then hands the character
 * to the objects below the owner, so m_character must be set before it runs.
 */
#include "game/menus/dialogs/dialog_confirmed_purchase.h"
#include "engine/base/format.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/menus/characters/character_content.h"
#include "game/menus/characters/character_widgets.h"
#include "game/profile/characters/character_ability_levels.h"
#include "game/profile/characters/character_information.h"
#include <cmath>

namespace Krell {

DESCRIBE(DialogConfirmedPurchase, Component)
{
    MEMBERS(m_subTitleText, m_AbilityTitle1, m_AbilityDescription1, m_AbilityTitle2, m_AbilityDescription2, m_character,
            m_title, m_subTitle, m_AbilityName1, m_AbilityDesc1, m_AbilityName2, m_AbilityDesc2, OnShow)
}

void DialogConfirmedPurchase::OnShow(const Value& data)
{
    if (auto* properties = data.As<DisplayProperties>()) SetProperties(*properties);
}

// The bonus comes back through the second argument of GetScoreMultiplierPercentage. If that leaves
// it empty, or there is no CharacterAbilityLevels, the written description of the second ability
// takes its place.
static std::string ScoreBonusText(const ConfirmedPurchaseProperties& properties)
{
    std::string bonus;
    if (auto abilities = CharacterAbilityLevels::Instance())
        abilities->GetScoreMultiplierPercentage(properties.m_character, bonus);
    return bonus.empty() ? TextOf(properties.m_Ability2DescID) : bonus;
}

void DialogConfirmedPurchase::SetProperties(const DisplayProperties& properties)
{
    auto text = [](Text id) { return TextOf(id); };
    // Zero and above mean an upgrade, so a purchase that is none must carry a negative number.
    bool upgrade = properties.m_upgradeNumber >= 0;
    for (auto& widget : {m_subTitle, m_AbilityDesc1, m_AbilityDesc2})
        if (widget) widget->SetActive(true);
    // An upgrade hides both ability names, which is why its branch leaves m_AbilityTitle1 and
    // m_AbilityTitle2 untouched.
    for (auto& widget : {m_title, m_AbilityName1, m_AbilityName2})
        if (widget) widget->SetActive(!upgrade);

    auto name = text(properties.m_characterSpriteLabelID);
    if (upgrade) {
        // The number is a multiplier: 1.15 gives 0.15, then 15 percent. The product can land just
        // below 15, which a bare int cast would cut to 14, hence the rounding.
        int percent = int(std::nearbyint((properties.m_upgradeNumber - 1) * 100));
        m_subTitleText = properties.m_evolve
                             ? text(properties.m_subTitleID)
                             : Format(text(Text::LABEL_ABILITY_UPGRADED), text(properties.m_Ability1NameID));
        m_AbilityDescription1 = Format(text(properties.m_Ability1DescID), name, percent);
        m_AbilityDescription2 = text(Text::LABEL_CHARACTER_UPGRADE_TIP);
    } else {
        m_subTitleText = Format(text(Text::LABEL_CHARACTER_JOINED_TEAM), name);
        m_AbilityTitle1 = text(properties.m_Ability1NameID);
        m_AbilityDescription1 = text(properties.m_Ability1DescID);
        m_AbilityTitle2 = text(properties.m_Ability2NameID);
        m_AbilityDescription2 = ScoreBonusText(properties); // "+10% combo score"
    }
    m_character = properties.m_character;
    ShowCharacter();
}

void DialogConfirmedPurchase::ShowCharacter()
{
    if (auto content = Owner().GetBelow<CharacterSpecificContent>(true)) {
        content->SetCharacter(m_character);
        content->RefreshContent();
    }
    for (auto& record : Owner().GetAllBelow<Velox::Player::Components::TeamSwapCharacterInformation>())
        record->UpdateCharacter(m_character);
    for (auto& gradient : Owner().GetAllBelow<Velox::UI::TeamColouriserGradient>(true))
        gradient->Colourise(m_character);
    const Value character[] = {m_character};
    SendBelow(Owner(), "OnCharacterChange", character);
}

} // namespace Krell
