/*
 * Leads the player through the consent steps, with one page for each State. SetState keeps the
 * path taken in m_stateList, works out whether a move goes back, and either slides the new page in
 * or shows it at once; both ways end in ShowAtOnce, which hides the other pages. SetupStrings
 * picks the texts by age and country. The answer buttons raise events and turn no page themselves,
 * so the next step needs a call of SetState from outside. Show and Hide register and unregister
 * the interest in LegalAccessGranted as a pair.
 */
#include "game/menus/dialogs/player_consent_dialog.h"
#include "engine/app/time.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/ui/general_information_helper.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/parts.h"

namespace Krell {

DESCRIBE(PlayerConsentDialog, DialogPage)
{
    MEMBERS(m_noConnectionHint, m_stateRoots, m_GenericAdsToggle, m_InterestBasedAdsToggle, m_animatePages,
            m_pageAnimationCurve, m_pageAnimationDuration, m_offscreenPageOffset, m_restartWarningRequired,
            Action_Privacy, Action_TermsOfService, Action_ConsentToPrivacyTerms, Action_ImproveExperienceYes,
            Action_ImproveExperienceNo, Action_KeepAds, Action_AdSelectionGeneric, Action_AdSelectionInterest,
            Action_AdSelectionSubmit, Action_AdSelectionCancelled, Action_ConfirmSubmit, Action_ConfirmCancelled)
    PRIVATE_MEMBERS(Event_LegalAccessGranted)
    READONLY(HasLegalDocuments, HasLegalDocuments)
    READONLY(AgreeLabel, AgreeLabel)
}

void PlayerConsentDialog::Show(const Value& parameters)
{
    QXEventDispatch::RegisterInterest("LegalAccessGranted", this, QXEventDispatch::Priority::Highest);
    DialogPage::Show(parameters);
    for (auto& root : m_stateRoots) SafeSetActive(root.RootTransform, false);
    m_animatingPage = false;
    // With no current page the first step appears without sliding, and with no next page SetState
    // can't mistake it for one already on its way.
    m_currentStateRoot = m_nextStateRoot = nullptr;
    ShowAdChoice(true);
    auto* state = parameters.As<State>();
    // The path outlives hiding, and its last step wins over the parameter: after PrivacyTerms and
    // ImproveExperience the dialog opens again at ImproveExperience, whatever State is passed.
    // PrivacyTerms is the start if there is neither.
    SetState(!m_stateList.empty() ? m_stateList.back() : state ? *state : State::PrivacyTerms);
    SafeSetActive(m_noConnectionHint, false);
}

void PlayerConsentDialog::Hide()
{
    QXEventDispatch::UnregisterInterest("LegalAccessGranted", this);
    DialogPage::Hide();
}

void PlayerConsentDialog::ShowAdChoice(bool isRestricted)
{
    m_adConsentUseRestricted = isRestricted;
    if (m_GenericAdsToggle) m_GenericAdsToggle->SetOn(isRestricted);
    if (m_InterestBasedAdsToggle) m_InterestBasedAdsToggle->SetOn(!isRestricted);
}

void PlayerConsentDialog::Event_LegalAccessGranted()
{
    // m_wasRestricted holds the mode as it was at the latest SetState. The warning is queued
    // behind the current dialog, so it has to be requested before this one closes.
    if (LungeLegalPlugin::RestrictedAdsMode() != m_wasRestricted) WarnOfRestart();
    DialogSystem::Instance().CloseCurrentPage();
}

// --- the steps -------------------------------------------------------------------------------------------------------

PlayerConsentDialog::StateRoot* PlayerConsentDialog::RootOf(State state)
{
    // The state's number is the index, so m_stateRoots must keep the order of the enum. A state
    // without an entry or without a page object gives null.
    auto* root = size_t(state) < m_stateRoots.size() ? &m_stateRoots[size_t(state)] : nullptr;
    return root && root->RootTransform ? root : nullptr;
}

void PlayerConsentDialog::SetState(State state)
{
    m_wasRestricted = LungeLegalPlugin::RestrictedAdsMode();
    auto* root = RootOf(state);
    // Leaves before the path is touched, so a step that has no page, or is sliding in already,
    // doesn't enter it.
    if (!root || root == m_nextStateRoot) return;
    // With the path PrivacyTerms, ImproveExperience, AdStackSelection, a call for
    // ImproveExperience finds it second to last: the last entry is dropped and the page slides
    // backwards. Confirmation would be appended and slide forwards. The step already at the end is
    // not entered twice.
    bool isBack = m_stateList.size() >= 2 && m_stateList[m_stateList.size() - 2] == state;
    if (isBack)
        m_stateList.pop_back();
    else if (m_stateList.empty() || m_stateList.back() != state)
        m_stateList.push_back(state);
    Routines::Stop(m_slide);
    // The page that was sliding in becomes the current one, so the new slide starts from a page in
    // place and no third one stays visible.
    if (m_nextStateRoot) ShowAtOnce(*m_nextStateRoot); // it was left on its way
    if (m_animatePages && m_currentStateRoot && m_currentStateRoot != root)
        m_slide = StartRoutine(Slide(state, !isBack));
    else
        ShowAtOnce(*root);
}

static void PlaceAt(const Ref<SceneObject>& page, float left)
{
    // The anchors stay one width apart, so the page keeps its size: 0 fills the parent, 0.25 spans
    // 0.25 to 1.25, and 1 lies just beyond the right edge.
    if (auto* rect = page ? page->GetRect() : nullptr) rect->SetAnchors({left, 0}, {left + 1, 1});
}

void PlayerConsentDialog::ShowAtOnce(StateRoot& root)
{
    for (auto& other : m_stateRoots)
        if (other.RootTransform && &other != &root) other.RootTransform->SetActive(false);
    m_animatingPage = false;
    m_currentStateRoot = &root;
    m_nextStateRoot = nullptr;
    PlaceAt(root.RootTransform, 0);
    root.RootTransform->SetActive(true);
    SetupStrings(root);
}

Routine PlayerConsentDialog::Slide(State state, bool forwards)
{
    // SetState has made sure that this root exists and that there is a current page. Both are
    // pointers into m_stateRoots, which must not be resized during a slide.
    auto& root = *RootOf(state);
    m_animatingPage = true;
    m_nextStateRoot = &root;
    root.RootTransform->SetActive(true);
    SetupStrings(root);
    float start = forwards ? m_offscreenPageOffset : -m_offscreenPageOffset;
    for (float left = m_pageAnimationDuration; left > 0; left -= Time::Delta()) {
        // With an offset and a duration of 1 and a straight curve, 0.25 seconds left give a way of
        // 0.75: the old page stands at -0.75 and the new one at 0.25. Backwards the signs turn, to
        // 0.75 and -0.25. A duration of 0 skips the loop, and with it the division.
        float way = m_pageAnimationCurve.Evaluate(1 - left / m_pageAnimationDuration) * start;
        PlaceAt(m_currentStateRoot->RootTransform, -way);
        PlaceAt(root.RootTransform, start - way);
        co_await NextFrame();
    }
    // The loop may stop short of the end of the way; this puts the page exactly in place and ends
    // the animating state.
    ShowAtOnce(root);
}

void PlayerConsentDialog::OnBack()
{
    // Back does what the page's own button does. It is ignored during a slide and on pages without
    // such a button.
    if (!m_animatingPage && m_currentStateRoot && m_currentStateRoot->BackButton)
        m_currentStateRoot->BackButton->Press();
}

// --- their texts -----------------------------------------------------------------------------------------------------

void PlayerConsentDialog::FindSuffixes()
{
    auto country = LungeLegalPlugin::GetCountryConsentType();
    if (country == ComplianceManager::CountryTypeConsent)
        m_consentTypeLoc = "_GDPR";
    else if (country == ComplianceManager::CountryTypeCcpa || country == ComplianceManager::CountryTypeCoppa)
        m_consentTypeLoc = "_COPPA";
    else if (country == ComplianceManager::CountryTypeNone)
        m_consentTypeLoc = "_ROW";
    else {
        if (!country.empty()) QXOutput::LogError("Country Consent Type is unhandled: " + country);
        if (m_consentTypeLoc.empty()) m_consentTypeLoc = "_COPPA"; // as where nothing is known of the country
    }
    using enum ComplianceManager::AgeType;
    auto age = LungeLegalPlugin::AgeType();
    if (age != Under && age != Mid && age != Over) QXOutput::LogError("Age Type is unhandled: " + ToText(int(age)));
    // A middle age in a country of the consent type gives "_MIDAGE_GDPR". An unknown age is logged
    // and gets the texts for the youngest.
    m_ageAndConsentTypeLoc = (age == Over ? "_OVERAGE" : age == Mid ? "_MIDAGE" : "_UNDERAGE") + m_consentTypeLoc;
}

void PlayerConsentDialog::SetupStrings(StateRoot& root)
{
    // Found once and kept for later steps.
    if (m_consentTypeLoc.empty() || m_ageAndConsentTypeLoc.empty()) FindSuffixes();
    auto strings = QXLanguage::Strings();
    if (!strings) return;
    auto set = [&](const Ref<Text>& label, const std::string& ending) {
        // A text that doesn't exist empties the label, so nothing from the prefab or an earlier
        // step stays. The body's key is the base, "_BODY", the age, the country and, where the
        // page asks for it, "_GP".
        if (label) label->text = strings->GetString(root.LocalisationBaseID + ending).value_or("");
    };
    set(root.TitleText, "_TITLE" + m_consentTypeLoc);
    set(root.BodyText, "_BODY" + m_ageAndConsentTypeLoc + (root.BodyLocPlatfoprmSpecific ? "_GP" : ""));
    // Has to follow the lines above, which would overwrite it.
    if (&root == RootOf(State::PrivacyTerms) && root.BodyText && !HasLegalDocuments())
        root.BodyText->text = TextOf(LanguageStringIdentifier::TEXT_NO_LEGAL_DOCUMENTS);
}
LanguageStringIdentifier PlayerConsentDialog::AgreeLabel() const
{
    using enum LanguageStringIdentifier;
    return HasLegalDocuments() ? LEGAL_DISCLOSURE_BUTTON_AGREE : ACTION_OK;
}

// --- the answers -----------------------------------------------------------------------------------------------------

void PlayerConsentDialog::Action_Privacy()
{
    m_documents.Open(ComplianceManager::LegalDocumentType::PrivacyPolicy, m_noConnectionHint);
}
void PlayerConsentDialog::Action_TermsOfService()
{
    m_documents.Open(ComplianceManager::LegalDocumentType::TermsOfUse, m_noConnectionHint);
}

void PlayerConsentDialog::WarnOfRestart() const
{
    // Two reasons for silence: the dialog isn't set up to warn, or a message is open already.
    if (!m_restartWarningRequired || DialogSystem::Instance().IsPageOpen(DialogPageIdentifier::general_information))
        return;
    GeneralInformationProperties warning;
    warning.m_titleID = LanguageStringIdentifier::DIALOG_AD_PREFERENCES_CHANGED_TITLE;
    warning.m_informationLabelID = LanguageStringIdentifier::DIALOG_AD_PREFERENCES_CHANGED_BODY;
    warning.m_positiveButtonLabelID = LanguageStringIdentifier::ACTION_OK;
    warning.m_negativeButtonEnabled = warning.m_closeButtonEnabled = false;
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(warning), true);
}

