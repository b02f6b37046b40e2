/*
 * Runs the sign-up page, whose view Refresh picks from the subscribed and verified state in the
 * plug-in. What the player types or chooses is written to the plug-in, and the fields are filled
 * from there. Show takes hold of the plug-in and Hide lets go of it, and that same pointer tells
 * late callbacks whether the page is still up. Subscribing and checking for verification both
 * raise the blocking background and end in HandOn, which gives the result to the page now shown
 * or, without one, a success straight to the plug-in.
 */
#include "game/newsletter/email_registration_menu.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "game/core/output.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/platform/compliance/legal_plugin.h"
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
            Action_OpenCountrySelectionPrompt, Action_Subscribe, Action_ChangeEmail, Action_CheckVerified,
            Action_OpenPrivacyPolicy)
}

void EmailRegistrationMenu::Show(const Value& parameters)
{
    MenuPage::Show(parameters);
    auto* given = parameters.As<EmailRegistrationMenuParameters>();
    // Comes before the rest, because IsShown, the dialog parameters and Refresh read this pointer.
    m_emailRegistrationPlugin = given ? given->EmailRegistrationPlugin : *QXPluginController::EmailRegistrationPlugin;
    MakeDialogParameters();
    auto& country = m_emailRegistrationPlugin->CountryCode;
    // The device's region is a first suggestion: it goes in if no country is stored yet and the
    // provider has a name for it, so it does not overwrite a choice.
    if (country.empty() && m_emailRegistrationPlugin->CountryProvider().GetCountryName(Device().region))
        country = Device().region;
    constexpr int reward = KrellEmailRegistrationPlugin::RewardQuantity;
    m_subscribe->text = TextOf(LABEL_EMAIL_REGISTRATION_SUBSCRIBE);
    m_rewardTitle->text = TextOf(LABEL_EMAIL_REGISTRATION_DESC, reward);
    m_rewardLabel->text = "+" + ToText(reward);
    Refresh();
    // Has to precede CheckVerified, which asks nothing while the background is up. A request still
    // out is thus not doubled.
    SetBlockingBackgroundActive(m_emailRegistrationPlugin->Controller().IsWaiting()); // since an earlier visit
    CheckVerified();
}
void EmailRegistrationMenu::Hide()
{
    MenuPage::Hide();
    ClearDialogParameters();
    // From here on IsShown is false, and answers that come later leave this page alone.
    m_emailRegistrationPlugin = nullptr;
    SetBlockingBackgroundActive(false);
}
void EmailRegistrationMenu::OnFocus(bool focused)
{
    // Focus may change while the page is hidden, when CheckVerified would find no plug-in.
    if (focused && IsShown()) CheckVerified();
}
void EmailRegistrationMenu::SetBlockingBackgroundActive(bool active) { m_blockingBackground->SetActive(active); }

// --- what is shown ---------------------------------------------------------------------------------------------------

// "DD/MM/YYYY", with the first letters of the language's own words.
std::string EmailRegistrationMenu::DateHint() const
{
    std::u32string letters;
    std::string text = TextOf(TEXT_DATE_LETTERS);
    // Taken apart by characters, so that a letter of several bytes counts as one and places 0, 1
    // and 2 are day, month and year.
    for (char32_t c : Characters(text)) letters += c;
    std::string hint;
    for (char c : m_emailRegistrationPlugin->Controller().DatePattern()) {
        // With the letters "TMJ", "DD/MM/YYYY" becomes "TT/MM/JJJJ": D is found at 0, M at 1, Y at
        // 2, and the slash, not found, stands for itself.
        size_t at = std::string_view("DMY").find(c);
        AppendCharacter(hint, at < letters.size() ? letters[at] : char32_t(c));
    }
    return hint;
}

void EmailRegistrationMenu::Refresh()
{
    auto& plugin = *m_emailRegistrationPlugin;
    bool isSubscribed = plugin.IsSubscribed(), isVerified = plugin.IsVerified();
    // The middle view gives way as soon as the address is verified, though the player is still
    // subscribed.
    for (auto& [view, isSeen] : {std::pair(&m_formSceneObjects, !isSubscribed),
                                 std::pair(&m_subscriptionSceneObjects, isSubscribed && !isVerified),
                                 std::pair(&m_verifiedSceneObjects, isVerified)})
        for (auto& object : *view) object->SetActive(isSeen);
    // The form is hidden now, so its fields need no values.
    if (isSubscribed) return;
    RefreshLanguage();
    RefreshPlatforms();
    RefreshCountry();
    m_emailAddressField.InputField->SetText(plugin.Email);
    m_dateOfBirthField.InputField->SetText(plugin.DateOfBirth);
    m_dateOfBirthField.PlaceholderTextField->text = DateHint();
}

