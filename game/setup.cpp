#include "game/setup.h"
#include "engine/files/files.h"
#include "engine/json/json.h"

namespace Krell {

// Content names layers and tags by these texts. Layers keep their numbers: the order counts.
static const std::vector<std::string> kLayers = {
    "Default", "Background UI", "Menu UI", "Dialog UI", "Track", "ScenicFloor", "JunctionTrack", "Powerup",
};
static const std::vector<std::string> kTags = {"MainCamera", "InboxBanner", "Achievement Menu Entry"};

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
    options.layers = kLayers;
    options.tags = kTags;
    options.firstScene = "s_boot";
    return options;
}

} // namespace Krell
