/*
 * Answers the advert library's questions about which formats are on, from payment, consent and
 * device support, and tells it when an answer may have changed. It also supplies the banner's
 * position and height and the page strip beneath it. Answers are worked out afresh at each
 * question; only the last consent state is remembered, to notice a withdrawal.
 */
#include "game/store/ads/krell_ad_settings.h"
#include "engine/device/device.h"
#include "game/core/qx_core.h"
#include "game/foundation/device_classes.h"
#include "game/foundation/event_dispatch.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/plugin_controller.h"
#include "game/store/vendor.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include <cmath>

namespace Krell {

DESCRIBE(KrellAdSettings, AdSettings) { MEMBERS(Event_OnRemoveAdsUpdated, Event_LegalAccessGranted) }
DESCRIBE(KrellBannerProviderGameData, BannerProviderGameData) {}
DESCRIBE(KrellAppLovinMaxGameData, AppLovinMaxGameData) {}

static bool AreAdsSupported() { return SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::Ads); }

KrellAdSettings::KrellAdSettings()
{
    // Each name registered here has its Event_ method among the described members above; the names
    // have to stay in step.
    QXEventDispatch::RegisterInterest("OnRemoveAdsUpdated", this);
    QXEventDispatch::RegisterInterest("LegalAccessGranted", this);
}
void KrellAdSettings::InternalShutdown() { QXEventDispatch::UnregisterAllInterests(this); }

// Either is enough: a purchase made in this session counts at once, even if HasUserPaid doesn't
// show it yet.
bool KrellAdSettings::IsPayingUser() { return *HasUserPaid || Vendor::HasRealMoneyPurchaseBeenMadeThisSession(); }
bool KrellAdSettings::IsConsented() const { return LungeLegalPlugin::ConsentedBehaviouralAds(); }

static bool CantSay(std::string_view kind, std::string_view name)
{
    Utility::LogError(
        Format("Ad settings doesn't support the {0} {1} yet so it can't say if it's enabled or not.", kind, name));
    return false;
}
bool KrellAdSettings::InternalIsAdFormatEnabled(AdFormatType format) const
{
    // Compares the state last recorded by Event_LegalAccessGranted with the present answer. A
    // player recorded as NotSet or NotConsented has nothing to withdraw and isn't shut out here.
    if (IsConsentGone()) return false; // the SDK would hear of it at the next start
    if (format == AdFormatType::Banner) return !IsPayingUser();
    if (format == AdFormatType::RewardedVideo) return AreAdsSupported();
    return CantSay("ad format type", NameOf(format));
}
bool KrellAdSettings::IsInterstitialEnabled(InterstitialType type) const
{
    if (IsConsentGone() || !AreAdsSupported() || type == InterstitialType::CrossPromotion) return false;
    if (type == InterstitialType::Standard) return !IsPayingUser();
    return CantSay("interstitial type", NameOf(type));
}

void KrellAdSettings::Event_OnRemoveAdsUpdated()
{
    // Without advert support the interstitial answer is false whoever has paid, so there is no
    // change to tell. The banner answer doesn't depend on support.
    if (AreAdsSupported()) OnInterstitialTypeEnableUpdated.Fire(InterstitialType::Standard);
    OnAdFormatEnableUpdated.Fire(AdFormatType::Banner);
}
void KrellAdSettings::Event_LegalAccessGranted()
{
    auto state = IsConsented() ? ConsentState::Consented : ConsentState::NotConsented;
    // The new state is stored before anybody is told, so listeners who ask back see it. The first
    // event always fires, as NotSet equals neither state; a repeated one doesn't.
    if (std::exchange(m_consentState, state) != state) OnConsentUpdated.Fire();
}

// --- banners ---------------------------------------------------------------------------------------------------------

bool KrellBannerProviderGameData::IsPlacedAtTheBottom(BannerType type) const
{
    if (type == BannerType::Standard || type == BannerType::MediumRectangle) return true;
    QXOutput::LogError("We don't know if " + ToText(int(type)) + " type is placed at the bottom.");
    return false;
}
int KrellBannerProviderGameData::GetBottomHeightInPixels()
{
    float banner = float(QXCore::GetPixelsFromNativeUnitDistance(BannerAdHeightInNativeUnit));
    // With safeTop at 100 and a banner of 150 pixels this gives 70 + 150 = 220.
    float height = Device().safeTop * BottomSafeAreaPercentageConst + banner;
    return int(std::nearbyint(double(height))); // halves to the even neighbour
}

// A standard banner lies at the foot of the page, on a strip of its own.
void AdvertUtility::ShowBannerAdvert(BannerType type, AdBannerPlacement placement)
{
    if (!ShowBannerAdvert(type)) return;
    QXPluginController::AdBannerPlacement = placement;
    if (type == BannerType::Standard)
        OverlaySystem::Instance().ShowPage(
            OverlayPageIdentifier::banner,
            OverlayBannerParameters{KrellBannerProviderGameData::GetBottomHeightInPixels()});
}
void AdvertUtility::HideBannerAdvert(BannerType type)
{
    if (type == BannerType::Standard) OverlaySystem::Instance().HidePage(OverlayPageIdentifier::banner);
    auto adverts = ProcessManager::GetSystemSafe<QXAdvertisement>();
    // The advert system or an enabled banner provider may be missing; the strip has been taken
    // down by then in any case.
    if (auto banners = adverts ? adverts->GetEnabledBannerProvider() : nullptr) banners->Hide(type);
}

bool KrellAppLovinMaxGameData::IsRestrictedAge() const { return LungeLegalPlugin::RestrictedAgeMode(); }

} // namespace Krell