static void ShowChoice(const RegistrationField& field, std::string text)
{
    if (field.IsNull()) return;
    // Placeholder and value take turns. The text is tested here, before the next line moves it
    // away.
    field.PlaceholderTextField->Owner().SetActive(text.empty());
    field.TextField->text = std::move(text);
}
void EmailRegistrationMenu::RefreshLanguage()
{
    auto* language = m_emailRegistrationPlugin->Language;
    // Without a language the empty text brings the placeholder back.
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
    // At least 4, or the subtraction below would wrap around to a huge size.
    auto longest = size_t(std::max(m_maxPlatformFieldTextLength, 4));
    // With a limit of 20, a text of 20 or more UTF-16 units keeps its first 16 and gets three
    // dots, 19 in all. The result thus stays below the limit.
    if (Utf16Length(text) >= longest) text = std::string(Utf16Part(text, 0, longest - 4)) + "...";
    ShowChoice(m_preferredPlatformField, std::move(text));
}

// --- filling in ------------------------------------------------------------------------------------------------------

static void UpdateGenericValidation(bool isInvalid, const Ref<SceneObject>& mark) { mark->SetActive(isInvalid); }
// Used as soon as the player edits the field again. The mark comes back at the next validation if
// the input is still wrong.
static void HideMark(const RegistrationField& field)
{
    UpdateGenericValidation(false, field.Validation);
    field.ErrorTextField->Owner().SetActive(false);
}
void EmailRegistrationMenu::OnEmailAddressChanged() { HideMark(m_emailAddressField); }
void EmailRegistrationMenu::OnDateOfBirthChanged() { HideMark(m_dateOfBirthField); }
void EmailRegistrationMenu::OnEmailAddressSubmitted()
{
    // The field may report its text after Hide, when there is no plug-in to write to.
    if (IsShown())
        m_emailRegistrationPlugin->Email = Trim(m_emailAddressField.InputField->GetText()); // keyboards add a blank
}
void EmailRegistrationMenu::OnDateOfBirthSubmitted()
{
    // Stored as typed; blanks do no harm, because the module reads the numbers and takes
    // everything else as a separator.
    if (IsShown()) m_emailRegistrationPlugin->DateOfBirth = m_dateOfBirthField.InputField->GetText();
}
void EmailRegistrationMenu::OnAgreementChanged() { UpdateGenericValidation(false, m_agreementValidation); }

// --- choosing --------------------------------------------------------------------------------------------------------

void EmailRegistrationMenu::MakeDialogParameters()
{
    // Wraps one of the Confirm methods for a dialog, with T taken from the method's parameter. The
    // Confirm methods use the plug-in without a test, so a choice that arrives after Hide is
    // dropped here.
    auto whileShown = [this]<class T>(void (EmailRegistrationMenu::*confirm)(const T&)) {
        return [self = Ref(this), confirm](const T& chosen) {
            if (self && self->IsShown()) ((*self).*confirm)(chosen);
        };
    };
    using Menu = EmailRegistrationMenu;
    auto& plugin = *m_emailRegistrationPlugin;
    m_languageFieldParameters = {plugin.LanguageProvider().GetLanguageNames(),
                                 whileShown(&Menu::ConfirmLanguageSelection)};
    // The dialog starts from the platforms chosen so far. ConfirmPlatformSelection has to keep
    // this copy up to date, since it is made once per Show.
    m_preferredPlatformFieldParameters = {plugin.PreferredPlatforms, whileShown(&Menu::ConfirmPlatformSelection)};
    m_countrySelectionFieldParameters = {plugin.CountryProvider().GetCountryNames(),
                                         whileShown(&Menu::ConfirmCountrySelection)};
}
void EmailRegistrationMenu::ClearDialogParameters()
{
    m_preferredPlatformFieldParameters = {};
    m_languageFieldParameters = {};
    m_countrySelectionFieldParameters = {};
}

