/*
 * Opens web pages through a native bridge and passes on what the plug-in reports about them. Each
 * operation first goes through EnsureInitialised, which creates the bridge if OnCreate hasn't. The
 * plug-in answers with messages to the owner's scene object: a closed view leads to
 * m_exitCallback, a viewed page to the OnPageViewedAnalytics signal. There is one callback at a
 * time, and opening a page replaces it.
 */
#include "game/platform/web_view.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/core/output.h"

namespace Ostrel {

DESCRIBE(QXWebView, SingletonComponent)
{
    MEMBERS(m_initialiseOnBoot)
    PRIVATE_MEMBERS(Native_WebViewClosed, Native_PageViewedAnalytics)
}

// Handed to the plug-in with each page and used again to split its messages, so both sides agree
// on it.
static constexpr const char* AnalyticsParamsSeparator = ",";

static Session<Signal<const std::string&, const std::string&, const std::string&>> s_pageViewed;
Signal<const std::string&, const std::string&, const std::string&>& QXWebView::OnPageViewedAnalytics()
{
    return *s_pageViewed;
}

void QXWebView::OnCreate()
{
    SceneSingleton::OnCreate();
    if (m_initialiseOnBoot) EnsureInitialised();
}

IQXWebViewNativeBridge& QXWebView::EnsureInitialised()
{
    if (!m_webViewNativeBridge) {
        // Kept in a local until Initialise has returned. If that throws, the member stays empty,
        // the exception reaches the caller and the next call starts afresh.
        auto bridge = std::make_unique<QXWebViewNativeBridge>();
        bridge->Initialise(*this);
        m_webViewNativeBridge = std::move(bridge);
    }
    return *m_webViewNativeBridge;
}

void QXWebView::ConfigureTitleBar(Colour bar, Colour title, const std::string& text, bool closeOnTheLeft,
                                  bool closeIsAnX)
{
    EnsureInitialised().ConfigureTitleBar(bar, title, text, closeOnTheLeft, closeIsAnX);
}
void QXWebView::ConfigureWebView(Colour background, bool showSystemNavigation)
{
    EnsureInitialised().ConfigureWebView(background, showSystemNavigation);
}
void QXWebView::PrepareWebViewHeaderField(const std::string& field, const std::string& value)
{
    EnsureInitialised().PrepareWebViewHeaderField(field, value);
}
void QXWebView::OpenWebView(const std::string& url, bool showTitleBar, const std::string& exitCommand,
                            bool allowExternalLinks, ExitCallback exitCallback)
{
    // Comes before the callback is replaced: if the bridge can't be made, the earlier callback
    // remains.
    auto& bridge = EnsureInitialised();
    m_exitCallback = std::move(exitCallback);
    bridge.OpenWebView(url, showTitleBar, exitCommand, allowExternalLinks, AnalyticsParamsSeparator);
}
void QXWebView::OpenWebViewWithHTML(const std::string& html, const std::string& baseUrl, bool showTitleBar,
                                    const std::string& exitCommand, ExitCallback exitCallback)
{
    auto& bridge = EnsureInitialised();
    m_exitCallback = std::move(exitCallback);
    bridge.OpenWebViewWithHTML(html, baseUrl, showTitleBar, exitCommand, AnalyticsParamsSeparator);
}

void QXWebView::Native_WebViewClosed(const std::string& exitCode)
{
    // Runs a copy, because a callback that opens a page assigns m_exitCallback and would otherwise
    // destroy the function while it runs. Without a callback nothing happens.
    if (auto callback = m_exitCallback) callback(exitCode); // which may open the next page
}

void QXWebView::Native_PageViewedAnalytics(const std::string& message)
{
    // The times are taken from the end, since commas in the address split it too. From
    // "a,b,100,200" come 200, then 100, and the rest is joined again to "a,b".
    auto pieces = Split(message, AnalyticsParamsSeparator);
    if (pieces.size() < 3)
        return QXOutput::LogError("Web page view analytics expects comma separated string containing at least 3 items");
    std::string stamps[2];
    for (auto* stamp : {&stamps[1], &stamps[0]}) {
        *stamp = pieces.back();
        pieces.pop_back();
        // Parsing is only a check; listeners get the times as text. One bad time drops the whole
        // message.
        if (!Parse<int64_t>(*stamp)) return QXOutput::LogError("Web page view analytics timestamp invalid: " + *stamp);
    }
    s_pageViewed->Fire(Join(pieces, AnalyticsParamsSeparator), stamps[0], stamps[1]);
}

// --- the plug-in -----------------------------------------------------------------------------------------------------

void QXWebViewNativeBridge::Initialise(const Component& owner)
{
    m_plugin = Bridge::Class("ostrel.qxwebview.QXWebView");
    // The plug-in learns the name of the object that its messages go to. This doesn't use the Call
    // below, so a BridgeError leaves Initialise and EnsureInitialised keeps no half-made bridge.
    m_plugin.Call("Host_Initialise", owner.Owner().Name());
}

// Puts "Host_" before the operation, so "OpenWebView" becomes "Host_OpenWebView". A BridgeError
// ends in the log, and the caller isn't told that nothing opened.
template<class... A> void QXWebViewNativeBridge::Call(const char* operation, const A&... arguments)
{
    try {
        m_plugin.Call(std::string("Host_") + operation, arguments...);
    } catch (const BridgeError& error) {
        QXOutput::LogError(std::string("Exception calling QXWebView:") + operation + " - " + error.what());
    }
}

void QXWebViewNativeBridge::ConfigureWebView(Colour background, bool showSystemNavigation)
{
    Call("ConfigureWebView", background.r, background.g, background.b, showSystemNavigation);
}
void QXWebViewNativeBridge::PrepareWebViewHeaderField(Text field, Text value)
{
    Call("PrepareWebViewHeaderField", field, value);
}
void QXWebViewNativeBridge::OpenWebView(Text url, bool, Text exitCommand, bool allowExternalLinks,
                                        Text messageSeparator)
{
    // The arguments go by position, so their order is part of the agreement with the plug-in.
    Call("OpenWebView", url, exitCommand, allowExternalLinks, messageSeparator);
}
void QXWebViewNativeBridge::OpenWebViewWithHTML(Text html, Text baseUrl, bool, Text exitCommand, Text messageSeparator)
{
    Call("OpenWebViewWithHTML", html, baseUrl, exitCommand, messageSeparator);
}

} // namespace Ostrel
