// Settings: what is decided when the game is started, not when it is built. Hosts, keys, passphrases, the edition.
// content/settings.json holds the values that the game ships with; the start options can replace each.
//
// Never write a value to the log. Keys that files were written with must not change after the first release.
#pragma once
#include "engine/app/app.h"

namespace Krell::Settings {

inline std::string Text(const char* name, std::string fallback = {})
{
    return engine::App::TextSetting(name, std::move(fallback));
}
inline int64_t Number(const char* name, int64_t fallback = 0) { return engine::App::NumberSetting(name, fallback); }

} // namespace Krell::Settings