void EmailRegistrationMenu::Action_OpenLanguagePrompt()
{
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::language_prompt, m_languageFieldParameters);
}
void EmailRegistrationMenu::ConfirmLanguageSelection(const std::string& name)
{
    auto& plugin = *m_emailRegistrationPlugin;
    auto* language = plugin.LanguageProvider().GetLanguage(name);
    // Choosing the same language again changes nothing, so a mark on the field stays too.
    if (plugin.Language == language) return;
    UpdateGenericValidation(false, m_languageField.Validation);
    plugin.Language = language;
    RefreshLanguage();
}

void EmailRegistrationMenu::Action_OpenCountrySelectionPrompt()
{
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::country_selection, m_countrySelectionFieldParameters);
}
void EmailRegistrationMenu::ConfirmCountrySelection(const std::string& name)
{
    auto& plugin = *m_emailRegistrationPlugin;
    // A name that the provider does not know gives an empty code, which replaces the one stored
    // before.
    auto code = plugin.CountryProvider().GetCountryCode(name).value_or("");
    if (plugin.CountryCode == code) return;
    UpdateGenericValidation(false, m_countryField.Validation);
    plugin.CountryCode = code;
    RefreshCountry();
}

void EmailRegistrationMenu::Action_OpenPreferredPlatformPrompt()
{
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::preferred_platform, m_preferredPlatformFieldParameters);
}
void EmailRegistrationMenu::ConfirmPlatformSelection(const PreferredPlatforms& platforms)
{
    UpdateGenericValidation(false, m_preferredPlatformField.Validation);
    // The next opening of the dialog gets these parameters, so without this line it would start
    // from the choice made before.
    m_preferredPlatformFieldParameters.PreferredPlatforms = platforms;
    m_emailRegistrationPlugin->PreferredPlatforms = platforms;
    RefreshPlatforms();
}

static void ShowError(LanguageStringIdentifier message, Error code)
{
    EmailRegistrationErrorDialog::EmailRegistrationErrorDialogParameters parameters{
        message, code != Error::InternetNotReachableErrorCode, code};
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::email_registration_error, parameters);
}
void EmailRegistrationMenu::Action_OpenPrivacyPolicy()
{
    // Keeps the player from tapping on until the document has opened or failed.
    SetBlockingBackgroundActive(true);
    LungeLegalPlugin::OpenLegalDocument(
        ComplianceManager::LegalDocumentType::PrivacyPolicy, [self = Ref(this)](bool isOpen) {
            // If the page went in the meantime, Hide has taken the background down already, and an
            // error would appear over some other page.
            if (!self || !self->IsShown()) return;
            self->SetBlockingBackgroundActive(false);
            if (!isOpen) ShowError(LABEL_EMAIL_REGISTARTION_ERROR_NETWORK, Error::InternetNotReachableErrorCode);
        });
}

// --- signing up ------------------------------------------------------------------------------------------------------

void EmailRegistrationMenu::Action_Subscribe()
{
    SetBlockingBackgroundActive(true);
    bool hasAgreed = m_agreementToggle->IsOn(); // without that the form is only looked at
    // A shared copy, because Hide clears the member while the answer may still be out.
    auto plugin = m_emailRegistrationPlugin;
    // The module calls back with no error code in two cases that are no success: when it only
    // validated and when the form has mistakes. HandOn would take either for a subscription, so
    // both hasAgreed and validation.Success() must hold before the result is passed on.
    plugin->Controller().Subscribe(!hasAgreed, [=, self = Ref(this)](auto& validation, auto& result) {
        if (self && self->IsShown()) self->ShowValidation(validation);
        if (hasAgreed && validation.Success()) HandOn(plugin, result);
    });
}

void EmailRegistrationMenu::CheckVerified()
{
    auto plugin = m_emailRegistrationPlugin;
    // The background serves as a lock: while it is up a request is under way, and a second one
    // from OnFocus or the button is left out. Nor is there anything to ask before subscribing or
    // after verification.
    if (m_blockingBackground->IsActive() || plugin->IsVerified() || !plugin->IsSubscribed()) return;
    SetBlockingBackgroundActive(true);
    plugin->CheckIfVerified([plugin](auto& result) { HandOn(plugin, result); });
}

