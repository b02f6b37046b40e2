/*
 * Runs cross promotion: fetches a list of ads and shows them on a launch button and in a full
 * screen view. Initialise creates the download and resource managers and starts ServerSync; the
 * answer is parsed into metaData, the ads' pictures are checked, and the button is tried when no
 * download is pending. The static methods share one Promotion record, in which syncInProgress
 * keeps syncs from overlapping. Views register and unregister themselves, and the app's handler
 * decides what may be shown and hears what happened.
 */
#include "game/crosspromo/promo.h"
#include "engine/device/device.h"
#include "game/core/qx_core.h"
#include "game/crosspromo/promo_views.h"
#include "game/settings.h"

namespace Ostrel {

static constexpr size_t kIcons = 8, kFullScreenPictures = 3;

namespace {
struct Promotion {
    KQXPromo::Configuration config;
    Ref<SceneObject> auxObject; // runs the library's routines
    Ref<KQXPDownloadManager> downloads;
    Ref<KQXPResourceManager> resources;
    std::string metadataURL;
    std::optional<KQXPromoMetaData> metaData;
    // Set by ServerSync. It must be cleared on each way out of a sync, or later ServerSync calls
    // return without doing anything.
    bool syncInProgress = false;
    Ref<KQXPromoUI_LaunchButton> launchButton;
    Ref<KQXPromoUI_FullScreenPlacement> fullScreenPlacement;
    // The ad that RequestFullScreenView falls back to when called with a negative index; -1 until
    // the button is first clicked.
    int adOnLaunchButtonWhenClicked = -1;

