// AdProvider: an advert SDK, with a format provider for each format that it serves. AdMediator: one that drives the
// networks of others. MediatedAdNetwork: such a network.
//
// Initialise goes through formats, networks, the SDK, networks and formats again, each to its end before the next; then
// the settings switch formats on and off. A provider counts as initialised when its SDK says so:
// InitialisationFinished.
#pragma once
#include "game/store/ads/advertisement.h"

namespace Krell {

inline constexpr RuntimePlatform kRuntimePlatform = RuntimePlatform::Android;

// Of everything here that has routines. They end with it.
class AdvertPart : public Object {
    TYPE(AdvertPart)
};

class AdProvider : public AdvertPart {
public:
    // The class that serves the type on this platform, ready to be initialised; none when there is no such class.
    static std::unique_ptr<AdProvider> Make(QXAdvertisement& advertisement, AdProviderType type);

    AdProvider(QXAdvertisement& advertisement, AdProviderType type);
    ~AdProvider() override;
    virtual void Construct(); // after the constructor: asks the class which formats it has
    AdProviderType Type() const { return m_type; }
    std::string LogPrefix() const { return m_configuration ? m_configuration->LogPrefix() : std::string(); }
    QXAdvertisement& Advertisement() const { return m_advertisement; }
    const AdProviderConfiguration* Configuration() const { return m_configuration; }
    Ref<AdFormatProvider> GetAdFormatProvider(AdFormatType format) const;
    Ref<SceneObject> Listener() const { return m_listener; } // hears the SDK; those of the formats stand below it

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
    virtual std::unique_ptr<AdFormatProvider>
    MakeAdFormatProvider(AdFormatType format) = 0; // none: it has no such class
    virtual Routine InternalInitialise(PreConfig preConfig) = 0;
    virtual void InternalDeinitialise() {}
    virtual void InternalShutdown() {}
    virtual void InternalOnAdFormatEnableUpdate(AdFormatType) {}
    Ref<SceneObject> m_listener;

private:
    void OnAdFormatEnableUpdated(AdFormatType format);

    QXAdvertisement& m_advertisement;
    const AdProviderType m_type;
    const AdProviderConfiguration* m_configuration;
    std::vector<std::unique_ptr<AdFormatProvider>> m_formats;
    bool m_isInitialised = false, m_isInitialising = false;
    Connection m_formatEnableUpdated;
};

class MediatedAdNetwork : public AdvertPart {
public:
    MediatedAdNetwork(const AdProvider& mediator, MediatedAdNetworkType type)
        : m_settings(mediator.Advertisement().AdSettings()), m_type(type)
    {}
    MediatedAdNetworkType Type() const { return m_type; }

    virtual Routine PreAdMediatorInitialisation() { co_return; }
    virtual Routine Initialise() { co_return; }
    virtual void Deinitialise() {}
    virtual void Shutdown() {}

protected:
    const AdSettings& m_settings;
    const MediatedAdNetworkType m_type;
};

class AdMediator : public AdProvider {
public:
    using AdProvider::AdProvider;
    void Construct() override;

protected:
    // None: no such class, the network is left out.
    virtual std::unique_ptr<MediatedAdNetwork> MakeMediatedAdNetwork(MediatedAdNetworkType type) = 0;
    virtual Routine InternalAdMediatorInitialise(PreConfig preConfig) = 0;
    virtual void InternalAdMediatorDeinitialise() {}
    virtual void InternalAdMediatorShutdown() {}
    Routine InternalInitialise(PreConfig preConfig) final;
    void InternalDeinitialise() final;
    void InternalShutdown() final;
    std::vector<std::unique_ptr<MediatedAdNetwork>> m_networks;
};

} // namespace Krell
