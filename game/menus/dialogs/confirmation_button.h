// Stands between a button and what it does: the player is asked first.
#pragma once
#include "engine/ui/widget.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/long_enumerations.h"

namespace Krell {

class ConfirmationButton : public Component {
    TYPE(ConfirmationButton)
public:
    void SetConfirmRequired(bool required) { m_confirmRequired = required; }
    void OnStart() override;

private:
    using Text = Ostrel::Localisation::LanguageStringIdentifier;
    void ConfirmClick();
    void Confirmed() { m_btnOnClick.Fire(); }

    bool m_confirmRequired = true;
    DialogPageIdentifier m_specificDialogOverride{}; // in place of the general question
    Text m_confirmationTitle = Text::LABEL_ARE_YOU_SURE, m_confirmationInfo{};
    Text m_confirmationNegative = Text::ACTION_NO, m_confirmationPositive = Text::ACTION_YES;
    CallbackList m_btnOnClick; // what the button did before
};

} // namespace Krell
