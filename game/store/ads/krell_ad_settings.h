// KrellAdSettings: what the game answers to the advert library. Whoever has paid sees no banners and no adverts between
// two pages; videos for a reward stay.
#pragma once
#include "game/store/ads/ad_format_provider.h"
#include "game/store/ads/applovin_max_configuration.h"

namespace Krell {

class KrellAdSettings : public AdSettings {
    TYPE(KrellAdSettings)
public:
    static inline Session<bool> HasUserPaid; // as the game's server has it

    KrellAdSettings();
    static bool IsPayingUser();
    bool IsInterstitialEnabled(InterstitialType type) const override;
    bool IsConsented() const override;

protected:
    bool InternalIsAdFormatEnabled(AdFormatType format) const override;
    void InternalShutdown() override;

private:
    enum class ConsentState { NotSet, Consented, NotConsented };
    void Event_OnRemoveAdsUpdated();
    void Event_LegalAccessGranted();
    bool IsConsentGone() const { return m_consentState == ConsentState::Consented && !IsConsented(); }
    ConsentState m_consentState = ConsentState::NotSet;
};

class KrellBannerProviderGameData : public BannerProviderGameData {
    TYPE(KrellBannerProviderGameData)
public:
    bool IsPlacedAtTheBottom(BannerType type) const override;
    float TopSafeAreaPercentage() const override { return TopSafeAreaPercentageConst; }
    float BottomSafeAreaPercentage() const override { return BottomSafeAreaPercentageConst; }
    static int GetBottomHeightInPixels(); // of what a banner covers

private:
    static constexpr float TopSafeAreaPercentageConst = 1, BottomSafeAreaPercentageConst = 0.7f;
    static constexpr float BannerAdHeightInNativeUnit = 50;
};

class KrellAppLovinMaxGameData : public AppLovinMaxGameData {
    TYPE(KrellAppLovinMaxGameData)
public:
    bool IsRestrictedAge() const override;
};

// Banner adverts beside a page. The page says which one it has room for when it is shown, and again when it is hidden.
struct AdvertUtility {
    static bool ShowBannerAdvert(BannerType) { return false; } // this game shows none
    static void ShowBannerAdvert(BannerType type, AdBannerPlacement placement);
    static void HideBannerAdvert(BannerType type);
};

} // namespace Krell
