#include "game/newsletter/language_provider.h"

namespace OstrelProject {

using engine::Culture;

static constexpr const char* kLanguages[] = {"en", "fr", "it",    "de", "es", "tr",      "cs",
                                             "ko", "pl", "pt-BR", "pt", "ru", "zh-Hans", "zh-Hant"};

std::vector<std::string> EmailRegistrationLanguageProvider::GetLanguageNames() const
{
    std::vector<std::string> names;
    for (auto* language : kLanguages) names.emplace_back(Culture::Find(language)->displayName);
    return names;
}

const Culture* EmailRegistrationLanguageProvider::GetLanguage(std::string_view languageName) const
{
    for (auto* language : kLanguages)
        if (auto* culture = Culture::Find(language); culture->displayName == languageName) return culture;
    return nullptr;
}

} // namespace OstrelProject
