#include "game/newsletter/email_registration_menu.h"
#include "engine/base/text.h"
#include "game/core/output.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/newsletter/country_selection.h"
#include "game/newsletter/newsletter_dialogs.h"
#include "game/platform/plugin_controller.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Krell {

using enum LanguageStringIdentifier;
using Error = EmailRegistrationErrorCode;

DESCRIBE(EmailRegistrationMenu, MenuPage)
{
    MEMBERS(m_maxPlatformFieldTextLength, m_emailAddressField, m_dateOfBirthField, m_countryField,
            m_preferredPlatformField, m_languageField, m_agreementValidation, m_agreementToggle, m_subscribe,
            m_formSceneObjects, m_subscriptionSceneObjects, m_verifiedSceneObjects, m_blockingBackground, m_rewardTitle,
            m_rewardLabel, OnEmailAddressChanged, OnEmailAddressSubmitted, OnDateOfBirthChanged, OnDateOfBirthSubmitted,
            OnAgreementChanged, Action_OpenLanguagePrompt, Action_OpenPreferredPlatformPrompt,
            Action_OpenCountrySelectionPrompt, Action_Subscribe, Action_ChangeEmail, Action_CheckVerified)
}

void EmailRegistrationMenu::Show(const Value& parameters)
{
    MenuPage::Show(parameters);
    m_emailRegistrationPlugin = *QXPluginController::EmailRegistrationPlugin;
    constexpr int reward = KrellEmailRegistrationPlugin::RewardQuantity;
    m_subscribe->text = ToUpper(TextOf(LABEL_EMAIL_REGISTRATION_SUBSCRIBE));
    m_rewardTitle->text = TextOf(LABEL_EMAIL_REGISTRATION_DESC, reward);
    m_rewardLabel->text = "+" + ToText(reward);
    Refresh();
    Action_CheckVerified();
}
void EmailRegistrationMenu::Hide()
{
    MenuPage::Hide();
    m_emailRegistrationPlugin = nullptr;
    SetBlockingBackgroundActive(false);
}
void EmailRegistrationMenu::OnFocus(bool focused)
{
    if (focused && IsShown()) Action_CheckVerified();
}
void EmailRegistrationMenu::SetBlockingBackgroundActive(bool active) { m_blockingBackground->SetActive(active); }

// --- what is shown ---------------------------------------------------------------------------------------------------

void EmailRegistrationMenu::Refresh()
{
    auto& plugin = *m_emailRegistrationPlugin;
    bool isSubscribed = plugin.IsSubscribed(), isVerified = plugin.IsVerified();
    for (auto& [view, isSeen] : {std::pair(&m_formSceneObjects, !isSubscribed),
                                 std::pair(&m_subscriptionSceneObjects, isSubscribed && !isVerified),
                                 std::pair(&m_verifiedSceneObjects, isVerified)})
        for (auto& object : *view) object->SetActive(isSeen);
    if (isSubscribed) return;
    RefreshLanguage();
    RefreshPlatforms();
    RefreshCountry();
    m_emailAddressField.InputField->SetText(plugin.Email);
    m_dateOfBirthField.InputField->SetText(plugin.DateOfBirth);
    m_dateOfBirthField.PlaceholderTextField->text = plugin.Controller().DatePattern();
}

static void ShowChoice(const RegistrationField& field, std::string text)
{
    field.PlaceholderTextField->Owner().SetActive(text.empty());
    field.TextField->text = std::move(text);
}
void EmailRegistrationMenu::RefreshLanguage()
{
    auto* language = m_emailRegistrationPlugin->Language;
    ShowChoice(m_languageField, language ? std::string(language->displayName) : "");
}
void EmailRegistrationMenu::RefreshCountry()
{
    auto& plugin = *m_emailRegistrationPlugin;
    ShowChoice(m_countryField, plugin.CountryProvider().GetCountryName(plugin.CountryCode).value_or(""));
}
void EmailRegistrationMenu::RefreshPlatforms()
{
    std::vector<std::string> names;
    for (auto platform : m_emailRegistrationPlugin->PreferredPlatforms) names.push_back(NameForPlayers(platform));
    std::string text = Join(names, ",");
    auto longest = size_t(std::max(m_maxPlatformFieldTextLength, 4));
    if (Utf16Length(text) >= longest) text = std::string(Utf16Part(text, 0, longest - 4)) + "...";
    ShowChoice(m_preferredPlatformField, std::move(text));
}

