// QXWebView: shows web pages within the game, by the phone's plug-in. A page that wants to be closed goes to the
// address given as the exit command.
//
//     QXWebView::Instance()->OpenWebView(url, true, "wyvo://exit", false, [](const std::string& exitCode) { ... });
#pragma once
#include "engine/bridge/bridge.h"
#include "engine/maths/colour.h"
#include "game/core/scene_singleton.h"
#include <functional>
#include <memory>

namespace Ostrel {

class IQXWebViewNativeBridge {
public:
    using Text = const std::string&;
    virtual ~IQXWebViewNativeBridge() = default;
    virtual void Initialise(const Component& owner) = 0; // whose object gets the messages
    virtual void ConfigureTitleBar(Colour bar, Colour title, Text text, bool closeOnTheLeft, bool closeIsAnX) = 0;
    virtual void ConfigureWebView(Colour background, bool showSystemNavigation) = 0;
    virtual void PrepareWebViewHeaderField(Text field, Text value) = 0;
    virtual void OpenWebView(Text url, bool showTitleBar, Text exitCommand, bool allowExternalLinks,
                             Text messageSeparator) = 0;
    virtual void OpenWebViewWithHTML(Text html, Text baseUrl, bool showTitleBar, Text exitCommand,
                                     Text messageSeparator) = 0;
};

// On Android: the plug-in's static methods. Its view has no title bar.
class QXWebViewNativeBridge : public IQXWebViewNativeBridge {
public:
    void Initialise(const Component& owner) override;
    void ConfigureTitleBar(Colour, Colour, Text, bool, bool) override {}
    void ConfigureWebView(Colour background, bool showSystemNavigation) override;
    void PrepareWebViewHeaderField(Text field, Text value) override;
    void OpenWebView(Text url, bool, Text exitCommand, bool allowExternalLinks, Text messageSeparator) override;
    void OpenWebViewWithHTML(Text html, Text baseUrl, bool, Text exitCommand, Text messageSeparator) override;

private:
    template<class... A> void Call(const char* operation, const A&... arguments);
    NativeClass m_plugin;
};

class QXWebView : public SceneSingleton<QXWebView> {
    TYPE(QXWebView)
public:
    using ExitCallback = std::function<void(const std::string& exitCode)>;
    static Signal<const std::string&, const std::string&, const std::string&>&
    OnPageViewedAnalytics(); // address, two times

    // --- for the pages opened from now on
    void ConfigureTitleBar(Colour bar, Colour title, const std::string& text, bool closeOnTheLeft, bool closeIsAnX);
    void ConfigureWebView(Colour background, bool showSystemNavigation);
    void PrepareWebViewHeaderField(const std::string& field, const std::string& value); // of the next request alone

    void OpenWebView(const std::string& url, bool showTitleBar, const std::string& exitCommand, bool allowExternalLinks,
                     ExitCallback exitCallback = nullptr);
    void OpenWebViewWithHTML(const std::string& html, const std::string& baseUrl, bool showTitleBar,
                             const std::string& exitCommand, ExitCallback exitCallback = nullptr);

    void OnCreate() override;

private:
    IQXWebViewNativeBridge& EnsureInitialised();
    void Native_WebViewClosed(const std::string& exitCode);
    void Native_PageViewedAnalytics(const std::string& message); // address, time, time; the address may hold commas

    bool m_initialiseOnBoot = true;
    std::unique_ptr<IQXWebViewNativeBridge> m_webViewNativeBridge;
    ExitCallback m_exitCallback; // of the last view
};

} // namespace Ostrel
