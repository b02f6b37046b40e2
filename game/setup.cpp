#include "game/setup.h"
#include "engine/files/files.h"
#include "engine/json/json.h"
#include "engine/log/log.h"
#include "game/util/names.h"

namespace Krell {

engine::EngineOptions GameOptions(const std::filesystem::path& content)
{
    engine::EngineOptions options;
    options.content = content;
    options.firstScene = "s_boot";
    for (auto layer : LayerNames::All) options.layers.emplace_back(layer);
    for (auto tag : TagNames::All) options.tags.emplace_back(tag);
    std::string reason = "can't be read";
    auto text = engine::Files::ReadText(content / "settings.json");
    if (auto settings = text ? engine::ParseJson(*text, &reason) : std::nullopt)
        options.settings = nlohmann::json::parse(settings->dump());
    else
        engine::Log::Error((content / "settings.json").string() + ": " + reason);
    return options;
}

} // namespace Krell
