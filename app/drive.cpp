// drive: the game without a window, played by commands on the standard input. Each line is a command and is answered by
// one line of JSON. At the end of the input the game quits in order; the exit code is 1 when a command failed.
#include "app/played_server.h"
#include "app/start_options.h"
#include "engine/driver/driver.h"
#include "game/boot/gui_initializer.h"
#include "game/core/process_manager.h"
#include "game/profile/state/player_state.h"
#include <iostream>

// The profile, and the systems that are no components.
static engine::Object* FindByName(std::string_view name)
{
    if (name == "PlayerState") return Krell::PlayerState::Instance().get();
    auto system = Ostrel::ProcessManager::GetSystemRef(name, false)->GetSafe();
    return system.As<engine::Object>().Get();
}

static engine::Json OpenPage(engine::Driver& driver, engine::Arguments& arguments)
{
    driver.GetEngine();
    std::string page = arguments.Word("a page");
    arguments.End();
    if (!Krell::GuiInitializer::IsOpen()) throw engine::CommandError("No page can open before the menus are there");
    if (!Krell::GuiInitializer::OpenPage(page)) throw engine::CommandError("There is no page named \"" + page + "\"");
    return nullptr;
}
static const engine::DriverCommand s_open("open", "PAGE: a menu page, a dialog or an overlay by its name", &OpenPage);

static engine::Json StartEvents(engine::Driver& driver, engine::Arguments& arguments)
{
    driver.GetEngine();
    arguments.End();
    if (!Krell::PlayerState::Instance()) throw engine::CommandError("There is no player yet");
    static engine::Session<std::unique_ptr<Krell::PlayedServer>> s_server;
    s_server->reset();
    *s_server = std::make_unique<Krell::PlayedServer>();
    (*s_server)->StartEvents();
    return nullptr;
}
static const engine::DriverCommand
    s_events("events", "a game server answers from now on, with one timed event of each kind", &StartEvents);

int main(int count, char** values)
{
    try {
        auto start = ReadStartOptions({values + 1, size_t(count - 1)});
        if (!start.others.empty()) {
            bool help = start.others[0] == "--help";
            if (!help) std::cerr << "There is no option " << start.others[0] << "\n";
            std::cerr << "drive [OPTION...] plays the game by commands on its standard input; \"help\" lists them.\n"
                      << StartOptions::kHelp
                      << "  --utc TIME            of the device: 2026-01-31T12:00:00Z\n"
                         "  --zone +HH:MM         of the device\n"
                         "  --live                by the system's clock instead of a simulated one\n";
            return help ? 0 : 2;
        }
        engine::Driver driver(std::move(start.engine));
        driver.findMore = &FindByName;
        for (std::string line; std::getline(std::cin, line);) {
            if (line.find_first_not_of(" \t\r") == line.npos || line[0] == '#') continue;
            auto answer = driver.Run(line).dump(-1, ' ', false, engine::Json::error_handler_t::replace);
            std::cout << answer << std::endl; // at once: whoever drives waits for it
        }
        driver.Quit();
        return driver.HasFailed();
    } catch (const std::exception& problem) {
        std::cerr << problem.what() << "\n";
        return 2;
    }
}
