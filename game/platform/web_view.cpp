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

void QXWebView::EnsureInitialised()
{
    if (m_webViewNativeBridge) return;
    auto bridge = Bridge::Class("ostrel.qxwebview.QXWebView");
    bridge.Call("Host_Initialise", Owner().Name()); // its messages come to this object
    m_webViewNativeBridge = bridge;
}

template<class... A> void QXWebView::Call(const char* operation, const A&... arguments)
{
    EnsureInitialised();
    try {
        m_webViewNativeBridge.Call(std::string("Host_") + operation, arguments...);
    } catch (const BridgeError& error) {
        QXOutput::LogError(std::string("Exception calling QXWebView:") + operation + " - " + error.what());
    }
}

void QXWebView::ConfigureWebView(Colour background, bool showSystemNavigation)
{
    Call("ConfigureWebView", background.r, background.g, background.b, showSystemNavigation);
}
void QXWebView::PrepareWebViewHeaderField(const std::string& field, const std::string& value)
{
    Call("PrepareWebViewHeaderField", field, value);
}
void QXWebView::OpenWebView(const std::string& url, bool, const std::string& exitCommand, bool allowExternalLinks,
                            ExitCallback exitCallback)
{
    m_exitCallback = std::move(exitCallback);
    Call("OpenWebView", url, exitCommand, allowExternalLinks, AnalyticsParamsSeparator);
}
void QXWebView::OpenWebViewWithHTML(const std::string& html, const std::string& baseUrl, bool,
                                    const std::string& exitCommand, ExitCallback exitCallback)
{
    m_exitCallback = std::move(exitCallback);
    Call("OpenWebViewWithHTML", html, baseUrl, exitCommand, AnalyticsParamsSeparator);
}

void QXWebView::Native_WebViewClosed(const std::string& exitCode)
{
    if (auto callback = m_exitCallback) callback(exitCode); // which may open the next page
}

void QXWebView::Native_PageViewedAnalytics(const std::string& message)
{
    auto pieces = Split(message, AnalyticsParamsSeparator);
    if (pieces.size() < 3)
        return QXOutput::LogError("Web page view analytics expects comma separated string containing at least 3 items");
    std::string stamps[2];
    for (auto* stamp : {&stamps[1], &stamps[0]}) {
        *stamp = pieces.back();
        pieces.pop_back();
        if (!Parse<int64_t>(*stamp)) return QXOutput::LogError("Web page view analytics timestamp invalid: " + *stamp);
    }
    s_pageViewed->Fire(Join(pieces, AnalyticsParamsSeparator), stamps[0], stamps[1]);
}

} // namespace Ostrel
