// The game for benchmarks, on its landing page, with its files in memory: the disk's flush is left out.
#pragma once
#include "engine/app/engine.h"
#include "game/setup.h"
#include "game/ui/page_systems.h"
#include <unistd.h>

namespace Krell {

struct MemoryFolder {
    MemoryFolder()
    {
        std::string name = "/dev/shm/krell-XXXXXX";
        if (!mkdtemp(name.data())) throw std::runtime_error("There is no folder in memory");
        path = name;
    }
    ~MemoryFolder() { std::filesystem::remove_all(path); }
    std::filesystem::path path;
};

struct Game {
    explicit Game(const MemoryFolder& folder) : engine(Options(folder))
    {
        Log::SetConsole(false);
        while (!(MenuSystem::Instance().IsOpen() && MenuSystem::Instance().CurrentPage())) engine.Step(1 / 60.0);
    }
    static EngineOptions Options(const MemoryFolder& folder)
    {
        auto options = GameOptions(std::filesystem::current_path() / "content");
        options.persistent = folder.path;
        options.seed = 1;
        return options;
    }
    Engine engine;
};

} // namespace Krell
