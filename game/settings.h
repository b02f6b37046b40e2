// Settings: what is decided when the game is started, not when it is built. Hosts, keys, passphrases, the edition.
// content/settings.json holds the values that the game ships with; the start options can replace each.
//
// Never write a value to the log. Keys that files were written with must not change after the first release.
#pragma once
#include "engine/app/engine.h"
#include <string>

namespace Krell::Settings {

inline std::string Text(const char* name, std::string fallback = {})
{
    auto& settings = engine::App::Settings();
    return settings.contains(name) && settings[name].is_string() ? settings[name].get<std::string>() : fallback;
}

inline int64_t Number(const char* name, int64_t fallback = 0)
{
    auto& settings = engine::App::Settings();
    return settings.contains(name) && settings[name].is_number_integer() ? settings[name].get<int64_t>() : fallback;
}

} // namespace Krell::Settings
