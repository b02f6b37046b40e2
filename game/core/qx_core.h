// QXCore: where the game meets the platform. It hands errors, exceptions, breadcrumbs and keys to those who report
// crashes, answers questions about the device, and reacts when memory runs low.
//
// Everybody raises errors and breadcrumbs through QXOutput; exceptions come by themselves, from the log and from
// threads that failed. Listeners live on the instance and go with it.
#pragma once
#include "game/core/core_native_bridge.h"
#include "game/core/fast_action.h"
#include "game/core/qx_core_configuration_asset.h"
#include "game/core/scene_singleton.h"
#include <mutex>

namespace Ostrel {

class QXCore : public SceneSingleton<QXCore> {
    TYPE(QXCore)
public:
    using Text = const std::string&;
    template<class... A> using Handler = const Callback<A...>&;

    // --- listeners ---------------------------------------------------------------------------------------------------
    void AddLogErrorHandler(Handler<Text, int> handler) { m_logErrorHandler += handler; }
    void RemoveLogErrorHandler(Handler<Text, int> handler) { m_logErrorHandler -= handler; }
    void AddLogExceptionHandler(Handler<Text, Text, int> handler); // message, stack, code
    void RemoveLogExceptionHandler(Handler<Text, Text, int> handler);
    void AddBreadcrumbHandler(Handler<Text> handler) { m_breadcrumbHandler += handler; }
    void RemoveBreadcrumbHandler(Handler<Text> handler) { m_breadcrumbHandler -= handler; }
    void AddDevBreadcrumbHandler(Handler<Text> handler) { m_devBreadcrumbHandler += handler; }
    void RemoveDevBreadcrumbHandler(Handler<Text> handler) { m_devBreadcrumbHandler -= handler; }
    void AddCustomKeyStringHandler(Handler<Text, Text> handler) { m_customKeyStringHandler += handler; }
    void RemoveCustomKeyStringHandler(Handler<Text, Text> handler) { m_customKeyStringHandler -= handler; }
    void AddCustomKeyIntHandler(Handler<Text, int> handler) { m_customKeyIntHandler += handler; }
    void RemoveCustomKeyIntHandler(Handler<Text, int> handler) { m_customKeyIntHandler -= handler; }
    void AddCustomKeyFloatHandler(Handler<Text, float> handler) { m_customKeyFloatHandler += handler; }
    void RemoveCustomKeyFloatHandler(Handler<Text, float> handler) { m_customKeyFloatHandler -= handler; }
    void AddCustomKeyBoolHandler(Handler<Text, bool> handler) { m_customKeyBoolHandler += handler; }
    void RemoveCustomKeyBoolHandler(Handler<Text, bool> handler) { m_customKeyBoolHandler -= handler; }
    void AddTrackingAuthorisationHandler(Handler<int> handler) { m_trackingAuthorisationHandler += handler; }
    void RemoveTrackingAuthorisationHandler(Handler<int> handler) { m_trackingAuthorisationHandler -= handler; }

    // --- what they are told ------------------------------------------------------------------------------------------
    // An exception of a listener reaches the caller; the listeners behind it are not called.
    void LogError(Text errorMessage, int errorCode) { m_logErrorHandler.Invoke(errorMessage, errorCode); }
    // Comes on the thread that failed, when nobody caught the exception there.
    void LogException(Text errorMessage, Text stackTrace, int errorCode);
    void Breadcrumb(Text message) { Raise(m_breadcrumbHandlersEnabled, m_breadcrumbHandler, message); }
    void DevBreadcrumb(Text message) { Raise(m_breadcrumbHandlersEnabled, m_devBreadcrumbHandler, message); }
    void CustomKeyString(Text key, Text value)
    {
        Raise(m_customKeyHandlersEnabled, m_customKeyStringHandler, key, value);
    }
    void CustomKeyInt(Text key, int value) { Raise(m_customKeyHandlersEnabled, m_customKeyIntHandler, key, value); }
    void CustomKeyFloat(Text key, float value)
    {
        Raise(m_customKeyHandlersEnabled, m_customKeyFloatHandler, key, value);
    }
    void CustomKeyBool(Text key, bool value) { Raise(m_customKeyHandlersEnabled, m_customKeyBoolHandler, key, value); }
    void Native_TrackingAuthorisationStatus(Text response); // a message of the native side

    void ToggleBreadcrumbHandlers() { m_breadcrumbHandlersEnabled = !m_breadcrumbHandlersEnabled; }
    void ToggleBreadcrumbHandlers(bool enabled) { m_breadcrumbHandlersEnabled = enabled; }
    void ToggleCustomKeyHandler() { m_customKeyHandlersEnabled = !m_customKeyHandlersEnabled; }
    void ToggleCustomKeyHandler(bool enabled) { m_customKeyHandlersEnabled = enabled; }

    // --- the device --------------------------------------------------------------------------------------------------
    static std::string GetDeviceLanguageCode();    // "en"
    static std::string GetDeviceISO2CountryCode(); // "US"
    static std::string GetDeviceRawLocale();       // as the device writes it
    static std::string GetDeviceLocale();          // "en_US"
    static std::string GetDeviceOS();
    static std::string GetDeviceID();               // always empty
    static int GetClientCode(uint32_t& clientCode); // always 0, result -1
    static int GetScreenUnusableHeaderHeightInPixels();
    static int GetScreenUnusableFooterHeightInPixels();
    static bool DoesThisDeviceHaveANotch(); // always false; the four below look at the safe area
    static bool DoesThisDeviceHaveATopNotch();
    static bool DoesThisDeviceHaveABottomNotch();
    static bool DoesThisDeviceHaveALeftNotch();
    static bool DoesThisDeviceHaveARightNotch();
    static bool DoesThisDeviceHaveASafeArea();
    static int GetPixelsFromNativeUnitDistance(float distance);
    static void LogToDeviceConsole(Text message);

    // --- permission to track -----------------------------------------------------------------------------------------
    static bool CanDeviceRequestTrackingAuthorisation();
    static void RequestTrackingAuthorisation(); // the answer comes to the handlers
    static int RequestTrackingAuthorisationStatus();

    void OnCreate() override;
    void OnDestroy() override;

private:
    template<class... A>
    static void Raise(bool enabled, const FastAction<A...>& list, std::type_identity_t<A>... arguments)
    {
        if (enabled) list.Invoke(arguments...);
    }
    void EnsureInitialised();
    void OnLowMemory();

    FastAction<Text, int> m_logErrorHandler;
    FastAction<Text, Text, int> m_logExceptionHandler;
    std::mutex m_logExceptionMutex; // held while that list changes or another thread reads it
    FastAction<Text> m_devBreadcrumbHandler, m_breadcrumbHandler;
    FastAction<Text, Text> m_customKeyStringHandler;
    FastAction<Text, int> m_customKeyIntHandler;
    FastAction<Text, float> m_customKeyFloatHandler;
    FastAction<Text, bool> m_customKeyBoolHandler;
    FastAction<int> m_trackingAuthorisationHandler;
    Asset<QXCoreConfigurationAsset> m_coreConfigurationAsset;
    double m_lastLogTime = std::numeric_limits<float>::lowest(); // of a low-memory breadcrumb
    bool m_breadcrumbHandlersEnabled = true, m_customKeyHandlersEnabled = true;
    Connection m_unhandledExceptions, m_lowMemory;
};

} // namespace Ostrel
