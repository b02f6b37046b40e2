// What the game may send to each endpoint: every key, with its kind, and whether it may be missing.
#pragma once
#include <filesystem>
#include <nlohmann/json.hpp>

namespace Standin {

using Json = nlohmann::json;

Json ReadJson(const std::filesystem::path& file);

// What is wrong with the body, with its place; empty when nothing is.
std::string CheckRecord(const std::string& record, const Json& body);

} // namespace Standin
