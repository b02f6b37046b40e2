// AdFormatProvider: one format of one advert provider: InterstitialProvider, BannerProvider, RewardedVideoProvider.
//
// The settings switch it on and off; while it is off it hears neither the native side nor the game. Requests that make
// no sense now (to show what isn't loaded) are ignored: ask first.
#pragma once
#include "game/store/ads/ad_provider.h"
#include <set>

namespace Krell {

class AdFormatProvider : public IAdController {
public:
    using Type = AdCallback::Type;
    using Text = const std::string&;

    AdFormatProvider(Krell::AdFormatType format, AdSettings& adSettings, const AdProviderConfiguration& configuration,
                     const PlatformAdProviderConfiguration& platformConfiguration, AdCallback& adCallback,
                     const GameDataProvider& gameDataProvider);
    const Krell::AdFormatType AdFormatType;
    std::string LogPrefix() const override; // "[IronSource] [Banner]"

    // --- for the provider
    bool IsEnabled() const { return m_isEnabled; }
    void Enable();
    void Disable();
    Routine PreAdProviderInitialisation() { return InternalPreAdProviderInitialisation(); }
    Routine Initialise() { return InternalInitialise(); }
    void Deinitialise() { InternalDeinitialise(); }
    void Shutdown() { InternalShutdown(); }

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
    virtual Routine InternalPreAdProviderInitialisation() { co_return; }
    virtual Routine InternalInitialise() { co_return; }
    virtual void InternalDeinitialise() {}
    virtual void InternalShutdown() {}
    virtual void InternalEnable() {}
    virtual void InternalDisable() {}
    virtual void InternalOnShown() {}
    virtual void InternalOnHidden() {}
    virtual void InternalOnLoaded(const AdFormatProviderInfo&) {}
    virtual void InternalOnLoadFailed(Text /*errorCode*/, Text /*errorMessage*/) {}
    virtual void InternalOnClicked() {}
    virtual void InternalOnError(Text /*errorCode*/, Text /*errorMessage*/) {}
    // The name by which the native side knows the type. None, and an error, for one that isn't served here.
    template<class T> std::optional<std::string_view> TryGetTypeName(const std::vector<T>& served, T type) const
    {
        if (std::ranges::count(served, type)) return NameOf(type);
        Utility::LogError(LogPrefix(), Format("No name set for {0} type.", NameOf(type)));
        return std::nullopt;
    }

    AdSettings& m_adSettings;
    const AdProviderConfiguration& m_configuration;
    const PlatformAdProviderConfiguration& m_platformConfiguration;
    AdCallback& m_adCallback;
    const GameDataProvider& m_gameDataProvider;

private:
    bool m_isEnabled = false;
};

class InterstitialProvider : public AdFormatProvider {
public:
    using AdFormatProvider::AdFormatProvider;
    void Load(InterstitialType type);
    void Show(InterstitialType type);
    bool IsLoaded(InterstitialType type) const;
    bool IsInterstitialTypeEnabled(InterstitialType type) const { return m_enabledTypes.contains(type); }
    std::optional<InterstitialType> InterstitialTypeFromName(std::string_view name) const; // none of another provider's
    std::optional<std::string_view> TryGetInterstitialTypeName(InterstitialType type) const
    {
        return TryGetTypeName(InterstitialTypes(), type);
    }

protected:
    virtual std::vector<InterstitialType> InterstitialTypes() const = 0;
    virtual bool InternalIsLoaded(InterstitialType type) const = 0;
    virtual void InternalShow(InterstitialType type) = 0;
    virtual void InternalLoad(InterstitialType type) = 0;
    virtual void InternalInterstitialTypeEnable(InterstitialType) {}
    virtual void InternalInterstitialTypeDisable(InterstitialType) {}
    void InternalDeinitialise() override;
    bool IsHeard(Type type) const override;
    void InternalEnable() override;
    void InternalDisable() override;

private:
    void OnTypeEnableUpdated(InterstitialType type);
    void SetTypeEnabled(InterstitialType type, bool isEnabled);
    std::set<InterstitialType> m_enabledTypes;
    Connection m_typeEnableUpdated;
};

// Whether the player has earned the reward is told once a video, after it has closed.
class RewardedVideoProvider : public AdFormatProvider {
public:
    using AdFormatProvider::AdFormatProvider;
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
    using AdFormatProvider::AdFormatProvider;
    void Show(BannerType type);
    void Hide(BannerType type);
    bool IsShown(BannerType type) const { return IsEnabled() && InternalIsShown(type); }
    std::optional<std::string_view> TryGetBannerTypeName(BannerType type) const
    {
        return TryGetTypeName(BannerTypes(), type);
    }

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
