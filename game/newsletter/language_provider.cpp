#include "game/newsletter/language_provider.h"
#include "game/util/collections.h"

namespace OstrelProject {

using engine::Culture;

EmailRegistrationLanguageProvider::EmailRegistrationLanguageProvider()
{
    for (auto* name : {"en", "fr", "it", "de", "es", "tr", "cs", "ko", "pl", "pt-BR", "pt", "ru", "zh-Hans", "zh-Hant"})
        m_languages.push_back(Culture::Find(name));
}

std::vector<std::string> EmailRegistrationLanguageProvider::GetLanguageNames() const
{
    return Krell::ReadOnlyListExtensions::ConvertAll(m_languages,
                                                     [](auto* language) { return std::string(language->displayName); });
}
const Culture* EmailRegistrationLanguageProvider::GetLanguage(std::string_view languageName) const
{
    return Krell::ReadOnlyListExtensions::Find(m_languages,
                                               [=](auto* language) { return language->displayName == languageName; });
}

} // namespace OstrelProject
