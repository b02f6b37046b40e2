// CharacterPurchase: the panel that asks whether a locked character should join. Texts are bound, buttons call.
#pragma once
#include "game/foundation/character_defines.h"

namespace Krell {

class CharacterPurchase : public Component {
    TYPE(CharacterPurchase)
public:
    void RefreshTextFields(); // for the character that CharacterUnLocks holds ready
    void PurchaseCharacter();
    void CancelPurchaseCharacter();

private:
    std::string m_characterTitle, m_characterCostQuestionMark, m_characterCost, m_characterJoinedTeam;
};

} // namespace Krell
