// The plug-in utilities of the application: a native class in its own package.
#pragma once
#include "engine/bridge/bridge.h"

namespace Krell {
inline constexpr std::string_view kPluginUtils = "krell.plugin.QXUtils";
inline engine::NativeClass PluginUtils() { return engine::NativeClass(std::string(kPluginUtils)); }
} // namespace Krell
