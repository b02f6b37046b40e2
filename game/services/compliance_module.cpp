// The store edition's compliance: asks the player in dialogs what the law wants to know, keeps his answers, and tells
// the game when it may speak to others.
#include "engine/base/url.h"
#include "engine/content/resources.h"
#include "engine/files/files.h"
#include "engine/json/json.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language.h"
#include "game/foundation/language_state.h"
#include "game/foundation/time_display.h"
#include "game/menus/dialogs/player_consent_dialog.h"
#include "game/platform/compliance/age_limit_manager.h"
#include "game/platform/compliance/compliance_bridge.h"
#include "game/profile/state/player_state_writer.h"
#include "game/settings.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/util/file_utilities.h"
#include "game/views/flow_view.h"

namespace Krell {

// Stands between the ComplianceManager and the game. The manager asks through the Request methods,
// which store its callbacks in m_asked; Ask brings up the right page, and the dialog's events call
// the stored callback. The outcome comes back through OnAccessGranted or OnAccessRevoked, which
// set the flags the game reads. Initialise must run before anything that passes through to the
// manager.
class ComplianceModuleImplementation final : public Object,
                                             public IComplianceBridge,
                                             public ICompliancePlugin,
                                             public IAdCompliancePlugin {
    TYPE(ComplianceModuleImplementation)
public:
    using AdType = ComplianceManager::AdType;
    using Callback = std::function<void()>;

    // --- for the game
    void Initialise() override;
    // Ends the manager. Methods that pass straight through to it need another Initialise before
    // they may be called again.
    void Destroy() override { m_complianceManager = nullptr; }
    void OptOutAds() override { m_complianceManager->OptOutAds(); }
    void RequestComplianceManagerAccess() override
    {
        m_complianceManager->RequestAccess(m_requestAccessData, false, true, false);
    }
    void RetrieveLegalDocumentURL(ComplianceManager::LegalDocumentType type,
                                  ComplianceManager::DocumentCallback callback) override
    {
        m_complianceManager->RetrieveLegalDocumentURL(type, std::move(callback));
    }
    bool HasLegalDocuments() const override { return !DocumentsAddress().empty(); }
    void DeleteSaveData() override;
    // False until access is granted, whatever the adverts mode says.
    bool ConsentedBehaviouralAds() const override { return m_accessGranted && !m_restrictedAdsMode; }
    bool AccessGranted() const override { return m_accessGranted; }
    bool RestrictedAdsMode() const override { return m_restrictedAdsMode; }
    bool RestrictedAgeModeInitialised() const override { return m_restrictedAgeModeInitialised; }
    bool RestrictedAdsModeInitialised() const override { return m_restrictedAdsModeInitialised; }
    bool RestrictedAgeMode() const override { return m_restrictedAgeMode; }
    int UserAge() const override { return m_userAge; }
    ComplianceManager::AgeType AgeType() const override { return m_complianceManager->GetAgeType(); }
    bool IsCountryGDPR() const override { return m_complianceManager->IsCountryGDPR(); }
    int GetCountryOverage() const override { return m_complianceManager->GetCountryOverage(); }
    std::string GetCountryConsentType() const override { return m_complianceManager->GetCountryConsentType(); }
    bool CanUserOptOutOfAds() const override { return m_complianceManager->CanShowOptOutAdsButton(); }

    // --- for whoever else knows his age
    int AgeRequirement() const { return m_requestAccessData->m_lastConsentedTargetAge; }
    bool AgeSetAtBoot(int age); // answers the question for it; false: the flow hasn't asked
    void AgeChanged(int age) { m_complianceManager->ChangeAge(age); }

    // --- for the manager
    void RequestPlayerAge(std::function<void(int age)> answer) override;
    void RequestConsent(bool underAge, Callback accept) override;
    void RequestConsent(bool underAge, Callback accept, Callback reject) override;
    void RequestAdImprovementConsent(Callback accept, Callback reject) override;
    void RequestAdImprovementConfirmation(Callback accept, Callback cancel) override;
    void RequestAdType(std::function<void(AdType type)> accept, Callback cancel) override;
    // Moving between the choices has no effect here; only the type the player accepts reaches the
    // manager, through the callback of RequestAdType.
    void OnAdTypeSelectionChanged(AdType) override {}
    void OnDataChange(const ComplianceManager::RequestAccessData& data) override;
    void OnAccessGranted(bool restrictedMode) override;
    void OnAccessRevoked(bool dueToOptOut) override;
    std::string GetLegalDocumentsFileURL() override { return DocumentsAddress(); }

private:
    // The order of the members matters: the Request methods fill it in braces as accept first,
    // then cancel.
    template<class... A> struct Choice { // one question, answered by one of two events
        std::function<void(A...)> accept{};
        Callback cancel{};
    };
    // An aggregate, so naming one member in an assignment leaves all the others empty. That is how
    // a new question drops the old one.
    struct Questions { // one at a time: a new one takes the place of the one before
        std::function<void(int age)> age{};
        Callback consent{};
        Choice<> adImprovement{}, adConfirmation{};
        Choice<AdType> adType{};
    };
    static std::string DocumentsAddress();
    void LoadRecord();
    void ShowConsentPage(PlayerConsentDialog::State state);
    void Ask();

    void Event_PlayersAgeSet(PlayerStateWriter* writer);
    void Event_PlayerStateLoadComplete(PlayerState* profile);
    void Event_MenuSystemPageOpened(const Value& page);
    void Event_LegalConsentGiven();
    void Event_LegalAdImprovementConsentAccepted();
    void Event_LegalAdImprovementConsentRejected();
    void Event_LegalAdChoiceKept();
    void Event_LegalAdConfirmationAccepted();
    void Event_LegalAdConfirmationCancelled();
    void Event_LegalAdTypeAccepted(AdType type);
    void Event_LegalAdTypeCancelled();

    std::unique_ptr<ComplianceManager> m_complianceManager;
    // One record shared by pointer with the manager: LoadRecord fills it before the manager gets
    // it, and OnAccessGranted reads the age back from it.
    std::shared_ptr<ComplianceManager::RequestAccessData> m_requestAccessData =
        std::make_shared<ComplianceManager::RequestAccessData>();
    // A copy taken when the record is loaded and when access is granted. A change of age in
    // between doesn't show here.
    int m_userAge = 0;
    bool m_accessGranted = false;
    // Restricted until the manager has answered. The Initialised flags tell this cautious start
    // from a real answer.
    bool m_restrictedAdsMode = true, m_restrictedAdsModeInitialised = false;
    bool m_restrictedAgeMode = true, m_restrictedAgeModeInitialised = false;

    Ref<PlayerConsentDialog> m_playerConsentDialog;
    // The page used for every question but the age. After an opt-out it becomes
    // player_consent_optout and stays so.
    DialogPageIdentifier m_dialogPageIdentifier = DialogPageIdentifier::player_consent;
    // Kept because the page may open long after the question came, for example when a run was in
    // the way.
    PlayerConsentDialog::State m_consentPage{};
    Questions m_asked;
};
DESCRIBE(ComplianceModuleImplementation, Object)
{
    PRIVATE_MEMBERS(Event_PlayersAgeSet, Event_PlayerStateLoadComplete, Event_MenuSystemPageOpened,
                    Event_LegalConsentGiven, Event_LegalAdImprovementConsentAccepted,
                    Event_LegalAdImprovementConsentRejected, Event_LegalAdChoiceKept, Event_LegalAdConfirmationAccepted,
                    Event_LegalAdConfirmationCancelled, Event_LegalAdTypeAccepted, Event_LegalAdTypeCancelled)
}

std::unique_ptr<IComplianceBridge> MakeComplianceModule() { return std::make_unique<ComplianceModuleImplementation>(); }

static Files::Path RecordFile() { return Files::Persistent() / "LegalPluginData.json"; }

static std::string Packaged(const char* name)
{
    auto text = Resources::Load<TextAsset>(name);
    // A missing asset gives empty text instead of an error.
    return text ? text->text : "";
}
static std::string Endpoint(const char* action)
{
    // The action "agegate" yields the host, the path with "action=agegate", then "&game=" and the
    // game's name. Only the name is escaped, so an action must be plain enough for a URL as it is.
    return Settings::Text("legalHost") + "/wp-admin/admin-ajax.php?action=" + action +
           "&game=" + EscapeUrlPart(Settings::Text("legalGame"));
}

void ComplianceModuleImplementation::Initialise()
{
    using enum QXEventDispatch::Priority;
    for (auto* event : {"PlayersAgeSet", "PlayerStateLoadComplete", "LegalConsentGiven", "MenuSystemPageOpened"})
        QXEventDispatch::RegisterInterest(event, this);
    // These go to this object at the highest priority, while the four above take the default one.
    for (auto* event :
         {"LegalAdImprovementConsentAccepted", "LegalAdImprovementConsentRejected", "LegalAdChoiceKept",
          "LegalAdConfirmationAccepted", "LegalAdConfirmationCancelled", "LegalAdTypeAccepted", "LegalAdTypeCancelled"})
        QXEventDispatch::RegisterInterest(event, this, Highest);
    // Has to come before the manager is given the record, so that it starts from the saved
    // answers.
    LoadRecord();

    ComplianceManager::InitialisationData data;
    data.m_cacheFileName = "legalCache.json";
    data.m_versionFileURL = Endpoint("legals2-version");
    data.m_countryRegulationIndexFileURL = Endpoint("agegate");
    // The packaged copies go in beside the addresses, so the manager has data even without a
    // connection.
    data.m_packagedVersionJSON = Packaged("Legals/Version");
    data.m_packageCountryRegulationIndexJSON = Packaged("Legals/CountryRegulationIndex");
    data.m_appUsesBehaviouralAds = true;
    data.m_appVersion = VersionIdentifiers::Version();
    data.m_isoCountryCode = Localisation::QXLanguageState::GetCurrentCountry();
    m_complianceManager = ComplianceManager::CreateAndInitialise(std::move(data));
    m_complianceManager->RegisterPlugin(this);
    m_complianceManager->SetRequestAccessData(m_requestAccessData); // for who asks before the first request
}

// --- the record ------------------------------------------------------------------------------------------------------

void ComplianceModuleImplementation::LoadRecord()
{
    // No file is the normal first start: the record keeps its defaults and nothing is logged.
    if (Files::Exists(RecordFile())) {
        auto text = Files::ReadText(RecordFile());
        std::string reason = "the file can't be read";
        if (!text || !FromJsonText(*text, *m_requestAccessData, &reason))
            QXOutput::LogError("error loading cache: " + reason);
    }
    auto& record = *m_requestAccessData;
    if (NameOf(record.m_adType).empty()) record.m_adType = AdType::None; // a damaged choice is none
    // Set after reading, so a saved value never counts. Only an opt-out clears it again during the
    // session.
    record.m_initialBoot = true;
    m_userAge = record.m_playerAge;
}
void ComplianceModuleImplementation::OnDataChange(const ComplianceManager::RequestAccessData& data)
{
    // Only ever switches the restriction on. Switching it off is left to OnAccessGranted.
    if (AgeType() == ComplianceManager::AgeType::Under) m_restrictedAdsMode = true; // a child's adverts can't wait
    FileUtilities::WriteMarkedText(RecordFile(), ToJsonText(data));
}
void ComplianceModuleImplementation::DeleteSaveData()
{
    // Removes only the file. The record in memory stays, and the next OnDataChange writes it out
    // again.
    if (!Files::Delete(RecordFile())) QXOutput::LogError("error deleting legal plugin save file: it is still there");
}

// --- access ----------------------------------------------------------------------------------------------------------

void ComplianceModuleImplementation::OnAccessGranted(bool restrictedMode)
{
    // Comes before the early return, so even a repeated grant drops any question still open.
    m_asked = {};
    // A second grant stops here and leaves the flags of the first in force, until a revocation
    // clears m_accessGranted.
    if (std::exchange(m_accessGranted, true)) return;
    m_userAge = m_requestAccessData->m_playerAge;
    m_restrictedAdsMode = restrictedMode;
    m_restrictedAgeMode = AgeType() == ComplianceManager::AgeType::Under;
    // All flags must be in place before LegalAccessGranted goes out, because its listeners ask for
    // them at once: AgeLimitManager, for one, decides then which features are blocked.
    m_restrictedAdsModeInitialised = m_restrictedAgeModeInitialised = true;
    DialogSystem::Instance().ForgetPage(int32_t(m_dialogPageIdentifier)); // another dialog may lie over it
    QXEventDispatch::GenerateEventForAll("LegalAccessGranted", {});
    // With m_asked empty this can only bring up the age gate, for a profile that has no age yet.
    Ask();
}

void ComplianceModuleImplementation::OnAccessRevoked(bool dueToOptOut)
{
    if (!dueToOptOut) return; // another age counts from the next start on
    // Forgetting the old dialog makes ShowConsentPage open the opt-out page instead of changing
    // the state of the one before.
    m_playerConsentDialog = nullptr;
    m_dialogPageIdentifier = DialogPageIdentifier::player_consent_optout;
    // Must be false before access is requested again, or OnAccessGranted would take the new grant
    // for a repeated one and return early.
    m_accessGranted = false;
    m_requestAccessData->m_initialBoot = false;
    RequestComplianceManagerAccess();
    QXEventDispatch::GenerateEventForAll("LegalAccessRevoked", {});
}

// Each language has its own. One that begins with a stroke is a path on the legal host; without that there is none.
std::string ComplianceModuleImplementation::DocumentsAddress()
{
    auto strings = QXLanguage::Strings();
    // Missing language strings and a missing entry both end as an empty address, which
    // HasLegalDocuments reports as no documents.
    auto address = strings ? strings->GetString("LEGAL_DOCUMENTS_FILE_URL").value_or("") : "";
    if (!address.starts_with('/')) return address;
    auto host = Settings::Text("legalHost");
    // "/docs/en" becomes the host followed by "/docs/en"; with no host set the result is empty and
    // not a bare path.
    return host.empty() ? "" : host + address;
}

// --- questions -------------------------------------------------------------------------------------------------------

// Never in a run, which closes all dialogs as it begins: who hasn't answered is asked when he is back.
void ComplianceModuleImplementation::Ask()
{
    auto& dialogs = DialogSystem::Instance();
    // The one who agreed had told his age; whose profile has come since hasn't.
    bool isSomebodyElse = m_accessGranted && m_requestAccessData->m_playerAge > 0 && !AgeLimitManager::AgeSet();
    // The age goes before every other question, since the consent texts depend on it.
    bool asksAge = m_asked.age || isSomebodyElse;
    auto page = asksAge ? DialogPageIdentifier::age_gate : m_dialogPageIdentifier;
    auto& flow = FlowView::Current();
    // Returning loses nothing: the question stays in m_asked, and the next page that opens calls
    // Ask again. The check for an open page keeps the same one from being shown twice.
    if (flow.IsRunIniting() || flow.IsRunInProgress() || dialogs.IsPageOpen(page)) return;
    if (asksAge)
        dialogs.EnqueuePageAfterCurrent(page, false); // which may tell of the new profile
    else if (m_asked.consent || m_asked.adImprovement.accept || m_asked.adConfirmation.accept || m_asked.adType.accept)
        dialogs.ShowPage(page, m_consentPage, [self = Ref(this)](GuiPage& opened) {
            // The page may open later, when this object is already gone.
            if (!self) return;
            self->m_playerConsentDialog = opened.Owner().Get<PlayerConsentDialog>();
            self->m_playerConsentDialog->SetState(self->m_consentPage); // it may return from below another dialog
        });
}
// Any page that opens is a chance to bring up a question that had to wait.
void ComplianceModuleImplementation::Event_MenuSystemPageOpened(const Value&) { Ask(); }

void ComplianceModuleImplementation::ShowConsentPage(PlayerConsentDialog::State state)
{
    m_consentPage = state;
    // A dialog still in view just changes its state, so consecutive questions share one page.
    // Otherwise Ask decides whether a page may open now.
    if (m_playerConsentDialog && !m_playerConsentDialog->IsHidden()) return m_playerConsentDialog->SetState(state);
    Ask();
}

void ComplianceModuleImplementation::RequestPlayerAge(std::function<void(int age)> answer)
{
    // Replaces the whole set, so callbacks of an earlier question can no longer be called.
    m_asked = {.age = std::move(answer)};
    Ask();
}
void ComplianceModuleImplementation::RequestConsent(bool, Callback accept)
{
    m_asked = {.consent = std::move(accept)};
    ShowConsentPage(PlayerConsentDialog::State::PrivacyTerms); // it words its texts by the player's age
}
void ComplianceModuleImplementation::RequestConsent(bool, Callback, Callback)
{
    QXOutput::LogError("Game does not support the rejection of consent flow");
}
void ComplianceModuleImplementation::RequestAdImprovementConsent(Callback accept, Callback reject)
{
    // Here cancel holds the rejection, which Event_LegalAdImprovementConsentRejected triggers
    // through Cancel.
    m_asked = {.adImprovement = {std::move(accept), std::move(reject)}};
    ShowConsentPage(PlayerConsentDialog::State::ImproveExperience);
}
void ComplianceModuleImplementation::RequestAdImprovementConfirmation(Callback accept, Callback cancel)
{
    m_asked = {.adConfirmation = {std::move(accept), std::move(cancel)}};
    ShowConsentPage(PlayerConsentDialog::State::Confirmation);
}
void ComplianceModuleImplementation::RequestAdType(std::function<void(AdType type)> accept, Callback cancel)
{
    m_asked = {.adType = {std::move(accept), std::move(cancel)}};
    ShowConsentPage(PlayerConsentDialog::State::AdStackSelection);
}

// A profile that comes brings its player's age, higher or lower; one without an age is asked.
void ComplianceModuleImplementation::Event_PlayerStateLoadComplete(PlayerState* profile)
{
    // An age of 0 means not told and isn't passed on. Ask then shows the age gate if access was
    // granted to someone whose age is on record.
    if (int age = profile->Values().PlayersAge; age > 0) AgeChanged(age);
    Ask();
}

// --- answers. Each question takes one; what comes without a question is nobody's. -----------------------------------

void ComplianceModuleImplementation::Event_PlayersAgeSet(PlayerStateWriter*)
{
    // Needs a loaded profile, because the age is read from it and not from the event.
    int age = (*PlayerState::Instance())->PlayersAge;
    // The same event serves two cases: at the age gate it answers the waiting question, and at any
    // other time it is a change of age.
    if (!AgeSetAtBoot(age)) AgeChanged(age); // from the settings
}
bool ComplianceModuleImplementation::AgeSetAtBoot(int age)
{
    if (!m_asked.age) return false;
    // Emptied before the call, because the answer may make the manager ask its next question at
    // once. Clearing it afterwards would wipe that new question.
    std::exchange(m_asked.age, nullptr)(age);
    return true;
}
void ComplianceModuleImplementation::Event_LegalConsentGiven()
{
    // An event without an open question finds an empty callback and does nothing.
    if (auto accept = std::exchange(m_asked.consent, nullptr)) accept();
}

template<class Choice> static void Accept(Choice& choice, auto... answer)
{
    // Takes both callbacks out before calling one, so a question can't be accepted and then
    // cancelled too, and a new one asked from inside the callback survives.
    if (auto asked = std::exchange(choice, {}); asked.accept) asked.accept(answer...);
}
template<class Choice> static void Cancel(Choice& choice)
{
    // The counterpart of Accept: accept is dropped uncalled, and a question without a cancel
    // callback simply ends.
    if (auto asked = std::exchange(choice, {}); asked.cancel) asked.cancel();
}
void ComplianceModuleImplementation::Event_LegalAdImprovementConsentAccepted() { Accept(m_asked.adImprovement); }
void ComplianceModuleImplementation::Event_LegalAdImprovementConsentRejected() { Cancel(m_asked.adImprovement); }
void ComplianceModuleImplementation::Event_LegalAdChoiceKept()
{
    // Counts only while access is still open. It goes straight to the manager and leaves the
    // stored question alone.
    if (!m_accessGranted) m_complianceManager->KeepAds();
}
void ComplianceModuleImplementation::Event_LegalAdConfirmationAccepted() { Accept(m_asked.adConfirmation); }
void ComplianceModuleImplementation::Event_LegalAdConfirmationCancelled() { Cancel(m_asked.adConfirmation); }
// The chosen type travels with the event and is handed to the callback as its only argument.
void ComplianceModuleImplementation::Event_LegalAdTypeAccepted(AdType type) { Accept(m_asked.adType, type); }
void ComplianceModuleImplementation::Event_LegalAdTypeCancelled() { Cancel(m_asked.adType); }

} // namespace Krell
