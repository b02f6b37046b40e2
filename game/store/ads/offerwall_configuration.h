// OfferwallConfiguration: the offerwall's placements and what its currency becomes in the game. The game's server can
// switch the whole wall off, or single placements: with each login, kept until the game ends.
#pragma once
#include "engine/app/session.h"
#include "game/foundation/long_enumerations.h"
#include "game/namespaces.h"
#include "game/vaz/messages/session_messages.h"
#include <map>

namespace Krell {

enum class OfferwallPlacementLocation { MainMenu, Store, StoreBackout, Shortfall };
ENUM(OfferwallPlacementLocation, MainMenu, Store, StoreBackout, Shortfall)

struct OfferwallPlacementConfiguration {
    OfferwallPlacementLocation m_placementLocation{};
    std::string m_backendPlacementName; // at the service; several locations may share one
    bool SoftKillSwitch() const;
};
RECORD(OfferwallPlacementConfiguration, m_placementLocation, m_backendPlacementName)

class OfferwallConfiguration : public AssetObject {
    TYPE(OfferwallConfiguration)
public:
    enum class SystemState { NotSet, Enabled, Disabled };
    // What a login's answer may carry. Any other value than "true" switches off.
    static constexpr std::string_view OfferWallEnable = "offerWallEnable", True = "true";
    static const std::map<std::string_view, OfferwallPlacementLocation> SettingNameToPlacementLocation;
    static inline Session<std::map<OfferwallPlacementLocation, bool>> PlacementKillSwitches; // true: off

    static void OnLogin(const VJVazTypes::LoginResponse& answer);
    static bool HardKillSwitch(); // on until a server has said otherwise
    const std::string& TapjoySDKKey() const { return m_tapjoyAndroidSDKKey; }

    std::string m_tapjoyAndroidSDKKey, m_tapjoyIOSSDKKey;
    std::vector<OfferwallPlacementConfiguration> m_offerwallPlacements; // each location at most once
    std::string m_rewardBoxId;                                          // the product that the inbox item grants
    Localisation::LanguageStringIdentifier m_rewardHeader{}, m_rewardDescription{};
};

} // namespace Krell
