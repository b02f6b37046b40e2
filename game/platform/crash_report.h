// QXCrashReport: hands errors, exceptions and the trail before them from QXCore to a service for crash reports. This
// platform's native side is empty: nothing leaves the device.
#pragma once
#include "game/core/scene_singleton.h"

namespace Ostrel {

class QXCore;

// The keys of the service, for each store and kind of build.
class QXCrashReportAppKeys : public AssetObject {
    TYPE(QXCrashReportAppKeys)
public:
    std::string GetCrashReportAppKey() const { return m_googleAppSecretProd; }
    std::string GetCrashReportKeyInternal(bool isQABuild) const
    {
        return isQABuild ? m_googleAppSecretQA : m_googleAppSecretProd;
    }
    std::string m_iOSAppSecretProd, m_iOSAppSecretQA, m_googleAppSecretProd, m_googleAppSecretQA, m_vuzuzeAppSecretProd,
        m_vuzuzeAppSecretQA, m_samsungAppSecretProd, m_samsungAppSecretQA;
};

class ICrashReportSettings {
public:
    virtual bool GetServiceEnabled() const = 0;

protected:
    ~ICrashReportSettings() = default;
};

class IQXCrashReportNativeBridge {
public:
    using Text = const std::string&;
    virtual ~IQXCrashReportNativeBridge() = default;
    virtual void Initialise(const Object& owner) = 0;
    virtual void SetUserID(Text id) = 0;
    virtual void LogError(Text errorType, Text message, int errorCode, Text stackTrace) = 0;
    virtual void Breadcrumb(Text message) = 0;
    virtual void CustomKey(Text key, Text value) = 0;
    virtual void CustomKey(Text key, int value) = 0;
    virtual void CustomKey(Text key, float value) = 0;
    virtual void CustomKey(Text key, bool value) = 0;
    virtual void StartService() = 0;
    virtual void StopService() = 0;
    virtual void SetAppKey(Text key) = 0;
    virtual void GenerateTestCrashReport() = 0;
};

// On Android: no service.
class QXCrashReportNativeBridge : public IQXCrashReportNativeBridge {
public:
    void Initialise(const Object&) override {}
    void SetUserID(Text) override {}
    void LogError(Text, Text, int, Text) override {}
    void Breadcrumb(Text) override {}
    void CustomKey(Text, Text) override {}
    void CustomKey(Text, int) override {}
    void CustomKey(Text, float) override {}
    void CustomKey(Text, bool) override {}
    void StartService() override {}
    void StopService() override {}
    void SetAppKey(Text) override {}
    void GenerateTestCrashReport() override {}
};

class QXCrashReport : public SceneSingleton<QXCrashReport> {
    TYPE(QXCrashReport)
public:
    using Text = const std::string&;
    void Configure(Ref<ICrashReportSettings> settings); // none: the service runs
    static void SetUserID(Text id);
    static void StartService();
    static void StopService();
    static void GenerateTestCrashReport();

    // Without the functions of the log at its top.
    static std::string TrimStackTrace(std::string_view stackTrace);
    static std::string ExtractFirstFunctionFromStackTrace(std::string_view stackTrace);
    // Another platform's, or a test's, in place of the one for this platform; before the first scene.
    static void SetBridge(std::unique_ptr<IQXCrashReportNativeBridge> bridge);

    void OnCreate() override;
    void OnDestroy() override;
    void OnFocus(bool focused) override { TellApplicationEvent("focus", focused); }
    void OnPause(bool paused) override { TellApplicationEvent("pause", paused); }
    void OnQuit() override { TellApplicationEvent("quit", true); }

private:
    void ListenTo(QXCore& core, bool listen);
    void SetAppKey() const;
    void TellApplicationEvent(const char* event, bool value) const;
    void OnError(Text message, int errorCode);
    void OnException(Text message, Text stackTrace, int errorCode);
    void OnBreadcrumb(Text message);
    template<class T> void OnCustomKey(Text key, T value);

    Asset<QXCrashReportAppKeys> m_qxCrashReportAppKeys;
    bool m_autoStartService = false, m_logAppState = true, m_breadcrumbApplicationEvents = true;
    Ref<ICrashReportSettings> m_crashReportSettings;
};

} // namespace Ostrel
