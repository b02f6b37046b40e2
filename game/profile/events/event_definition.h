// EventDefinition: what the server says of a timed event. So far only what themes and runs ask.
#pragma once
#include "engine/base/date_time.h"
#include "game/foundation/character_defines.h"
#include <array>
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

    // How its runs differ; empty where they don't.
    std::string SpecialZones() const { return GetTheme("zones"); } // names, separated by commas
    std::string Track() const { return GetTheme("track"); }        // a list of track templates
    std::string SpecialBoss() const { return GetTheme("boss"); }
    bool HasSpecialLineUp() const { return m_specialLineUp[1] != CharacterDefines::Type::None; }

    int Id = 0, Cost = 0;
    std::array<CharacterDefines::Type, 3> m_specialLineUp{}; // by team slot
    bool Open = false;
    engine::DateTime Expiry;
    std::map<std::string, std::string> RawParameters;
};

} // namespace Krell
