#include "game/core/qx_core.h"
#include "engine/app/main_thread.h"
#include "engine/app/time.h"
#include "engine/base/number.h"
#include "engine/content/resources.h"
#include "engine/device/device.h"
#include "engine/log/unhandled.h"
#include "game/core/output.h"
#include <system_error>

namespace Ostrel {

DESCRIBE(QXCoreConfigurationAsset, SystemConfigurationAsset)
{
    MEMBERS(m_lowMemoryConfiguration, m_gradleConfigurationAsset, m_iOSConfigurationAsset)
}
DESCRIBE(QXCore, SingletonComponent) { MEMBERS(Native_TrackingAuthorisationStatus) }

namespace {
struct Bridges { // made by the first instance, for all that come after it
    std::unique_ptr<IQXCoreNativeBridge> core;
    std::unique_ptr<IQXTrackingAuthorisationNativeBridge> tracking;
    Connection log;
};
Session<Bridges> s_bridges;

IQXCoreNativeBridge& NativeBridge()
{
    if (!s_bridges->core)
        throw std::logic_error("The device was asked before there was a QXCore: put one into an earlier scene.");
    return *s_bridges->core;
}
IQXTrackingAuthorisationNativeBridge& TrackingBridge()
{
    NativeBridge();
    return *s_bridges->tracking;
}

void OnHandleUnresolvedException(std::exception_ptr unhandled)
{
    auto core = QXCore::Instance();
    if (!core) return;
    try {
        std::rethrow_exception(unhandled);
    } catch (const std::system_error& failure) {
        core->LogException(failure.what(), "", failure.code().value());
    } catch (const std::exception& failure) {
        core->LogException(failure.what(), "", 0);
    } catch (...) { // no exception: nothing to tell
    }
}
} // namespace

// --- start and end ---------------------------------------------------------------------------------------------------

void QXCore::OnCreate()
{
    SceneSingleton::OnCreate();
    EnsureInitialised();
    m_unhandledExceptions = OnUnhandledException(&OnHandleUnresolvedException);
    m_coreConfigurationAsset = SystemConfiguration::GetConfig<QXCoreConfigurationAsset>();
    if (m_coreConfigurationAsset->LowMemoryConfig().Enabled())
        m_lowMemory = engine::OnLowMemory([this] { OnLowMemory(); });
}
void QXCore::OnDestroy()
{
    SceneSingleton::OnDestroy();
    m_unhandledExceptions.Cut();
    m_lowMemory.Cut();
}

void QXCore::EnsureInitialised()
{
    auto& bridges = *s_bridges;
    if (bridges.core) return;
    auto core = std::make_unique<QXCoreNativeBridge>();
    core->Initialise(*this); // throws where the native class is missing: then there are no bridges at all
    bridges.core = std::move(core);
    bridges.tracking = QXTrackingAuthorisationNativeBridge::Initialise(*this);
    // What the frame loop caught. It goes to whichever instance there is: the first may have left with its scene.
    bridges.log = Log::Subscribe([](const LogMessage& message) {
        if (auto core = Instance(); core && message.type == LogType::Exception)
            core->LogException(message.text, message.trace, 0);
    });
}

// --- exceptions ------------------------------------------------------------------------------------------------------

void QXCore::AddLogExceptionHandler(Handler<Text, Text, int> handler)
{
    std::lock_guard lock(m_logExceptionMutex);
    m_logExceptionHandler += handler;
}
void QXCore::RemoveLogExceptionHandler(Handler<Text, Text, int> handler)
{
    std::lock_guard lock(m_logExceptionMutex);
    m_logExceptionHandler -= handler;
}
void QXCore::LogException(Text errorMessage, Text stackTrace, int errorCode)
{
    if (MainThread::IsCurrent()) {
        m_logExceptionHandler.Invoke(errorMessage, stackTrace, errorCode);
        return;
    }
    // The process is ending: it can't wait for the main thread, which may be changing the list.
    std::vector<Callback<Text, Text, int>> listeners;
    {
        std::lock_guard lock(m_logExceptionMutex);
        if (m_logExceptionHandler != nullptr) listeners = m_logExceptionHandler.GetInvocationList();
    }
    for (auto& listener : listeners) listener(errorMessage, stackTrace, errorCode);
}

// --- messages of the platform ----------------------------------------------------------------------------------------

void QXCore::OnLowMemory()
{
    auto& config = m_coreConfigurationAsset->LowMemoryConfig();
    double now = Time::Real();
    if (!config.BreadcrumbMessage().empty() && now - m_lastLogTime >= config.MinimumLogIntervalSeconds()) {
        m_lastLogTime = now;
        QXOutput::Breadcrumb(config.BreadcrumbMessage());
    }
    if (config.TriggerResourcesUnloadAssets()) Resources::ReleaseUnused();
}

void QXCore::Native_TrackingAuthorisationStatus(Text response)
{
    m_trackingAuthorisationHandler.Invoke(Parse<int>(response).value_or(0));
}

// --- the device ------------------------------------------------------------------------------------------------------

std::string QXCore::GetDeviceLanguageCode() { return NativeBridge().GetDeviceLanguageCode(); }
std::string QXCore::GetDeviceISO2CountryCode() { return NativeBridge().GetDeviceISO2CountryCode(); }
std::string QXCore::GetDeviceRawLocale() { return NativeBridge().GetDeviceRawLocale(); }
std::string QXCore::GetDeviceLocale()
{
    auto language = GetDeviceLanguageCode();
    return language + "_" + GetDeviceISO2CountryCode();
}
std::string QXCore::GetDeviceOS() { return NativeBridge().GetDeviceOS(); }
std::string QXCore::GetDeviceID() { return NativeBridge().GetDeviceID(); }
int QXCore::GetClientCode(uint32_t& clientCode) { return NativeBridge().GetClientCode(clientCode); }
int QXCore::GetScreenUnusableHeaderHeightInPixels() { return NativeBridge().GetScreenUnusableHeaderHeightInPixels(); }
int QXCore::GetScreenUnusableFooterHeightInPixels() { return NativeBridge().GetScreenUnusableFooterHeightInPixels(); }
int QXCore::GetPixelsFromNativeUnitDistance(float distance)
{
    return NativeBridge().GetPixelsFromNativeUnitDistance(distance);
}
void QXCore::LogToDeviceConsole(Text message) { NativeBridge().LogToDeviceConsole(message); }

bool QXCore::DoesThisDeviceHaveANotch() { return NativeBridge().DoesThisDeviceHaveANotch(); }
bool QXCore::DoesThisDeviceHaveATopNotch() { return Device().safeTop > 0; }
bool QXCore::DoesThisDeviceHaveABottomNotch() { return Device().safeBottom > 0; }
bool QXCore::DoesThisDeviceHaveALeftNotch() { return Device().safeLeft > 0; }
bool QXCore::DoesThisDeviceHaveARightNotch() { return Device().safeRight > 0; }
bool QXCore::DoesThisDeviceHaveASafeArea()
{
    return DoesThisDeviceHaveATopNotch() || DoesThisDeviceHaveABottomNotch() || DoesThisDeviceHaveALeftNotch() ||
           DoesThisDeviceHaveARightNotch();
}

bool QXCore::CanDeviceRequestTrackingAuthorisation()
{
    return TrackingBridge().CanDeviceRequestTrackingAuthorisation();
}
void QXCore::RequestTrackingAuthorisation() { TrackingBridge().RequestTrackingAuthorisation(); }
int QXCore::RequestTrackingAuthorisationStatus() { return TrackingBridge().RequestTrackingAuthorisationStatus(); }

} // namespace Ostrel
