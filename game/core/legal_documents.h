// What the service for legal consent sends, and the game brings along as a copy: JSON with these names as keys. Read it
// with FromJsonText.
#pragma once
#include "game/namespaces.h"

namespace Ostrel {

struct VersionAPI {
    int L = 0; // of the legal documents
    int C = 0; // of the list of countries below
};
RECORD(VersionAPI, L, C)

struct CountryRegulationIndexAPI {
    struct Country {
        std::string id;   // two letters, or the name of an entry for all others
        int age = 0;      // the rules below concern players under this age
        std::string type; // "consent", "ccpa", "coppa", or "none" where no such rules are
        int overAge = -1; // a second age; -1: none

        bool operator==(const Country&) const = default;
        int32_t GetHashCode() const // only within one run
        {
            auto hashOf = [](const std::string& text) {
                return text.empty() ? 0 : uint32_t(std::hash<std::string>()(text));
            };
            uint32_t hash = hashOf(id);
            hash = hash * 397 ^ uint32_t(age);
            hash = hash * 397 ^ hashOf(type);
            return int32_t(hash * 397 ^ uint32_t(overAge));
        }
    };
    std::vector<Country> countries;
};
RECORD(CountryRegulationIndexAPI::Country, id, age, type, overAge)
RECORD(CountryRegulationIndexAPI, countries)

struct LegalDocumentsAPI {
    std::string PP;  // the privacy policy
    std::string TOU; // the terms of use
};
RECORD(LegalDocumentsAPI, PP, TOU)

} // namespace Ostrel
