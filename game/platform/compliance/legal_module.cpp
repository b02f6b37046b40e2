/*
 * Puts a few operations on top of the shared compliance flow: a request for a chosen country, an
 * opt-out of everything and the removal of the cache. The questions themselves stay with the base
 * class. A plugin has to be registered first, as both the request and the opt-out start with
 * RequirePlugin.
 */
#include "game/platform/compliance/legal_module.h"
#include "engine/base/text.h"
#include "engine/files/files.h"
#include "game/util/url_utils.h"

namespace Ostrel {

DESCRIBE(LegalModule, ComplianceManager) {}

std::unique_ptr<LegalModule> LegalModule::CreateAndInitialise(InitialisationData data, OutputListener onOutput)
{
    // The base class keeps its wording by reference, so this must outlive the module; hence
    // static.
    static constexpr Wording wording = {"Legal flow errored.",
                                        "Legal Module - Unsupported tracking status: ", &Krell::UrlUtils::GetEscaped};
    std::unique_ptr<LegalModule> module(new LegalModule(std::move(data), wording));
    // Added before Initialise, so that the listener also hears what is put out during it.
    if (onOutput) module->OnOutput.push_back(std::move(onOutput));
    module->Initialise();
    return module;
}

void LegalModule::RequestAccess(std::shared_ptr<RequestAccessData> data, const std::string& countryCode,
                                bool rejectionAllowed, bool sendAgeDataToServer, bool requireReconsent)
{
    RequirePlugin();
    // A code given here replaces the stored one and so holds for later requests too; an empty one
    // changes nothing.
    if (!countryCode.empty()) {
        m_initialisationData.m_isoCountryCode = countryCode;
        m_currentCountry = FindCountry(countryCode, m_cacheData.m_countryIndex.countries);
    }
    RequestAccess(std::move(data), rejectionAllowed, sendAgeDataToServer, requireReconsent);
}

bool LegalModule::CanShowOptOutButton() const
{
    return m_requestAccessData && EqualIgnoringCase(m_currentCountry->type, CountryTypeConsent);
}
void LegalModule::OptOut()
{
    RequirePlugin("OptOut");
    if (!CanShowOptOutButton()) return;
    ResetConsent();
    ResetAdverts();
    TellDataChange();
    m_plugin->OnAccessRevoked(true);
}

void LegalModule::ClearCache()
{
    Files::Delete(Files::Persistent() / m_initialisationData.m_cacheFileName);
    m_cacheData = {};
}

void LegalModule::Log(const std::string& text) const
{
    for (auto& listener : OnOutput) listener("[Legal] " + text);
}

} // namespace Ostrel
