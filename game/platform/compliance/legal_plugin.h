// LungeLegalPlugin: asks for the player's legal access to the game, and tells what the law allows it to do.
//
// Access is granted at once, and nobody's data is used: there is no service to ask. What the player has said of his age
// counts from the next start on.
#pragma once
#include "game/core/scene_singleton.h"

namespace Krell {

struct ComplianceManager {
    enum class LegalDocumentType { TermsOfUse, PrivacyPolicy };
    enum class AgeType { Under, Mid, Over };
    enum class AdType { Generic = 1, Behavioural = 2 };
};
ENUM(ComplianceManager::AdType, Generic, Behavioural)

class LungeLegalPlugin : public SceneSingleton<LungeLegalPlugin> {
    TYPE(LungeLegalPlugin)
public:
    static bool AccessGranted() { return true; }
    static inline Session<int> UserAge;    // as in the profile that was loaded; below 1: he wasn't asked
    static bool RestrictedAgeMode();       // a child plays
    void RequestComplianceManagerAccess(); // the answer is the event "LegalAccessGranted"
    void DeleteConsentData() {}            // none is kept

    static bool RestrictedAdsMode() { return true; } // only adverts that use no data
    static bool RestrictedAdsModeInitialised() { return true; }
    static bool CanUserOptOutOfAds() { return false; }
    static void OptOutAds() {}
    static ComplianceManager::AgeType AgeType();                  // of somebody unknown: Under
    static std::string GetCountryConsentType() { return "none"; } // "consent", "ccpa", "coppa"
    // Asks the server that the texts name. The callback hears whether there is such a document, and its address.
    using DocumentCallback = std::function<void(bool success, const std::string& url)>;
    static void RetrieveLegalDocumentURL(ComplianceManager::LegalDocumentType type, DocumentCallback callback);
    static void OpenWebView(const std::string& url);

private:
    Routine Grant();
    Routine FindDocument(ComplianceManager::LegalDocumentType type, DocumentCallback callback);
};

} // namespace Krell
