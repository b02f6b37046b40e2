// Quality levels: named tiers of drawing effort, chosen once by the game.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine::Quality {

const std::vector<std::string>& Levels(); // from the lowest to the highest
const std::string& Current();
bool Select(std::string_view name); // false and unchanged when there is no such level

} // namespace engine::Quality
