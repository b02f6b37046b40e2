// DialogConfirmedPurchase: tells who joined the team, or which ability got better.
#pragma once
#include "game/foundation/character_defines.h"
#include "game/foundation/language.h"

namespace Krell {

class DialogConfirmedPurchase : public Component {
    TYPE(DialogConfirmedPurchase)
public:
    using Text = LanguageStringIdentifier;
    struct DisplayProperties {
        Text m_characterSpriteLabelID = Text::NAME_JORRIN, m_subTitleID = Text::LABEL_UPGRADE_INFO,
             m_Ability1NameID = Text::LABEL_UPGRADE_INFO, m_Ability1DescID = Text::LABEL_UPGRADE_INFO,
             m_Ability2NameID = Text::LABEL_UPGRADE_INFO, m_Ability2DescID = Text::LABEL_UPGRADE_INFO;
        float m_upgradeNumber = -1; // the new factor; negative for a new character
        bool m_evolve = false;
        CharacterDefines::Type m_character{};
    };
    static void Open(DisplayProperties properties); // below the dialogs that are there

    void OnShow(const Value& properties); // from the page stack

private:
    void SetProperties(const DisplayProperties& properties);
    void ShowCharacter();
    std::string m_subTitleText, m_AbilityTitle1, m_AbilityDescription1, m_AbilityTitle2, m_AbilityDescription2;
    CharacterDefines::Type m_character{};
    Ref<SceneObject> m_title, m_subTitle, m_AbilityName1, m_AbilityDesc1, m_AbilityName2, m_AbilityDesc2;
};

} // namespace Krell
