// The engine: started with options, stepped frame by frame, shut down by its destructor.
//
//     Engine engine(options);
//     engine.Step(1 / 60.f);      // one frame: tests, the headless driver
//     return engine.RunLive();    // the desktop program: the same frames, by the system's clock
//
// One engine at a time; a second one in the same process starts as in a fresh process.
#pragma once
#include "engine/app/clock.h"
#include "engine/device/device_facts.h"
#include <filesystem>
#include <functional>
#include <nlohmann/json.hpp>
#include <optional>

namespace engine {

// What a window, or the test driver in its place, tells the engine. Taken in the HostEvents phase.
struct HostEvent {
    enum Kind { Focus, Unfocus, Pause, Resume, LowMemory, Quit } kind;
};

class Engine;

// A window or nothing. It samples its input and shows the finished picture.
class Host {
public:
    virtual ~Host() = default;
    virtual void BeginFrame() {}  // deliver input and events, see engine/input
    virtual void EndFrame() {}    // show what was drawn
    virtual double ScreenRate() const { return 60; } // pictures a second

    Engine* engine = nullptr; // that it serves: takes its events, see Engine::Post
};

struct EngineOptions {
    std::filesystem::path content = "content";   // scenes, resources and packaged files; read only
    std::filesystem::path persistent;            // what survives a restart; made when missing
    std::optional<uint64_t> seed;                // drawn from the system when absent, and logged
    std::unique_ptr<Clock> clock;                // simulated from a fixed day when absent
    std::unique_ptr<Host> host;                  // none: headless
    DeviceFacts device;
    nlohmann::json settings = nlohmann::json::object(); // hosts, keys, package names: never logged
    std::vector<std::string> layers;             // up to 32 names, by number
    std::vector<std::string> tags;
    std::string firstScene;
};

class Engine {
public:
    explicit Engine(EngineOptions options);
    ~Engine(); // quits in order: OnQuit to all, routines, scenes, workers, session statics

    // One frame of the given unscaled length. False once the game has quit.
    bool Step(double seconds);
    // Steps by the live clock up to the target frame rate until the game quits. Returns the exit code.
    int RunLive();

    void Post(HostEvent event); // for the host
    Host* GetHost() { return m_host.get(); }

private:
    void RunPhase(int phase);
    void RunSteps();
    void HandleHostEvents();
    void SetFocus(bool focused); // told once for each change
    void TakeForAbsence();
    void QuitNow();

    std::unique_ptr<Host> m_host;
    std::vector<HostEvent> m_events;
    double m_collected = 0; // scaled time not yet used up by physics steps
    bool m_quit = false, m_paused = false, m_focused = true;
};

} // namespace engine
