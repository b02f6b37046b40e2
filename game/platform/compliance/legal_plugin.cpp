#include "game/platform/compliance/legal_plugin.h"
#include "engine/device/actions.h"
#include "engine/json/json.h"
#include "engine/web/web.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language.h"
#include "game/foundation/platform.h"

namespace Krell {

DESCRIBE(LungeLegalPlugin, SingletonComponent) {}

void LungeLegalPlugin::RequestComplianceManagerAccess() { StartRoutine(Grant()); }
Routine LungeLegalPlugin::Grant()
{
    co_await NextFrame();
    QXEventDispatch::GenerateEvent("LegalAccessGranted");
}

static constexpr int kAgeOfConsent = 13; // where nothing else is known of the country

ComplianceManager::AgeType LungeLegalPlugin::AgeType()
{
    using enum ComplianceManager::AgeType;
    return !Platform::IsVuzuzeVadirivi() && *UserAge >= kAgeOfConsent ? Over : Under;
}
bool LungeLegalPlugin::RestrictedAgeMode()
{
    return Platform::IsVuzuzeVadirivi() || (*UserAge >= 1 && *UserAge < kAgeOfConsent);
}

void LungeLegalPlugin::RetrieveLegalDocumentURL(ComplianceManager::LegalDocumentType type, DocumentCallback callback)
{
    auto plugin = Instance();
    if (!plugin || Platform::IsVuzuzeVadirivi()) return callback(false, ""); // the kids' edition talks to nobody
    plugin->StartRoutine(plugin->FindDocument(type, std::move(callback)));
}

Routine LungeLegalPlugin::FindDocument(ComplianceManager::LegalDocumentType type, DocumentCallback callback)
{
    auto strings = QXLanguage::Strings();
    auto request = Web::Get(strings ? strings->GetString("LEGAL_DOCUMENTS_FILE_URL").value_or("") : "", {.timeout = 3});
    co_await request;
    auto documents = request.HasFailed() ? std::nullopt : ParseJson(request.Text());
    auto* key = type == ComplianceManager::LegalDocumentType::TermsOfUse ? "TOU" : "PP";
    std::string address;
    if (documents && documents->is_object() && documents->contains(key) && documents->at(key).is_string())
        address = documents->at(key).get<std::string>();
    callback(!address.empty(), address);
}

void LungeLegalPlugin::OpenWebView(const std::string& url)
{
    if (url.empty())
        QXOutput::LogError("Invalid URL, webview will not open");
    else
        OpenLink(url);
}

} // namespace Krell
