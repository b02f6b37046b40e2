#include "game/util/file_utilities.h"
#include "engine/base/text.h"
#include "engine/files/files.h"
#include "game/core/output.h"

namespace Ostrel {

std::string FileUtilities::GetLocalFileUri(std::string_view path)
{
    if (IsBlank(path)) return std::string(path);
    return path.starts_with('/') ? "file://" : "file:///";
}
std::string FileUtilities::GetPathWithLocalFileUri(std::string_view path)
{
    return GetLocalFileUri(path) + std::string(path);
}

void FileUtilities::WriteAllLinesWithoutFinalNewLine(std::string_view path, const std::vector<std::string>* lines)
{
    if (path.empty()) {
        QXOutput::LogError("No path to write all lines to.");
        return;
    }
    if (!lines) {
        QXOutput::LogError("No lines to write at path '" + std::string(path) + "'.");
        return;
    }
    std::string reason;
    if (!Files::WriteAtomic(Files::Path(path), Join(*lines, "\n"), &reason)) throw std::runtime_error(reason);
}
void FileUtilities::WriteMarkedText(const std::filesystem::path& path, std::string_view text)
{
    std::string reason;
    if (!Files::WriteAtomic(path, "\xEF\xBB\xBF" + std::string(text), &reason)) QXOutput::LogError(reason);
}

std::string ResourceUtils::CurrentSceneName()
{
    auto scenes = Scenes::All();
    return scenes.empty() ? "" : std::string(GetResourceLeafName(scenes.front()->Name()));
}
std::string_view ResourceUtils::GetResourceLeafName(std::string_view resourcePath)
{
    return resourcePath.substr(resourcePath.rfind('/') + 1);
}
void ResourceUtils::SplitPathAndName(std::string_view fullPath, std::string& path, std::string& name)
{
    auto slash = fullPath.rfind('/');
    bool hasPath = slash != fullPath.npos && slash > 0;
    std::string whole(fullPath); // the results may be where the path came from
    path = hasPath ? whole.substr(0, slash) : "";
    name = hasPath ? whole.substr(slash + 1) : whole;
}
std::string ResourceUtils::CombinePaths(std::string_view path1, std::string_view path2)
{
    if (path1.empty() || path2.empty()) return std::string(path1.empty() ? path2 : path1);
    return std::string(path1) + (path1.ends_with('/') ? "" : "/") + std::string(path2);
}

std::string ResourceUtils::GetPathDifference(std::string_view path1, std::string_view path2)
{
    if (path1.empty()) return std::string(path2);
    size_t same = 0, behindSlash = 0; // of the stretch in which both agree
    for (size_t at1 = 0, at2 = 0; at1 < path1.size() && at2 < path2.size();) {
        if (ToLower(NextCharacter(path1, at1)) != ToLower(NextCharacter(path2, at2)) || at1 != at2) break;
        same = at1;
        if (path1[same - 1] == '/') behindSlash = same;
    }
    if (same == 0) return std::string(path2);
    if (same == path1.size() && same == path2.size()) return "";
    std::string result;
    for (char c : path1.substr(same))
        if (c == '/') result += "../";
    if (result.empty() && behindSlash == path2.size()) return "./";
    return result + std::string(path2.substr(behindSlash));
}

} // namespace Ostrel
