// DialogGeneralInformation: the dialog behind most questions and messages of the game.
#pragma once
#include "game/foundation/language.h"
#include "game/ui/general_information_helper.h"

namespace Krell {

class DialogGeneralInformation : public Component {
    TYPE(DialogGeneralInformation)
public:
    using DialogOperation = std::function<void()>;
    using DisplayProperties = GeneralInformationProperties;

    void OnShow(const Value& properties); // from the page stack
    void Confirm();                       // neither closes the dialog by itself
    void Decline();
    void Forget(); // closed: whoever waits behind a callback learns that no answer will come

    const std::string& Title() const { return m_title; }
    void SetTitle(std::string text) { m_title = std::move(text); }
    const std::string& NegativeButtonLabel() const { return m_negativeButtonLabel; }
    void SetNegativeButtonLabel(std::string text) { m_negativeButtonLabel = std::move(text); }
    const std::string& PositiveButtonLabel() const { return m_posItiveButtonLabel; }
    void SetPositiveButtonLabel(std::string text) { m_posItiveButtonLabel = std::move(text); }
    bool ButtonsEnabled() const { return m_buttonsEnabled; }
    void SetButtonsEnabled(bool enabled) { m_buttonsEnabled = enabled; }
    bool NegativeButtonEnabled() const { return m_negativeButtonEnabled; }
    void SetNegativeButtonEnabled(bool enabled) { m_negativeButtonEnabled = enabled; }
    bool CloseButtonEnabled() const { return m_closeButtonEnabled; }
    void SetCloseButtonEnabled(bool enabled) { m_closeButtonEnabled = enabled; }
    void SetConfirmCallback(DialogOperation callback) { m_confirmCallback = std::move(callback); }

private:
    void SetProperties(const DisplayProperties& properties);
    std::string m_title, m_negativeButtonLabel, m_posItiveButtonLabel, m_informationLabel, m_confirmationLabel;
    bool m_buttonsEnabled = true, m_negativeButtonEnabled = true, m_closeButtonEnabled = true;
    DialogOperation m_confirmCallback, m_declineCallback;
    Ref<SceneObject> m_confirmationContent; // shown only with a confirmation text
};

} // namespace Krell
