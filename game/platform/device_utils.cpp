#include "game/platform/device_utils.h"
#include "engine/app/guid.h"
#include "engine/base/bytes.h"
#include "engine/crypto/crypto.h"
#include "engine/device/device.h"
#include "game/core/output.h"
#include "game/foundation/plugin_utils.h"
#include "game/platform/native/native_classes.h"

namespace QXPlugin {

using namespace Krell;

template<class T, class F>
static T Ask(std::string_view className, const char* method, const char* failure, F otherwise)
{
    try {
        return Bridge::Class(className).Call<T>(method);
    } catch (const BridgeError& error) {
        QXOutput::LogError(std::string(failure) + error.what());
        return otherwise();
    }
}
static std::string Ask(std::string_view className, const char* method, const char* failure, const char* otherwise)
{
    return Ask<std::string>(className, method, failure, [=] { return std::string(otherwise); });
}

std::string Utils::GetDeviceId()
{
    NativeClass plugin = Bridge::Class(kDeviceIdentifier);
    auto known = plugin.Call<std::string>(AndroidGetKrellDeviceIdentifier);
    if (!known.empty()) return known;
    auto identifier = GenerateDeviceUniqueIdentifier();
    if (!plugin.Call<bool>(AndroidSetKrellDeviceIdentifier, identifier))
        QXOutput::LogError("Failed to save the krell server identifier on device.");
    return identifier;
}
std::string Utils::GetDeviceIdBackup() { return DeviceIdentifier(); }
std::string Utils::GenerateDeviceUniqueIdentifier() { return GetMd5Hash(Guid::New().ToText()); }
std::string Utils::GetMd5Hash(const std::string& input) { return input.empty() ? "" : Md5(AsBytes(input)); }

bool Utils::IsDeviceAdIdReady()
{
    return Ask<bool>(kPluginUtils, "DeviceIdReady", "DeviceIdReady - Error: ", [] { return false; });
}
std::string Utils::GetDeviceAdId()
{
    return Ask<std::string>(kPluginUtils, "GetDeviceAdId", "GetDeviceID - Unable to correctly get Ad Id - ",
                            &GetDeviceId);
}

std::string Utils::GetDeviceLocale()
{
    return Ask(kPluginUtils, "GetCurrentLocaleString", "GetDeviceLocale - Unable to correctly determine locale - ",
               "en_US");
}
std::string Utils::GetDeviceLanguageCode()
{
    return Ask(kPluginUtils, "GetCurrentLanguageCode", "GetDeviceLocale - Unable to correctly determine language - ",
               "en");
}
std::string Utils::GetDeviceOS() { return Device().operatingSystem; }
std::string Utils::GetPushNotificationToken()
{
    return Ask(kActivityGame, "GetGCMToken", "FetchPushToken - Unable to get token - ", "");
}

} // namespace QXPlugin
