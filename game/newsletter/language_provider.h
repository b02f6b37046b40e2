// EmailRegistrationLanguageProvider: the languages in which the newsletter is written.
#pragma once
#include "engine/base/culture.h"
#include "game/namespaces.h"

namespace OstrelProject {

class EmailRegistrationLanguageProvider {
public:
    std::vector<std::string> GetLanguageNames() const;                       // as players read them
    const engine::Culture* GetLanguage(std::string_view languageName) const; // none for another name
};

} // namespace OstrelProject
