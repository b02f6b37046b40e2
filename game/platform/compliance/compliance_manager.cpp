#include "game/platform/compliance/compliance_manager.h"
#include "engine/base/text.h"
#include "engine/files/files.h"
#include "engine/json/json.h"
#include "engine/web/web.h"
#include "game/core/output.h"
#include "game/core/qx_core.h"
#include "game/util/coroutine_utils.h"
#include "game/util/file_utilities.h"
#include <nlohmann/json.hpp>

namespace Ostrel {

DESCRIBE(ComplianceManager, Object) {}

using FlowState = ComplianceManager::ComplianceFlowState;
using Country = ComplianceManager::Country;

std::unique_ptr<ComplianceManager> ComplianceManager::CreateAndInitialise(InitialisationData data,
                                                                          OutputListener onOutput)
{
    static constexpr Wording wording = {
        "Compliance flow errored.",
        "Compliance Manager - Unsupported tracking status: ", [](std::string_view url) { return std::string(url); }};
    std::unique_ptr<ComplianceManager> manager(new ComplianceManager(std::move(data), wording));
    if (onOutput) manager->OnOutput.push_back(std::move(onOutput));
    manager->Initialise();
    return manager;
}

ComplianceManager::ComplianceManager(InitialisationData data, const Wording& wording)
    : m_initialisationData(std::move(data)), m_wording(wording)
{
    auto& own = m_initialisationData;
    const std::pair<const std::string&, const char*> required[] = {
        {own.m_countryRegulationIndexFileURL, "m_countryRegulationIndexFileURL"},
        {own.m_packageCountryRegulationIndexJSON, "m_packageCountryRegulationIndexJSON"},
        {own.m_packagedVersionJSON, "m_packagedVersionJSON"},
        {own.m_versionFileURL, "m_versionFileURL"},
        {own.m_cacheFileName, "m_cacheFilePath"}};
    for (auto& [text, name] : required)
        if (text.empty()) throw std::invalid_argument(std::string(name) + " is null or empty.");
}

void ComplianceManager::Dispose()
{
    OnOutput.clear();
    m_complianceFlowState = FlowState::None;
    for (auto* routine : {&m_update, &m_document, &m_flow}) Routines::Stop(std::exchange(*routine, {}));
}

void ComplianceManager::RequirePlugin(const char* caller) const
{
    if (!m_plugin)
        throw std::logic_error(std::string("No plugin as been registered, call RegisterPlugin before ") + caller);
}

// --- what the server says --------------------------------------------------------------------------------------------

// A key that the service left out must not read as 0: that would wipe the player's consent.
template<class T> static bool Read(const Json& json, std::initializer_list<const char*> keys, T& record)
{
    auto has = [&](const char* key) { return json.contains(key); };
    return json.is_object() && std::ranges::all_of(keys, has) && FromJsonText(json.dump(), record);
}
static bool Read(const Json& json, VersionAPI& version) { return Read(json, {"L", "C"}, version); }
static bool Read(const Json& json, CountryRegulationIndexAPI& index) { return Read(json, {"countries"}, index); }
template<class T> static bool ReadText(std::string_view text, T& record)
{
    auto json = ParseJson(text);
    return json && Read(*json, record);
}

void ComplianceManager::Initialise()
{
    LoadCache();
    m_currentCountry = FindCountry(m_initialisationData.m_isoCountryCode, m_cacheData.m_countryIndex.countries);
    TakePackagedCountries();
    m_update = CoroutineUtils::RunCoroutine(CheckForUpdate());
}

void ComplianceManager::LoadCache()
{
    auto text = Files::ReadText(Files::Persistent() / m_initialisationData.m_cacheFileName);
    auto json = text ? ParseJson(*text) : std::nullopt;
    if (json && json->is_object() && Read(json->value("m_versionData", Json()), m_cacheData.m_versionData) &&
        Read(json->value("m_countryIndex", Json()), m_cacheData.m_countryIndex))
        return;
    auto take = [](const std::string& packaged, auto& record, const char* name) {
        if (!ReadText(packaged, record))
            throw std::invalid_argument(std::string("String passed into ") + name + " must be valid JSON");
    };
    take(m_initialisationData.m_packagedVersionJSON, m_cacheData.m_versionData, "m_packagedVersionJSON");
    take(m_initialisationData.m_packageCountryRegulationIndexJSON, m_cacheData.m_countryIndex,
         "m_packageCountryRegulationIndexJSON");
    SaveCache();
}

void ComplianceManager::SaveCache() const
{
    FileUtilities::WriteMarkedText(Files::Persistent() / m_initialisationData.m_cacheFileName, ToJsonText(m_cacheData));
}

Country ComplianceManager::FindCountry(const std::optional<std::string>& code,
                                       const std::vector<Country>& countries) const
{
    for (auto& country : countries)
        if (code && EqualIgnoringCase(country.id, *code)) return country;
    return DefaultCountry;
}
bool ComplianceManager::CurrentCountryHasReceivedUpdate(const CountryRegulationIndexAPI& index) const
{
    return FindCountry(m_initialisationData.m_isoCountryCode, index.countries) != m_currentCountry;
}

Routine ComplianceManager::CheckForUpdate()
{
    auto request = Web::Get(m_wording.address(m_initialisationData.m_versionFileURL), {.timeout = VersionTimeout});
    co_await request;
    VersionAPI received;
    if (request.HasFailed() || !ReadText(request.Text(), received)) {
        m_state = UpdateState::UpdateFailed;
        co_return;
    }
    auto& known = m_cacheData.m_versionData;
    if (received.L != known.L) {
        known.L = received.L;
        m_requireReconsent = m_isCacheOutdated = true;
    }
    if (received.C != known.C)
        co_await DownloadCountryIndex(received.C);
    else
        m_state = UpdateState::UpToDate;
}

Routine ComplianceManager::DownloadCountryIndex(int version)
{
    auto request =
        Web::Get(m_wording.address(m_initialisationData.m_countryRegulationIndexFileURL), {.timeout = CountryTimeout});
    co_await request;
    CountryRegulationIndexAPI received;
    if (request.HasFailed() || !ReadText(request.Text(), received)) {
        m_state = UpdateState::UpdateFailed; // the old version stays, so the next start tries again
        co_return;
    }
    TakeCountries(std::move(received), version);
    m_state = UpdateState::UpToDate;
}

void ComplianceManager::TakeCountries(CountryRegulationIndexAPI index, int version)
{
    if (CurrentCountryHasReceivedUpdate(index)) {
        m_requireReconsent = true;
        m_currentCountry = FindCountry(m_initialisationData.m_isoCountryCode, index.countries);
    }
    m_cacheData.m_versionData.C = version;
    m_cacheData.m_countryIndex = std::move(index);
    m_isCacheOutdated = true;
}
// An update of the game may bring newer rules than those that were stored.
void ComplianceManager::TakePackagedCountries()
{
    VersionAPI version;
    CountryRegulationIndexAPI index;
    if (ReadText(m_initialisationData.m_packagedVersionJSON, version) && version.C > m_cacheData.m_versionData.C &&
        ReadText(m_initialisationData.m_packageCountryRegulationIndexJSON, index))
        TakeCountries(std::move(index), version.C);
}

void ComplianceManager::RetrieveLegalDocumentURL(LegalDocumentType type, DocumentCallback callback)
{
    RequirePlugin();
    m_document = CoroutineUtils::RunCoroutine(FindDocument(type, std::move(callback)));
}

Routine ComplianceManager::FindDocument(LegalDocumentType type, DocumentCallback callback)
{
    auto request = Web::Get(m_wording.address(m_plugin->GetLegalDocumentsFileURL()), {.timeout = LegalUrlsTimeout});
    co_await request;
    auto documents = request.HasFailed() ? std::nullopt : ParseJson(request.Text());
    auto* key = type == LegalDocumentType::TermsOfUse ? "TOU" : "PP";
    Json address; // one that is broken doesn't spoil the other; one that is missing is empty
    if (documents && documents->is_object()) address = documents->value(key, Json(""));
    callback(address.is_string(), address.is_string() ? address.get<std::string>() : "");
}

// --- what holds for the player ---------------------------------------------------------------------------------------

std::string ComplianceManager::GetCountryConsentType() const
{
    RequirePlugin();
    if (!m_currentCountry)
        throw std::logic_error("Country has no been set, call CreateAndInitialise with a valid country.");
    return m_currentCountry->type;
}

int ComplianceManager::GetCountryOverage() const
{
    if (!m_currentCountry)
        throw std::logic_error("Country has not been set, call CreateAndInitialise with a valid country.");
    return m_currentCountry->overAge == -1 ? m_currentCountry->age : m_currentCountry->overAge;
}

ComplianceManager::AgeType ComplianceManager::GetAgeType() const
{
    int age = m_requestAccessData->m_playerAge;
    if (m_currentCountry->overAge == -1)
        return age == -1 || age >= m_currentCountry->age ? AgeType::Over : AgeType::Under;
    if (age >= m_currentCountry->overAge) return AgeType::Over;
    return age < m_currentCountry->age ? AgeType::Under : AgeType::Mid;
}

bool ComplianceManager::IsAdvertConsentRequired() const
{
    return !EqualIgnoringCase(m_currentCountry->type, CountryTypeCoppa);
}

bool ComplianceManager::IsConsentValid() const
{
    auto& data = *m_requestAccessData;
    return data.m_lastConsentedAge != 0 && data.m_lastConsentedLegalVersion >= m_cacheData.m_versionData.L &&
           data.m_lastConsentedAge == data.m_playerAge;
}
bool ComplianceManager::IsAdvertChoiceValid() const
{
    auto& data = *m_requestAccessData;
    return data.m_lastConsentedAdAge != 0 && data.m_lastConsentedAdAge == data.m_playerAge &&
           data.m_adType != AdType::None;
}

void ComplianceManager::SetupCountryData()
{
    bool consent = EqualIgnoringCase(m_currentCountry->type, CountryTypeConsent);
    bool ccpa = EqualIgnoringCase(m_currentCountry->type, CountryTypeCcpa);
    m_improveExperienceMidAge = m_improveExperienceExcludedFromBootFlowOverage = ccpa;
    m_improveExperienceOverAge = consent || ccpa || m_hasOptedOut; // whoever withdraws is asked everywhere
}

// Whether he is asked for adverts that suit him. Never a child; in some countries grown-ups only later than at the
// start.
bool ComplianceManager::IsAdImprovementWanted() const
{
    switch (GetAgeType()) {
    case AgeType::Under: return false;
    case AgeType::Mid: return m_improveExperienceMidAge;
    case AgeType::Over: break;
    }
    bool waits = m_requestAccessData->m_initialBoot && m_improveExperienceExcludedFromBootFlowOverage;
    return m_improveExperienceOverAge && !waits;
}
bool ComplianceManager::IsConfirmationRequired() const
{
    return GetAgeType() == AgeType::Mid &&
           (!QXCore::CanDeviceRequestTrackingAuthorisation() ||
            QXCore::RequestTrackingAuthorisationStatus() != int(TrackingAuthorisationStatus::NotDetermined));
}

// --- access ----------------------------------------------------------------------------------------------------------

void ComplianceManager::ResetConsent()
{
    auto& data = *m_requestAccessData;
    data.m_lastConsentedLegalVersion = data.m_lastConsentedCountryVersion = 0;
    data.m_lastConsentedAge = data.m_lastConsentedTargetAge = 0;
    data.m_lastConsentedCountryCode = data.m_lastConsentedAppVersion = "";
}
// A refusal stays in force: not in every country would he be asked again. A child's Generic is none, it has no age.
void ComplianceManager::ResetAdverts(bool isOptOut)
{
    auto& data = *m_requestAccessData;
    bool isRefused = isOptOut || (data.m_adType == AdType::Generic && data.m_lastConsentedAdAge != 0);
    m_previousAdType = std::exchange(data.m_adType, isRefused ? AdType::Generic : AdType::None);
    data.m_lastConsentedAdAge = isRefused ? kRefused : 0;
    data.m_lastConsentedTargetAdAge = 0;
}
void ComplianceManager::TellDataChange() { m_plugin->OnDataChange(*m_requestAccessData); }

void ComplianceManager::RequestAccess(std::shared_ptr<RequestAccessData> data, bool rejectionAllowed,
                                      bool sendAgeDataToServer, bool requireReconsent)
{
    RequirePlugin();
    auto& own = m_initialisationData;
    auto& country = data->m_lastConsentedCountryCode;
    // Stored by a version that didn't know them: he counts as having stayed.
    bool isOld = data->m_lastConsentedLegalVersion != 0 && (country.empty() || data->m_lastConsentedAppVersion.empty());
    if (isOld) {
        country = m_currentCountry->id;
        data->m_lastConsentedAppVersion = own.m_appVersion;
    }
    bool moved = !EqualIgnoringCase(m_currentCountry->id, country); // all that the list lacks are one
    m_requireReconsent |= requireReconsent || (own.m_appUsesBehaviouralAds && moved);
    m_requestAccessData = std::move(data);
    m_rejectionAllowed = rejectionAllowed;
    m_sendAgeDataToServer = sendAgeDataToServer;
    m_trackingAuthorisationStatus = TrackingAuthorisationStatus(QXCore::RequestTrackingAuthorisationStatus());
    StartFlow();
}
void ComplianceManager::StartFlow()
{
    Routines::Stop(m_flow);
    m_complianceFlowState = FlowState::None;
    m_flow = CoroutineUtils::RunCoroutine(ComplianceFlow());
}

bool ComplianceManager::CanShowOptOutAdsButton() const
{
    auto* data = m_requestAccessData.get();
    return data && IsAdvertConsentRequired() && data->m_playerAge >= m_currentCountry->age &&
           data->m_playerAge == data->m_lastConsentedAdAge;
}

void ComplianceManager::OptOutAds()
{
    RequirePlugin("OptOutAds");
    if (!CanShowOptOutAdsButton()) return;
    m_hasOptedOut = true;
    m_adTypeToKeep = m_requestAccessData->m_adType;
    ResetAdverts(true);
    TellDataChange();
    m_plugin->OnAccessRevoked(true);
}
void ComplianceManager::KeepAds()
{
    bool hasRefused = m_complianceFlowState == FlowState::AdTypeSelection; // and hasn't gone back since
    ChooseAdverts(hasRefused ? AdType::Generic : m_adTypeToKeep);
    TellDataChange();
    StartFlow();
}

void ComplianceManager::ChangeAge(int age)
{
    RequirePlugin();
    if (std::exchange(m_requestAccessData->m_playerAge, age) == age) return;
    m_adTypeToKeep = AdType::Generic; // at this age he has chosen none
    bool counts = IsConsentRequired();
    if (counts) {
        ResetConsent();
        ResetAdverts();
    }
    TellDataChange();
    if (counts) m_plugin->OnAccessRevoked(false);
    if (m_flow) StartFlow(); // what he was asked until now was asked of another age
}

// --- the flow --------------------------------------------------------------------------------------------------------

Routine ComplianceManager::ComplianceFlow()
{
    while (m_state == UpdateState::CheckingForUpdates) co_await NextFrame();
    SetupCountryData();
    if (std::exchange(m_requireReconsent, false)) {
        ResetConsent();
        ResetAdverts();
        TellDataChange();
    }
    // Not before his answers are gone: who quits while the game loads must be asked at the next start.
    if (std::exchange(m_isCacheOutdated, false)) SaveCache();
    auto& state = m_complianceFlowState;
    state = FlowState::AgeGate;
    while (state < FlowState::TrackingAuthorisation) {
        auto question = Ask(state);
        while (question->waiting) co_await NextFrame();
        state = question->next;
    }
    if (state == FlowState::Error) throw std::runtime_error(m_wording.flowFailed);
    if (state == FlowState::Complete) co_return; // refused
    if (state == FlowState::TrackingAuthorisation) co_await CheckForTrackingRequestConformation();
    state = FlowState::Complete;
    m_plugin->OnAccessGranted(m_useRestrictedAds); // which may request access anew
}

ComplianceManager::QuestionPtr ComplianceManager::Ask(FlowState state)
{
    auto question = std::make_shared<Question>();
    if (state >= FlowState::AdImprovement && !m_plugin.As<IAdCompliancePlugin>())
        question->next = FlowState::Error;
    else if (state == FlowState::AgeGate)
        CheckForPlayerAge(question);
    else if (state == FlowState::Consent)
        CheckForConsent(question);
    else if (state == FlowState::AdImprovement)
        CheckForAdImprovementConsent(question);
    else if (state == FlowState::AdImprovementConfirmation)
        CheckForAdImprovementConfirmation(question);
    else
        CheckForAdType(question);
    return question;
}

template<class F> auto ComplianceManager::Answer(QuestionPtr question, F change)
{
    question->waiting = true;
    return [self = Ref(this), question, change](auto... answer) {
        if (self && std::exchange(question->waiting, false)) change(answer...);
    };
}

void ComplianceManager::CheckForPlayerAge(QuestionPtr question)
{
    question->next = FlowState::Consent;
    if (!IsAgeGateRequired() || m_requestAccessData->m_playerAge > 0) return;
    m_plugin->RequestPlayerAge(Answer(question, [this](int age) {
        m_requestAccessData->m_playerAge = age;
        if (m_sendAgeDataToServer) TellDataChange();
    }));
}

void ComplianceManager::CheckForConsent(QuestionPtr question)
{
    question->next = m_initialisationData.m_appUsesBehaviouralAds ? FlowState::AdImprovement : FlowState::GrantAccess;
    if (GetAgeType() == AgeType::Under) m_useRestrictedAds = true;
    if (!IsConsentRequired() || IsConsentValid()) return;
    auto accept = Answer(question, [this] {
        auto& data = *m_requestAccessData;
        data.m_lastConsentedAge = data.m_playerAge;
        data.m_lastConsentedTargetAge = m_currentCountry->age;
        data.m_lastConsentedLegalVersion = m_cacheData.m_versionData.L;
        data.m_lastConsentedCountryVersion = m_cacheData.m_versionData.C;
        data.m_lastConsentedCountryCode = m_currentCountry->id;
        data.m_lastConsentedAppVersion = m_initialisationData.m_appVersion;
        TellDataChange();
    });
    if (!m_rejectionAllowed) return m_plugin->RequestConsent(m_useRestrictedAds, accept);
    m_plugin->RequestConsent(m_useRestrictedAds, accept, Answer(question, [this, question] {
                                 question->next = FlowState::Complete;
                                 m_plugin->OnAccessRevoked(true);
                             }));
}

void ComplianceManager::ChooseAdverts(AdType type)
{
    auto& data = *m_requestAccessData;
    data.m_lastConsentedAdAge = data.m_playerAge;
    data.m_lastConsentedTargetAdAge = m_currentCountry->age;
    data.m_lastConsentedCountryCode = m_currentCountry->id; // at the next start he hasn't moved
    data.m_adType = type;
}

void ComplianceManager::CheckForAdImprovementConsent(QuestionPtr question)
{
    question->next = FlowState::AdTypeSelection;
    auto& data = *m_requestAccessData;
    if (IsAdImprovementWanted() && !IsAdvertChoiceValid()) {
        auto accept = [this, question] {
            if (IsConfirmationRequired())
                question->next = FlowState::AdImprovementConfirmation;
            else
                ChooseAdverts(AdType::Behavioural);
            m_requestAccessData->m_lastConsentedCountryVersion = m_cacheData.m_versionData.C;
            TellDataChange();
        };
        auto reject = [this] { m_complianceFlowState = FlowState::AdTypeSelection; }; // at once: KeepAds may follow
        return m_plugin.As<IAdCompliancePlugin>()->RequestAdImprovementConsent(Answer(question, accept),
                                                                               Answer(question, reject));
    }
    bool isRefused = data.m_lastConsentedAdAge == kRefused, isChild = GetAgeType() == AgeType::Under;
    if (data.m_adType != AdType::None && !isRefused) return;
    data.m_adType = isChild || isRefused ? AdType::Generic : AdType::Behavioural;
    if (!isChild) data.m_lastConsentedAdAge = data.m_playerAge;
    TellDataChange();
}

void ComplianceManager::CheckForAdImprovementConfirmation(QuestionPtr question)
{
    question->next = FlowState::AdTypeSelection;
    if (!IsAdImprovementWanted() || !IsConfirmationRequired() || IsAdvertChoiceValid()) return;
    auto accept = [this] {
        ChooseAdverts(AdType::Behavioural);
        TellDataChange();
    };
    auto cancel = [question] { question->next = FlowState::AdImprovement; };
    m_plugin.As<IAdCompliancePlugin>()->RequestAdImprovementConfirmation(Answer(question, accept),
                                                                         Answer(question, cancel));
}

void ComplianceManager::CheckForAdType(QuestionPtr question)
{
    question->next = FlowState::TrackingAuthorisation;
    if (!IsAdImprovementWanted() || IsAdvertChoiceValid()) {
        // A child may have chosen when it said that it was older.
        m_useRestrictedAds = m_requestAccessData->m_adType == AdType::Generic || GetAgeType() == AgeType::Under;
        return;
    }
    auto accept = [this](AdType type) {
        ChooseAdverts(type);
        TellDataChange();
        m_useRestrictedAds = type == AdType::Generic;
        if (m_previousAdType != AdType::None && m_previousAdType != type)
            m_plugin.As<IAdCompliancePlugin>()->OnAdTypeSelectionChanged(type);
    };
    auto cancel = [question] { question->next = FlowState::AdImprovement; };
    m_plugin.As<IAdCompliancePlugin>()->RequestAdType(Answer(question, accept), Answer(question, cancel));
}

namespace {
struct TrackingListener { // until the routine ends, however it does
    explicit TrackingListener(Callback<int> callback) : callback(std::move(callback))
    {
        QXCore::Instance()->AddTrackingAuthorisationHandler(this->callback);
    }
    ~TrackingListener()
    {
        if (auto core = QXCore::Instance()) core->RemoveTrackingAuthorisationHandler(callback);
    }
    Callback<int> callback;
};
} // namespace

Routine ComplianceManager::CheckForTrackingRequestConformation()
{
    using enum TrackingAuthorisationStatus;
    if (m_useRestrictedAds || !QXCore::CanDeviceRequestTrackingAuthorisation()) co_return;
    if (m_trackingAuthorisationStatus < None || m_trackingAuthorisationStatus > Authorised)
        QXOutput::LogError(m_wording.unsupportedStatus + ToText(int(m_trackingAuthorisationStatus)));
    if (m_trackingAuthorisationStatus != NotDetermined) co_return;
    TrackingListener listener(Callback<int>(this, &ComplianceManager::TrackingAuthorisationCallback));
    QXCore::RequestTrackingAuthorisation();
    while (m_trackingAuthorisationStatus == NotDetermined) co_await NextFrame();
}

} // namespace Ostrel
