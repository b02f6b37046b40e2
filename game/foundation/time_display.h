// TimeDisplayUtility: how long until something starts or ends, in the player's language.
// VersionIdentifiers: which program and which form of the profile this is.
#pragma once
#include "engine/base/date_time.h"
#include "engine/base/number.h"
#include "engine/device/device.h"
#include "game/namespaces.h"

namespace Krell {

namespace TimeDisplayUtility {
std::string FormatTimeStartsIn(TimeSpan span);        // "Starts in 01:02:03"
std::string FormatTimeRemaining(TimeSpan span);       // "2 days and 3h left"
std::string FormatTimeRemainingSimple(TimeSpan span); // "2 days 3h"
} // namespace TimeDisplayUtility

namespace VersionIdentifiers {
inline std::string Version() { return Device().version; }
inline std::string BundleIdentifier() { return Device().packageId; }
inline std::string BundleVersion() { return ToText(Device().buildNumber); } // digits
inline constexpr int PlayerStateVersion = 8; // the form of the profile that this program writes
inline constexpr int PlayerStateDevelopmentVersion = 1;
inline constexpr int PlayerStateVersionUninitialised = 0; // of a profile that was never created
} // namespace VersionIdentifiers

} // namespace Krell
