// What stands behind LungeLegalPlugin: one module for each edition.
#pragma once
#include "game/platform/compliance/compliance_manager.h"
#include <memory>

namespace Krell {

class IComplianceBridge {
public:
    virtual ~IComplianceBridge() = default;
    virtual void Initialise() = 0;
    virtual void Destroy() = 0;
    virtual void OptOutAds() = 0;
    virtual void RequestComplianceManagerAccess() = 0;
    virtual void RetrieveLegalDocumentURL(ComplianceManager::LegalDocumentType type,
                                          ComplianceManager::DocumentCallback callback) = 0;
    virtual bool HasLegalDocuments() const = 0;
    virtual void DeleteSaveData() = 0;
    virtual bool ConsentedBehaviouralAds() const = 0;
    virtual bool AccessGranted() const = 0;
    virtual bool RestrictedAdsMode() const = 0;
    virtual bool RestrictedAgeModeInitialised() const = 0;
    virtual bool RestrictedAdsModeInitialised() const = 0;
    virtual bool RestrictedAgeMode() const = 0;
    virtual int UserAge() const = 0;
    virtual ComplianceManager::AgeType AgeType() const = 0;
    virtual bool IsCountryGDPR() const = 0;
    virtual int GetCountryOverage() const = 0;
    virtual std::string GetCountryConsentType() const = 0;
    virtual bool CanUserOptOutOfAds() const = 0;
};

// The store edition's. It opens dialogs, so it stands on a higher floor: game/services/compliance_module.cpp.
std::unique_ptr<IComplianceBridge> MakeComplianceModule();

} // namespace Krell
