#include "game/store/ads/ad_configuration.h"

namespace Krell {

DESCRIBE(GameData, AssetObject) {}
DESCRIBE(AdProviderConfiguration, AssetObject) { MEMBERS(m_gameData) }
DESCRIBE(AdConfiguration, AssetObject) { MEMBERS(m_adFormatSupportByAdProvider, m_adProviderConfigurations) }

template<class... E> static std::string Prefix(E... kinds)
{
    std::string prefix;
    ((prefix += (prefix.empty() ? "[" : " [") + std::string(NameOf(kinds)) + "]"), ...);
    return prefix;
}
std::string MediatedAdNetworkConfiguration::LogPrefix() const
{
    return Prefix(AdMediatorType, m_mediatedAdNetworkType);
}
std::string PlatformAdProviderConfiguration::LogPrefix() const { return Prefix(AdProviderType, PlatformType); }
std::string AdProviderConfiguration::LogPrefix() const { return Prefix(AdProviderType); }

// --- by kind ---------------------------------------------------------------------------------------------------------

bool PlatformAdMediatorConfiguration::DoesMediatedAdNetworkConfigurationExist(MediatedAdNetworkType type) const
{
    return std::ranges::any_of(MediatedAdNetworkConfigurations(),
                               [&](auto* network) { return network->m_mediatedAdNetworkType == type; });
}

const MediatedAdNetworkConfiguration*
PlatformAdMediatorConfiguration::GetMediatedAdNetworkConfiguration(MediatedAdNetworkType type) const
{
    for (auto* network : MediatedAdNetworkConfigurations())
        if (network->m_mediatedAdNetworkType == type) return network;
    Utility::LogError("No mediated ad network configuration of class type MediatedAdNetworkConfiguration set for "
                      "mediated ad network type " +
                      std::string(NameOf(type)) + ".");
    return nullptr;
}

const PlatformAdProviderConfiguration* AdProviderConfiguration::Find(RuntimePlatform platform,
                                                                     std::string_view className) const
{
    for (auto* configuration : PlatformAdProviderConfigurations())
        if (configuration->PlatformType == platform) return configuration;
    Utility::LogError(LogPrefix(), Format("There's no platform ad provider configuration of class type {0} set for "
                                          "runtime platform {1}.",
                                          className, NameOf(platform)));
    return nullptr;
}

const AdProviderConfiguration* AdConfiguration::Find(AdProviderType type, std::string_view className) const
{
    for (auto& configuration : m_adProviderConfigurations)
        if (configuration && configuration->AdProviderType == type) return configuration.Get();
    if (!m_adProviderConfigurations.empty())
        Utility::LogError("No configuration exists of ad provider " + std::string(className) + ".", this);
    return nullptr;
}

// --- who serves what -------------------------------------------------------------------------------------------------

std::vector<AdProviderType> AdConfiguration::GetAdProviderTypes() const
{
    std::vector<AdProviderType> types;
    for (auto& support : m_adFormatSupportByAdProvider) types.push_back(support.m_adProviderType);
    auto position = [&](AdProviderType type) {
        auto& all = m_adProviderConfigurations;
        auto found = std::ranges::find_if(all, [&](auto& one) { return one && one->AdProviderType == type; });
        return found == all.end() ? -1 : found - all.begin();
    };
    std::ranges::stable_sort(types, {}, position);
    return types;
}

std::vector<AdFormatType> AdConfiguration::GetAdFormatTypes() const
{
    std::vector<AdFormatType> formats;
    for (auto& support : m_adFormatSupportByAdProvider)
        formats.insert(formats.end(), support.m_adFormatTypes.begin(), support.m_adFormatTypes.end());
    return formats;
}

std::vector<AdFormatType> AdConfiguration::GetAdFormatTypesSupportedByAdProviderType(AdProviderType type) const
{
    if (!IsAdProviderTypeSet(type))
        Utility::LogError("No ad format type set for ad provider type " + std::string(NameOf(type)));
    std::vector<AdFormatType> formats;
    for (auto& support : m_adFormatSupportByAdProvider)
        if (support.m_adProviderType == type)
            formats.insert(formats.end(), support.m_adFormatTypes.begin(), support.m_adFormatTypes.end());
    return formats;
}

std::optional<AdProviderType> AdConfiguration::TryGetAdProviderTypeByAdFormatTypeSupported(AdFormatType format) const
{
    for (auto& support : m_adFormatSupportByAdProvider)
        if (std::ranges::count(support.m_adFormatTypes, format)) return support.m_adProviderType;
    return std::nullopt;
}
bool AdConfiguration::IsAdFormatTypeSupportedByAdProviderType(AdFormatType format, AdProviderType type) const
{
    return TryGetAdProviderTypeByAdFormatTypeSupported(format) == type;
}
bool AdConfiguration::IsAdProviderTypeSet(AdProviderType type) const
{
    return std::ranges::count(GetAdProviderTypes(), type) > 0;
}

void AdConfiguration::Validate() const
{
    auto formats = GetAdFormatTypes();
    std::ranges::sort(formats);
    for (auto twice = std::ranges::adjacent_find(formats); twice != formats.end();
         twice = std::adjacent_find(twice + 1, formats.end()))
        Utility::LogError("The ad format " + std::string(NameOf(*twice)) + " is served twice: the first entry counts.",
                          this);
}

} // namespace Krell
