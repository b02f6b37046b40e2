// The networks that IronSource mediates on a phone. Each wants to hear in its own words, before the SDK starts, that
// the player gets no personal adverts.
#pragma once
#include "game/store/ads/ad_provider.h"

namespace Krell {

class IronSourceAndroidMediatedNetwork : public MediatedAdNetwork {
public:
    using MediatedAdNetwork::MediatedAdNetwork;
    static const std::map<Krell::MediatedAdNetworkType, std::vector<const char*>> RestrictedKeys; // of all there are

    static void SetMetaData(const char* key, std::string_view value);
    static void SetMetaData(const char* key, std::same_as<bool> auto value)
    {
        SetMetaData(key, std::string_view(value ? "true" : "false"));
    }

    // --- of Google AdMob
    enum class MaxContentRating {
        MAX_AD_CONTENT_RATING_G,
        MAX_AD_CONTENT_RATING_PG,
        MAX_AD_CONTENT_RATING_T,
        MAX_AD_CONTENT_RATING_MA
    };
    static void SetMaxContentRating(MaxContentRating rating);

    // --- of Audience Network
    enum class LimitedDataUse { Disable, Enable, UseGeolocation };
    enum class MetaCacheFlag { ICON, IMAGE, NONE, VIDEO, ALL };
    static void SetLimitedDataUse(LimitedDataUse lduFlag);
    static void SetCacheFlag(MetaCacheFlag flag);
    static void SetMixedAudience(bool isMixed);

protected:
    Routine InternalPreAdMediatorInitialisation() override;
};
ENUM(IronSourceAndroidMediatedNetwork::MaxContentRating, MAX_AD_CONTENT_RATING_G, MAX_AD_CONTENT_RATING_PG,
     MAX_AD_CONTENT_RATING_T, MAX_AD_CONTENT_RATING_MA)
ENUM(IronSourceAndroidMediatedNetwork::MetaCacheFlag, ICON, IMAGE, NONE, VIDEO, ALL)

} // namespace Krell
