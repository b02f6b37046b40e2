// EmailRegistrationLanguageProvider: the languages in which the newsletter is written.
#pragma once
#include "engine/base/culture.h"
#include "game/namespaces.h"

namespace OstrelProject {

class EmailRegistrationLanguageProvider {
public:
    EmailRegistrationLanguageProvider();

    std::vector<std::string> GetLanguageNames() const;                       // as players read them
    const engine::Culture* GetLanguage(std::string_view languageName) const; // none for another name

private:
    std::vector<const engine::Culture*> m_languages;
};

} // namespace OstrelProject
