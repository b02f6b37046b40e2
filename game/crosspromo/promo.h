// KQXPromo: shows players the studio's other games. A launch button on a menu has the icon of one of them; a tap opens
// a view that fills the screen, through which he swipes from game to game and which leads to their store pages.
//
//     KQXPromo::Initialise({ .AppHandler = this, .PersistentDataPath = Files::Persistent(), ... });   // once
//
// What is shown comes from the studio's server, once a process. Without a connection the last answer serves.
#pragma once
#include "game/crosspromo/promo_resources.h"

namespace Ostrel {

class KQXPromoUI_LaunchButton;
class KQXPromoUI_FullScreenPlacement;

// The game's side. Derive from it beside a class derived from Object.
class IKQXPromoHandler {
public:
    virtual bool CanShowLaunchButton() = 0;
    virtual void OnShowLaunchButton(const KQXPromoAd& ad, int impressionNumber) = 0;
    virtual bool OnFullScreenViewRequestedFromLaunchButton(const KQXPromoAd& ad) = 0; // false: it stays closed
    virtual void OnShowFullScreenView(const KQXPromoAd& ad) = 0;
    virtual void OpenStorePage(const KQXPromoAd& ad) = 0;
    virtual void OnCloseFullScreenView() = 0;

protected:
    ~IKQXPromoHandler() = default;
};

class KQXPromo {
public:
    struct Configuration {
        Ref<IKQXPromoHandler> AppHandler;
        Files::Path PersistentDataPath;
        std::string LanguageId, AppVersion, RouterPropertyName;
        bool DevelopmentMode = false; // asks the setting "promoDevelopmentHost" in place of "promoHost"
        bool DebugOutput = false;     // tell the log what happens
    };
    static void Initialise(Configuration configuration); // later calls only replace a handler that is gone
    static const Configuration& Config();

    static void ServerSync();
    static void MetaDataDownloadCallback(bool success);
    static void KQXPDownloadCompleteCallback(bool success);
    static void TryActivateLaunchButton();

    // --- for the views
    static void LaunchButtonPlacementActive(KQXPromoUI_LaunchButton& button);
    static void LaunchButtonPlacementInactive(KQXPromoUI_LaunchButton& button);
    static void RegisterFullScreenView(KQXPromoUI_FullScreenPlacement& placement);
    static void UnregisterFullScreenView(KQXPromoUI_FullScreenPlacement& placement);
    static void FullScreenViewRequestedFromLaunchButton(int adIndex);
    static void RequestFullScreenView(int firstAd); // below 0: the one that was tapped last
    static void OnShowLaunchButton(const KQXPromoAd& ad, int impressionNumber);
    static void OnShowFullScreenView(const KQXPromoAd& ad);
    static void PlayForFreeButtonClicked(const KQXPromoAd& ad);
    static void CloseFullScreenViewClicked();
    static Asset<Picture> RequestIconTexture(const KQXPromoTexture& texture);
    static void ReleaseIconTexture(const Asset<Picture>& texture);
    static Asset<Picture> RequestFullScreenTexture(const KQXPromoTexture& texture);
    static void ReleaseFullScreenTexture(const Asset<Picture>& texture);

    static void DebugLog(const std::string& message);
};

} // namespace Ostrel
