#include "engine/app/engine.h"
#include "engine/app/app.h"
#include "engine/app/frame.h"
#include "engine/app/frame_plan.h"
#include "engine/app/in_flight.h"
#include "engine/app/random.h"
#include "engine/app/session.h"
#include "engine/app/time_state.h"
#include "engine/device/device.h"
#include "engine/files/files.h"
#include "engine/log/guard.h"
#include "engine/log/log.h"
#include "engine/objects/world.h"
#include "engine/routines/scheduler.h"
#include <random>
#include <thread>

namespace engine {

// --- parts -----------------------------------------------------------------------------------------------------------

FramePart::FramePart(Phase phase, std::string_view name, void (*run)(), int order)
    : phase(phase), name(name), run(run), order(order), next(first)
{
    first = this;
}
EnginePart::EnginePart(std::string_view name, void (*begin)(), void (*end)(), int order)
    : name(name), begin(begin), end(end), order(order), next(first)
{
    first = this;
}

namespace {
template<class P> std::vector<const P*> Sorted()
{
    std::vector<const P*> parts;
    for (auto* part = P::first; part; part = part->next) parts.push_back(part);
    std::sort(parts.begin(), parts.end(),
              [](auto* a, auto* b) { return a->order != b->order ? a->order < b->order : a->name < b->name; });
    return parts;
}
constexpr int kPhases = int(Phase::Saving) + 1;
const std::vector<const FramePart*>& PartsOf(int phase)
{
    static const auto parts = [] {
        std::array<std::vector<const FramePart*>, kPhases> all;
        for (auto* part : Sorted<FramePart>()) all[int(part->phase)].push_back(part);
        return all;
    }();
    return parts[phase];
}

struct AppState {
    nlohmann::json settings;
    std::vector<std::string> layers, tags;
    int exitCode = 0;
    bool quit = false;
};
AppState s_app;
std::vector<void (*)()>& StartupCalls()
{
    static std::vector<void (*)()> calls;
    return calls;
}
RandomGenerator s_random;
bool s_exists = false;

const FramePart s_routineParts[] = {
    {Phase::StepRoutines, "routines", [] { Scheduler::Get().RunStep(); }},
    {Phase::Routines, "routines", [] { Scheduler::Get().RunFrame(); }},
    {Phase::EndOfFrame, "routines", [] { Scheduler::Get().RunEndOfFrame(); }},
};
} // namespace

RandomGenerator& Random::Source() { return s_random; }

// --- start and end ---------------------------------------------------------------------------------------------------

Engine::Engine(EngineOptions options)
{
    if (s_exists) throw std::logic_error("There is an engine already: destroy it before you start another.");
    Types::Build();
    detail::OrderSlots();
    m_host = std::move(options.host);
    if (m_host) m_host->engine = this;
    std::random_device chance; // 32 bits at a time
    uint64_t seed = options.seed ? *options.seed : uint64_t(chance()) << 32 | chance();
    s_random = RandomGenerator(seed);
    if (!options.clock)
        options.clock = std::make_unique<SimulatedClock>(DateTime(2026, 1, 31, 12, 0, 0, DateTime::Kind::Utc));
    TimeState::Get().Begin(std::move(options.clock));
    s_app = {std::move(options.settings), std::move(options.layers), std::move(options.tags), 0, false};
    SetDevice(options.device);
    Files::Begin(options.content, options.persistent); // throws when a folder is missing: no engine then
    s_exists = true;
    for (auto* part : Sorted<EnginePart>())
        if (part->begin) part->begin();
    for (auto* call : StartupCalls()) Guard("start-up", call);
    if (!options.seed) Log::Info("The random source starts from seed " + std::to_string(seed) + ".");
    if (!options.firstScene.empty()) Scenes::LoadNeeded(options.firstScene);
}

Engine::~Engine()
{
    QuitNow();
    auto parts = Sorted<EnginePart>();
    for (auto part = parts.rbegin(); part != parts.rend(); ++part)
        if ((*part)->end) (*part)->end();
    SessionBase::ResetAll();
    Log::SetEnabled(true); // the game may have switched it off
    s_exists = false;
}

void Engine::QuitNow()
{
    if (m_quit) return;
    m_quit = true;
    World::Get().TellQuit();
    Scheduler::Get().StopEverything();
    World::Get().Clear();
    Scheduler::Get().StopEverything();
}

// --- one frame -------------------------------------------------------------------------------------------------------

void Engine::RunPhase(int phase)
{
    for (auto* part : PartsOf(phase)) Guard(part->name, part->run);
}

bool Engine::Step(double seconds)
{
    if (m_quit) return false;
    if (m_paused) { // in the background no frame runs
        if (m_host) m_host->BeginFrame();
        HandleHostEvents();
        if (m_quit || m_paused) return !m_quit;
    }
    auto& time = TimeState::Get();
    if (!time.clock->IsLive()) InFlight::WaitForAll();
    time.BeginFrame(seconds);
    if (m_host) m_host->BeginFrame();
    RunPhase(int(Phase::Clock));
    HandleHostEvents();
    if (m_quit) return false;
    if (m_paused) { // the system may end what is in the background: nothing must be left unsaved
        RunPhase(int(Phase::Saving));
        return true;
    }
    RunPhase(int(Phase::HostEvents));
    RunPhase(int(Phase::Scenes));
    RunPhase(int(Phase::Start));
    RunPhase(int(Phase::Queue));
    RunPhase(int(Phase::Pointer));
    RunSteps();
    RunPhase(int(Phase::Start));
    for (int phase = int(Phase::Frame); phase < kPhases; ++phase) RunPhase(phase);
    if (m_host) m_host->EndFrame();
    return true;
}

void Engine::RunSteps()
{
    auto& time = TimeState::Get();
    constexpr double kTolerance = 1e-6; // so that 60 frames of 1/60 s give exactly 60 steps
    m_collected += time.delta;
    while (m_collected >= time.step - kTolerance && time.scale > 0) {
        m_collected -= time.step;
        time.inStep = true;
        for (auto phase : {Phase::Start, Phase::Step, Phase::StepMoves, Phase::StepContacts, Phase::StepRoutines})
            RunPhase(int(phase));
        time.inStep = false;
    }
    // What a pause cuts off is not made up for after it: the runner would jump.
    if (time.scale <= 0)
        while (m_collected >= time.step - kTolerance) m_collected -= time.step;
    time.sinceStep = m_collected;
    RunPhase(int(Phase::StepsDone));
}

// Going away: focus goes first. Coming back: focus returns first, so that whoever measures the absence on resume finds
// the clocks already running.
void Engine::HandleHostEvents()
{
    if (s_app.quit) m_events.push_back({HostEvent::Quit});
    auto events = std::exchange(m_events, {});
    for (auto event : events) {
        switch (event.kind) {
        case HostEvent::Focus: SetFocus(true); break;
        case HostEvent::Unfocus: SetFocus(false); break;
        case HostEvent::Pause:
            if (m_paused) break; // some windows tell both that they are hidden and that they are minimised
            SetFocus(false);
            World::Get().TellPause(true);
            m_paused = true;
            break;
        case HostEvent::Resume:
            if (!m_paused) break;
            SetFocus(true);
            World::Get().TellPause(false);
            m_paused = false;
            break;
        case HostEvent::LowMemory: TellLowMemory(); break;
        case HostEvent::Quit: QuitNow(); return;
        }
    }
}

void Engine::SetFocus(bool focused)
{
    if (std::exchange(m_focused, focused) != focused) World::Get().TellFocus(focused);
}

void Engine::Post(HostEvent event) { m_events.push_back(event); }

// A machine that sleeps tells no window.
void Engine::TakeForAbsence()
{
    if (m_paused) return;
    Post({HostEvent::Pause});
    Post({HostEvent::Resume});
    if (!m_focused) Post({HostEvent::Unfocus});
}

int Engine::RunLive()
{
    // Not the game's real time: that counts the sleep of the machine, which would come as one frame of hours.
    auto awake = [] { return double(Time::HostNanoseconds()) * 1e-9; };
    double last = awake();
    FramePlan plan(last);
    auto slept = [&] { return Time::Real() - awake(); };
    for (double before = slept();;) {
        if (double all = slept(); all - std::exchange(before, all) > 1) TakeForAbsence();
        double now = awake();
        double frame = FramePlan::Length(Time::TargetFrameRate(), m_host ? m_host->ScreenRate() : 60);
        if (double wait = plan.Wait(now, frame); wait > 0) {
            std::this_thread::sleep_for(std::chrono::duration<double>(wait));
            now = awake();
        }
        plan.Begin(now, frame);
        double length = Time::Frame() == 0 ? 0 : now - last;
        last = now;
        if (!Step(length)) return s_app.exitCode;
    }
}

// --- App -------------------------------------------------------------------------------------------------------------

namespace App {
void Quit(int exitCode)
{
    s_app.exitCode = exitCode;
    s_app.quit = true;
}
void Fail(std::string_view reason)
{
    if (s_app.quit) return; // what follows from the first failure explains nothing
    if (Log::IsEnabled())
        Log::Error(reason);
    else
        std::fprintf(stderr, "%.*s\n", int(reason.size()), reason.data());
    Quit(1);
}
void OnStartup(void (*call)()) { StartupCalls().push_back(call); }
const nlohmann::json& Settings() { return s_app.settings; }
std::string TextSetting(const char* name, std::string fallback)
{
    auto found = s_app.settings.find(name);
    return found != s_app.settings.end() && found->is_string() ? found->get<std::string>() : fallback;
}
int64_t NumberSetting(const char* name, int64_t fallback)
{
    auto found = s_app.settings.find(name);
    return found != s_app.settings.end() && found->is_number_integer() ? found->get<int64_t>() : fallback;
}
const std::vector<std::string>& Layers() { return s_app.layers; }
const std::vector<std::string>& Tags() { return s_app.tags; }
int LayerByName(std::string_view name)
{
    for (size_t i = 0; i < s_app.layers.size(); ++i)
        if (s_app.layers[i] == name) return int(i);
    return -1;
}
} // namespace App

} // namespace engine
