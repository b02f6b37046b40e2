/*
 * Builds a provider's formats and a mediator's networks from the configuration and leads them
 * through their life: Construct, Initialise, Deinitialise, Shutdown. The base class owns the order
 * of the steps and derived classes fill in the hooks; AdMediator puts its networks into those same
 * hooks. Once started, formats follow the settings, both through a signal and through one first
 * pass over them all.
 */
#include "game/store/ads/ad_provider.h"
#include "game/store/ads/ad_format_provider.h"
#include "game/store/ads/ironsource.h"
#include "game/store/ads/stub_adverts.h"

namespace Krell {

DESCRIBE(IAdController, Object) {}

std::map<AdProviderType, PlatformConstant::AdProviderClass*> PlatformConstant::AdProviderClassTypes()
{
    // Decided at run time. The stub stands under the same key as the real mediator, so whoever
    // looks up the table needs no case for a missing plug-in.
    if (IronSourceAndroid::IsPluginThere()) return {{AdProviderType::IronSource, &Make<IronSourceAndroid>}};
    return {{AdProviderType::IronSource, &Make<StubAdMediator>}};
}

// The platform's configuration is looked up through m_configuration, so that member must stay
// declared before m_platformConfiguration: members are initialised in the order of declaration.
// Either pointer may end up null.
AdProvider::AdProvider(AdSettings& adSettings, const AdConfiguration& adConfiguration,
                       Krell::AdProviderType adProviderType, RuntimePlatform platform, AdCallback& adCallback,
                       const GameDataProvider& gameDataProvider)
    : AdProviderType(adProviderType), m_adSettings(adSettings), m_adConfiguration(adConfiguration),
      m_configuration(adConfiguration.GetAdProviderConfiguration<AdProviderConfiguration>(adProviderType)),
      m_platformConfiguration(
          m_configuration
              ? m_configuration->GetPlatformAdProviderConfiguration<PlatformAdProviderConfiguration>(platform)
              : nullptr),
      m_adCallback(adCallback), m_gameDataProvider(gameDataProvider)
{}
// Defined here, where AdFormatProvider is a complete type, because destroying the unique_ptrs in
// m_formats needs it.
AdProvider::~AdProvider() = default;

void AdProvider::Construct()
{
    // A platform configuration is only found through m_configuration, so this one test covers both
    // dereferences below.
    if (!m_platformConfiguration) return;
    auto classes = AdFormatClassTypes();
    for (auto format : m_adConfiguration.GetAdFormatTypesSupportedByAdProviderType(AdProviderType)) {
        auto known = classes.find(format);
        // Ends the whole loop: formats made so far are kept, those listed after this one aren't
        // made.
        if (known == classes.end())
            return Utility::LogError(LogPrefix(),
                                     "This ad provider does not implement the ad format provider of type " +
                                         std::string(NameOf(format)) + ".");
        // The format keeps references to all of these, so they must outlive it.
        m_formats.push_back(known->second(format, m_adSettings, *m_configuration, *m_platformConfiguration,
                                          m_adCallback, m_gameDataProvider));
    }
}

Ref<AdFormatProvider> AdProvider::GetAdFormatProviderHandler(AdFormatType format) const
{
    for (auto& provider : m_formats)
        if (provider->AdFormatType == format) return provider.get();
    Utility::LogError(LogPrefix(),
                      "There's no ad format provider handler of type " + std::string(NameOf(format)) + ".");
    return nullptr;
}

// --- start and end ---------------------------------------------------------------------------------------------------

Routine AdProvider::Initialise(PreConfig preConfig)
{
    if (m_isInitialised || m_isInitialising) {
        Utility::LogError(LogPrefix(), m_isInitialising ? "Ad provider is still initialising."
                                                        : "Ad provider is already initialised.");
        co_return;
    }
    // Set before the first co_await, so that a second call made while this one is suspended is
    // refused. It stays set after the routine ends, until InitialisationFinished or Deinitialise
    // clears it.
    m_isInitialising = true;
    for (auto& format : m_formats) co_await format->PreAdProviderInitialisation();
    co_await InternalInitialise(preConfig);
    for (auto& format : m_formats) co_await format->Initialise();
    // Subscribed only now, so that no change of the settings can enable a format before its
    // Initialise is done. Changes made in the meantime are picked up by the loop below, which asks
    // for the present state.
    m_formatEnableUpdated =
        m_adSettings.OnAdFormatEnableUpdated.Add([this](AdFormatType format) { OnAdFormatEnableUpdated(format); });
    for (auto& format : m_formats) OnAdFormatEnableUpdated(format->AdFormatType);
}

void AdProvider::InitialisationFinished()
{
    // The exchange makes a repeated report from the SDK do nothing.
    if (std::exchange(m_isInitialised, true)) return;
    m_isInitialising = false;
}
void AdProvider::ImpressionSuccess(const std::string& monetizationNetwork, double eventRevenue,
                                   const std::string& revenueCurrency)
{
    m_adCallback.FireOnImpressionSuccess(monetizationNetwork, eventRevenue, revenueCurrency);
}

void AdProvider::OnAdFormatEnableUpdated(AdFormatType format)
{
    bool enable = m_adSettings.IsAdFormatEnabled(format);
    // Enable and Disable are called only on a real change: a format that is on and should be on is
    // left alone. So the signal may fire more often than the answer changes.
    for (auto& provider : m_formats)
        if (provider->AdFormatType == format && provider->IsEnabled() != enable)
            enable ? provider->Enable() : provider->Disable();
    // Called even when no format was switched.
    InternalOnAdFormatEnableUpdate(format);
}

void AdProvider::Deinitialise()
{
    if (!m_isInitialised && !m_isInitialising) return;
    if (m_isInitialised)
        for (auto& format : m_formats) {
            // Switched off first, while the format is still initialised.
            if (format->IsEnabled()) format->Disable();
            format->Deinitialise();
        }
    m_formatEnableUpdated = {};
    InternalDeinitialise();
    // With both flags cleared Initialise may run again. The formats are kept, so Construct needn't
    // be repeated; it is Shutdown that destroys them.
    m_isInitialised = m_isInitialising = false;
}

void AdProvider::Shutdown()
{
    // Each format is shut down before the first is destroyed, and all are gone before the SDK's
    // own shutdown. Pointers from GetAdFormatProviderHandler are invalid from then on.
    for (auto& format : m_formats) format->Shutdown();
    m_formats.clear();
    InternalShutdown();
}

// --- a mediator ------------------------------------------------------------------------------------------------------

MediatedAdNetwork::MediatedAdNetwork(AdSettings& adSettings, const AdConfiguration&, const AdProviderConfiguration&,
                                     const PlatformAdMediatorConfiguration& platformConfiguration,
                                     Krell::MediatedAdNetworkType type, const GameDataProvider&)
    : MediatedAdNetworkType(type), m_adSettings(adSettings),
      m_configuration(*platformConfiguration.GetMediatedAdNetworkConfiguration(type))
{}

void AdMediator::Construct()
{
    AdProvider::Construct();
    // The cast gives null for a null pointer as well as for a configuration that isn't a
    // mediator's; either way there are no networks.
    auto* platform = dynamic_cast<const PlatformAdMediatorConfiguration*>(m_platformConfiguration);
    if (!platform) return;
    auto classes = MediatedAdNetworkClassTypes();
    // The types come from the platform's own list because the network's constructor looks its
    // configuration up by type and dereferences the result.
    for (auto* network : platform->MediatedAdNetworkConfigurations()) {
        auto type = network->m_mediatedAdNetworkType;
        if (auto known = classes.find(type); known != classes.end())
            m_networks.push_back(
                known->second(m_adSettings, m_adConfiguration, *m_configuration, *platform, type, m_gameDataProvider));
    }
}

Routine AdMediator::InternalInitialise(PreConfig preConfig)
{
    // Runs between the two rounds of the formats in AdProvider::Initialise, so the networks can
    // prepare before the mediator's SDK starts and finish after it.
    for (auto& network : m_networks) co_await network->PreAdMediatorInitialisation();
    co_await InternalAdMediatorInitialise(preConfig);
    for (auto& network : m_networks) co_await network->Initialise();
}
void AdMediator::InternalDeinitialise()
{
    // The networks end before the mediator that drives them.
    for (auto& network : m_networks) network->Deinitialise();
    InternalAdMediatorDeinitialise();
}
void AdMediator::InternalShutdown()
{
    for (auto& network : m_networks) network->Shutdown();
    m_networks.clear();
    InternalAdMediatorShutdown();
}

} // namespace Krell
