// ComplianceManager: decides which legal steps a player must pass before the game may speak to anybody: his age, his
// consent to the legal documents, the choice of adverts. What holds in his country comes from a server; without an
// answer the last one counts, or the copy that the game brings along.
//
//     m_manager = ComplianceManager::CreateAndInitialise(data);
//     m_manager->RegisterPlugin(this);               // shows the questions, stores the answers
//     m_manager->RequestAccess(m_record, false, true, false);
#pragma once
#include "engine/routines/routine.h"
#include "game/core/legal_documents.h"
#include <functional>
#include <memory>

namespace Ostrel {

class ICompliancePlugin;
using ComplianceVersionAPI = VersionAPI;
using ComplianceCountryRegulationIndexAPI = CountryRegulationIndexAPI;
using ComplianceLegalDocumentsAPI = LegalDocumentsAPI;

class ComplianceManager : public Object {
    TYPE(ComplianceManager)
public:
    using Country = CountryRegulationIndexAPI::Country;
    enum class ComplianceFlowState {
        None,
        AgeGate,
        Consent,
        AdImprovement,
        AdImprovementConfirmation,
        AdTypeSelection,
        TrackingAuthorisation,
        GrantAccess,
        Complete,
        Error
    };
    enum class AgeType { Under, Mid, Over };
    enum class AdType { None, Generic, Behavioural }; // Behavioural: chosen by what is known of the player
    enum class TrackingAuthorisationStatus { None = -1, NotDetermined, Restricted, Denied, Authorised };
    enum class UpdateState { CheckingForUpdates, UpToDate, UpdateFailed };
    enum class LegalDocumentType { TermsOfUse, PrivacyPolicy };

    // What a country asks for, as its entry says. None: there are no such rules.
    static constexpr const char *CountryTypeConsent = "consent", *CountryTypeCcpa = "ccpa", *CountryTypeCoppa = "coppa",
                                *CountryTypeNone = "none", *DefaultType = CountryTypeCoppa;
    static inline const Country DefaultCountry{"default", 13, DefaultType, -1}; // for all that the list lacks
    static constexpr int kRefused = -1; // an advert age: he wants none that suit him, until he is asked again
    static constexpr int LegalUrlsTimeout = 3, VersionTimeout = 4, CountryTimeout = 5; // seconds

    struct InitialisationData {
        bool m_appAimedAtChildren = true; // otherwise nobody is asked for his age
        std::string m_cacheFileName;      // in the persistent folder
        std::string m_versionFileURL, m_countryRegulationIndexFileURL;
        std::string m_packagedVersionJSON, m_packageCountryRegulationIndexJSON; // used until there is a cache
        bool m_appUsesBehaviouralAds = false;
        std::string m_appVersion;
        std::optional<std::string> m_isoCountryCode; // none: the strictest rules hold
    };
    // What the player has agreed to. It belongs to the caller, who stores it whenever it has changed. 0: not asked.
    struct RequestAccessData {
        int m_playerAge = 0;
        int m_lastConsentedAge = 0, m_lastConsentedTargetAge = 0;
        int m_lastConsentedLegalVersion = 0, m_lastConsentedCountryVersion = 0;
        int m_lastConsentedAdAge = 0, m_lastConsentedTargetAdAge = 0; // see also kRefused
        std::string m_lastConsentedCountryCode, m_lastConsentedAppVersion;
        AdType m_adType{};
        bool m_initialBoot = false; // the first request since the game was started
    };
    struct ComplianceCacheAPI {
        VersionAPI m_versionData;
        CountryRegulationIndexAPI m_countryIndex;
    };
    using OutputListener = std::function<void(const std::string&)>;
    using DocumentCallback = std::function<void(bool success, const std::string& url)>;

    // Throws std::invalid_argument when an address or a packaged text is missing or broken.
    static std::unique_ptr<ComplianceManager> CreateAndInitialise(InitialisationData data,
                                                                  OutputListener onOutput = nullptr);
    void RegisterPlugin(Ref<ICompliancePlugin> plugin) { m_plugin = plugin; } // before any request
    void Dispose();                                                           // stops whatever is under way

    // --- access. One request at a time: a new one ends the one before.
    void SetRequestAccessData(std::shared_ptr<RequestAccessData> data) { m_requestAccessData = std::move(data); }
    void RequestAccess(std::shared_ptr<RequestAccessData> data, bool rejectionAllowed, bool sendAgeDataToServer,
                       bool requireReconsent);
    bool CanShowOptOutAdsButton() const;
    void OptOutAds(); // whoever calls it requests access again
    void KeepAds();   // he would rather not answer: what he had chosen before he opted out holds
    void ChangeAge(int age);

    // --- what holds for him
    AgeType GetAgeType() const;
    std::string GetCountryConsentType() const;
    bool IsCountryGDPR() const { return GetCountryConsentType() == CountryTypeConsent; }
    bool IsCountryCCPA() const { return GetCountryConsentType() == CountryTypeCcpa; }
    bool IsCountryCOPPA() const { return GetCountryConsentType() == CountryTypeCoppa; }
    int GetCountryOverage() const;

    // --- what the server says
    UpdateState State() const { return m_state; }
    void RetrieveLegalDocumentURL(LegalDocumentType type, DocumentCallback callback);
    Country FindCountry(const std::optional<std::string>& code, const std::vector<Country>& countries) const;
    bool CurrentCountryHasReceivedUpdate(const CountryRegulationIndexAPI& index) const;

