#include "game/boot/setup.h"
#include "engine/files/files.h"
#include "engine/json/json.h"
#include "game/util/names.h"

namespace Krell {

engine::EngineOptions GameOptions(const std::filesystem::path& content)
{
    auto file = content / "settings.json";
    auto text = engine::Files::ReadText(file);
    if (!text)
        throw std::runtime_error("The game's content is not in " + content.string() + ": settings.json can't be read.");
    std::string reason;
    auto settings = engine::ParseJson(*text, &reason);
    if (!settings || !settings->is_object())
        throw std::runtime_error(file.string() + ": " + (settings ? "it has to be one object" : reason));

    engine::EngineOptions options;
    options.content = content;
    options.settings = *settings;
    for (auto layer : LayerNames::All) options.layers.emplace_back(layer);
    for (auto tag : TagNames::All) options.tags.emplace_back(tag);
    options.firstScene = "s_boot";
    options.device.packageId = "krell";
    options.device.version = "1.0.0"; // raised with each update: server, support and analysts tell builds apart by both
    options.device.buildNumber = 1;
    return options;
}

} // namespace Krell
