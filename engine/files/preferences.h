// Small settings of the player's device: texts by key, kept in the persistent folder. What was changed in a frame is
// saved at its end.
#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace engine::Preferences {

std::optional<std::string> Get(std::string_view key);
void Set(std::string_view key, std::string_view value);
void Delete(std::string_view key);
void SaveIfChanged(); // the frame loop does this

} // namespace engine::Preferences
