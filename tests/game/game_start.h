// The whole game, headless, on the content that ships. Players run at once, without the lessons of the first run; a
// test of these says: options.settings.erase("lessons").
#pragma once
#include "engine/base/text.h"
#include "engine/log/trace.h"
#include "engine/ui/widget.h"
#include "game/boot/setup.h"
#include "game/foundation/waiting.h"
#include "game/ui/page_systems.h"
#include "tests/engine/game_loop.h"

namespace Krell {

// An event of the game, since Trace::Start().
inline ptrdiff_t TimesRaised(std::string_view event)
{
    return std::ranges::count_if(Trace::Entries(), [&](auto& entry) {
        return entry.kind == "event" && entry.text.substr(0, entry.text.find_first_of(" (")) == event;
    });
}

struct GameStart {
    explicit GameStart(const std::filesystem::path& persistent = {},
                       std::function<void(EngineOptions&)> change = nullptr)
        : loop([&] {
              auto options = GameOptions(std::filesystem::current_path() / "content");
              options.persistent = persistent;
              options.settings["lessons"] = "off";
              if (change) change(options);
              return options;
          }())
    {}
    // Steps until the condition holds; fails after so many seconds of game time.
    bool Until(const std::function<bool()>& condition, double seconds = 10,
               std::source_location place = std::source_location::current())
    {
        for (double t = 0; t < seconds; t += 1 / 60.0) {
            if (condition()) return true;
            loop.Frames(1);
        }
        ADD_FAILURE_AT(place.file_name(), int(place.line())) << "What was waited for never came. The game waits for:\n"
                                                             << Join(Waiting::List(), "\n");
        return false;
    }
    bool UntilMenu(std::string_view page, std::source_location place = std::source_location::current())
    {
        return UntilOpen<MenuSystem>(page, place);
    }
    bool UntilDialog(std::string_view page, std::source_location place = std::source_location::current())
    {
        return UntilOpen<DialogSystem>(page, place);
    }
    // A button of the page in front that can be pressed.
    static void PressInMenu(std::string_view name) { Press(MenuSystem::Instance(), name); }
    static void PressInDialog(std::string_view name) { Press(DialogSystem::Instance(), name); }

    GameLoop loop;

private:
    template<class Pages> bool UntilOpen(std::string_view page, std::source_location place)
    {
        auto isOpen = [&] {
            auto current = Pages::Instance().CurrentPage();
            return Pages::Instance().IsOpen() && current && current->Identifier() == page;
        };
        return Until(isOpen, 10, place);
    }
    static void Press(const PageStackSystem& pages, std::string_view name)
    {
        for (auto& button : pages.CurrentPage()->Owner().GetAllBelow<Button>())
            if (button->Owner().Name() == name && button->IsInteractable()) return button->Press();
        ADD_FAILURE() << "There is no button " << name << " on " << pages.CurrentPage()->Identifier();
    }
};

} // namespace Krell
