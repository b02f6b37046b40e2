#include "engine/driver/driver.h"
#include "engine/app/time.h"
#include "engine/log/trace.h"
#include <thread>

namespace engine {

constexpr double kFrame = 1 / 60.0;

Driver::Driver(EngineOptions options)
{
    if (!options.clock)
        options.clock = std::make_unique<SimulatedClock>(DateTime(2026, 1, 31, 12, 0, 0, DateTime::Kind::Utc));
    m_clock = dynamic_cast<SimulatedClock*>(options.clock.get());
    m_log = Log::Subscribe([this](const LogMessage& message) {
        if (message.type != LogType::Log) errors.push_back(message.text);
    });
    Trace::Start();
    try {
        m_engine.emplace(std::move(options));
    } catch (...) {
        Trace::Stop();
        throw;
    }
}

Driver::~Driver()
{
    Quit();
    Trace::Stop();
}

void Driver::Quit() { m_engine.reset(); }

Engine& Driver::GetEngine()
{
    if (!m_engine) throw CommandError("The game has quit.");
    return *m_engine;
}

SimulatedClock& Driver::GetClock()
{
    GetEngine();
    if (!m_clock) throw CommandError("The clock is live and can't be set.");
    return *m_clock;
}

void Driver::Step(double seconds)
{
    Engine& engine = GetEngine();
    if (!m_clock) { // by the system's clock, at the pace of a player's machine
        double wait = m_lastFrame + kFrame - Time::Real();
        if (wait > 0) std::this_thread::sleep_for(std::chrono::duration<double>(wait));
        double now = Time::Real();
        seconds = std::max(0.0, now - std::exchange(m_lastFrame, now));
    } else if (seconds <= 0)
        seconds = kFrame;
    if (!engine.Step(seconds)) Quit();
}

DriverCommand::DriverCommand(std::string_view name, std::string_view usage, Json (*run)(Driver&, Arguments&))
    : name(name), usage(usage), run(run), next(first)
{
    first = this;
}

static const DriverCommand& FindCommand(std::string_view name)
{
    for (auto* command = DriverCommand::first; command; command = command->next)
        if (command->name == name) return *command;
    throw CommandError("There is no command \"" + std::string(name) + "\". Try: help");
}

Json Driver::Run(std::string_view line)
{
    const DriverCommand* command = nullptr;
    std::string error;
    try {
        Arguments arguments(line);
        command = &FindCommand(arguments.Word("a command"));
        Json result = command->run(*this, arguments);
        arguments.End();
        return {{"ok", true}, {"result", std::move(result)}};
    } catch (const CommandError& failure) {
        error = failure.what();
        if (command && error.starts_with("Missing")) // whoever forgets a word wants to see how it goes
            error += ". Usage: " + std::string(command->name) + " " + std::string(command->usage);
    } catch (const std::exception& failure) {
        error = failure.what();
    }
    m_failed = true;
    return {{"ok", false}, {"error", error}};
}

static Json Help(Driver&, Arguments& arguments)
{
    arguments.End();
    std::vector<std::string> lines;
    for (auto* command = DriverCommand::first; command; command = command->next)
        lines.push_back(std::string(command->name) + " " + std::string(command->usage));
    std::sort(lines.begin(), lines.end());
    return lines;
}
static const DriverCommand s_help("help", ": lists all commands", &Help);

} // namespace engine
