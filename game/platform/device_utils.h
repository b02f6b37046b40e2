// QXPlugin::Utils: what the phone's plug-ins know of the device and its owner. What they can't tell is logged and has a
// fixed answer.
#pragma once
#include <string>

namespace QXPlugin::Utils {

inline void Init() {}

// --- who it is. Never sent before legal access is granted.
inline constexpr const char* AndroidGetKrellDeviceIdentifier = "GetKrellDeviceIdentifier"; // methods of the plug-in
inline constexpr const char* AndroidSetKrellDeviceIdentifier = "SetKrellDeviceIdentifier";
std::string GetDeviceId();       // made once for an installation and kept by the plug-in
std::string GetDeviceIdBackup(); // the platform's own
bool IsDeviceAdIdReady();
std::string GetDeviceAdId(); // for adverts; GetDeviceId where there is none
std::string GenerateDeviceUniqueIdentifier();
std::string GetMd5Hash(const std::string& input); // 32 digits; empty for an empty input
inline std::string GetClientCode() { return "0,0"; }

// --- what it speaks and runs
std::string GetDeviceLocale();       // "en_US"
std::string GetDeviceLanguageCode(); // "en"
std::string GetDeviceOS();

// --- notifications
std::string GetPushNotificationToken(); // empty: none yet
inline bool IsPushNotificationTokenAvailable() { return GetPushNotificationToken().size() > 1; }
inline bool AreNotificationsEnabled() { return true; }
inline void OpenAppSettings() {}

} // namespace QXPlugin::Utils
