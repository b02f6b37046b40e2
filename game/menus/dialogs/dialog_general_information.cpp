/*
 * Copies the texts, switches and callbacks of one question into members open to data binding, and
 * asks for a pause as the dialog opens. Confirm and Decline call what OnShow stored, until Forget
 * drops it or the next OnShow replaces it.
 */
#include "game/menus/dialogs/dialog_general_information.h"
#include "game/run/pause_system.h"

namespace Krell {

DESCRIBE(DialogGeneralInformation, Component)
{
    MEMBERS(m_title, m_negativeButtonLabel, m_posItiveButtonLabel, m_informationLabel, m_confirmationLabel,
            m_buttonsEnabled, m_negativeButtonEnabled, m_closeButtonEnabled, m_confirmationContent, OnShow, Confirm,
            Decline, Forget)
    PROPERTY(Title, Title, SetTitle)
    PROPERTY(NegativeButtonLabel, NegativeButtonLabel, SetNegativeButtonLabel)
    PROPERTY(PositiveButtonLabel, PositiveButtonLabel, SetPositiveButtonLabel)
    PROPERTY(ButtonsEnabled, ButtonsEnabled, SetButtonsEnabled)
    PROPERTY(NegativeButtonEnabled, NegativeButtonEnabled, SetNegativeButtonEnabled)
    PROPERTY(CloseButtonEnabled, CloseButtonEnabled, SetCloseButtonEnabled)
}

void DialogGeneralInformation::OnShow(const Value& data)
{
    if (auto pause = PauseSystem::Instance()) pause->RequestPause(true);
    auto* properties = data.As<DisplayProperties>();
    SetProperties(properties ? *properties
                             : DisplayProperties()); // the dialog stays loaded: nothing of the last one remains
    // Must follow SetProperties, which fills the label tested here.
    if (m_confirmationContent) m_confirmationContent->SetActive(!m_confirmationLabel.empty());
}

void DialogGeneralInformation::SetProperties(const DisplayProperties& properties)
{
    // Without loaded strings, or for an id that has none, the text is empty.
    auto text = [](LanguageStringIdentifier id) {
        auto strings = QXLanguage::Strings();
        return strings ? strings->GetString(id).value_or("") : "";
    };
    m_confirmCallback = properties.m_confirmationCallback;
    m_declineCallback = properties.m_declineCallback;
    m_title = text(properties.m_titleID);
    m_negativeButtonLabel = text(properties.m_negativeButtonLabelID);
    m_posItiveButtonLabel = text(properties.m_positiveButtonLabelID);
    // Text made by the caller wins over the id, which counts only when that text is empty.
    m_informationLabel =
        properties.m_information.empty() ? text(properties.m_informationLabelID) : properties.m_information;
    m_confirmationLabel = text(properties.m_confirmationLabelID);
    m_buttonsEnabled = properties.m_buttonsEnabled;
    m_negativeButtonEnabled = properties.m_negativeButtonEnabled;
    m_closeButtonEnabled = properties.m_closeButtonEnabled;
}

void DialogGeneralInformation::Confirm()
{
    // The callback runs from a local copy, because it may open the same dialog again or lead to
    // Forget; either would replace the member, and so destroy the function object while it is
    // still running.
    if (auto callback = m_confirmCallback) callback();
}
void DialogGeneralInformation::Decline()
{
    if (auto callback = m_declineCallback) callback();
}
void DialogGeneralInformation::Forget() { m_confirmCallback = m_declineCallback = nullptr; }

} // namespace Krell
