// vaz_standin: a server for the game on this machine, with players in a folder. tools/standin starts it.
#include "app/standin/server.h"
#include "engine/base/number.h"
#include <iostream>
#include <sstream>

using namespace Standin;

static constexpr const char* kHelp = "vaz_standin [--folder DIR] [--port N] answers like the game's server.\n";
static constexpr const char* kCommands =
    "  players                         who is there, and on which phones\n"
    "  same PHONE PLAYER               from its next start on, the phone belongs to that player\n"
    "  fail ENDPOINT HTTP-STATUS [N]   the next N requests, such as: fail PostPlayerState 503 2\n"
    "  silence ENDPOINT [N]            does what it is asked, but never answers\n"
    "  quit\n";

static void ListPlayers(World& world)
{
    for (auto& [id, account] : world.accounts) {
        std::cout << id << " " << account.name << ", friend code " << account.friendCode << ", "
                  << account.profile["Rings"] << " rings, phones:";
        for (auto& [device, player] : world.devices)
            if (player == id) std::cout << " " << device;
        std::cout << "\n";
    }
}

static bool Obey(Server& server, const std::string& line)
{
    std::istringstream words(line);
    std::string command, what;
    words >> command >> what;
    int64_t number = 0;
    words >> number;
    if (command == "quit") return false;
    if (command == "players")
        ListPlayers(*server.Lock());
    else if (command == "same" && server.Lock()->accounts.contains(number))
        server.Lock()->devices[what] = number;
    else if (command == "fail") {
        int times = 1;
        words >> times;
        server.Fail(what, Fault::HttpStatus, std::to_string(number), times);
    } else if (command == "silence")
        server.Fail(what, Fault::LateSilence, "", std::max(1, int(number)));
    else if (!command.empty())
        std::cout << kCommands;
    return true;
}

static void Play(std::filesystem::path folder, int port)
{
    auto watch = [](const Request& request, const std::string& reply) {
        std::cout << request.endpoint << " " << request.body.dump().substr(0, 200) << "\n    " << reply.substr(0, 200)
                  << std::endl;
    };
    Server server({.folder = folder, .port = port, .settings = ReadJson(GAME_SETTINGS), .watch = watch});
    server.Lock()->Fill();
    std::cout << "./play";
    const Json settings = server.Settings();
    for (auto& [key, value] : settings.items())
        std::cout << " --set " << key << "=" << (value.is_string() ? value.get<std::string>() : value.dump());
    std::cout << " --folder " << (folder / "phone1").string() << std::endl;
    for (std::string line; std::getline(std::cin, line) && Obey(server, line);) {
    }
}

int main(int count, char** values)
{
    try {
        const char* home = std::getenv("HOME");
        std::filesystem::path folder = std::filesystem::path(home ? home : ".") / ".local/share/krell-server";
        int port = 4430;
        for (int i = 1; i < count; i += 2) {
            std::string option = values[i], value = i + 1 < count ? values[i + 1] : "";
            auto number = engine::Parse<int32_t>(value);
            if (option == "--folder" && !value.empty())
                folder = value;
            else if (option == "--port" && number)
                port = *number;
            else {
                std::cout << kHelp << "It understands:\n" << kCommands;
                return option == "--help" ? 0 : 2;
            }
        }
        Play(folder, port);
        return 0;
    } catch (const std::exception& problem) {
        std::cerr << problem.what() << "\n";
        return 2;
    }
}
