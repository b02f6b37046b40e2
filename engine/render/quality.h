// Quality levels: named tiers of drawing effort, chosen once by the game.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine::Quality {

const std::vector<std::string>& Levels();       // from the lowest to the highest
void SetLevels(std::vector<std::string> names); // at start; the highest becomes the current one
const std::string& Current();
bool Select(std::string_view name); // false and unchanged when there is no such level

} // namespace engine::Quality
