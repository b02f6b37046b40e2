// What a device does for the game outside of it. A window brings the real actions; without one they are only noted in
// the trace, and links count as opened.
#pragma once
#include <functional>
#include <string>

namespace engine {

// Only https, http, mailto and market (a phone's store): addresses also come from downloads. False when it is refused
// or failed.
bool OpenLink(const std::string& address);
void WriteClipboard(const std::string& text);

struct DeviceActions {
    std::function<bool(const std::string& address)> openLink; // never through a shell
    std::function<void(const std::string& text)> writeClipboard;
};
void SetDeviceActions(DeviceActions actions); // until the engine ends

} // namespace engine
