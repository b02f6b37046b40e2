// App: what the running game may ask of its engine. Who starts one needs engine.h, too.
#pragma once
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

namespace engine::App {

void Quit(int exitCode = 0); // at the beginning of the next frame
// Quits with the code 1 and says why on the error output, also where the log is switched off. For what nobody can play
// with: content that is missing.
void Fail(std::string_view reason);
// Work that runs once in each engine before its first scene, in order of registration.
void OnStartup(void (*call)());

// EngineOptions::settings, and one of them; the fallback where it is missing or of another kind.
const nlohmann::json& Settings();
std::string TextSetting(const char* name, std::string fallback = {});
int64_t NumberSetting(const char* name, int64_t fallback = 0);

const std::vector<std::string>& Layers();
const std::vector<std::string>& Tags();
int LayerByName(std::string_view name); // -1 when unknown

} // namespace engine::App
