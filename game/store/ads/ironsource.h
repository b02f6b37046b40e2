// IronSourceAndroid: the advert provider of a phone. It drives the studio's advert plug-in, which mediates the networks
// of others. Consent is told to all of them before the SDK starts, and then never again: it lasts until the next
// launch.
#pragma once
#include "game/store/ads/ad_listeners.h"
#include "game/store/ads/ironsource_configuration.h"

namespace Krell {

struct IronSourcePreConfig : QXAdvertisement::IPreConfig {
    IronSourcePreConfig() : IPreConfig(Krell::AdProviderType::IronSource) {}
    bool InitialiseAdQuality = false;
};

class IronSourceListener : public AdProviderListener {
    TYPE(IronSourceListener)
};

class IronSourceAndroid : public AdMediator {
public:
    using AdMediator::AdMediator;
    static bool IsPluginThere();

protected:
    static constexpr bool EnableAdQualityWithoutPreConfig = true;
    AdFormatClasses AdFormatClassTypes() const override;
    MediatedAdNetworkClasses MediatedAdNetworkClassTypes() const override;
    Routine InternalAdMediatorInitialise(PreConfig preConfig) override;
    void InternalAdMediatorDeinitialise() override;
    void InternalAdMediatorShutdown() override;
};

} // namespace Krell
