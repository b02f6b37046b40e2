// The options that `krell` and `drive` share.
#pragma once
#include "engine/app/engine.h"
#include <span>

struct StartOptions {
    engine::EngineOptions engine;
    bool live = false;                                      // by the system's clock
    std::vector<std::pair<std::string, std::string>> facts; // what --device said; the engine's options hold it, too
    std::vector<std::string> others;                        // not known here: the program's own

    static constexpr const char* kHelp = "  --folder DIR          where saved data is kept; or set KRELL_FOLDER\n"
                                         "  --content DIR         in place of the game's own content\n"
                                         "  --seed N              of the random source\n"
                                         "  --edition kids|store  which edition of the game to play\n"
                                         "  --set KEY=VALUE       replaces a setting of content/settings.json\n"
                                         "  --device FACT=VALUE   what the game is told of the device: language=de\n"
                                         "  --scene NAME          the first scene\n"
                                         "  --page NAME           the page to begin with: settings, rate_us\n"
                                         "  --ride                a run along the track that steers itself\n";
};

// Throws std::runtime_error with one sentence for people.
StartOptions ReadStartOptions(std::span<char*> arguments);
