// The native classes of the application's own plug-ins. Those of the studio's libraries are named where they are
// called.
#pragma once
#include <string_view>

namespace Krell {
inline constexpr std::string_view kActivityGame = "krell.plugin.ActivityGame";
inline constexpr std::string_view kDeviceIdentifier = "krell.plugin.KrellDeviceIdentifier";
inline constexpr std::string_view kSocialInterface = "krell.plugin.QXSocialInterface";
inline constexpr std::string_view kStoreInterface = "krell.plugin.QXStoreInterface";
inline constexpr std::string_view kAttribution = "krell.plugin.AppsFlyer"; // which advert a player came from
inline constexpr std::string_view kOfferwall = "krell.plugin.Tapjoy";
inline constexpr std::string_view kAdRevenue = "krell.plugin.AppsFlyerAdRevenue";
} // namespace Krell
