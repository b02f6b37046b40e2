// QXWebView: shows web pages within the game, by the phone's plug-in. A page that wants to be closed goes to the
// address given as the exit command.
//
//     QXWebView::Instance()->OpenWebView(url, true, "wyvo://exit", false, [](const std::string& exitCode) { ... });
#pragma once
#include "engine/bridge/bridge.h"
#include "engine/maths/colour.h"
#include "game/core/scene_singleton.h"
#include <functional>

namespace Ostrel {

class QXWebView : public SceneSingleton<QXWebView> {
    TYPE(QXWebView)
public:
    using ExitCallback = std::function<void(const std::string& exitCode)>;
    static Signal<const std::string&, const std::string&, const std::string&>&
    OnPageViewedAnalytics(); // address, two times

    // --- for the pages opened from now on
    void ConfigureTitleBar(Colour, Colour, const std::string&, bool, bool) {} // this platform's view has none
    void ConfigureWebView(Colour background, bool showSystemNavigation);
    void PrepareWebViewHeaderField(const std::string& field, const std::string& value); // of the next request alone

    void OpenWebView(const std::string& url, bool showTitleBar, const std::string& exitCommand, bool allowExternalLinks,
                     ExitCallback exitCallback = nullptr);
    void OpenWebViewWithHTML(const std::string& html, const std::string& baseUrl, bool showTitleBar,
                             const std::string& exitCommand, ExitCallback exitCallback = nullptr);

    void OnCreate() override;

private:
    void EnsureInitialised();
    template<class... A> void Call(const char* operation, const A&... arguments);
    void Native_WebViewClosed(const std::string& exitCode);
    void Native_PageViewedAnalytics(const std::string& message); // address, time, time; the address may hold commas

    bool m_initialiseOnBoot = true;
    NativeClass m_webViewNativeBridge;
    ExitCallback m_exitCallback; // of the last view
};

} // namespace Ostrel
