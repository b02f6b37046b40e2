/*
 * Reads a text file one frame after the call and hands it to a callback. The overload with a
 * folder and a FileCallback does all the work of building the path, reading and reporting; the
 * others fill in the missing folder or wrap a TextCallback, and end there.
 */
#include "game/util/json_extensions.h"
#include "engine/files/files.h"
#include "game/core/output.h"

namespace Ostrel::JSONExtensions {

Routine ImportJsonFile(std::optional<std::string> absoluteFolder, std::string relativePath, FileCallback callback)
{
    auto path = (absoluteFolder ? Files::Path(*absoluteFolder) : Files::Packaged()) / relativePath;
    co_await NextFrame(); // as for every file that comes over the network: never inside the call
    auto text = Files::ReadText(path);
    if (!text) QXOutput::LogError("JSON file \"" + path.string() + "\" could not be read: there is no such file");
    callback(text.value_or(""), path.string());
}
Routine ImportJsonFile(std::optional<std::string> absoluteFolder, std::string relativePath, TextCallback callback)
{
    FileCallback textOnly = [callback](const std::string& text, const std::string&) {
        // The inner routine calls its callback without a check, so this test is what lets a caller
        // pass an empty TextCallback.
        if (callback) callback(text);
    };
    co_await ImportJsonFile(std::move(absoluteFolder), std::move(relativePath), std::move(textOnly));
}
Routine ImportJsonFile(std::string relativePath, TextCallback callback)
{
    return ImportJsonFile(std::nullopt, std::move(relativePath), std::move(callback));
}
Routine ImportJsonFile(std::string relativePath, FileCallback callback)
{
    return ImportJsonFile(std::nullopt, std::move(relativePath), std::move(callback));
}

} // namespace Ostrel::JSONExtensions
