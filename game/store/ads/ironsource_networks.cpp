/*
 * Tells each mediated network, before the mediator starts, whether the player has withheld
 * consent. Networks with keys in the table get them as "true" or "false" through IronSource's
 * metadata; Audience Network is told through its own settings class.
 */
#include "game/store/ads/ironsource_networks.h"
#include "engine/bridge/bridge.h"

namespace Krell {

using Network = IronSourceAndroidMediatedNetwork;
static constexpr const char* IronSourceNativeClassName = "com.ironsource.mediationsdk.IronSource";

// Every network needs a row, even an empty one: the lookup uses at(), which throws for a type that
// isn't here.
const std::map<MediatedAdNetworkType, std::vector<const char*>> Network::RestrictedKeys = {
    {MediatedAdNetworkType::GoogleAdMob, {"AdMob_TFCD", "AdMob_TFUA"}}, // child-directed, under the age of consent
    {MediatedAdNetworkType::AppLovin, {"AppLovin_AgeRestrictedUser"}},
    {MediatedAdNetworkType::Fyber, {"DT_IsChild", "DT_COPPA"}},
    {MediatedAdNetworkType::FacebookAudienceNetwork, {}}, // has a setting of its own
    {MediatedAdNetworkType::EngineVendorAds, {"EngineVendorAds_coppa"}},
    {MediatedAdNetworkType::BidMachine, {"BidMachine_COPPA"}},
    {MediatedAdNetworkType::InMobi, {"InMobi_AgeRestricted"}},
    {MediatedAdNetworkType::Mintegral, {"Mintegral_COPPA"}},
};

Routine Network::InternalPreAdMediatorInitialisation()
{
    bool isRestricted = !m_adSettings.IsConsented();
    // The flag is the reverse of consent, and is sent either way: without consent
    // AppLovin_AgeRestrictedUser is "true", with it "false".
    for (auto* key : RestrictedKeys.at(MediatedAdNetworkType)) SetMetaData(key, isRestricted);
    if (MediatedAdNetworkType == Krell::MediatedAdNetworkType::GoogleAdMob && isRestricted)
        SetMaxContentRating(MaxContentRating::MAX_AD_CONTENT_RATING_G);
    if (MediatedAdNetworkType == Krell::MediatedAdNetworkType::FacebookAudienceNetwork)
        SetLimitedDataUse(isRestricted ? LimitedDataUse::Enable : LimitedDataUse::Disable);
    // Nothing is awaited, but without this the function would be no coroutine and would have no
    // Routine to return.
    co_return;
}

void Network::SetMetaData(const char* key, std::string_view value)
{
    Bridge::Class(IronSourceNativeClassName).Call("setMetaData", key, value);
}
// The enumerator's name is itself the value sent, so renaming one changes what the network hears.
// The same goes for SetCacheFlag.
void Network::SetMaxContentRating(MaxContentRating rating) { SetMetaData("AdMob_MaxContentRating", NameOf(rating)); }
void Network::SetCacheFlag(MetaCacheFlag flag) { SetMetaData("Facebook_IS_CacheFlag", NameOf(flag)); }
void Network::SetMixedAudience(bool isMixed) { SetMetaData("META_Mixed_Audience", isMixed); }

void Network::SetLimitedDataUse(LimitedDataUse lduFlag)
{
    constexpr int UnitedStates = 1, California = 1000;
    auto settings = Bridge::Class("com.facebook.ads.AdSettings");
    auto limit = [&](int country, int state) {
        settings.Call("setDataProcessingOptions", NativeValue::List{NativeValue("LDU")}, country, state);
    };
    switch (lduFlag) {
    case LimitedDataUse::Disable: return settings.Call("setDataProcessingOptions", NativeValue::List());
    case LimitedDataUse::Enable: return limit(UnitedStates, California);
    // Zero for both leaves it to the network to work out where the player is.
    case LimitedDataUse::UseGeolocation: return limit(0, 0);
    }
    throw std::invalid_argument("lduFlag: Unsupported enum value");
}

} // namespace Krell
