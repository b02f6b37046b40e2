// AdConfiguration: which advert provider serves which format, and what each provider has to know. An asset that the
// controller of the plug-ins hands to the advert system; nothing changes it while the game runs.
//
// A provider's configuration holds one for each platform; a mediator's platform lists the networks that it mediates.
// GetXConfiguration<T> gives the one of that kind as a T. The first of the kind decides: none when it is no T.
//
// Fields without a reader in the game are for tools, and for the build of a phone's package.
#pragma once
#include "game/store/ads/ad_utility.h"
#include "game/util/validatable.h"
#include <map>

namespace Krell {

// Made from the asset on first use, and then kept. A copy makes its own: it may hold addresses.
template<class T> class KeptTable {
public:
    KeptTable() = default;
    KeptTable(const KeptTable&) {}
    KeptTable& operator=(const KeptTable&)
    {
        m_table.reset();
        return *this;
    }
    template<class F> const T& Get(F make) const
    {
        if (!m_table) m_table = make();
        return *m_table;
    }

private:
    mutable std::optional<T> m_table;
};

enum class RuntimePlatform { Android, IOS };
ENUM(RuntimePlatform, Android, IOS)

// The networks that a mediator can drive.
enum class MediatedAdNetworkType {
    FacebookAudienceNetwork,
    GoogleAdMob,
    AdColony,
    Vungle,
    IronSource,
    Verizon,
    EngineVendorAds,
    Mintegral,
    AppLovin,
    Fyber,
    BidMachine,
    SuperAwesomeCustom,
    SuperAwesome,
    InMobi
};
ENUM(MediatedAdNetworkType, FacebookAudienceNetwork, GoogleAdMob, AdColony, Vungle, IronSource, Verizon,
     EngineVendorAds, Mintegral, AppLovin, Fyber, BidMachine, SuperAwesomeCustom, SuperAwesome, InMobi)

// What a provider wants to know of the game.
class GameData : public AssetObject {
    TYPE(GameData)
};

// What all configurations know of the game. Of each kind the first one counts.
class GameDataProvider {
public:
    explicit GameDataProvider(std::vector<Asset<GameData>> gameData = {}) : m_gameData(std::move(gameData)) {}
    template<class T> static constexpr bool IsGameDataType() { return std::same_as<T, GameData>; } // asks for nothing
    template<class T> Asset<T> GetGameData() const
    {
        if (IsGameDataType<T>()) return nullptr;
        for (auto& data : m_gameData)
            if (auto found = data.template As<T>()) return found;
        Utility::LogError("Can't find game data of type " + std::string(Utility::ClassName<T>()) + ".");
        return nullptr;
    }

private:
    std::vector<Asset<GameData>> m_gameData;
};

struct MediatedAdNetworkConfiguration {
    explicit MediatedAdNetworkConfiguration(AdProviderType mediator) : AdMediatorType(mediator) {}
    virtual ~MediatedAdNetworkConfiguration() = default;
    const std::string& LogPrefix() const; // "[IronSource] [GoogleAdMob]"

    AdProviderType AdMediatorType;
    MediatedAdNetworkType m_mediatedAdNetworkType{};

private:
    KeptTable<std::string> m_logPrefix;
};

namespace Advertisement::Utility {
template<class T>
std::vector<const MediatedAdNetworkConfiguration*>
GetConvertedReadOnlyMediatedAdNetworkConfigurations(const std::vector<T>& configurations)
{
    std::vector<const MediatedAdNetworkConfiguration*> networks;
    for (auto& network : configurations) networks.push_back(&network);
    return networks;
}
} // namespace Advertisement::Utility

struct PlatformAdProviderConfiguration : IValidatable {
    PlatformAdProviderConfiguration(Krell::AdProviderType provider, RuntimePlatform platform)
        : AdProviderType(provider), PlatformType(platform)
    {}
    virtual ~PlatformAdProviderConfiguration() = default;
    void Validate() override {}
    const std::string& LogPrefix() const; // "[IronSource] [Android]"

