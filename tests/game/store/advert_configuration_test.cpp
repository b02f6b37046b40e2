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
    auto iron = Asset<IronSourceAdConfiguration>::Make();
    auto max = Asset<AppLovinMaxConfiguration>::Make();
    using Assets = std::vector<Asset<AdProviderConfiguration>>;
    const struct {
        Assets configurations;
        Types expected;
    } cases[] = {{{}, {Iron, Max}}, {{max, iron}, {Max, Iron}}, {{max}, {Iron, Max}}};
    for (auto& [configurations, expected] : cases) {
        AdConfiguration adverts;
        adverts.m_adFormatSupportByAdProvider = {{Iron, {RewardedVideo, Interstitial}}, {Max, {Banner}}};
        adverts.m_adProviderConfigurations = configurations;
        EXPECT_EQ(adverts.GetAdProviderTypes(), expected);
        adverts.m_adProviderConfigurations = {iron};
        EXPECT_EQ(adverts.GetAdProviderTypes(), expected) << "kept from the first look on";
    }
}

TEST(AdConfigurationTest, TellsWhoServesWhatAndWhatIsMissing)
{
    GameLoop loop;
    AdConfiguration adverts;
    adverts.m_adFormatSupportByAdProvider = {{Max, {Banner}}, {Max, {RewardedVideo, Banner}}};
    adverts.m_adProviderConfigurations = {Asset<AppLovinMaxConfiguration>::Make()};
    EXPECT_EQ(adverts.GetAdFormatTypesSupportedByAdProviderType(Max), (std::vector{Banner, RewardedVideo, Banner}));
    EXPECT_FALSE(adverts.IsAdFormatTypeSupportedByAdProviderType(Banner, Iron));
    EXPECT_FALSE(adverts.TryGetAdProviderTypeByAdFormatTypeSupported(Interstitial));
    EXPECT_TRUE(adverts.GetAdFormatTypesSupportedByAdProviderType(Iron).empty());
    loop.ExpectError("No ad format type set for ad provider type IronSource");
    EXPECT_FALSE(adverts.GetAdProviderConfiguration<IronSourceAdConfiguration>(Max)) << "of another class";
    EXPECT_FALSE(adverts.GetAdProviderConfiguration<IronSourceAdConfiguration>(Iron));
    loop.ExpectError("No configuration exists of ad provider IronSourceAdConfiguration.");
    adverts.Validate();
    loop.ExpectError("The ad format Banner is served twice");
}

// An application behind either key may lack units. Copies of a configuration look into their own networks.
TEST(AdConfigurationTest, APhoneShowsWhatEitherApplicationHas)
{
    GameLoop loop;
    auto phone = std::make_unique<IronSourceAndroidAdConfiguration>();
    phone->m_restrictedAdUnitIds.m_bannerRectangle = true;
    phone->m_mediatedAdNetworkConfigurations.resize(1);
    EXPECT_TRUE(phone->DoesMediatedAdNetworkConfigurationExist(MediatedAdNetworkType::FacebookAudienceNetwork));
    auto copy = *phone;
    phone.reset();
    EXPECT_TRUE(copy.GetInterstitialTypes().empty());
    EXPECT_EQ(copy.GetBannerTypes(), std::vector{BannerType::MediumRectangle});
    using Network = IronSourceMediatedAdNetworkConfiguration;
    EXPECT_EQ(copy.GetMediatedAdNetworkConfiguration<Network>(MediatedAdNetworkType::FacebookAudienceNetwork),
              &copy.m_mediatedAdNetworkConfigurations[0]);
    EXPECT_FALSE(copy.GetMediatedAdNetworkConfiguration<Network>(MediatedAdNetworkType::Fyber));
    loop.ExpectError("No mediated ad network configuration of class type IronSourceMediatedAdNetworkConfiguration set "
                     "for mediated ad network type Fyber.");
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