// --- filling in ------------------------------------------------------------------------------------------------------

static void HideMark(const RegistrationField& field)
{
    field.Validation->SetActive(false);
    if (field.ErrorTextField) field.ErrorTextField->Owner().SetActive(false);
}
void EmailRegistrationMenu::OnEmailAddressChanged() { HideMark(m_emailAddressField); }
void EmailRegistrationMenu::OnDateOfBirthChanged() { HideMark(m_dateOfBirthField); }
void EmailRegistrationMenu::OnEmailAddressSubmitted()
{
    if (IsShown())
        m_emailRegistrationPlugin->Email = Trim(m_emailAddressField.InputField->GetText()); // keyboards add a blank
}
void EmailRegistrationMenu::OnDateOfBirthSubmitted()
{
    if (IsShown()) m_emailRegistrationPlugin->DateOfBirth = m_dateOfBirthField.InputField->GetText();
}
void EmailRegistrationMenu::OnAgreementChanged() { m_agreementValidation->SetActive(false); }

void EmailRegistrationMenu::Action_OpenLanguagePrompt()
{
    LanguagePromptDialog::LanguagePromptDialogParameters parameters;
    parameters.LanguageNames = m_emailRegistrationPlugin->LanguageProvider().GetLanguageNames();
    parameters.OnLanguageSelection = [self = Ref(this)](const std::string& name) {
        if (!self || !self->IsShown()) return;
        HideMark(self->m_languageField);
        self->m_emailRegistrationPlugin->Language =
            self->m_emailRegistrationPlugin->LanguageProvider().GetLanguage(name);
        self->RefreshLanguage();
    };
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::language_prompt, std::move(parameters));
}
void EmailRegistrationMenu::Action_OpenCountrySelectionPrompt()
{
    OstrelProject::CountrySelectionDialog::CountrySelectionDialogParameters parameters;
    parameters.CountryNames = m_emailRegistrationPlugin->CountryProvider().GetCountryNames();
    parameters.OnCountrySelection = [self = Ref(this)](const std::string& name) {
        if (!self || !self->IsShown()) return;
        HideMark(self->m_countryField);
        auto& plugin = *self->m_emailRegistrationPlugin;
        plugin.CountryCode = plugin.CountryProvider().GetCountryCode(name).value_or("");
        self->RefreshCountry();
    };
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::country_selection, std::move(parameters));
}
void EmailRegistrationMenu::Action_OpenPreferredPlatformPrompt()
{
    PreferredPlatformDialog::PreferredPlatformDialogParameters parameters;
    parameters.Platforms = m_emailRegistrationPlugin->PreferredPlatforms;
    parameters.OnPlatformConfirmation = [self = Ref(this)](const PreferredPlatforms& platforms) {
        if (!self || !self->IsShown()) return;
        HideMark(self->m_preferredPlatformField);
        self->m_emailRegistrationPlugin->PreferredPlatforms = platforms;
        self->RefreshPlatforms();
    };
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::preferred_platform, std::move(parameters));
}

// --- signing up ------------------------------------------------------------------------------------------------------

// The player may leave while the service is asked. Its answer still counts: the plug-in hears it in any case.
void EmailRegistrationMenu::Action_Subscribe()
{
    SetBlockingBackgroundActive(true);
    bool hasAgreed = m_agreementToggle->IsOn(); // without that the form is only looked at
    auto plugin = m_emailRegistrationPlugin;
    plugin->Controller().Subscribe(!hasAgreed, [=, self = Ref(this)](auto& validation, auto& result) {
        bool isShown = self && self->IsShown();
        if (isShown) self->ShowValidation(validation);
        if (!hasAgreed || !validation.Success()) return;
        if (isShown)
            self->OnSubscribeResult(result);
        else if (result.SubscribeErrorCode == Error::None)
            plugin->SubscribePlayer(result);
    });
}

