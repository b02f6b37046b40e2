#include "game/store/ads/ad_configuration.h"
#include "game/util/collections.h"

namespace Krell {

DESCRIBE(GameData, AssetObject) {}
DESCRIBE(AdProviderConfiguration, AssetObject) { MEMBERS(m_gameData) }
DESCRIBE(AdConfiguration, AssetObject)
{
    MEMBERS(m_adFormatSupportByAdProvider, m_adProviderConfigurations, m_pauseEditorOnFullscreenAd)
}

template<class... E> static std::string Prefix(E... kinds)
{
    std::string prefix;
    ((prefix += (prefix.empty() ? "[" : " [") + std::string(NameOf(kinds)) + "]"), ...);
    return prefix;
}
const std::string& MediatedAdNetworkConfiguration::LogPrefix() const
{
    return m_logPrefix.Get([this] { return Prefix(AdMediatorType, m_mediatedAdNetworkType); });
}
const std::string& PlatformAdProviderConfiguration::LogPrefix() const
{
    return m_logPrefix.Get([this] { return Prefix(AdProviderType, PlatformType); });
}
const std::string& AdProviderConfiguration::LogPrefix() const
{
    return m_logPrefix.Get([this] { return Prefix(AdProviderType); });
}

// --- by kind ---------------------------------------------------------------------------------------------------------

bool PlatformAdMediatorConfiguration::DoesMediatedAdNetworkConfigurationExist(MediatedAdNetworkType type) const
{
    return std::ranges::any_of(MediatedAdNetworkConfigurations(),
                               [&](auto* network) { return network->m_mediatedAdNetworkType == type; });
}

const MediatedAdNetworkConfiguration* PlatformAdMediatorConfiguration::Find(MediatedAdNetworkType type,
                                                                            std::string_view className) const
{
    for (auto* network : MediatedAdNetworkConfigurations())
        if (network->m_mediatedAdNetworkType == type) return network;
    Utility::LogError(Format("No mediated ad network configuration of class type {0} set for mediated ad network "
                             "type {1}.",
                             className, NameOf(type)));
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

const std::vector<AdProviderType>& AdConfiguration::GetAdProviderTypes() const
{
    return m_adProviderTypes.Get([this] { return SortedAdProviderTypes(); });
}
std::vector<AdProviderType> AdConfiguration::SortedAdProviderTypes() const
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

const std::vector<AdFormatType>& AdConfiguration::GetAdFormatTypes() const
{
    return m_adFormatTypes.Get([this] {
        std::vector<AdFormatType> formats;
        for (auto& support : m_adFormatSupportByAdProvider) ArrayUtils::AddRange(formats, support.m_adFormatTypes);
        return formats;
    });
}

const std::vector<AdFormatType>& AdConfiguration::GetAdFormatTypesSupportedByAdProviderType(AdProviderType type) const
{
    auto& formats = m_adFormatTypesByAdProviderType.Get([this] {
        std::map<AdProviderType, std::vector<AdFormatType>> table;
        for (auto& support : m_adFormatSupportByAdProvider)
            ArrayUtils::AddRange(table[support.m_adProviderType], support.m_adFormatTypes);
        return table;
    });
    if (auto known = formats.find(type); known != formats.end()) return known->second;
    Utility::LogError("No ad format type set for ad provider type " + std::string(NameOf(type)));
    static const std::vector<AdFormatType> none;
    return none;
}

std::optional<AdProviderType> AdConfiguration::TryGetAdProviderTypeByAdFormatTypeSupported(AdFormatType format) const
{
    auto& providers = m_adProviderTypeByAdFormatType.Get([this] {
        std::map<AdFormatType, AdProviderType> table;
        for (auto& support : m_adFormatSupportByAdProvider)
            for (auto served : support.m_adFormatTypes) table.emplace(served, support.m_adProviderType);
        return table;
    });
    auto known = providers.find(format);
    return known == providers.end() ? std::nullopt : std::optional(known->second);
}
bool AdConfiguration::IsAdFormatTypeSupportedByAdProviderType(AdFormatType format, AdProviderType type) const
{
    return TryGetAdProviderTypeByAdFormatTypeSupported(format) == type;
}
bool AdConfiguration::IsAdProviderTypeSet(AdProviderType type) const
{
    return ArrayExtensions::Contains(GetAdProviderTypes(), type);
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
