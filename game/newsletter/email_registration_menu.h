// EmailRegistrationMenu: the page on which players sign up to the newsletter. It shows the form, then the wait for the
// player to confirm his address, in the end thanks. The plug-in keeps what was filled in, also when the page goes.
#pragma once
#include "engine/ui/text_field.h"
#include "game/newsletter/country_selection.h"
#include "game/newsletter/email_registration_plugin.h"
#include "game/newsletter/newsletter_dialogs.h"

namespace Krell {

struct EmailRegistrationMenuParameters {
    std::shared_ptr<KrellEmailRegistrationPlugin> EmailRegistrationPlugin;
};

struct RegistrationField {
    Ref<Text> TextField;               // the value, of a field that is chosen in a dialog
    Ref<engine::TextField> InputField; // or typed
    Ref<Text> PlaceholderTextField;    // shown while there is none
    Ref<SceneObject> Validation;       // marks it as invalid
    Ref<Text> ErrorTextField;          // and says why

    bool IsNull() const { return !TextField || !Validation; } // it shows no choice
};
RECORD(RegistrationField, TextField, InputField, PlaceholderTextField, Validation, ErrorTextField)

class EmailRegistrationMenu : public MenuPage {
    TYPE(EmailRegistrationMenu)
public:
    void Show(const Value& parameters = {}) override;
    void Hide() override;
    void OnFocus(bool focused) override; // the player may come back from his mail

private:
    using Module = EmailRegistrationModule;
    using Plugin = std::shared_ptr<KrellEmailRegistrationPlugin>;
    void MakeDialogParameters();
    void ClearDialogParameters();
    std::string DateHint() const;
    void Refresh();
    void RefreshLanguage();
    void RefreshCountry();
    void RefreshPlatforms();
    void ShowValidation(const Module::ValidationResult& result);
    void CheckVerified();
    static void HandOn(const Plugin& plugin, const Module::SubscribeResult& result);
    void OnSubscribeResult(const Module::SubscribeResult& result);
    void SetBlockingBackgroundActive(bool active);
    bool IsShown() const { return m_emailRegistrationPlugin != nullptr; }

    // --- chosen in the dialogs
    void ConfirmLanguageSelection(const std::string& name);
    void ConfirmCountrySelection(const std::string& name);
    void ConfirmPlatformSelection(const PreferredPlatforms& platforms);

    // --- bound by the scene
    void OnEmailAddressChanged();
    void OnEmailAddressSubmitted();
    void OnDateOfBirthChanged();
    void OnDateOfBirthSubmitted();
    void OnAgreementChanged();
    void Action_OpenLanguagePrompt();
    void Action_OpenPreferredPlatformPrompt();
    void Action_OpenCountrySelectionPrompt();
    void Action_Subscribe();
    void Action_ChangeEmail();
    void Action_CheckVerified() { CheckVerified(); }
    void Action_OpenPrivacyPolicy();

    int m_maxPlatformFieldTextLength = 0; // a longer text is cut
    RegistrationField m_emailAddressField, m_dateOfBirthField, m_countryField, m_preferredPlatformField,
        m_languageField;
    Ref<SceneObject> m_agreementValidation;
    Ref<Toggle> m_agreementToggle;
    Ref<Text> m_subscribe;
    std::vector<Ref<SceneObject>> m_formSceneObjects, m_subscriptionSceneObjects, m_verifiedSceneObjects; // the views
    Ref<SceneObject> m_blockingBackground; // while the service is asked
    Ref<Text> m_rewardTitle, m_rewardLabel;

    // --- while the page is shown
    Plugin m_emailRegistrationPlugin;
    OstrelProject::CountrySelectionDialog::CountrySelectionDialogParameters m_countrySelectionFieldParameters;
    LanguagePromptDialog::LanguagePromptDialogParameters m_languageFieldParameters;
    PreferredPlatformDialog::PreferredPlatformDialogParameters m_preferredPlatformFieldParameters;
};

} // namespace Krell
