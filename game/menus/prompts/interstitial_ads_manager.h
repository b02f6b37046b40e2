// InterstitialAdsManager: what the game says by itself when the player comes home, one thing at a time; and adverts
// between two pages, which are loaded while he runs.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/platform/advert_types.h"
#include "game/views/adverts_view.h"
#include "game/views/tutorial_view.h"

namespace Krell {

class InterstitialProvider;
class QXAdvertisement;

class InterstitialAdsManager : public SceneSingleton<InterstitialAdsManager>, public AdvertsView {
    TYPE(InterstitialAdsManager)
public:
    void TryShowDialogs();
    // An advert may stand in for the dialog on that page, one dialog a page.
    void RegisterForAds(const std::string& dialogId, const std::string& pageId);

    void RequestAd() override; // shows one if one is loaded

    void OnCreate() override;
    void OnDestroy() override;

private:
    void ApplicationQuit();
    Routine WaitForAdvertisement();
    void Event_StartRunning();
    Routine WaitForAdvertisementInitialisation();
    static void LoadInterstitialsIfRequired(const QXAdvertisement& adverts);
    static Ref<InterstitialProvider> CanShowInterstitial(InterstitialType type); // who can; none when nobody
    void OnInterstitialTypeShown(InterstitialType type);
    bool TryToTellThatNothingIsKept();
    static bool TryToTriggerTurboChargePopup();
    static bool TryToTriggerStorePricesMigrationDialog();
    static void OnStorePricesMigrationDialogClosed();
    bool TryToTriggerNotificationPrompt() const;
    bool TryToTriggerRateMeApp() const;

    struct DialogsWithAds {
        std::string m_dialogID, m_menuPage;
    };
    std::vector<DialogsWithAds> m_dialogsWithAds;
    TutorialView::Phase m_earliestNotificationPromptStage = TutorialView::Phase::FTUE_Run_With_Second_Character;
    TutorialView::Phase m_earliestRateMePromptStage = TutorialView::Phase::FTUE_Events;
    bool m_hasToldOfSaving = false;
    bool m_InterstitialAdsManagerCalled = false; // the next one to be shown was asked for here
    RoutineHandle m_waitForAdvertisementInitialisation;
    Connection m_interstitialShown, m_quit;
};

} // namespace Krell
