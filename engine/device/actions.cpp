/*
 * Passes links and clipboard texts to the functions the window has set, noting each in the trace
 * first. A missing function is skipped.
 */
#include "engine/device/actions.h"
#include "engine/app/session.h"
#include "engine/base/url.h"
#include "engine/log/trace.h"

namespace engine {

static Session<DeviceActions> s_actions;

bool OpenLink(const std::string& address)
{
    static constexpr std::string_view schemes[] = {"https", "http", "mailto", "market"};
    auto url = Url::Parse(address); // escapes what could mean something to the opener
    // The list names what is allowed, so an unknown scheme is refused before it reaches the trace
    // or the opener.
    if (!url || std::find(std::begin(schemes), std::end(schemes), url->scheme) == std::end(schemes)) return false;
    Trace::Add("link", [&] { return url->ToText(); });
    return !s_actions->openLink || s_actions->openLink(url->ToText());
}

void WriteClipboard(const std::string& text)
{
    Trace::Add("clipboard", text);
    if (s_actions->writeClipboard) s_actions->writeClipboard(text);
}

void SetDeviceActions(DeviceActions actions) { *s_actions = std::move(actions); }

} // namespace engine
