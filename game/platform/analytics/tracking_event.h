// TrackingEvent: named events for install attribution. The kids' edition sends none; the others have nobody to send them
// to yet.
#pragma once
#include <map>
#include <string>
#include <string_view>

namespace Krell {

struct TrackingEvent {
    static void Send(std::string_view, const std::map<std::string, std::string>&) {}
};

} // namespace Krell
