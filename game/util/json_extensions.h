// Texts of JSON files that ship with the game, read by a routine: co_await JSONExtensions::ImportJsonFile(...), or
// start it on a component. What can't be read is logged and given as the empty text.
#pragma once
#include "game/namespaces.h"

namespace Ostrel::JSONExtensions {

using TextCallback = std::function<void(const std::string& text)>;
using FileCallback = std::function<void(const std::string& text, const std::string& path)>;

Routine ImportJsonFile(std::string relativePath, TextCallback callback);
Routine ImportJsonFile(std::string relativePath, FileCallback callback);
// Without a folder: that of the packaged files.
Routine ImportJsonFile(std::optional<std::string> absoluteFolder, std::string relativePath, TextCallback callback);
Routine ImportJsonFile(std::optional<std::string> absoluteFolder, std::string relativePath, FileCallback callback);

} // namespace Ostrel::JSONExtensions
