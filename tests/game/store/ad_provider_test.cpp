// In which order the parts of an advert SDK start and end, whatever SDK it is; and what listeners say without anybody
// to listen for.
#include "game/store/ads/ad_listeners.h"
#include "game/store/ads/ironsource_configuration.h"
#include "tests/engine/game_loop.h"

namespace Krell {
namespace {

std::string s_steps;
Routine Step(const char* name)
{
    s_steps += name;
    co_await NextFrame();
}

struct GivenSettings : AdSettings {
    bool areOn = true;
    bool IsInterstitialEnabled(InterstitialType) const override { return areOn; }
    bool IsConsented() const override { return true; }
    bool InternalIsAdFormatEnabled(AdFormatType) const override { return areOn; }
    void InternalShutdown() override {}
};

struct Banners : BannerProvider {
    using BannerProvider::BannerProvider;
    Routine InternalPreAdProviderInitialisation() override { return Step("banners first, "); }
    Routine InternalInitialise() override { return Step("banners, "); }
    void InternalDeinitialise() override { s_steps += "banners end, "; }
    void InternalEnable() override { s_steps += "banners on, "; }
    std::vector<BannerType> BannerTypes() const override { return {BannerType::Standard}; }
    bool InternalIsShown(BannerType) const override { return isShown; }
    void InternalShow(BannerType) override { isShown = true; }
    void InternalHide(BannerType) override { s_steps += IsEnabled() ? "hidden while on, " : "hidden too late, "; }
    bool isShown = false;
};

struct Network : MediatedAdNetwork {
    using MediatedAdNetwork::MediatedAdNetwork;
    Routine InternalPreAdMediatorInitialisation() override { return Step("network first, "); }
    Routine InternalInitialise() override { return Step("network, "); }
    void InternalDeinitialise() override { s_steps += "network ends, "; }
};

struct Sdk : AdMediator {
    using AdMediator::AdMediator;
    AdFormatClasses AdFormatClassTypes() const override { return {{AdFormatType::Banner, &Make<Banners>}}; }
    MediatedAdNetworkClasses MediatedAdNetworkClassTypes() const override
    {
        return {{Krell::MediatedAdNetworkType::Fyber, &Make<Network>}};
    }
    Routine InternalAdMediatorInitialise(PreConfig) override
    {
        s_steps += "SDK, ";
        while (!IsInitialised()) co_await NextFrame();
    }
    void InternalAdMediatorDeinitialise() override { s_steps += "SDK ends, "; }
    void InternalOnAdFormatEnableUpdate(AdFormatType format) override
    {
        s_steps += std::string(NameOf(format)) + " told, ";
    }
};

struct Layers {
    Layers()
    {
        s_steps.clear();
        auto phone = Asset<IronSourceAdConfiguration>::Make();
        auto& networks = phone->m_androidAdProviderConfiguration.m_mediatedAdNetworkConfigurations;
        networks.resize(2);
        networks[0].m_mediatedAdNetworkType = MediatedAdNetworkType::AdColony; // no class for it
        networks[1].m_mediatedAdNetworkType = MediatedAdNetworkType::Fyber;
        configuration.m_adProviderConfigurations = {phone};
        configuration.m_adFormatSupportByAdProvider = {
            {AdProviderType::IronSource, {AdFormatType::Banner, AdFormatType::Interstitial}}};
        sdk.emplace(settings, configuration, AdProviderType::IronSource, RuntimePlatform::Android, hub, gameData);
        sdk->Construct();
        loop.ExpectError(
            "[IronSource] This ad provider does not implement the ad format provider of type Interstitial.");
    }
    std::string Steps() { return std::exchange(s_steps, {}); }

    GameLoop loop;
    GivenSettings settings;
    AdConfiguration configuration;
    AdCallback hub;
    GameDataProvider gameData;
    std::optional<Sdk> sdk;
};

TEST(AdProviderTest, PartsStartAndEndInOrder)
{
    Layers layers;
    auto& sdk = *layers.sdk;
    sdk.StartRoutine(sdk.Initialise(nullptr));
    layers.loop.Frames(5);
    EXPECT_EQ(layers.Steps(), "banners first, network first, SDK, ");
    sdk.StartRoutine(sdk.Initialise(nullptr));
    layers.loop.ExpectError("[IronSource] Ad provider is still initialising.");
    sdk.InitialisationFinished();
    layers.loop.Frames(5);
    EXPECT_EQ(layers.Steps(), "network, banners, banners on, Banner told, ");

    sdk.GetAdFormatProviderHandler(AdFormatType::Banner).As<Banners>()->Show(BannerType::Standard);
    layers.settings.areOn = false;
    layers.settings.OnAdFormatEnableUpdated.Fire(AdFormatType::Banner);
    EXPECT_EQ(layers.Steps(), "hidden while on, Banner told, ");
    sdk.Deinitialise();
    EXPECT_EQ(layers.Steps(), "banners end, network ends, SDK ends, ");
}

TEST(AdProviderTest, OneThatNeverFinishedLeavesItsFormatsAlone)
{
    Layers layers;
    layers.sdk->StartRoutine(layers.sdk->Initialise(nullptr));
    layers.loop.Frames(5);
    layers.Steps();
    layers.sdk->Deinitialise();
    EXPECT_EQ(layers.Steps(), "network ends, SDK ends, ");
}

TEST(AdListenerTest, HasOneControllerForGood)
{
    Layers layers;
    auto& listener = SceneObject::Create("Sdk").Add<AdProviderListener>();
    Send(listener.Owner(), "OnInitialisationFinished");
    layers.loop.ExpectError("The ad listener AdProviderListener doesn't have an ad controller set.");
    listener.Setup(nullptr);
    layers.loop.ExpectError("The ad listener AdProviderListener can't be set with no ad controller.");
    listener.Setup(&*layers.sdk);
    listener.Setup(&*layers.sdk);
    layers.loop.ExpectError("[IronSource] The ad listener is already set.");
    Send(listener.Owner(), "OnInitialisationFinished");
    EXPECT_TRUE(layers.sdk->IsInitialised());
}

#ifdef BUILD_DEVELOPMENT
TEST(AdUtilityTest, WarnsOfWhatDoesntHold)
{
    GameLoop loop;
    Utility::True(true, "nothing to say");
    Utility::True(false, "[IronSource]", "no sound");
    Utility::LogWarning(true, "no picture");
    loop.ExpectError("[Advertisement] [IronSource] no sound");
    loop.ExpectError("[Advertisement] no picture");
}
#endif

TEST(AdUtilityTest, AnAdapterTellsItsSdksVersion)
{
    const std::pair<const char*, const char*> versions[] = {{"4.3.21.1", "4.3.21"}, {"4.3", "4"}, {"4", ""}};
    for (auto& [adapter, sdk] : versions) EXPECT_EQ(VersionExtension::AdapterToSDKVersion(Version(adapter)), sdk);
}

} // namespace
} // namespace Krell
