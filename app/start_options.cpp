#include "app/start_options.h"
#include "engine/base/number.h"
#include "engine/json/json.h"
#include "game/setup.h"

using namespace engine;

// "7" replaces a text by "7" and a number by 7; what the settings don't have yet is JSON if it can be.
static void Set(nlohmann::json& settings, const std::string& assignment)
{
    auto equals = assignment.find('=');
    if (equals == assignment.npos || equals == 0) throw std::runtime_error("--set needs KEY=VALUE, not " + assignment);
    auto key = assignment.substr(0, equals), value = assignment.substr(equals + 1);
    bool isText = settings.contains(key) && settings[key].is_string();
    auto json = isText ? std::nullopt : ParseJson(value);
    settings[key] = json ? nlohmann::json(*json) : nlohmann::json(value);
}

StartOptions ReadStartOptions(std::span<char*> arguments)
{
    StartOptions start;
    start.engine = Krell::GameOptions(CONTENT_FOLDER);
    DateTime utc(2026, 1, 31, 12, 0, 0, DateTime::Kind::Utc);
    TimeSpan zone;
    for (size_t i = 0; i < arguments.size(); ++i) {
        std::string option = arguments[i];
        auto value = [&]() -> std::string {
            if (i + 1 >= arguments.size()) throw std::runtime_error(option + " needs a value. Try --help");
            return arguments[++i];
        };
        if (option == "--folder")
            start.engine.persistent = std::filesystem::absolute(value());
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
        else if (option == "--scene")
            start.engine.firstScene = value();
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
