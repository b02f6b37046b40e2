#include "game/menus/dialogs/confirmation_button.h"
#include "game/ui/general_information_helper.h"
#include "game/ui/page_identifiers.h"

namespace Krell {

DESCRIBE(ConfirmationButton, Component)
{
    MEMBERS(m_confirmRequired, m_specificDialogOverride, m_confirmationTitle, m_confirmationInfo,
            m_confirmationNegative, m_confirmationPositive)
}

void ConfirmationButton::OnStart()
{
    auto button = GetBelow<Button>(true);
    if (!button) return;
    m_btnOnClick.Swap(button->onClick);
    button->onClick.Add(*this, &ConfirmationButton::ConfirmClick);
}

void ConfirmationButton::ConfirmClick()
{
    if (!m_confirmRequired) return Confirmed();
    std::function<void()> confirmed = [self = Ref(this)] {
        if (self) self->Confirmed();
    };
    if (m_specificDialogOverride != DialogPageIdentifier::None) {
        DialogSystem::Instance().ShowPage(DialogPageIdentifier::quit_event_confirmation, Value(std::move(confirmed)));
        return;
    }
    GeneralInformationProperties question;
    question.m_titleID = m_confirmationTitle;
    question.m_informationLabelID = m_confirmationInfo;
    question.m_negativeButtonLabelID = m_confirmationNegative;
    question.m_positiveButtonLabelID = m_confirmationPositive;
    question.m_closeButtonEnabled = false;
    question.m_confirmationCallback = std::move(confirmed);
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(question), false);
}

} // namespace Krell
