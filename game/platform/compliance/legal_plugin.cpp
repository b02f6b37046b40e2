/*
 * Answers the game's legal questions through static methods that hand the call to a compliance
 * bridge. While a plugin exists, this is the bridge made in its OnCreate: fixed answers in the
 * kids' edition, the real module otherwise. Without a plugin a static bridge with restricted
 * answers takes its place, so callers need not check for one. A legal page is opened in two steps:
 * the bridge finds the address, then the web view shows it.
 */
#include "game/platform/compliance/legal_plugin.h"
#include "engine/device/device.h"
#include "game/core/output.h"
#include "game/foundation/language_state.h"
#include "game/foundation/platform.h"
#include "game/platform/web_view.h"
#include <climits>

namespace Krell {

DESCRIBE(LungeLegalPlugin, SingletonComponent) {}

namespace {
// The kids' edition: everybody is a child, nothing is asked, nothing is sent.
class VadiriviCompliance : public IComplianceBridge {
public:
    void Initialise() override {}
    void Destroy() override {}
    void OptOutAds() override {}
    void RequestComplianceManagerAccess() override {}
    // The callback is dropped without a call, so in this edition nothing may wait for it.
    void RetrieveLegalDocumentURL(ComplianceManager::LegalDocumentType, ComplianceManager::DocumentCallback) override {}
    bool HasLegalDocuments() const override { return true; }
    void DeleteSaveData() override {}
    bool ConsentedBehaviouralAds() const override { return false; }
    bool AccessGranted() const override { return true; }
    bool RestrictedAdsMode() const override { return true; }
    bool RestrictedAgeModeInitialised() const override { return true; }
    bool RestrictedAdsModeInitialised() const override { return true; }
    bool RestrictedAgeMode() const override { return true; }
    // Not 0, which would mean that the player wasn't asked.
    int UserAge() const override { return 1; }
    ComplianceManager::AgeType AgeType() const override { return ComplianceManager::AgeType::Under; }
    bool IsCountryGDPR() const override { return true; }
    // No real age reaches this, so a comparison with the player's age agrees with AgeType: he is
    // never fully grown up.
    int GetCountryOverage() const override { return INT_MAX; }
    std::string GetCountryConsentType() const override { return ""; }
    bool CanUserOptOutOfAds() const override { return false; }
};

// The store edition before its first scene: nobody could be asked yet.
class NotYet final : public VadiriviCompliance {
    // Only these four answers differ from the kids' edition. The modes themselves stay restricted,
    // so whoever reads them without asking whether they are initialised gets the strict answer.
    bool AccessGranted() const override { return false; }
    bool RestrictedAgeModeInitialised() const override { return false; }
    bool RestrictedAdsModeInitialised() const override { return false; }
    int UserAge() const override { return 0; }
};
} // namespace

// Made before anybody's OnStart, which may ask already.
void LungeLegalPlugin::OnCreate()
{
    // The bridge is set before the base class's OnCreate, because Module() relies on it for
    // whatever instance it finds.
    if (Platform::IsVuzuzeVadirivi())
        m_complianceModule = std::make_unique<VadiriviCompliance>();
    else
        m_complianceModule = MakeComplianceModule();
    SceneSingleton::OnCreate();
}
void LungeLegalPlugin::OnStart() { m_complianceModule->Initialise(); }
void LungeLegalPlugin::OnDestroy()
{
    // The bridge ends its work while the plugin is still whole; the object itself is freed with
    // the plugin, which owns it.
    m_complianceModule->Destroy();
    SceneSingleton::OnDestroy();
}

// The two static bridges live until the process ends, but the one of an instance goes with its
// plugin: use the reference at once and don't keep it. Calls that reach a static bridge do nothing
// and aren't remembered, so a request for access made before the plugin exists has to be made
// again.
IComplianceBridge& LungeLegalPlugin::Module()
{
    static VadiriviCompliance s_kids;
    static NotYet s_notYet;
    if (auto plugin = Instance()) return *plugin->m_complianceModule;
    return Platform::IsVuzuzeVadirivi() ? s_kids : s_notYet;
}

bool LungeLegalPlugin::AccessGranted() { return Module().AccessGranted(); }
void LungeLegalPlugin::RequestComplianceManagerAccess() { Module().RequestComplianceManagerAccess(); }
void LungeLegalPlugin::DeleteSaveData() { Module().DeleteSaveData(); }
bool LungeLegalPlugin::RestrictedAgeMode() { return Module().RestrictedAgeMode(); }
bool LungeLegalPlugin::RestrictedAgeModeInitialised() { return Module().RestrictedAgeModeInitialised(); }
int LungeLegalPlugin::UserAge() { return Module().UserAge(); }
ComplianceManager::AgeType LungeLegalPlugin::AgeType() { return Module().AgeType(); }
bool LungeLegalPlugin::RestrictedAdsMode() { return Module().RestrictedAdsMode(); }
bool LungeLegalPlugin::RestrictedAdsModeInitialised() { return Module().RestrictedAdsModeInitialised(); }
bool LungeLegalPlugin::ConsentedBehaviouralAds() { return Module().ConsentedBehaviouralAds(); }
bool LungeLegalPlugin::CanUserOptOutOfAds() { return Module().CanUserOptOutOfAds(); }
void LungeLegalPlugin::OptOutAds() { Module().OptOutAds(); }
bool LungeLegalPlugin::IsCountryGDPR() { return Module().IsCountryGDPR(); }
int LungeLegalPlugin::GetCountryOverage() { return Module().GetCountryOverage(); }
std::string LungeLegalPlugin::GetCountryConsentType() { return Module().GetCountryConsentType(); }
bool LungeLegalPlugin::HasLegalDocuments() { return Module().HasLegalDocuments(); }
void LungeLegalPlugin::RetrieveLegalDocumentURL(ComplianceManager::LegalDocumentType type,
                                                ComplianceManager::DocumentCallback callback)
{
    Module().RetrieveLegalDocumentURL(type, std::move(callback));
}

// True means that the view was told to open, not that the page has loaded.
bool LungeLegalPlugin::OpenWebView(const std::string& url)
{
    if (url.empty()) {
        QXOutput::LogError("Invalid URL, webview will not open");
        return false;
    }
    auto view = QXWebView::Instance();
    view->PrepareWebViewHeaderField("device-type", Device().model);
    // Without a known country the field is given an empty text.
    view->PrepareWebViewHeaderField("content-language",
                                    Localisation::QXLanguageState::GetCurrentCountry().value_or(""));
    view->PrepareWebViewHeaderField("http-referer", "wyvo://client");
    view->ConfigureTitleBar({0.9f, 0.9f, 0.9f}, {0, 0, 0}, "", true, false);
    view->ConfigureWebView({1, 1, 1}, true);
    view->OpenWebView(url, true, "wyvo://exit", false);
    return true;
}

void LungeLegalPlugin::OpenLegalDocument(ComplianceManager::LegalDocumentType type,
                                         std::function<void(bool isOpen)> callback)
{
    // The answer may come later, so the callback is moved into the lambda, which uses nothing of
    // the plugin instance. When the search fails, OpenWebView isn't even tried and the callback
    // hears false; a success with an empty address ends in false as well.
    RetrieveLegalDocumentURL(type, [callback = std::move(callback)](bool success, const std::string& url) {
        callback(success && OpenWebView(url));
    });
}

} // namespace Krell