// The player may leave while the service is asked, and come back to a new page. The answer counts in any case.
void EmailRegistrationMenu::HandOn(const Plugin& plugin, const Module::SubscribeResult& result)
{
    // Looks for the page that is current now, which need not be the one that asked.
    auto page = MenuSystem::Instance().CurrentPage().As<EmailRegistrationMenu>();
    // Without such a page an error is dropped, as there is nobody to show it to, while a success
    // still reaches the plug-in.
    if (page && page->IsShown())
        page->OnSubscribeResult(result);
    else if (result.SubscribeErrorCode == Error::None)
        plugin->SubscribePlayer(result);
}

void EmailRegistrationMenu::Action_ChangeEmail()
{
    m_emailRegistrationPlugin->ChangeEmail();
    // The plug-in's state decides the view, so it is read anew after the change.
    Refresh();
}

// The mark and the text are separate: an empty e-mail address is invalid but carries no error
// code, so the field is marked and no text appears.
static void ShowMark(const RegistrationField& field, bool isInvalid, EmailRegistrationErrorCode error,
                     std::initializer_list<std::pair<EmailRegistrationErrorCode, std::string>> texts,
                     const char* codeName)
{
    UpdateGenericValidation(isInvalid, field.Validation);
    field.ErrorTextField->Owner().SetActive(error != Error::None);
    if (error == Error::None) return;
    // A code without an entry in texts leaves the line empty and goes to the log under codeName.
    auto known = std::ranges::find(texts, error, [](auto& entry) { return entry.first; });
    field.ErrorTextField->text = known == texts.end() ? "" : known->second;
    if (known == texts.end())
        QXOutput::LogError(Format("Unknown {0} '{1}'.", codeName, MParticleAPI::EnumExtentions::GetString(error)));
}
void EmailRegistrationMenu::ShowValidation(const Module::ValidationResult& result)
{
    // Comes first, as this runs for valid and invalid forms alike. If a form is refused, nothing
    // else takes the background down.
    SetBlockingBackgroundActive(false);
    // The agreement is not part of the module's result, so the toggle is read here.
    UpdateGenericValidation(!m_agreementToggle->IsOn(), m_agreementValidation);
    UpdateGenericValidation(result.IsCountryCodeInvalid, m_countryField.Validation);
    UpdateGenericValidation(result.IsLanguageInvalid, m_languageField.Validation);
    UpdateGenericValidation(result.ArePreferredPlatformsInvalid, m_preferredPlatformField.Validation);
    ShowMark(m_emailAddressField, result.IsEmailInvalid, result.EmailErrorCode,
             {{Error::InvalidEmailErrorCode, TextOf(LABEL_EMAIL_REGISTRATION_INVALID_EMAIL)}}, "emailErrorCode");
    // Both texts belong to a date that was filled in; a blank one gets the mark alone. The hint
    // shows the player the expected order.
    ShowMark(m_dateOfBirthField, result.IsDateOfBirthInvalid, result.DateOfBirthErrorCode,
             {{Error::InvalidDateOfBirthErrorCode, TextOf(LABEL_EMAIL_REGISTRATION_INVALID_DATE_FORMAT, DateHint())},
              {Error::UnderageDatOfBirthErrorCode, TextOf(LABEL_EMAIL_REGISTRATION_DATE_YOUNG)}},
             "dateOfBirthErrorCode");
}

void EmailRegistrationMenu::OnSubscribeResult(const Module::SubscribeResult& result)
{
    SetBlockingBackgroundActive(false);
    auto code = result.SubscribeErrorCode;
    // SubscribePlayer comes before the Refresh at the end, so that the view is picked from the new
    // state.
    if (code == Error::None)
        m_emailRegistrationPlugin->SubscribePlayer(result);
    else {
        // Codes other than these two, such as an address already rewarded, share the default
        // message.
        auto message = code == Error::UserNotKnown                    ? LABEL_EMAIL_REGISTRATION_NOT_SUBSCRIBED
                       : code == Error::InternetNotReachableErrorCode ? LABEL_EMAIL_REGISTARTION_ERROR_NETWORK
                                                                      : LABEL_EMAIL_REGISTRATION_ERROR_DEFAULT;
        ShowError(message, code);
    }
    // After an error too: the form is filled from the plug-in again, where the module may have
    // rewritten the domain of the address.
    Refresh();
}

} // namespace Krell