    Krell::AdProviderType AdProviderType;
    RuntimePlatform PlatformType;

private:
    KeptTable<std::string> m_logPrefix;
};

struct PlatformAdMediatorConfiguration : PlatformAdProviderConfiguration {
    using Networks = std::vector<const MediatedAdNetworkConfiguration*>;
    using PlatformAdProviderConfiguration::PlatformAdProviderConfiguration;
    virtual const Networks& MediatedAdNetworkConfigurations() const = 0;
    bool DoesMediatedAdNetworkConfigurationExist(MediatedAdNetworkType type) const;
    template<class T = MediatedAdNetworkConfiguration>
    const T* GetMediatedAdNetworkConfiguration(MediatedAdNetworkType type) const
    {
        return dynamic_cast<const T*>(Find(type, Utility::ClassName<T>()));
    }

private:
    const MediatedAdNetworkConfiguration* Find(MediatedAdNetworkType type, std::string_view className) const;
};

// Of a mediator whose networks are all described by one record.
template<class Network> struct PlatformAdMediatorConfigurationOf : PlatformAdMediatorConfiguration {
    using PlatformAdMediatorConfiguration::PlatformAdMediatorConfiguration;
    const Networks& MediatedAdNetworkConfigurations() const override
    {
        return m_networks.Get([this] {
            return Utility::GetConvertedReadOnlyMediatedAdNetworkConfigurations(m_mediatedAdNetworkConfigurations);
        });
    }
    std::vector<Network> m_mediatedAdNetworkConfigurations;

private:
    KeptTable<Networks> m_networks;
};

class AdProviderConfiguration : public AssetObject {
    TYPE(AdProviderConfiguration)
public:
    using Platforms = std::vector<const PlatformAdProviderConfiguration*>;
    explicit AdProviderConfiguration(Krell::AdProviderType type = {}) : AdProviderType(type) {}
    virtual Platforms PlatformAdProviderConfigurations() const { return {}; }
    template<class T> const T* GetPlatformAdProviderConfiguration(RuntimePlatform platform) const
    {
        return dynamic_cast<const T*>(Find(platform, Utility::ClassName<T>()));
    }
    const std::string& LogPrefix() const; // "[IronSource]"

    const Krell::AdProviderType AdProviderType;
    std::vector<Asset<GameData>> m_gameData;

private:
    const PlatformAdProviderConfiguration* Find(RuntimePlatform platform, std::string_view className) const;
    KeptTable<std::string> m_logPrefix;
};

struct AdFormatSupportByAdProvider {
    AdProviderType m_adProviderType{};
    std::vector<AdFormatType> m_adFormatTypes; // each format at most once in the whole configuration
};
RECORD(AdFormatSupportByAdProvider, m_adProviderType, m_adFormatTypes)

class AdConfiguration : public AssetObject {
    TYPE(AdConfiguration)
public:
    // In the order of their configurations; those that have none come first.
    const std::vector<AdProviderType>& GetAdProviderTypes() const;
    const std::vector<AdFormatType>& GetAdFormatTypes() const;
    const std::vector<AdFormatType>& GetAdFormatTypesSupportedByAdProviderType(AdProviderType type) const;
    std::optional<AdProviderType> TryGetAdProviderTypeByAdFormatTypeSupported(AdFormatType format) const;
    bool IsAdFormatTypeSupportedByAdProviderType(AdFormatType format, AdProviderType type) const;
    bool IsAdProviderTypeSet(AdProviderType type) const;
    template<class T> const T* GetAdProviderConfiguration(AdProviderType type) const
    {
        return dynamic_cast<const T*>(Find(type, Utility::ClassName<T>()));
    }
    void Validate() const; // logs each format that is served twice

    std::vector<AdFormatSupportByAdProvider> m_adFormatSupportByAdProvider;
    std::vector<Asset<AdProviderConfiguration>> m_adProviderConfigurations; // the most important one first
    bool m_pauseEditorOnFullscreenAd = false;

private:
    const AdProviderConfiguration* Find(AdProviderType type, std::string_view className) const;
    std::vector<AdProviderType> SortedAdProviderTypes() const;

    KeptTable<std::vector<AdProviderType>> m_adProviderTypes;
    KeptTable<std::vector<AdFormatType>> m_adFormatTypes;
    KeptTable<std::map<AdFormatType, AdProviderType>> m_adProviderTypeByAdFormatType;
    KeptTable<std::map<AdProviderType, std::vector<AdFormatType>>> m_adFormatTypesByAdProviderType;
};

} // namespace Krell
