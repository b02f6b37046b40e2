#include "game/core/core_native_bridge.h"
#include "engine/app/session.h"
#include "engine/app/time.h"
#include "engine/base/culture.h"
#include "engine/base/text.h"
#include "engine/bridge/stand_in.h"
#include "engine/device/device.h"
#include "engine/files/files.h"
#include "engine/maths/scalar.h"
#include "game/core/output.h"

namespace Ostrel {

static constexpr std::string_view kCoreClass = "ostrel.qxcore.QXCore";
static constexpr std::string_view kHealthClass = "ostrel.qxcore.QXHealthMonitor";

// clang-format off
static const NativeStandIn s_core(kCoreClass, {
    {"Host_GetLanguageCode", [] { return std::string(LanguageOf(Device().language)); }},
    {"Host_GetISO2CountryCode", [] { return Device().region; }},
    {"Host_GetLocaleString", [] { return Device().language + "_" + Device().region; }},
    {"Host_GetPixelsFromNativeUnitDistance", [](float distance) { return Truncate(distance * Device().dpi / 160); }},
});
// GetHealthData reads this answer as a battery level of 100 and no traffic.
static const NativeStandIn s_health(kHealthClass, {
    {"Start", [] {}},
    {"Stop", [] {}},
    {"GetHealthData", [] { return "100,0,0"; }},
});
// clang-format on

// --- the device ------------------------------------------------------------------------------------------------------

void QXCoreNativeBridge::Initialise(QXCore&) { m_androidInterface = Bridge::Class(kCoreClass); }

// The prefix "Host_" is added here, so callers pass the bare name: "GetLanguageCode" calls
// "Host_GetLanguageCode". The log shows the bare name too.
std::string QXCoreNativeBridge::Ask(std::string_view what)
{
    try {
        return m_androidInterface.Call<std::string>("Host_" + std::string(what));
    } catch (const BridgeError& failure) {
        QXOutput::LogError(std::string(what) + " exception - " + failure.what());
        return "en";
    }
}
std::string QXCoreNativeBridge::GetDeviceRawLocale() { return Ask("GetLocaleString"); }
std::string QXCoreNativeBridge::GetDeviceLanguageCode() { return Ask("GetLanguageCode"); }
std::string QXCoreNativeBridge::GetDeviceISO2CountryCode() { return Ask("GetISO2CountryCode"); }
std::string QXCoreNativeBridge::GetDeviceOS() { return Device().operatingSystem; }

// No client code is available here; the output is still set to 0, so a caller that ignores the -1
// reads a defined value.
int QXCoreNativeBridge::GetClientCode(uint32_t& clientCode)
{
    clientCode = 0;
    return -1;
}
int QXCoreNativeBridge::GetPixelsFromNativeUnitDistance(float distance)
{
    try {
        return m_androidInterface.Call<int>("Host_GetPixelsFromNativeUnitDistance", distance);
    } catch (const BridgeError& failure) {
        QXOutput::LogError(std::string("GetPixelsFromNativeUnitDistance exception - ") + failure.what());
        return Truncate(distance);
    }
}

// --- permission to track ---------------------------------------------------------------------------------------------

void QXTrackingAuthorisationNativeBridgeStub::RequestTrackingAuthorisation()
{
    QXOutput::LogError("This device does not support tracking authorisation requests");
}
// Callers depend on the interface alone, so another platform's implementation can be returned here
// without changing them.
std::unique_ptr<IQXTrackingAuthorisationNativeBridge> QXTrackingAuthorisationNativeBridge::Initialise(QXCore&)
{
    return std::make_unique<QXTrackingAuthorisationNativeBridgeStub>();
}

// --- health ----------------------------------------------------------------------------------------------------------

static Session<NativeClass> s_healthMonitor;

// Fetches the handle anew on each call. Stop leaves it in place, so a reading can still be
// requested afterwards.
void QXHealthMonitor::Start()
{
    s_healthMonitor = Bridge::Class(kHealthClass);
    s_healthMonitor->Call("Start");
}
void QXHealthMonitor::Stop() { s_healthMonitor->Call("Stop"); }
std::string QXHealthMonitor::GetDeviceHealthData() { return s_healthMonitor->Call<std::string>("GetHealthData"); }
QXHealthMonitor::HealthData QXHealthMonitor::GetHealthData()
{
    auto text = GetDeviceHealthData();
    auto parts = Split(text, ",");
    // Any other number of parts makes the whole reading all zeros, which a caller can't tell from
    // a real reading of zeros.
    if (parts.size() != 3) {
        QXOutput::LogError("Invalid health data received (" + text + ")");
        return {};
    }
    // A part that is not a number becomes 0 without spoiling the rest: "80,x,5" gives 80, 0 and 5.
    auto number = [&](int part) { return Parse<int>(parts[part]).value_or(0); };
    return {number(0), number(1), number(2)};
}

// --- the platform ----------------------------------------------------------------------------------------------------

std::string PlatformUtils::GetActivePlatformBundleId() { return Device().packageId; }
bool PlatformUtils::ClearCache() { return Files::ClearCache(); }
// Age is measured against the device's own clock.
bool PlatformUtils::ClearCache(int expiration) { return Files::ClearCache(Time::DeviceUtc(), expiration); }

} // namespace Ostrel
