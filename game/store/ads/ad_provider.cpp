#include "game/store/ads/ad_provider.h"
#include "game/store/ads/ad_format_provider.h"
#include "game/store/ads/ironsource.h"
#include "game/store/ads/stub_adverts.h"

namespace Krell {

DESCRIBE(AdvertPart, Object) {}

std::unique_ptr<AdProvider> AdProvider::Make(QXAdvertisement& advertisement, AdProviderType type)
{
    if (type != AdProviderType::IronSource) return nullptr;
    std::unique_ptr<AdProvider> provider;
    if (!IronSourceAndroid::IsPluginThere())
        provider = std::make_unique<StubAdMediator>(advertisement, type);
    else if (advertisement.AdConfiguration().GetAdProviderConfiguration<IronSourceAdConfiguration>(type))
        provider = std::make_unique<IronSourceAndroid>(advertisement, type);
    if (provider) provider->Construct();
    return provider;
}

AdProvider::AdProvider(QXAdvertisement& advertisement, AdProviderType type)
    : m_advertisement(advertisement), m_type(type),
      m_configuration(advertisement.AdConfiguration().GetAdProviderConfiguration<AdProviderConfiguration>(type))
{}
AdProvider::~AdProvider() = default;

void AdProvider::Construct()
{
    for (auto format : m_advertisement.AdConfiguration().GetAdFormatTypesSupportedByAdProviderType(m_type)) {
        auto provider = MakeAdFormatProvider(format);
        if (!provider)
            return Utility::LogError(LogPrefix(),
                                     "This ad provider does not implement the ad format provider of type " +
                                         std::string(NameOf(format)) + ".");
        m_formats.push_back(std::move(provider));
    }
}

Ref<AdFormatProvider> AdProvider::GetAdFormatProvider(AdFormatType format) const
{
    for (auto& provider : m_formats)
        if (provider->Format() == format) return provider.get();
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
    m_isInitialising = true;
    for (auto& format : m_formats) co_await format->PreAdProviderInitialisation();
    co_await InternalInitialise(preConfig);
    for (auto& format : m_formats) co_await format->Initialise();
    m_formatEnableUpdated = m_advertisement.AdSettings().OnAdFormatEnableUpdated.Add(
        [this](AdFormatType format) { OnAdFormatEnableUpdated(format); });
    for (auto& format : m_formats) OnAdFormatEnableUpdated(format->Format());
}

void AdProvider::InitialisationFinished()
{
    if (std::exchange(m_isInitialised, true)) return;
    m_isInitialising = false;
}
void AdProvider::ImpressionSuccess(const std::string& monetizationNetwork, double eventRevenue,
                                   const std::string& revenueCurrency)
{
    m_advertisement.AdCallback.OnImpressionSuccess.Fire(monetizationNetwork, eventRevenue, revenueCurrency);
}

void AdProvider::OnAdFormatEnableUpdated(AdFormatType format)
{
    bool enable = m_advertisement.AdSettings().IsAdFormatEnabled(format);
    for (auto& provider : m_formats)
        if (provider->Format() == format && provider->IsEnabled() != enable)
            enable ? provider->Enable() : provider->Disable();
    InternalOnAdFormatEnableUpdate(format);
}

void AdProvider::Deinitialise()
{
    if (!m_isInitialised && !m_isInitialising) return;
    if (m_isInitialised)
        for (auto& format : m_formats) {
            if (format->IsEnabled()) format->Disable();
            format->Deinitialise();
        }
    m_formatEnableUpdated = {};
    InternalDeinitialise();
    m_isInitialised = m_isInitialising = false;
}

void AdProvider::Shutdown()
{
    for (auto& format : m_formats) format->Shutdown();
    m_formats.clear();
    InternalShutdown();
}

// --- a mediator ------------------------------------------------------------------------------------------------------

void AdMediator::Construct()
{
    AdProvider::Construct();
    if (!Configuration()) return;
    auto* platform =
        Configuration()->GetPlatformAdProviderConfiguration<PlatformAdMediatorConfiguration>(kRuntimePlatform);
    if (!platform) return;
    for (auto* network : platform->MediatedAdNetworkConfigurations())
        if (auto made = MakeMediatedAdNetwork(network->m_mediatedAdNetworkType)) m_networks.push_back(std::move(made));
}

Routine AdMediator::InternalInitialise(PreConfig preConfig)
{
    for (auto& network : m_networks) co_await network->PreAdMediatorInitialisation();
    co_await InternalAdMediatorInitialise(preConfig);
    for (auto& network : m_networks) co_await network->Initialise();
}
void AdMediator::InternalDeinitialise()
{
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
