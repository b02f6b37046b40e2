// EmailRegistrationCountryProvider: countries and regions by code and by name, in the language that is current when the
// provider is made. Those from which most players come stand in front, the others by their names.
#pragma once
#include "game/namespaces.h"

namespace OstrelProject {

class EmailRegistrationCountryProvider {
public:
    static constexpr int NumFrequentOnes = 7;

    EmailRegistrationCountryProvider();

    std::vector<std::string> GetCountryNames() const;
    // None for what is not in the table. Of two countries with one name the first counts.
    std::optional<std::string> GetCountryCode(std::string_view countryName) const;
    std::optional<std::string> GetCountryName(std::string_view countryCode) const;

private:
    struct Country {
        std::string_view code;
        std::string name;
    };
    std::vector<Country> m_countries;
};

} // namespace OstrelProject
