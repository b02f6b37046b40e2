// AdFormatProvider: one format of one advert provider: InterstitialProvider, BannerProvider, RewardedVideoProvider.
//
// The settings switch it on and off; while it is off it hears neither the native side nor the game. Requests that make
// no sense now (to show what isn't loaded) are ignored: ask first.
#pragma once
#include "game/store/ads/ad_provider.h"
#include <set>

namespace Krell {

class AdFormatProvider : public AdvertPart {
public:
    using Type = AdCallback::Type;
    using Text = const std::string&;

    AdFormatProvider(AdProvider& provider, AdFormatType format) : m_provider(provider), m_format(format) {}
    AdFormatType Format() const { return m_format; }
    std::string LogPrefix() const; // "[IronSource] [Banner]"

    // --- for the provider
    bool IsEnabled() const { return m_isEnabled; }
    void Enable();
    void Disable();
    virtual Routine PreAdProviderInitialisation() { co_return; }
    virtual Routine Initialise() { co_return; }
    virtual void Deinitialise() {}
    virtual void Shutdown() {}

    // --- told by the native side; interstitials name their type
    void Shown(Type type = {});
    void Hidden(Type type = {});
    void Loaded(Text adNetwork, Type type = {});
    void LoadFailed(Text errorCode, Text errorMessage, Type type = {});
    void Clicked(Type type = {});
    void Error(Text errorCode, Text errorMessage, Type type = {});
    void Revenue(double revenue, Text revenuePrecision, Text networkName, Type type = {});

protected:
    virtual bool IsGameDataMissing() const { return false; } // then it is never enabled
    virtual bool IsHeard(Type) const { return m_isEnabled; }
    virtual void InternalEnable() {}
    virtual void InternalDisable() {}
    virtual void InternalOnShown() {}
    virtual void InternalOnHidden() {}
    virtual void InternalOnLoaded(const AdFormatProviderInfo&) {}
    virtual void InternalOnLoadFailed(Text /*errorCode*/, Text /*errorMessage*/) {}
    virtual void InternalOnClicked() {}
    virtual void InternalOnError(Text /*errorCode*/, Text /*errorMessage*/) {}
    AdCallback& Callback() const { return m_provider.Advertisement().AdCallback; }

    AdProvider& m_provider;

private:
    const AdFormatType m_format;
    bool m_isEnabled = false;
};

class InterstitialProvider : public AdFormatProvider {
public:
    explicit InterstitialProvider(AdProvider& provider) : AdFormatProvider(provider, AdFormatType::Interstitial) {}
    void Load(InterstitialType type);
    void Show(InterstitialType type);
    bool IsLoaded(InterstitialType type) const;
    bool IsInterstitialTypeEnabled(InterstitialType type) const { return m_enabledTypes.contains(type); }
    void Deinitialise() override;

protected:
    virtual std::vector<InterstitialType> InterstitialTypes() const = 0;
    virtual bool InternalIsLoaded(InterstitialType type) const = 0;
    virtual void InternalShow(InterstitialType type) = 0;
    virtual void InternalLoad(InterstitialType type) = 0;
    virtual void InternalInterstitialTypeDisable(InterstitialType) {}
    bool IsHeard(Type type) const override;
    void InternalEnable() override;
    void InternalDisable() override;

private:
    void OnTypeEnableUpdated(InterstitialType type);
    void DisableType(InterstitialType type);
    std::set<InterstitialType> m_enabledTypes;
    Connection m_typeEnableUpdated;
};

// Whether the player has earned the reward is told once a video, after it has closed.
class RewardedVideoProvider : public AdFormatProvider {
public:
    explicit RewardedVideoProvider(AdProvider& provider) : AdFormatProvider(provider, AdFormatType::RewardedVideo) {}
    void Show(const std::optional<std::string>& identifier = {});
    bool IsAvailable() const { return IsEnabled() && InternalIsAvailable(); }
    void ReceivedReward(bool isSuccess); // told by the native side

protected:
    virtual bool InternalIsAvailable() const = 0;
    virtual void InternalShow(const std::optional<std::string>& identifier) = 0;
    virtual void InternalReceivedReward(bool /*isSuccess*/) {}
    void InternalOnShown() override { m_isShown = true; }
    void InternalOnHidden() override;
    bool IsRewardReceived() const { return m_isRewardReceived; }

private:
    void ReportReward();
    bool m_isShown = false, m_isRewardReceived = false, m_isSuccess = false;
};

class BannerProvider : public AdFormatProvider {
public:
    explicit BannerProvider(AdProvider& provider) : AdFormatProvider(provider, AdFormatType::Banner) {}
    void Show(BannerType type);
    void Hide(BannerType type);
    bool IsShown(BannerType type) const { return IsEnabled() && InternalIsShown(type); }

protected:
    virtual std::vector<BannerType> BannerTypes() const = 0;
    virtual bool InternalIsShown(BannerType type) const = 0;
    virtual void InternalShow(BannerType type) = 0;
    virtual void InternalHide(BannerType type) = 0;
    void InternalDisable() override;
};

// Where banners stand on the screen.
class BannerProviderGameData : public GameData {
    TYPE(BannerProviderGameData)
public:
    virtual bool IsPlacedAtTheBottom(BannerType type) const = 0;
    virtual float TopSafeAreaPercentage() const = 0;
    virtual float BottomSafeAreaPercentage() const = 0;
};

} // namespace Krell
