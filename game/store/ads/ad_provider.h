// AdProvider: an advert SDK, with a format provider for each format that it serves. AdMediator: one that drives the
// networks of others. MediatedAdNetwork: such a network.
//
// Initialise goes through formats, networks, the SDK, networks and formats again, each to its end before the next; then
// the settings switch formats on and off. A provider counts as initialised when its SDK says so:
// InitialisationFinished.
#pragma once
#include "game/store/ads/advertisement.h"

namespace Krell {

// Who hears the native side. What it says in the log begins with its prefix.
class IAdController : public Object {
    TYPE(IAdController)
public:
    virtual std::string LogPrefix() const = 0;
};

// Makes a format provider: one of a class table.
using AdFormatClass = std::unique_ptr<AdFormatProvider>(AdFormatType, AdSettings&, const AdProviderConfiguration&,
                                                        const PlatformAdProviderConfiguration&, AdCallback&,
                                                        const GameDataProvider&);

class AdProvider : public IAdController {
public:
    AdProvider(AdSettings& adSettings, const AdConfiguration& adConfiguration, Krell::AdProviderType adProviderType,
               RuntimePlatform platform, AdCallback& adCallback, const GameDataProvider& gameDataProvider);
    ~AdProvider() override;
    virtual void Construct(); // after the constructor: makes the formats, whose classes the derived class knows
    const Krell::AdProviderType AdProviderType;
    std::string LogPrefix() const override { return m_configuration ? m_configuration->LogPrefix() : std::string(); }
    Ref<AdFormatProvider> GetAdFormatProviderHandler(AdFormatType format) const;

    using PreConfig = const QXAdvertisement::IPreConfig*;
    Routine Initialise(PreConfig preConfig);
    bool IsInitialised() const { return m_isInitialised; }
    void Deinitialise();
    void Shutdown();

    // --- told by the SDK
    void InitialisationFinished();
    void ImpressionSuccess(const std::string& monetizationNetwork, double eventRevenue,
                           const std::string& revenueCurrency);

protected:
    using AdFormatClasses = std::map<AdFormatType, AdFormatClass*>;
    virtual AdFormatClasses AdFormatClassTypes() const = 0;
    virtual Routine InternalInitialise(PreConfig preConfig) = 0;
    virtual void InternalDeinitialise() {}
    virtual void InternalShutdown() {}
    virtual void InternalOnAdFormatEnableUpdate(AdFormatType) {}

    AdSettings& m_adSettings;
    const AdConfiguration& m_adConfiguration;
    const AdProviderConfiguration* const m_configuration; // without one of them it has no formats
    const PlatformAdProviderConfiguration* const m_platformConfiguration;
    AdCallback& m_adCallback;
    const GameDataProvider& m_gameDataProvider;

private:
    void OnAdFormatEnableUpdated(AdFormatType format);

    std::vector<std::unique_ptr<AdFormatProvider>> m_formats;
    bool m_isInitialised = false, m_isInitialising = false;
    Connection m_formatEnableUpdated;
};

class MediatedAdNetwork : public IAdController {
public:
    MediatedAdNetwork(AdSettings& adSettings, const AdConfiguration& adConfiguration,
                      const AdProviderConfiguration& mediatorConfiguration,
                      const PlatformAdMediatorConfiguration& platformConfiguration, Krell::MediatedAdNetworkType type,
                      const GameDataProvider& gameDataProvider);
    const Krell::MediatedAdNetworkType MediatedAdNetworkType;
    std::string LogPrefix() const override { return m_configuration.LogPrefix(); }

    Routine PreAdMediatorInitialisation() { return InternalPreAdMediatorInitialisation(); }
    Routine Initialise() { return InternalInitialise(); }
    void Deinitialise() { InternalDeinitialise(); }
    void Shutdown() { InternalShutdown(); }

protected:
    virtual Routine InternalPreAdMediatorInitialisation() { co_return; }
    virtual Routine InternalInitialise() { co_return; }
    virtual void InternalDeinitialise() {}
    virtual void InternalShutdown() {}

    AdSettings& m_adSettings;
    const MediatedAdNetworkConfiguration& m_configuration;
};

class AdMediator : public AdProvider {
public:
    using AdProvider::AdProvider;
    void Construct() override;

protected:
    using MediatedAdNetworkClass = std::unique_ptr<MediatedAdNetwork>(AdSettings&, const AdConfiguration&,
                                                                      const AdProviderConfiguration&,
                                                                      const PlatformAdMediatorConfiguration&,
                                                                      MediatedAdNetworkType, const GameDataProvider&);
    using MediatedAdNetworkClasses = std::map<MediatedAdNetworkType, MediatedAdNetworkClass*>;
    virtual MediatedAdNetworkClasses MediatedAdNetworkClassTypes() const = 0; // other networks are left out
    virtual Routine InternalAdMediatorInitialise(PreConfig preConfig) = 0;
    virtual void InternalAdMediatorDeinitialise() {}
    virtual void InternalAdMediatorShutdown() {}
    Routine InternalInitialise(PreConfig preConfig) final;
    void InternalDeinitialise() final;
    void InternalShutdown() final;

private:
    std::vector<std::unique_ptr<MediatedAdNetwork>> m_networks;
};

// What there is on this platform.
struct PlatformConstant {
    using AdProviderClass = std::unique_ptr<AdProvider>(AdSettings&, const AdConfiguration&, AdProviderType,
                                                        RuntimePlatform, AdCallback&, const GameDataProvider&);
    static std::map<AdProviderType, AdProviderClass*> AdProviderClassTypes();
    static constexpr RuntimePlatform GetRuntimePlatform() { return RuntimePlatform::Android; }
};

} // namespace Krell
