// What designers write into the adverts' configuration, and what they are told of their slips.
#include "game/store/ads/applovin_max_configuration.h"
#include "game/store/ads/ironsource_configuration.h"
#include "tests/engine/game_loop.h"

namespace Krell {
namespace {

using enum AdFormatType;
using Types = std::vector<AdProviderType>;
constexpr auto Iron = AdProviderType::IronSource, Max = AdProviderType::AppLovinMax;

TEST(AdConfigurationTest, ProvidersComeInTheOrderOfTheirConfigurations)
{
    GameLoop loop;
    AdConfiguration configuration;
    configuration.m_adFormatSupportByAdProvider = {{Iron, {RewardedVideo, Interstitial}}, {Max, {Banner}}};
    EXPECT_EQ(configuration.GetAdProviderTypes(), (Types{Iron, Max}));
    configuration.m_adProviderConfigurations = {Asset<AppLovinMaxConfiguration>::Make(),
                                                Asset<IronSourceAdConfiguration>::Make()};
    EXPECT_EQ(configuration.GetAdProviderTypes(), (Types{Max, Iron}));
    configuration.m_adProviderConfigurations.pop_back();
    EXPECT_EQ(configuration.GetAdProviderTypes(), (Types{Iron, Max})) << "one without a configuration";
    EXPECT_FALSE(configuration.IsAdFormatTypeSupportedByAdProviderType(Banner, Iron));
    EXPECT_FALSE(configuration.GetAdProviderConfiguration<IronSourceAdConfiguration>(Max)) << "of another class";
    EXPECT_FALSE(configuration.GetAdProviderConfiguration<IronSourceAdConfiguration>(Iron));
    loop.ExpectError("No configuration exists of ad provider IronSourceAdConfiguration.");
    configuration.m_adFormatSupportByAdProvider[1].m_adFormatTypes.push_back(Interstitial);
    configuration.Validate();
    loop.ExpectError("The ad format Interstitial is served twice");
}

TEST(AdConfigurationTest, TellsOfUnitsAndVersionsThatAreMissing)
{
    GameLoop loop;
    AppLovinMaxAndroidConfiguration phone;
    phone.m_bannerAdUnitIDs = {{BannerType::Standard, "a"}, {BannerType::Standard, "b"}};
    phone.m_interstitialAdUnitIDs = {{InterstitialType::Standard, "c"}};
    phone.m_interstitialRestrictedAdUnitIDs = {{InterstitialType::CrossPromotion, "d"},
                                               {InterstitialType::Standard, "e"}};
    phone.m_mediatedAdNetworkConfigurations.resize(2);
    for (auto& network : phone.m_mediatedAdNetworkConfigurations)
        network.m_mediatedAdNetworkType = MediatedAdNetworkType::GoogleAdMob;
    phone.Validate();
    loop.ExpectError("[AppLovinMax] [Android] You have more than one ad unit ID set for Standard type.");
    loop.ExpectError("You need to set a version of the ad mediator sdk.");
    loop.ExpectError("The Google AdMob unit ad ID needs to be set");
    EXPECT_EQ(phone.GetBannerAdUnitID(BannerType::Standard, true), "a");
    EXPECT_EQ(phone.GetBannerAdUnitID(BannerType::Standard, false), "");
    loop.ExpectError("No ad unit ID set for Standard type.");
    EXPECT_EQ(phone.GetInterstitialTypes(),
              (std::vector{InterstitialType::Standard, InterstitialType::CrossPromotion}));
}

} // namespace
} // namespace Krell
