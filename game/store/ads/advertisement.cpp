/*
 * Builds the configured advert providers, starts them one after another, and hands the game a
 * format's handler once settings, configuration and handler all allow it. The constructor creates
 * the providers; Initialise then runs a coroutine that awaits each in turn, and until it has
 * finished the getters for the game return null. A change of consent goes through Reset, which
 * ends and restarts the providers unless IronSource is configured. At the end of the application
 * the same parts are taken down, the providers before the settings that they were handed.
 */
#include "game/store/ads/advertisement.h"
#include "game/store/ads/ad_format_provider.h"
#include "game/store/ads/ad_provider.h"

namespace Krell {

DESCRIBE(AdSettings, Object) {}
DESCRIBE(QXAdvertisement, Object, ISystem) {}

// Interstitials count as enabled as soon as one InterstitialType is, while the other formats go
// straight to InternalIsAdFormatEnabled. Whoever wants a certain interstitial type must still ask
// about that type.
bool AdSettings::IsAdFormatEnabled(AdFormatType format) const
{
    if (format != AdFormatType::Interstitial) return InternalIsAdFormatEnabled(format);
    return std::ranges::any_of(EnumOf<InterstitialType>().Members(),
                               [&](auto& type) { return IsInterstitialEnabled(InterstitialType(type.value)); });
}

// Joins the game data of the provider configurations in their order, passing over null entries.
static GameDataProvider GatherGameData(const AdConfiguration& adConfiguration)
{
    std::vector<Asset<GameData>> all;
    for (auto& provider : adConfiguration.m_adProviderConfigurations)
        if (provider) all.insert(all.end(), provider->m_gameData.begin(), provider->m_gameData.end());
    return GameDataProvider(std::move(all));
}

// --- start and end ---------------------------------------------------------------------------------------------------

QXAdvertisement::QXAdvertisement(std::unique_ptr<Krell::AdSettings> adSettings,
                                 Asset<Krell::AdConfiguration> adConfiguration)
    : m_adSettings(std::move(adSettings)), m_adConfiguration(std::move(adConfiguration))
{
    // With either one missing, no providers are made and neither the start nor the end of the
    // application is listened to.
    if (!m_adSettings || !m_adConfiguration) return;
    m_adConfiguration->Validate();
    // Has to come before CreateProviders, which hands m_gameDataProvider to each provider that it
    // makes.
    m_gameDataProvider = GatherGameData(*m_adConfiguration);
    NativeBridge::SetupAdSdkLogging();
    CreateProviders();
    ProcessManager::SubscribeToAction(this, SystemAction::AppInitialise, [this](Object*) { OnAppInitialise(); });
    ProcessManager::SubscribeToAction(this, SystemAction::AppShutdown, [this](Object*) { OnAppShutdown(); });
}
QXAdvertisement::~QXAdvertisement() = default;

void QXAdvertisement::CreateProviders()
{
    auto classes = PlatformConstant::AdProviderClassTypes();
    auto platform = PlatformConstant::GetRuntimePlatform();
    for (auto type : m_adConfiguration->GetAdProviderTypes()) {
        // A type that is listed twice gets one provider, since FindProvider already sees the
        // first.
        if (FindProvider(type)) continue;
        auto known = classes.find(type);
        if (known == classes.end()) {
            Utility::LogError(
                Format("Ad provider for {0} doesn't exist for platform {1}.", NameOf(type), NameOf(platform)));
            continue;
        }
        m_providers.push_back(
            known->second(*m_adSettings, *m_adConfiguration, type, platform, m_adCallback, m_gameDataProvider));
        m_providers.back()->Construct();
    }
}
Ref<AdProvider> QXAdvertisement::FindProvider(Krell::AdProviderType type) const
{
    auto provider = std::ranges::find_if(m_providers, [&](auto& one) { return one->AdProviderType == type; });
    return provider == m_providers.end() ? nullptr : provider->get();
}

void QXAdvertisement::OnAppInitialise()
{
    if (m_adConfiguration->GetAdProviderTypes().empty())
        Utility::LogError("There's no ad providers set, please set them or remove the system from your project.");
}

void QXAdvertisement::Initialise(PreConfigs configs)
{
    if (IsInitialised()) return Utility::LogError("Advertisement is already initialised.");
    if (m_adConfiguration) m_initialisation = StartRoutine(InitialiseProviders(std::move(configs)));
}

Routine QXAdvertisement::InitialiseProviders(PreConfigs configs)
{
    m_isInitialising = true;
    // Connected anew at each start, because Deinitialise drops the connection.
    m_consentUpdated = m_adSettings->OnConsentUpdated.Add([this] { Reset(); });
    // Options pile up over restarts, and the search below takes the first match. Reset passes
    // none, so after a change of consent a provider gets the options of its first start again;
    // different ones passed later for the same provider don't replace them.
    m_preConfigs.insert(m_preConfigs.end(), configs.begin(), configs.end());
    for (auto& provider : m_providers) {
        auto config = std::ranges::find_if(
            m_preConfigs, [&](auto& one) { return one && one->AdProviderType == provider->AdProviderType; });
        // The next provider starts only when this one has finished, and one without options gets
        // null. The raw pointer stays valid because m_preConfigs shares ownership until
        // OnAppShutdown clears it.
        co_await provider->Initialise(config == m_preConfigs.end() ? nullptr : config->get());
    }
    m_isInitialised = true;
    m_isInitialising = false;
}

void QXAdvertisement::Deinitialise()
{
    m_consentUpdated = {};
    if (!m_isInitialised && !m_isInitialising) return;
    // Stops a start that is still under way; otherwise it would go on to initialise providers that
    // the next line has ended.
    Routines::Stop(m_initialisation);
    for (auto& provider : m_providers) provider->Deinitialise();
    m_isInitialised = m_isInitialising = false;
}

// The player has changed his mind. IronSource is told at its start alone.
void QXAdvertisement::Reset()
{
    // A single IronSource entry holds back the restart for all the other providers too.
    if (m_adConfiguration->IsAdProviderTypeSet(AdProviderType::IronSource)) return;
    Deinitialise();
    Initialise();
}

void QXAdvertisement::OnAppShutdown()
{
    // Ends the providers while they are still in the list; they are destroyed before m_adSettings
    // shuts down, since CreateProviders handed it to them.
    Deinitialise();
    for (auto& provider : m_providers) provider->Shutdown();
    m_providers.clear();
    m_preConfigs.clear();
    m_adSettings->Shutdown();
    Destroy(std::exchange(m_root, nullptr));
}

SceneObject& QXAdvertisement::AdvertisementTransform()
{
    // Made on first use and kept when scenes change, so that what stands below it survives a load.
    if (!m_root) {
        m_root = &SceneObject::Create("Advertisement");
        Scenes::KeepAcrossLoads(*m_root);
    }
    return *m_root;
}

// --- for the game ----------------------------------------------------------------------------------------------------

Ref<AdFormatProvider> QXAdvertisement::GetEnabledAdFormatProviderHandler(AdFormatType format) const
{
    if (!IsInitialised() || !m_adSettings->IsAdFormatEnabled(format)) return nullptr;
    auto type = m_adConfiguration->TryGetAdProviderTypeByAdFormatTypeSupported(format);
    if (!type) return nullptr;
    auto provider = FindProvider(*type);
    if (!provider) {
        Utility::LogError("We've got no ad provider for ad provider type " + std::string(NameOf(*type)) + ".");
        return nullptr;
    }
    auto handler = provider->GetAdFormatProviderHandler(format);
    // The settings may allow a format whose handler is off, so both have to agree.
    return handler && handler->IsEnabled() ? handler : nullptr;
}

Ref<InterstitialProvider> QXAdvertisement::GetEnabledInterstitialProvider(InterstitialType type) const
{
    // The format check passes when any interstitial type is enabled, so the provider is asked
    // about the wanted type as well.
    auto provider = GetEnabledAdFormatProviderHandler(AdFormatType::Interstitial).As<InterstitialProvider>();
    return provider && provider->IsInterstitialTypeEnabled(type) ? provider : nullptr;
}
Ref<BannerProvider> QXAdvertisement::GetEnabledBannerProvider() const
{
    return GetEnabledAdFormatProviderHandler(AdFormatType::Banner).As<BannerProvider>();
}
Ref<RewardedVideoProvider> QXAdvertisement::GetEnabledRewardedVideoProvider() const
{
    return GetEnabledAdFormatProviderHandler(AdFormatType::RewardedVideo).As<RewardedVideoProvider>();
}
bool QXAdvertisement::IsRewardedVideoAvailable()
{
    auto adverts = ProcessManager::GetSystemSafe<QXAdvertisement>();
    auto video = adverts ? adverts->GetEnabledRewardedVideoProvider() : nullptr;
    return video && video->IsAvailable();
}

} // namespace Krell
