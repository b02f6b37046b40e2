#include "app/start_options.h"
#include "engine/base/number.h"
#include "engine/device/facts_by_name.h"
#include "engine/json/json.h"
#include "game/boot/setup.h"
#include "game/core/debug.h"

using namespace engine;

static std::pair<std::string, std::string> Assignment(const std::string& option, const std::string& text)
{
    auto equals = text.find('=');
    if (equals == text.npos || equals == 0) throw std::runtime_error(option + " needs KEY=VALUE, not " + text);
    return {text.substr(0, equals), text.substr(equals + 1)};
}

// "7" replaces a text by "7" and a number by 7; what the settings don't have yet is JSON if it can be.
static void Set(nlohmann::json& settings, const std::string& assignment)
{
    auto [key, value] = Assignment("--set", assignment);
    bool isText = settings.contains(key) && settings[key].is_string();
    auto json = isText ? std::nullopt : ParseJson(value);
    settings[key] = json ? nlohmann::json(*json) : nlohmann::json(value);
}

// Beside the program, where a player gets it; else that of the checkout which it was built from.
static std::filesystem::path DefaultContent()
{
    std::error_code error;
    auto beside = std::filesystem::read_symlink("/proc/self/exe", error).parent_path() / "content";
    return std::filesystem::exists(beside / "settings.json", error) ? beside : CONTENT_FOLDER;
}

// A page's scene alone shows nothing: what opens pages is missing there.
static std::string CheckedScene(const std::string& scene)
{
#ifndef BUILD_DEVELOPMENT
    if (scene.starts_with("s_developer"))
        throw std::runtime_error("Only a development build has the tools for developers.");
#endif
    for (std::string_view prefix : {"s_menu_", "s_dialog_", "s_overlay_"})
        if (scene.starts_with(prefix))
            throw std::runtime_error(scene + " is a page: say --page " + scene.substr(prefix.size()));
    return scene;
}

// Players' builds have no way to the developers' pages.
static std::string CheckedPage(const std::string& page)
{
    if (!Krell::QXDebug::IsDevelopmentBuild && page.starts_with("debug"))
        throw std::runtime_error("The page " + page + " needs a development build");
    return page;
}

StartOptions ReadStartOptions(std::span<char*> arguments)
{
    StartOptions start;
    std::filesystem::path content = DefaultContent(); // first of all: the settings are read from there
    for (size_t i = 0; i + 1 < arguments.size(); ++i)
        if (arguments[i] == std::string_view("--content")) content = std::filesystem::absolute(arguments[i + 1]);
    start.engine = Krell::GameOptions(content);
    DateTime utc(2026, 1, 31, 12, 0, 0, DateTime::Kind::Utc);
    TimeSpan zone;
    if (const char* folder = std::getenv("KRELL_FOLDER"); folder && *folder)
        start.engine.persistent = std::filesystem::absolute(folder);
    for (size_t i = 0; i < arguments.size(); ++i) {
        std::string option = arguments[i];
        auto value = [&]() -> std::string {
            if (i + 1 >= arguments.size()) throw std::runtime_error(option + " needs a value. Try --help");
            return arguments[++i];
        };
        if (option == "--folder")
            start.engine.persistent = std::filesystem::absolute(value());
        else if (option == "--content")
            value();
        else if (option == "--seed") {
            auto text = value();
            start.engine.seed = Parse<uint64_t>(text);
            if (!start.engine.seed) throw std::runtime_error("--seed needs a whole number, not " + text);
        } else if (option == "--edition") {
            auto edition = value();
            if (edition != "kids" && edition != "store")
                throw std::runtime_error("--edition is kids or store, not " + edition);
            start.engine.settings["edition"] = edition;
        } else if (option == "--set")
            Set(start.engine.settings, value());
        else if (option == "--device") {
            auto& [fact, text] = start.facts.emplace_back(Assignment(option, value()));
            SetFact(start.engine.device, fact, text);
        } else if (option == "--scene")
            start.engine.firstScene = CheckedScene(value());
        else if (option == "--page")
            start.engine.settings["firstPage"] = CheckedPage(value());
        else if (option == "--ride")
            start.engine.firstScene = "s_ride";
        else if (option == "--live")
            start.live = true;
        else if (option == "--utc") {
            auto text = value();
            auto time = DateTime::Parse(text);
            if (!time) throw std::runtime_error("--utc needs a time like 2026-01-31T12:00:00Z, not " + text);
            utc = time->WithKind(DateTime::Kind::Utc);
        } else if (option == "--zone") {
            auto text = value();
            auto offset = ParseUtcOffset(text);
            if (!offset) throw std::runtime_error("--zone needs an offset like +02:00, not " + text);
            zone = *offset;
        } else
            start.others.push_back(option);
    }
    start.engine.clock = start.live ? MakeSystemClock() : std::make_unique<SimulatedClock>(utc, zone);
    return start;
}
