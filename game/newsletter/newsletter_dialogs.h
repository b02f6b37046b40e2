// The dialogs of the newsletter's form: languages, platforms, and what went wrong. Countries have a file of their own.
#pragma once
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/foundation/language.h"
#include "game/newsletter/email_registration_module.h"
#include "game/ui/gui_group.h"

namespace Krell {

class LanguagePromptDialog : public DialogPage {
    TYPE(LanguagePromptDialog)
public:
    struct LanguagePromptDialogParameters {
        std::vector<std::string> LanguageNames; // one for each label
        std::function<void(const std::string&)> OnLanguageSelection;
    };
    void Show(const Value& parameters = {}) override;
    void SelectLanguage(Ref<Text> label); // of the button that was pressed

private:
    std::vector<Ref<Text>> m_languageLabels;
    LanguagePromptDialogParameters m_languagePromptParameters;
};

class PreferredPlatformDialog : public DialogPage {
    TYPE(PreferredPlatformDialog)
public:
    struct PreferredPlatform {
        EmailRegistrationPreferredPlatform Platform{};
        Ref<engine::Toggle> Toggle;
        Ref<engine::Text> Text;
    };
    struct PreferredPlatformDialogParameters {
        Ostrel::PreferredPlatforms PreferredPlatforms; // chosen so far
        std::function<void(const Ostrel::PreferredPlatforms&)> OnPlatformConfirmation;
    };
    void Show(const Value& parameters = {}) override;
    void ConfirmSelection(); // those known before keep their place

private:
    std::vector<PreferredPlatform> m_platforms;
    Ref<Text> m_select;
    PreferredPlatformDialogParameters m_preferredPlatformParameters;
};
RECORD(PreferredPlatformDialog::PreferredPlatform, Platform, Toggle, Text)

class EmailRegistrationErrorDialog : public DialogPage {
    TYPE(EmailRegistrationErrorDialog)
public:
    struct EmailRegistrationErrorDialogParameters {
        LanguageStringIdentifier ErrorMessageIdentifier{};
        bool ShouldErrorCodeShow = false;
        EmailRegistrationErrorCode ErrorCode{};
    };
    void Show(const Value& parameters = {}) override;

private:
    Ref<Text> m_errorMessage, m_errorCode;
};

std::string NameForPlayers(EmailRegistrationPreferredPlatform platform); // "Google Play"

} // namespace Krell
