// DialogConfirmedPurchase: tells who joined the team, or which ability got better.
#pragma once
#include "game/foundation/language.h"
#include "game/ui/confirmed_purchase_helper.h"

namespace Krell {

class DialogConfirmedPurchase : public Component {
    TYPE(DialogConfirmedPurchase)
public:
    using Text = LanguageStringIdentifier;
    using DisplayProperties = ConfirmedPurchaseProperties;

    void OnShow(const Value& properties); // from the page stack

private:
    void SetProperties(const DisplayProperties& properties);
    void ShowCharacter();
    std::string m_subTitleText, m_AbilityTitle1, m_AbilityDescription1, m_AbilityTitle2, m_AbilityDescription2;
    CharacterDefines::Type m_character{};
    Ref<SceneObject> m_title, m_subTitle, m_AbilityName1, m_AbilityDesc1, m_AbilityName2, m_AbilityDesc2;
};

} // namespace Krell
