// The formats of IronSourceAndroid. Each has its own class of the advert plug-in, and its own listener while it is
// enabled.
#pragma once
#include "game/store/ads/ad_listeners.h"
#include "game/store/ads/reload_timer.h"

namespace Krell {

class IronSourceBannerProviderListener : public AdFormatProviderListener {
    TYPE(IronSourceBannerProviderListener)
};
class IronSourceInterstitialProviderListener : public InterstitialProviderListener {
    TYPE(IronSourceInterstitialProviderListener)
};
class IronSourceRewardedVideoProviderListener : public RewardedVideoProviderListener {
    TYPE(IronSourceRewardedVideoProviderListener)
};

class IronSourceAndroidBannerProvider : public BannerProvider {
public:
    using BannerProvider::BannerProvider;

protected:
    bool IsGameDataMissing() const override { return !m_gameData; }
    std::vector<BannerType> BannerTypes() const override;
    void InternalEnable() override;
    void InternalDisable() override;
    bool InternalIsShown(BannerType type) const override;
    void InternalShow(BannerType type) override;
    void InternalHide(BannerType type) override;

private:
    bool IsTypeEnabled(BannerType type) const;
    std::map<BannerType, bool> ConfiguredTypes() const;
    std::map<BannerType, bool> m_enabledTypeList = ConfiguredTypes(); // on: the native side has made it
    Asset<BannerProviderGameData> m_gameData = m_gameDataProvider.GetGameData<BannerProviderGameData>();
};

// Loads the next one as soon as one has closed.
class IronSourceInterstitialProvider : public InterstitialProvider {
public:
    using InterstitialProvider::InterstitialProvider;

protected:
    virtual void InternalInterstitialEnable() = 0; // what the platform needs before anything is loaded
    void InternalEnable() override;
    void InternalDisable() override;
    void InternalOnHidden() override { m_reloadTimer.Reload(true); }
    void InternalOnLoaded(const AdFormatProviderInfo&) override { m_reloadTimer.Reset(); }
    void InternalOnLoadFailed(Text, Text) override { m_reloadTimer.Reload(false); }
    void InternalOnError(Text, Text) override { m_reloadTimer.Reload(false); }

private:
    void LoadStandardInterstitial() { InternalLoad(InterstitialType::Standard); }
    ReloadTimer m_reloadTimer;
    Connection m_load;
};

class IronSourceAndroidInterstitialProvider : public IronSourceInterstitialProvider {
public:
    using IronSourceInterstitialProvider::IronSourceInterstitialProvider;

protected:
    std::vector<InterstitialType> InterstitialTypes() const override;
    void InternalInterstitialEnable() override;
    void InternalDisable() override;
    bool InternalIsLoaded(InterstitialType type) const override;
    void InternalShow(InterstitialType type) override;
    void InternalLoad(InterstitialType type) override;
};

// A video that can't be shown, or closes without a word about the reward, counts as not watched: somebody waits for the
// answer, perhaps a runner who lies on the track. Should it come after all, its reward is a second answer.
class IronSourceRewardedVideoProvider : public RewardedVideoProvider {
public:
    using RewardedVideoProvider::RewardedVideoProvider;

protected:
    void InternalShow(const std::optional<std::string>& identifier) override;
    void InternalOnShown() override;
    void InternalOnHidden() override;
    void InternalOnError(Text errorCode, Text errorMessage) override;
    void InternalReceivedReward(bool isSuccess) override;

private:
    static constexpr float WaitUntilShownSeconds = 10, WaitForFailingReceivedRewardSeconds = 2;
    Routine WaitUntilShown();
    Routine WaitForFailingReceivedReward();
    RoutineHandle m_waitUntilShown, m_waitForFailingReceivedRewardCoroutine;
};

class IronSourceAndroidRewardedVideoProvider : public IronSourceRewardedVideoProvider {
public:
    using IronSourceRewardedVideoProvider::IronSourceRewardedVideoProvider;

protected:
    void InternalEnable() override;
    void InternalDisable() override;
    bool InternalIsAvailable() const override;
    void InternalShow(const std::optional<std::string>& identifier) override;
};

} // namespace Krell
