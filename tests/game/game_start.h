// The whole game, headless, on the content that ships. Players run at once, without the lessons of the first run; a test
// of these says: options.settings.erase("lessons").
#pragma once
#include "game/boot/setup.h"
#include "engine/base/text.h"
#include "game/foundation/waiting.h"
#include "game/ui/page_systems.h"
#include "tests/engine/game_loop.h"

namespace Krell {

struct GameStart {
    explicit GameStart(const std::filesystem::path& persistent = {}, std::function<void(EngineOptions&)> change = nullptr)
        : loop([&] {
              auto options = GameOptions(std::filesystem::current_path() / "content");
              options.persistent = persistent;
              options.settings["lessons"] = "off";
              if (change) change(options);
              return options;
          }())
    {
    }
    // Steps until the condition holds; fails after so many seconds of game time.
    bool Until(const std::function<bool()>& condition, double seconds = 10)
    {
        for (double t = 0; t < seconds; t += 1 / 60.0) {
            if (condition()) return true;
            loop.Frames(1);
        }
        ADD_FAILURE() << "What was waited for never came. The game waits for:\n" << Join(Waiting::List(), "\n");
        return false;
    }
    bool UntilMenu(std::string_view page)
    {
        return Until([&] {
            auto current = MenuSystem::Instance().CurrentPage();
            return MenuSystem::Instance().IsOpen() && current && current->Identifier() == page;
        });
    }
    GameLoop loop;
};

} // namespace Krell
