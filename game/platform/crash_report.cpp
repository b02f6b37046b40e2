/*
 * Passes errors, exceptions, breadcrumbs and custom keys from QXCore on to a native crash
 * reporter. The bridge to the reporter is shared by the components and initialised once, while
 * each component subscribes to the core for itself and unsubscribes when it is destroyed. At an
 * automatic start the app key is set before the service starts. Application events take a shorter
 * way: they go straight to the bridge, as the component's flags allow.
 */
#include "game/platform/crash_report.h"
#include "engine/base/text.h"
#include "engine/log/stack_trace.h"
#include "game/core/output.h"
#include "game/core/qx_core.h"

namespace Ostrel {

DESCRIBE(QXCrashReportAppKeys, AssetObject)
{
    MEMBERS(m_iOSAppSecretProd, m_iOSAppSecretQA, m_googleAppSecretProd, m_googleAppSecretQA, m_vuzuzeAppSecretProd,
            m_vuzuzeAppSecretQA, m_samsungAppSecretProd, m_samsungAppSecretQA)
}
DESCRIBE(QXCrashReport, SingletonComponent)
{
    MEMBERS(m_qxCrashReportAppKeys, m_autoStartService, m_logAppState, m_breadcrumbApplicationEvents)
}

static Session<std::unique_ptr<IQXCrashReportNativeBridge>> s_bridge(
    []() -> std::unique_ptr<IQXCrashReportNativeBridge> { return std::make_unique<QXCrashReportNativeBridge>(); });
static Session<bool> s_isInitialised; // once a process, however many scenes bring the component
// Another bridge has to be set before the first component is created: Initialise is called only
// once, on the bridge that is there at that moment.
void QXCrashReport::SetBridge(std::unique_ptr<IQXCrashReportNativeBridge> bridge) { s_bridge = std::move(bridge); }

// --- the service -----------------------------------------------------------------------------------------------------

void QXCrashReport::OnCreate()
{
    SceneSingleton::OnCreate();
    // exchange returns the old value: the first component gets false and initialises the bridge, a
    // second one gets true and skips it.
    if (!std::exchange(*s_isInitialised, true)) (*s_bridge)->Initialise(*this);
    // The core may become valid only after this component has gone, so the callback holds a Ref
    // and checks it before use.
    ProcessManager::GetSystemRef<QXCore>()->InvokeOnValid([self = Ref(this)](Ref<QXCore> core) {
        if (!self) return;
        // Subscribes before the settings are looked at, so the handlers are attached even where
        // the service isn't started here.
        self->ListenTo(*core, true);
        // Without settings the service counts as wanted. Settings can only forbid the automatic
        // start; m_autoStartService must be set as well.
        bool isWanted = !self->m_crashReportSettings || self->m_crashReportSettings->GetServiceEnabled();
        if (!self->m_autoStartService || !isWanted) return;
        self->SetAppKey();
        StartService();
    });
}

void QXCrashReport::OnDestroy()
{
    // Unsubscribes first, so that the core hands nothing more to this component once the service
    // is stopped. If the core has already gone, there is nothing to leave.
    if (auto core = QXCore::Instance()) ListenTo(*core, false);
    StopService();
    SceneSingleton::OnDestroy();
}

void QXCrashReport::Configure(Ref<ICrashReportSettings> settings)
{
    // Neither starts nor stops the service. The settings are read by the callback in OnCreate, so
    // those that come after it don't change its decision.
    SetAppKey();
    m_crashReportSettings = settings;
}

void QXCrashReport::SetAppKey() const
{
    if (!m_qxCrashReportAppKeys) return QXOutput::LogError("No crash report app keys exist.", this);
    auto key = m_qxCrashReportAppKeys->GetCrashReportAppKey();
    // An empty key is logged and not handed on, so it can't replace one that was set earlier.
    if (key.empty()) return QXOutput::LogError("No crash report app key can be set.");
    (*s_bridge)->SetAppKey(key);
}

void QXCrashReport::SetUserID(Text id) { (*s_bridge)->SetUserID(id); }
void QXCrashReport::StartService() { (*s_bridge)->StartService(); }
void QXCrashReport::StopService() { (*s_bridge)->StopService(); }
void QXCrashReport::GenerateTestCrashReport() { (*s_bridge)->GenerateTestCrashReport(); }

// --- what it is told -------------------------------------------------------------------------------------------------

void QXCrashReport::ListenTo(QXCore& core, bool listen)
{
    // One list serves both directions, so that nothing is added without being removed again. With
    // listen false, the first entry calls RemoveLogErrorHandler with a Callback built from the
    // same object and method as when it was added.
    auto with = [&](auto add, auto remove, auto handler) { (core.*(listen ? add : remove))(handler); };
    using C = QXCore;
    using R = QXCrashReport;
    with(&C::AddLogErrorHandler, &C::RemoveLogErrorHandler, Callback<Text, int>(this, &R::OnError));
    with(&C::AddLogExceptionHandler, &C::RemoveLogExceptionHandler, Callback<Text, Text, int>(this, &R::OnException));
    with(&C::AddBreadcrumbHandler, &C::RemoveBreadcrumbHandler, Callback<Text>(this, &R::OnBreadcrumb));
    with(&C::AddCustomKeyStringHandler, &C::RemoveCustomKeyStringHandler,
         Callback<Text, Text>(this, &R::OnCustomKey<Text>));
    with(&C::AddCustomKeyIntHandler, &C::RemoveCustomKeyIntHandler, Callback<Text, int>(this, &R::OnCustomKey<int>));
    with(&C::AddCustomKeyFloatHandler, &C::RemoveCustomKeyFloatHandler,
         Callback<Text, float>(this, &R::OnCustomKey<float>));
    with(&C::AddCustomKeyBoolHandler, &C::RemoveCustomKeyBoolHandler,
         Callback<Text, bool>(this, &R::OnCustomKey<bool>));
}

void QXCrashReport::OnError(Text message, int errorCode)
{
    // The first look for the callers' names takes long enough to be seen, and this platform's side reads none.
    bool isRead = !dynamic_cast<QXCrashReportNativeBridge*>(s_bridge->get());
    (*s_bridge)->LogError("Error", message, errorCode, isRead ? TrimStackTrace(StackTrace()) : "");
}
// An exception brings its own stack, which is passed on as it is, untrimmed.
void QXCrashReport::OnException(Text message, Text stackTrace, int errorCode)
{
    (*s_bridge)->LogError("Exception", message, errorCode, stackTrace);
}
void QXCrashReport::OnBreadcrumb(Text message) { (*s_bridge)->Breadcrumb(message); }
// Used with Text, int, float and bool, as subscribed in ListenTo.
template<class T> void QXCrashReport::OnCustomKey(Text key, T value) { (*s_bridge)->CustomKey(key, value); }

void QXCrashReport::TellApplicationEvent(const char* event, bool value) const
{
    // The event "Paused" with true becomes "Application Paused: true". The two flags are
    // independent, and all events share the one key "ApplicationState".
    std::string text = std::string("Application ") + event + ": " + (value ? "true" : "false");
    if (m_breadcrumbApplicationEvents) (*s_bridge)->Breadcrumb(text);
    if (m_logAppState) (*s_bridge)->CustomKey("ApplicationState", text);
}

// --- stacks ----------------------------------------------------------------------------------------------------------

std::string QXCrashReport::TrimStackTrace(std::string_view stack)
{
    // Drops the reporter's own frames from the top, so that the stack begins with the caller:
    // "Ostrel.QXOutput.LogError\nGame.Load\nGame.Run" becomes "Game.Load\nGame.Run". The lambda
    // holds the view by reference and so sees each shortened stack. Such frames further down are
    // kept.
    auto isIgnored = [&] {
        for (std::string_view prefix : {"Ostrel.QXCrashReport", "Ostrel.QXOutput"})
            if (EqualIgnoringCase(stack.substr(0, prefix.size()), prefix)) return true;
        return false;
    };
    if (IsBlank(stack)) return "";
    while (isIgnored()) {
        auto end = stack.find('\n');
        // A last line without a line break empties the view; no prefix matches an empty text, so
        // the loop ends.
        stack.remove_prefix(end == stack.npos ? stack.size() : end + 1);
    }
    return std::string(stack);
}
std::string QXCrashReport::ExtractFirstFunctionFromStackTrace(std::string_view stack)
{
    // "A\nB" gives "A". Without a line break find returns npos, and substr then takes the whole
    // text.
    return IsBlank(stack) ? "" : std::string(stack.substr(0, stack.find('\n')));
}

} // namespace Ostrel
