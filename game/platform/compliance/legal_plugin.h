// LungeLegalPlugin: asks for the player's legal access to the game, and tells what the law allows it to do.
//
// The kids' edition gets fixed answers at once, and never the event "LegalAccessGranted". In the store edition nothing
// may leave the device before AccessGranted is true: poll it in a routine, or listen to that event. The boot waits for
// nobody.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/platform/compliance/compliance_bridge.h"

namespace Krell {

class LungeLegalPlugin : public SceneSingleton<LungeLegalPlugin> {
    TYPE(LungeLegalPlugin)
public:
    static bool AccessGranted();
    static void RequestComplianceManagerAccess(); // the answer is the event "LegalAccessGranted"
    static void DeleteSaveData();                 // what the player has agreed to

    // --- the player; known from the first grant on, restricted until then
    static bool RestrictedAgeMode(); // he is under age
    static bool RestrictedAgeModeInitialised();
    static int UserAge(); // 0: he wasn't asked
    static ComplianceManager::AgeType AgeType();

    // --- adverts
    static bool RestrictedAdsMode(); // only those that use no data
    static bool RestrictedAdsModeInitialised();
    static bool ConsentedBehaviouralAds();
    static bool CanUserOptOutOfAds();
    static void OptOutAds(); // "LegalAccessRevoked", then he is asked anew

    // --- his country
    static bool IsCountryGDPR();
    static int GetCountryOverage();             // from this age on he is fully grown up
    static std::string GetCountryConsentType(); // "consent", "ccpa", "coppa" or "none"; empty in the kids' edition

    static bool HasLegalDocuments(); // false: nobody has told where they are. The kids' edition has pages of its own
    // Asks the legal host. The callback hears whether there is such a document, and its address.
    static void RetrieveLegalDocumentURL(ComplianceManager::LegalDocumentType type,
                                         ComplianceManager::DocumentCallback callback);
    static bool OpenWebView(const std::string& url); // false: there is no address
    // Both in one, for a link. The callback hears whether the player can read it.
    static void OpenLegalDocument(ComplianceManager::LegalDocumentType type, std::function<void(bool isOpen)> callback);

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    static IComplianceBridge& Module();
    std::unique_ptr<IComplianceBridge> m_complianceModule;
};

} // namespace Krell
