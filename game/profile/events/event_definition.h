// EventDefinition: what the server says of a timed event. So far only what the choice of themes asks.
#pragma once
#include "engine/base/date_time.h"
#include <map>
#include <string>

namespace Krell {

class EventDefinition {
public:
    bool IsValid() const { return Id > 0; }
    bool IsOpen() const { return Open; }
    std::string GetTheme(const std::string& key) const // empty when the event asks for none
    {
        auto parameter = RawParameters.find(key);
        return parameter == RawParameters.end() ? "" : parameter->second;
    }

    int Id = 0;
    bool Open = false;
    engine::DateTime Expiry;
    std::map<std::string, std::string> RawParameters;
};

} // namespace Krell