void PlayerConsentDialog::Action_ConsentToPrivacyTerms() { QXEventDispatch::GenerateEvent("LegalConsentGiven"); }
void PlayerConsentDialog::Action_ImproveExperienceYes()
{
    QXEventDispatch::GenerateEvent("LegalAdImprovementConsentAccepted");
}
void PlayerConsentDialog::Action_ImproveExperienceNo()
{
    ShowAdChoice(true); // the next page asks once more: it must not answer for him
    QXEventDispatch::GenerateEvent("LegalAdImprovementConsentRejected");
}
void PlayerConsentDialog::Action_KeepAds() { QXEventDispatch::GenerateEvent("LegalAdChoiceKept"); }
void PlayerConsentDialog::Action_AdSelectionGeneric(bool selected)
{
    // Only the toggle that goes on counts. Its partner going off changes nothing, so the order of
    // the two calls doesn't matter.
    if (selected) m_adConsentUseRestricted = true;
}
void PlayerConsentDialog::Action_AdSelectionInterest(bool selected)
{
    if (selected) m_adConsentUseRestricted = false;
}
void PlayerConsentDialog::Action_AdSelectionSubmit()
{
    using enum ComplianceManager::AdType;
    // Until here the toggles have changed just the flag; now the choice leaves the dialog as the
    // event's value.
    QXEventDispatch::GenerateEvent("LegalAdTypeAccepted", m_adConsentUseRestricted ? Generic : Behavioural);
}
void PlayerConsentDialog::Action_AdSelectionCancelled() { QXEventDispatch::GenerateEvent("LegalAdTypeCancelled"); }
void PlayerConsentDialog::Action_ConfirmSubmit() { QXEventDispatch::GenerateEvent("LegalAdConfirmationAccepted"); }
void PlayerConsentDialog::Action_ConfirmCancelled() { QXEventDispatch::GenerateEvent("LegalAdConfirmationCancelled"); }

} // namespace Krell
