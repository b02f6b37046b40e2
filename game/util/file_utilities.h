// Files written for other tools, and paths of resources: texts joined by "/".
#pragma once
#include "game/namespaces.h"
#include <filesystem>

namespace Ostrel {

namespace FileUtilities {
std::string GetLocalFileUri(std::string_view path);         // what to put before it: "file://" or "file:///"
std::string GetPathWithLocalFileUri(std::string_view path); // the whole address
// The last line ends without a line feed. No path, or no list, is logged as an error; what can't be written throws.
void WriteAllLinesWithoutFinalNewLine(std::string_view path, const std::vector<std::string>* lines);
// UTF-8 behind a byte order mark, whole or not at all. What can't be written is logged.
void WriteMarkedText(const std::filesystem::path& path, std::string_view text);
} // namespace FileUtilities

namespace ResourceUtils {
std::string CurrentSceneName();
std::string_view GetResourceLeafName(std::string_view resourcePath); // what stands behind the last slash
// A slash at the very start belongs to the name.
void SplitPathAndName(std::string_view fullPath, std::string& path, std::string& name);
std::string CombinePaths(std::string_view path1, std::string_view path2);
// How to get from the folder path1 to path2, in any case of letters: "a/b/c/" to "a/b/d" gives "../d".
std::string GetPathDifference(std::string_view path1, std::string_view path2);
} // namespace ResourceUtils

} // namespace Ostrel