    bool IsShowing() const
    {
        return (launchButton && launchButton->IsShowing()) || (fullScreenPlacement && fullScreenPlacement->IsShowing());
    }
};
Session<Promotion> s_promotion;
} // namespace

const KQXPromo::Configuration& KQXPromo::Config() { return s_promotion->config; }
void KQXPromo::DebugLog(const std::string& message)
{
    if (Config().DebugOutput) Log::Write(LogType::Log, message);
}

// --- what there is to show -------------------------------------------------------------------------------------------

void KQXPromo::Initialise(Configuration configuration)
{
    auto& promotion = *s_promotion;
    // The object doubles as the mark of being initialised. A later call can only supply a handler
    // that was missing; the rest of its configuration is ignored.
    if (promotion.auxObject) {
        if (!promotion.config.AppHandler) promotion.config.AppHandler = configuration.AppHandler;
        return;
    }
    promotion.config = std::move(configuration);
    auto& config = promotion.config;
    auto host = Krell::Settings::Text(config.DevelopmentMode ? "promoDevelopmentHost" : "promoHost");
    promotion.metadataURL =
        host + "/info?title=lunge&version=" + config.AppVersion + "&country=" + QXCore::GetDeviceISO2CountryCode();
    auto& object = SceneObject::Create("Aux Object For KQ Cross Promo");
    // The managers live on this object, so losing it in a scene change would take them along.
    Scenes::KeepAcrossLoads(object);
    promotion.auxObject = &object;
    promotion.downloads = &object.Add<KQXPDownloadManager>();
    promotion.downloads->Initialise(config.PersistentDataPath);
    promotion.resources = &object.Add<KQXPResourceManager>();
    promotion.resources->Initialise(promotion.downloads, config.PersistentDataPath, kIcons, kFullScreenPictures);
    ServerSync();
}

void KQXPromo::ServerSync()
{
    auto& promotion = *s_promotion;
    // A sync replaces metaData, so none starts while a view is showing ads from it.
    if (promotion.IsShowing() || promotion.syncInProgress) return;
    promotion.syncInProgress = true;
    promotion.resources->DownloadMetaData(promotion.metadataURL, &MetaDataDownloadCallback);
}

// Whatever came of it: an earlier answer may be there.
void KQXPromo::MetaDataDownloadCallback(bool success)
{
    auto& promotion = *s_promotion;
    DebugLog("KQXPromo : MetaDataDownloadCallback: " + ToText(success));
    // Ends the sync early. A null reason ends it without a log line.
    auto stop = [&](const char* why) {
        if (why) DebugLog(std::string("KQXPromo : ") + why);
        promotion.syncInProgress = false;
    };
    // Checked again although ServerSync did so, since a view may have opened while the answer was
    // on its way.
    if (promotion.launchButton && promotion.launchButton->IsShowing())
        return stop("Launch button became active during metadata download");
    if (promotion.IsShowing()) return stop("Full screen view became active during metadata download");
    auto text = promotion.resources->RequestMetaData().value_or("");
    if (text.empty()) return stop("Metadata is null or empty");
    auto& device = Device();
    // Overwrites the earlier list even when parsing yields nothing. The button and the full screen
    // view then stay unavailable until a later sync succeeds.
    promotion.metaData =
        KQXPromoDataParser::ParseMetadata(text, {Config().RouterPropertyName, Config().AppVersion, Config().LanguageId,
                                                 Vector2(float(device.screenWidth), float(device.screenHeight))});
    if (!promotion.metaData) return stop(nullptr);
    if (!promotion.metaData->IsSystemEnabled) return stop("System is disabled!");
    // syncInProgress stays set past this point; KQXPDownloadCompleteCallback clears it when
    // nothing is pending.
    promotion.resources->VerifyAdResources(promotion.metaData->allAds);
}

void KQXPromo::KQXPDownloadCompleteCallback(bool success)
{
    DebugLog("KQXPromo : KQXPDownloadCompleteCallback success: " + ToText(success));
    // Only the last download ends the sync. A failed one counts as finished too, as `success` is
    // merely logged.
    if (s_promotion->downloads->HasPendingDownloads()) return;
    s_promotion->syncInProgress = false;
    TryActivateLaunchButton();
}

// --- the launch button -----------------------------------------------------------------------------------------------

void KQXPromo::TryActivateLaunchButton()
{
    auto& promotion = *s_promotion;
    if (!promotion.metaData || !promotion.metaData->IsSystemEnabled) return;
    // The flag alone doesn't hold the button back: with no download pending the sync is taken as
    // over and the flag is cleared below.
    if (promotion.syncInProgress && promotion.downloads->HasPendingDownloads()) return;
    promotion.syncInProgress = false;
    auto button = promotion.launchButton;
    auto handler = promotion.config.AppHandler;
    if (button && !button->IsShowing() && handler && handler->CanShowLaunchButton())
        button->TryActivateLaunchButton(promotion.metaData->launchButtonMeta, promotion.metaData->allAds);
}
void KQXPromo::LaunchButtonPlacementActive(KQXPromoUI_LaunchButton& button)
{
    s_promotion->launchButton = &button;
    // A button may become active before Initialise, when there are no resources yet. It is only
    // remembered then, and gets its turn from KQXPDownloadCompleteCallback.
    if (s_promotion->resources) s_promotion->resources->TryFailedAgain();
    TryActivateLaunchButton();
}
void KQXPromo::LaunchButtonPlacementInactive(KQXPromoUI_LaunchButton& button)
{
    // Compared first, because a new button may have registered before the old one reports that it
    // is inactive; clearing blindly would lose the new one.
    if (s_promotion->launchButton == &button) s_promotion->launchButton = nullptr;
}
void KQXPromo::OnShowLaunchButton(const KQXPromoAd& ad, int impressionNumber)
{
    if (auto handler = s_promotion->config.AppHandler) handler->OnShowLaunchButton(ad, impressionNumber);
}

// --- the view that fills the screen ----------------------------------------------------------------------------------

void KQXPromo::RegisterFullScreenView(KQXPromoUI_FullScreenPlacement& placement)
{
    s_promotion->fullScreenPlacement = &placement;
}
void KQXPromo::UnregisterFullScreenView(KQXPromoUI_FullScreenPlacement& placement)
{
    if (s_promotion->fullScreenPlacement == &placement) s_promotion->fullScreenPlacement = nullptr;
}

void KQXPromo::FullScreenViewRequestedFromLaunchButton(int adIndex)
{
    auto& promotion = *s_promotion;
    auto handler = promotion.config.AppHandler;
    // Stored before the handler is asked. If the handler refuses, the app can still open the view
    // later on the clicked ad, by passing a negative index to RequestFullScreenView.
    promotion.adOnLaunchButtonWhenClicked = adIndex;
    // The cast turns a negative index into a huge one, so a single comparison rejects both ends of
    // the range.
    if (handler && promotion.metaData && size_t(adIndex) < promotion.metaData->allAds.size() &&
        handler->OnFullScreenViewRequestedFromLaunchButton(promotion.metaData->allAds[size_t(adIndex)]))
        RequestFullScreenView(adIndex);
}
void KQXPromo::RequestFullScreenView(int firstAd)
{
    auto& promotion = *s_promotion;
    if (!promotion.fullScreenPlacement || !promotion.metaData || promotion.metaData->allAds.empty()) return;
    auto& ads = promotion.metaData->allAds;
    // With -1 passed and ad 2 clicked, a list of five opens at 2. If the list has since shrunk to
    // two, or nothing was clicked, the check below makes it 0.
    if (firstAd < 0) firstAd = promotion.adOnLaunchButtonWhenClicked;
    promotion.fullScreenPlacement->Show(ads, size_t(firstAd) < ads.size() ? firstAd : 0,
                                        promotion.metaData->PressToPlayString);
}
void KQXPromo::OnShowFullScreenView(const KQXPromoAd& ad)
{
    if (auto handler = s_promotion->config.AppHandler) handler->OnShowFullScreenView(ad);
}
void KQXPromo::PlayForFreeButtonClicked(const KQXPromoAd& ad)
{
    // Opening the store is left to the app's handler; without one the click does nothing.
    if (auto handler = s_promotion->config.AppHandler) handler->OpenStorePage(ad);
}
void KQXPromo::CloseFullScreenViewClicked()
{
    if (auto handler = s_promotion->config.AppHandler) handler->OnCloseFullScreenView();
}

// --- pictures --------------------------------------------------------------------------------------------------------

Asset<Picture> KQXPromo::RequestIconTexture(const KQXPromoTexture& texture)
{
    // Before Initialise there is no resource manager, so views get an empty picture and must cope
    // with it.
    return s_promotion->resources ? s_promotion->resources->RequestIconTexture(texture) : nullptr;
}
void KQXPromo::ReleaseIconTexture(const Asset<Picture>& texture)
{
    if (s_promotion->resources) s_promotion->resources->ReleaseIconTexture(texture);
}
Asset<Picture> KQXPromo::RequestFullScreenTexture(const KQXPromoTexture& texture)
{
    return s_promotion->resources ? s_promotion->resources->RequestFullScreenTexture(texture) : nullptr;
}
void KQXPromo::ReleaseFullScreenTexture(const Asset<Picture>& texture)
{
    if (s_promotion->resources) s_promotion->resources->ReleaseFullScreenTexture(texture);
}

} // namespace Ostrel