void EmailRegistrationMenu::Action_CheckVerified()
{
    auto plugin = m_emailRegistrationPlugin;
    if (m_blockingBackground->IsActive() || plugin->IsVerified() || !plugin->IsSubscribed()) return;
    SetBlockingBackgroundActive(true);
    plugin->Controller().CheckSubscriptionStatus([=, self = Ref(this)](auto& result) {
        if (self && self->IsShown())
            self->OnSubscribeResult(result);
        else if (result.SubscribeErrorCode == Error::None)
            plugin->SubscribePlayer(result);
    });
}

void EmailRegistrationMenu::Action_ChangeEmail()
{
    m_emailRegistrationPlugin->ChangeEmail();
    Refresh();
}

static void ShowMark(const RegistrationField& field, bool isInvalid, EmailRegistrationErrorCode error,
                     std::initializer_list<std::pair<EmailRegistrationErrorCode, LanguageStringIdentifier>> texts,
                     const char* codeName)
{
    field.Validation->SetActive(isInvalid);
    field.ErrorTextField->Owner().SetActive(error != Error::None);
    if (error == Error::None) return;
    auto known = std::ranges::find(texts, error, [](auto& entry) { return entry.first; });
    field.ErrorTextField->text = known == texts.end() ? "" : TextOf(known->second);
    if (known == texts.end())
        QXOutput::LogError(Format("Unknown {0} '{1}'.", codeName, MParticleAPI::EnumExtentions::GetString(error)));
}
void EmailRegistrationMenu::ShowValidation(const Module::ValidationResult& result)
{
    SetBlockingBackgroundActive(false);
    m_agreementValidation->SetActive(!m_agreementToggle->IsOn());
    m_countryField.Validation->SetActive(result.IsCountryCodeInvalid);
    m_languageField.Validation->SetActive(result.IsLanguageInvalid);
    m_preferredPlatformField.Validation->SetActive(result.ArePreferredPlatformsInvalid);
    ShowMark(m_emailAddressField, result.IsEmailInvalid, result.EmailErrorCode,
             {{Error::InvalidEmailErrorCode, LABEL_EMAIL_REGISTRATION_INVALID_EMAIL}}, "emailErrorCode");
    ShowMark(m_dateOfBirthField, result.IsDateOfBirthInvalid, result.DateOfBirthErrorCode,
             {{Error::InvalidDateOfBirthErrorCode, LABEL_EMAIL_REGISTRATION_INVALID_DATE_FORMAT},
              {Error::UnderageDatOfBirthErrorCode, LABEL_EMAIL_REGISTRATION_DATE_YOUNG}},
             "dateOfBirthErrorCode");
}

void EmailRegistrationMenu::OnSubscribeResult(const Module::SubscribeResult& result)
{
    SetBlockingBackgroundActive(false);
    auto code = result.SubscribeErrorCode;
    if (code == Error::None)
        m_emailRegistrationPlugin->SubscribePlayer(result);
    else {
        auto message = code == Error::UserNotKnown                    ? LABEL_EMAIL_REGISTRATION_NOT_SUBSCRIBED
                       : code == Error::InternetNotReachableErrorCode ? LABEL_EMAIL_REGISTARTION_ERROR_NETWORK
                                                                      : LABEL_EMAIL_REGISTRATION_ERROR_DEFAULT;
        EmailRegistrationErrorDialog::EmailRegistrationErrorDialogParameters parameters{
            message, code != Error::InternetNotReachableErrorCode, code};
        DialogSystem::Instance().ShowPage(DialogPageIdentifier::email_registration_error, parameters);
    }
    Refresh();
}

} // namespace Krell
