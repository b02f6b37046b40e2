// AdConfiguration: which advert provider serves which format, and what each provider has to know. An asset that the
// controller of the plug-ins hands to the advert system; nothing changes it while the game runs.
//
// A provider's configuration holds one for each platform; a mediator's platform lists the networks that it mediates.
// GetXConfiguration<T> gives the one of that kind as a T. The first of the kind decides: none when it is no T.
#pragma once
#include "game/store/ads/ad_utility.h"

namespace Krell {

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
    std::string LogPrefix() const; // "[IronSource] [GoogleAdMob]"

    AdProviderType AdMediatorType;
    MediatedAdNetworkType m_mediatedAdNetworkType{};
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

struct PlatformAdProviderConfiguration {
    PlatformAdProviderConfiguration(Krell::AdProviderType provider, RuntimePlatform platform)
        : AdProviderType(provider), PlatformType(platform)
    {}
    virtual ~PlatformAdProviderConfiguration() = default;
    virtual void Validate() const {} // logs what is wrong
    std::string LogPrefix() const;   // "[IronSource] [Android]"

    Krell::AdProviderType AdProviderType;
    RuntimePlatform PlatformType;
};

struct PlatformAdMediatorConfiguration : PlatformAdProviderConfiguration {
    using PlatformAdProviderConfiguration::PlatformAdProviderConfiguration;
    virtual std::vector<const MediatedAdNetworkConfiguration*> MediatedAdNetworkConfigurations() const = 0;
    bool DoesMediatedAdNetworkConfigurationExist(MediatedAdNetworkType type) const;
    const MediatedAdNetworkConfiguration* GetMediatedAdNetworkConfiguration(MediatedAdNetworkType type) const;
};

class AdProviderConfiguration : public AssetObject {
    TYPE(AdProviderConfiguration)
public:
    explicit AdProviderConfiguration(Krell::AdProviderType type = {}) : AdProviderType(type) {}
    virtual std::vector<const PlatformAdProviderConfiguration*> PlatformAdProviderConfigurations() const { return {}; }
    template<class T> const T* GetPlatformAdProviderConfiguration(RuntimePlatform platform) const
    {
        return dynamic_cast<const T*>(Find(platform, Utility::ClassName<T>()));
    }
    std::string LogPrefix() const; // "[IronSource]"

    const Krell::AdProviderType AdProviderType;
    std::vector<Asset<GameData>> m_gameData;

private:
    const PlatformAdProviderConfiguration* Find(RuntimePlatform platform, std::string_view className) const;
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
    std::vector<AdProviderType> GetAdProviderTypes() const;
    std::vector<AdFormatType> GetAdFormatTypes() const;
    std::vector<AdFormatType> GetAdFormatTypesSupportedByAdProviderType(AdProviderType type) const;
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

private:
    const AdProviderConfiguration* Find(AdProviderType type, std::string_view className) const;
};

} // namespace Krell
