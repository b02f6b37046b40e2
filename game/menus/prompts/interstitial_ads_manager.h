// InterstitialAdsManager: what the game says by itself when the player comes home, one thing at a time; and adverts
// between two pages.
//
// There are no adverts, so neither is anything offered for watching one.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/views/adverts_view.h"
#include "game/views/tutorial_view.h"

namespace Krell {

class InterstitialAdsManager : public SceneSingleton<InterstitialAdsManager>, public AdvertsView {
    TYPE(InterstitialAdsManager)
public:
    void TryShowDialogs();
    // An advert may stand in for the dialog on that page, one dialog a page.
    void RegisterForAds(const std::string& dialogId, const std::string& pageId);

    void OnCreate() override;

private:
    static bool TryToTriggerStorePricesMigrationDialog();
    bool TryToTriggerNotificationPrompt() const;
    bool TryToTriggerRateMeApp() const;

    struct DialogsWithAds {
        std::string m_dialogID, m_menuPage;
    };
    std::vector<DialogsWithAds> m_dialogsWithAds;
    TutorialView::Phase m_earliestNotificationPromptStage = TutorialView::Phase::FTUE_Run_With_Second_Character;
    TutorialView::Phase m_earliestRateMePromptStage = TutorialView::Phase::FTUE_Events;
};

} // namespace Krell
