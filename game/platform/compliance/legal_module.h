// LegalModule: the library's older form of ComplianceManager, with a few operations more. This game uses none of it.
#pragma once
#include "game/platform/compliance/compliance_manager.h"

namespace Ostrel {

using ILegalPlugin = ICompliancePlugin;
using IAdLegalPlugin = IAdCompliancePlugin;

class LegalModule : public ComplianceManager {
    TYPE(LegalModule)
public:
    using LegalFlowState = ComplianceFlowState;
    using LegalModuleCacheAPI = ComplianceCacheAPI;

    static std::unique_ptr<LegalModule> CreateAndInitialise(InitialisationData data, OutputListener onOutput = nullptr);

    using ComplianceManager::RequestAccess;
    // For another country than the device's; empty: for that one.
    void RequestAccess(std::shared_ptr<RequestAccessData> data, const std::string& countryCode, bool rejectionAllowed,
                       bool sendAgeDataToServer, bool requireReconsent);
    bool CanShowOptOutButton() const;
    void OptOut(); // of everything; whoever calls it requests access again
    bool CanShowSetAgeButton() const { return IsAgeGateRequired(); }
    void ClearCache(); // the next module begins with the packaged texts
    void Log(const std::string& text) const;

private:
    using ComplianceManager::ComplianceManager;
};

} // namespace Ostrel