    std::vector<OutputListener> OnOutput;

protected:
    struct Wording { // in which the two forms of this library differ
        const char *flowFailed, *unsupportedStatus;
        std::string (*address)(std::string_view url);
    };
    ComplianceManager(InitialisationData data, const Wording& wording);
    void Initialise();
    bool IsAgeGateRequired() const { return m_initialisationData.m_appAimedAtChildren && IsConsentRequired(); }
    bool IsConsentRequired() const { return IsCountryGDPR() || IsCountryCCPA() || IsCountryCOPPA(); }
    void RequirePlugin(const char* caller = "RequestAccess") const;
    void ResetConsent();
    void ResetAdverts(bool isOptOut = false);
    void TellDataChange();

    InitialisationData m_initialisationData;
    ComplianceCacheAPI m_cacheData;
    std::optional<Country> m_currentCountry;
    Ref<ICompliancePlugin> m_plugin;
    std::shared_ptr<RequestAccessData> m_requestAccessData;

private:
    // A question to the player. His answer may come after the flow has been begun anew, so it knows nothing of the
    // flow.
    struct Question {
        bool waiting = false;
        ComplianceFlowState next{};
    };
    using QuestionPtr = std::shared_ptr<Question>;
    template<class F> auto Answer(QuestionPtr question, F change);

    void LoadCache();
    void SaveCache() const;
    Routine CheckForUpdate();
    Routine DownloadCountryIndex(int version);
    void TakeCountries(CountryRegulationIndexAPI index, int version);
    void TakePackagedCountries();
    Routine FindDocument(LegalDocumentType type, DocumentCallback callback);

    void StartFlow();
    Routine ComplianceFlow();
    Routine CheckForTrackingRequestConformation();
    void TrackingAuthorisationCallback(int status)
    {
        m_trackingAuthorisationStatus = TrackingAuthorisationStatus(status);
    }
    void SetupCountryData();
    QuestionPtr Ask(ComplianceFlowState state);
    void CheckForPlayerAge(QuestionPtr question);
    void CheckForConsent(QuestionPtr question);
    void CheckForAdImprovementConsent(QuestionPtr question);
    void CheckForAdImprovementConfirmation(QuestionPtr question);
    void CheckForAdType(QuestionPtr question);
    void ChooseAdverts(AdType type);

    bool IsAdvertConsentRequired() const;
    bool IsConsentValid() const;
    bool IsAdvertChoiceValid() const;
    bool IsAdImprovementWanted() const;
    bool IsConfirmationRequired() const;

    const Wording& m_wording;
    RoutineHandle m_update, m_document, m_flow;
    UpdateState m_state{};
    ComplianceFlowState m_complianceFlowState{};
    AdType m_previousAdType{}, m_adTypeToKeep = AdType::Generic;
    TrackingAuthorisationStatus m_trackingAuthorisationStatus = TrackingAuthorisationStatus::None;
    bool m_rejectionAllowed = false, m_sendAgeDataToServer = false;
    bool m_useRestrictedAds = false, m_requireReconsent = false;
    bool m_improveExperienceMidAge = false, m_improveExperienceOverAge = false;
    bool m_improveExperienceExcludedFromBootFlowOverage = false;
    bool m_isCacheOutdated = false; // its file
    bool m_hasOptedOut = false;     // of adverts, since the start
};
ENUM(ComplianceManager::AgeType, Under, Mid, Over)
ENUM(ComplianceManager::AdType, None, Generic, Behavioural)
RECORD(ComplianceManager::RequestAccessData, m_playerAge, m_lastConsentedAge, m_lastConsentedTargetAge,
       m_lastConsentedLegalVersion, m_lastConsentedCountryVersion, m_lastConsentedAdAge, m_lastConsentedTargetAdAge,
       m_lastConsentedCountryCode, m_lastConsentedAppVersion, m_adType, m_initialBoot)
RECORD(ComplianceManager::ComplianceCacheAPI, m_versionData, m_countryIndex)

// The game's side: it shows the questions and keeps the answers. Each callback is called once, at once or later.
class ICompliancePlugin {
public:
    using Callback = std::function<void()>;
    virtual void RequestPlayerAge(std::function<void(int age)> answer) = 0;
    virtual void RequestConsent(bool underAge, Callback accept) = 0;
    virtual void RequestConsent(bool underAge, Callback accept, Callback reject) = 0;
    virtual void OnDataChange(const ComplianceManager::RequestAccessData& data) = 0;
    virtual void OnAccessGranted(bool restrictedMode) = 0; // restricted: only adverts that use no data
    virtual void OnAccessRevoked(bool dueToOptOut) = 0;    // false: his age has changed
    virtual std::string GetLegalDocumentsFileURL() = 0;

protected:
    ~ICompliancePlugin() = default;
};

// Implemented by the same object where there are adverts.
class IAdCompliancePlugin {
public:
    using Callback = std::function<void()>;
    virtual void RequestAdImprovementConsent(Callback accept, Callback reject) = 0;
    virtual void RequestAdImprovementConfirmation(Callback accept, Callback cancel) = 0;
    virtual void RequestAdType(std::function<void(ComplianceManager::AdType type)> accept, Callback cancel) = 0;
    virtual void OnAdTypeSelectionChanged(ComplianceManager::AdType type) = 0; // he had made another choice before

protected:
    ~IAdCompliancePlugin() = default;
};

} // namespace Ostrel
