#include "game/platform/compliance/legal_plugin.h"
#include "engine/device/actions.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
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

void LungeLegalPlugin::RetrieveLegalDocumentURL(
    ComplianceManager::LegalDocumentType, const std::function<void(bool success, const std::string& url)>& callback)
{
    callback(false, "");
}

void LungeLegalPlugin::OpenWebView(const std::string& url)
{
    if (url.empty())
        QXOutput::LogError("Invalid URL, webview will not open");
    else
        OpenLink(url);
}

} // namespace Krell
