// Driver: plays the game from outside, by commands such as "frames 10" or "press Play". It uses what a player, a phone
// or an operator could use, and reads whatever is declared. A test tool: the engine and the game know nothing of it.
//
//     Driver driver(std::move(options));
//     Json answer = driver.Run("until scene s_menu within 20");   // {"ok":true,"result":87}
//
// The program `drive` takes the same commands on its standard input. "help" lists them.
#pragma once
#include "engine/app/engine.h"
#include "engine/driver/arguments.h"
#include "engine/json/json.h"
#include "engine/log/log.h"

namespace engine {

class Driver {
public:
    // The clock is simulated unless the options bring a live one.
    explicit Driver(EngineOptions options);
    ~Driver(); // quits the game in order

    // One command, one answer: {"ok":true,"result":...} or {"ok":false,"error":"..."}. Never throws.
    Json Run(std::string_view line);
    bool HasFailed() const { return m_failed; } // any command so far

    // What `read` can reach beyond scenes and components: a game's own objects by name.
    std::function<Object*(std::string_view name)> findMore;

    // --- for the commands
    Engine& GetEngine(); // throws when the game has quit
    bool IsRunning() const { return m_engine.has_value(); }
    SimulatedClock& GetClock();    // throws when the clock is live
    void Step(double seconds = 0); // one frame, by default of 1/60 s
    void Quit();

    std::vector<std::string> errors; // logged and not yet announced or asked for
    size_t traceSeen = 0;            // up to where `until trace` has looked

private:
    std::optional<Engine> m_engine;
    SimulatedClock* m_clock = nullptr;
    double m_lastFrame = 0;
    Connection m_log;
    bool m_failed = false;
};

// A command is a static object in one of the command files. Its function returns the result; what it throws becomes the
// error.
struct DriverCommand {
    DriverCommand(std::string_view name, std::string_view usage, Json (*run)(Driver&, Arguments&));
    std::string_view name, usage; // "frames", "COUNT [SECONDS]: steps so many frames"
    Json (*run)(Driver&, Arguments&);
    const DriverCommand* next;
    static inline constinit const DriverCommand* first = nullptr;
};

} // namespace engine
