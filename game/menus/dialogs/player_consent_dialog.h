// PlayerConsentDialog: asks, step by step, what the law wants the player to agree to. The steps slide past like the
// pages of a book; their texts depend on the player's age and country. Whoever opened it hears the answers as events,
// and the dialog goes when access is granted.
#pragma once
#include "engine/maths/curve.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/foundation/language.h"
#include "game/menus/legal_links.h"
#include "game/ui/gui_group.h"

namespace Krell {

class PlayerStateWriter;

class PlayerConsentDialog : public DialogPage {
    TYPE(PlayerConsentDialog)
public:
    enum class State { PrivacyTerms, ImproveExperience, AdStackSelection, Confirmation, COUNT };
    struct StateRoot {
        std::string Name;
        Ref<SceneObject> RootTransform;
        Ref<Text> TitleText, BodyText;
        std::string LocalisationBaseID; // the texts are called so, with endings for age, country and device
        bool BodyLocPlatfoprmSpecific = false;
        Ref<Button> BackButton;
    };

    void Show(const Value& parameters = {}) override; // a State, unless it was set before
    void Hide() override;
    void SetState(State state);
    void OnBack() override;
    bool HasLegalDocuments() const { return LungeLegalPlugin::HasLegalDocuments(); }
    LanguageStringIdentifier AgreeLabel() const; // without documents there is nothing to agree to

    void Action_Privacy();
    void Action_TermsOfService();
    void Action_ConsentToPrivacyTerms();
    void Action_ImproveExperienceYes();
    void Action_ImproveExperienceNo();
    void Action_KeepAds(); // the cross, which closes the dialog by itself
    void Action_AdSelectionGeneric(bool selected);
    void Action_AdSelectionInterest(bool selected);
    void Action_AdSelectionSubmit();
    void Action_AdSelectionCancelled();
    void Action_ConfirmSubmit();
    void Action_ConfirmCancelled();

    void OnFrame() override { CheckBackUpdate(); }

private:
    StateRoot* RootOf(State state);
    void ShowAtOnce(StateRoot& root);
    Routine Slide(State state, bool forwards);
    void SetupStrings(StateRoot& root);
    void FindSuffixes();
    void ShowAdChoice(bool isRestricted);
    void WarnOfRestart() const;
    void Event_LegalAccessGranted();

    Ref<SceneObject> m_noConnectionHint;
    std::vector<StateRoot> m_stateRoots; // one for each state
    Ref<Toggle> m_GenericAdsToggle, m_InterestBasedAdsToggle;
    bool m_animatePages = true;
    Curve m_pageAnimationCurve;
    float m_pageAnimationDuration = 1;
    float m_offscreenPageOffset = 1; // in widths of a page
    bool m_restartWarningRequired = false;

    bool m_animatingPage = false;
    LegalLinks m_documents;
    bool m_adConsentUseRestricted = true; // adverts that use no data, until he chooses others
    bool m_wasRestricted = true;          // before he answers
    StateRoot *m_currentStateRoot = nullptr, *m_nextStateRoot = nullptr; // the second one slides in
    std::vector<State> m_stateList;                                      // the way here
    std::string m_consentTypeLoc, m_ageAndConsentTypeLoc;
    RoutineHandle m_slide;
};
ENUM(PlayerConsentDialog::State, PrivacyTerms, ImproveExperience, AdStackSelection, Confirmation, COUNT)
RECORD(PlayerConsentDialog::StateRoot, Name, RootTransform, TitleText, BodyText, LocalisationBaseID,
       BodyLocPlatfoprmSpecific, BackButton)

} // namespace Krell
