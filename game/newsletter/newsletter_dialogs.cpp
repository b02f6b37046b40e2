#include "game/newsletter/newsletter_dialogs.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/util/collections.h"
#include "game/util/string_extensions.h"

namespace Krell {

using enum Ostrel::Localisation::LanguageStringIdentifier;

DESCRIBE(LanguagePromptDialog, DialogPage) { MEMBERS(m_languageLabels, SelectLanguage) }
DESCRIBE(PreferredPlatformDialog, DialogPage) { MEMBERS(m_platforms, m_select, ConfirmSelection) }
DESCRIBE(EmailRegistrationErrorDialog, DialogPage) { MEMBERS(m_errorMessage, m_errorCode) }

// --- languages -------------------------------------------------------------------------------------------------------

void LanguagePromptDialog::Show(const Value& parameters)
{
    DialogPage::Show(parameters);
    auto* given = parameters.As<LanguagePromptDialogParameters>();
    if (!given) return; // opened by itself: the authored names stay
    m_languagePromptParameters = *given;
    for (size_t i = 0; i < m_languageLabels.size(); ++i) {
        bool isNeeded = i < given->LanguageNames.size();
        m_languageLabels[i]->Owner().SetActive(isNeeded);
        if (isNeeded) m_languageLabels[i]->text = given->LanguageNames[i];
    }
}
void LanguagePromptDialog::SelectLanguage(Ref<Text> label)
{
    if (auto& select = m_languagePromptParameters.OnLanguageSelection; select && label)
        select(std::string(label->text));
}

// --- platforms -------------------------------------------------------------------------------------------------------

std::string NameForPlayers(EmailRegistrationPreferredPlatform platform)
{
    return StringExtensions::AddSpaces(Ostrel::OstrelEnumExtensions::GetString(platform));
}

void PreferredPlatformDialog::Show(const Value& parameters)
{
    DialogPage::Show(parameters);
    auto* given = parameters.As<PreferredPlatformDialogParameters>();
    m_preferredPlatformParameters = given ? *given : PreferredPlatformDialogParameters();
    if (m_select) m_select->text = TextOf(LABEL_SELECT);
    for (auto& [platform, toggle, label] : m_platforms) {
        toggle->SetOnSilently(std::ranges::count(m_preferredPlatformParameters.PreferredPlatforms, platform) > 0);
        toggle->Notify();
        label->text = NameForPlayers(platform);
    }
}

void PreferredPlatformDialog::ConfirmSelection()
{
    auto& [chosen, confirm] = m_preferredPlatformParameters;
    for (auto& entry : m_platforms) {
        if (entry.Toggle->IsOn())
            ListExtensions::AddUnique(chosen, entry.Platform);
        else
            std::erase(chosen, entry.Platform);
    }
    if (confirm) confirm(chosen);
}

// --- errors ----------------------------------------------------------------------------------------------------------

void EmailRegistrationErrorDialog::Show(const Value& parameters)
{
    DialogPage::Show(parameters);
    auto* given = parameters.As<EmailRegistrationErrorDialogParameters>();
    if (!given) return;
    m_errorMessage->text = TextOf(given->ErrorMessageIdentifier);
    m_errorCode->Owner().SetActive(given->ShouldErrorCodeShow);
    auto name = NameOf(given->ErrorCode);
    m_errorCode->text = TextOf(LABEL_ERROR_CODE, name.empty() ? ToText(int32_t(given->ErrorCode)) : std::string(name));
}

} // namespace Krell
