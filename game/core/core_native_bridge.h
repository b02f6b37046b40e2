// The native side of the studio's library: facts about the device, the permission to track, counters of its health.
//
// A call that fails over there is logged and answered with a fixed fallback.
#pragma once
#include "engine/bridge/bridge.h"
#include "game/namespaces.h"

namespace Ostrel {

class QXCore;

class IQXCoreNativeBridge {
public:
    virtual ~IQXCoreNativeBridge() = default;
    virtual void Initialise(QXCore& componentOwner) = 0;
    virtual std::string GetDeviceOS() = 0;
    virtual std::string GetDeviceID() = 0;
    virtual std::string GetDeviceRawLocale() = 0;
    virtual std::string GetDeviceLanguageCode() = 0;
    virtual std::string GetDeviceISO2CountryCode() = 0;
    virtual int GetClientCode(uint32_t& clientCode) = 0;
    virtual int GetScreenUnusableHeaderHeightInPixels() = 0;
    virtual int GetScreenUnusableFooterHeightInPixels() = 0;
    virtual bool DoesThisDeviceHaveANotch() = 0;
    virtual void LogToDeviceConsole(const std::string& message) = 0;
    virtual int GetPixelsFromNativeUnitDistance(float distance) = 0;
};

// On Android.
class QXCoreNativeBridge : public IQXCoreNativeBridge {
public:
    void Initialise(QXCore& componentOwner) override;
    std::string GetDeviceOS() override;
    std::string GetDeviceID() override { return ""; }
    std::string GetDeviceRawLocale() override;
    std::string GetDeviceLanguageCode() override;
    std::string GetDeviceISO2CountryCode() override;
    int GetClientCode(uint32_t& clientCode) override;
    int GetScreenUnusableHeaderHeightInPixels() override { return 0; }
    int GetScreenUnusableFooterHeightInPixels() override { return 0; }
    bool DoesThisDeviceHaveANotch() override { return false; }
    void LogToDeviceConsole(const std::string&) override {}
    int GetPixelsFromNativeUnitDistance(float distance) override;

private:
    std::string Ask(std::string_view what);
    NativeClass m_androidInterface;
};

class IQXTrackingAuthorisationNativeBridge {
public:
    virtual ~IQXTrackingAuthorisationNativeBridge() = default;
    virtual bool CanDeviceRequestTrackingAuthorisation() = 0;
    virtual void RequestTrackingAuthorisation() = 0;
    // None -1, not determined 0, restricted 1, denied 2, authorised 3.
    virtual int RequestTrackingAuthorisationStatus() = 0;
};

// Where the platform has no such permission.
class QXTrackingAuthorisationNativeBridgeStub : public IQXTrackingAuthorisationNativeBridge {
public:
    bool CanDeviceRequestTrackingAuthorisation() override { return false; }
    void RequestTrackingAuthorisation() override;
    int RequestTrackingAuthorisationStatus() override { return -1; }
};

namespace QXTrackingAuthorisationNativeBridge {
std::unique_ptr<IQXTrackingAuthorisationNativeBridge> Initialise(QXCore& componentOwner); // the running platform's
}

class QXHealthMonitor {
public:
    struct HealthData {
        int BatteryLevel = 0, NetworkSent = 0, NetworkReceived = 0;
        bool operator==(const HealthData&) const = default;
    };
    static void Start(); // before the others: without it they fail with a BridgeError
    static void Stop();
    static std::string GetDeviceHealthData(); // "battery,sent,received"
    static HealthData GetHealthData();
};

class PlatformUtils {
public:
    static std::string GetActivePlatformIdentifier() { return "android"; }
    static std::string GetActivePlatformBundleId();
    static bool ClearCache();               // of downloaded content
    static bool ClearCache(int expiration); // only what was not used for so many seconds
};

} // namespace Ostrel
