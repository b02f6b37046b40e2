// Phone: a device with the store edition and the server that it finds, both in this process. Only one plays at a time;
// whose folder is the same is the same device.
//
// Game time waits for the server's answers, and runs on while it is silent: so 15 s until a time-out are soon over.
#pragma once
#include "app/standin/server.h"
#include "engine/app/in_flight.h"
#include "game/profile/state/player_state_manager.h"
#include "game/profile/state/player_state_writer.h"
#include "game/run/game_flow.h"
#include "game/vaz/server_dispatch.h"
#include "tests/game/game_start.h"

namespace Krell {

using Standin::Fault, Standin::Json;

inline const DateTime Noon(2026, 5, 4, 12, 0, 0, DateTime::Kind::Utc); // when games begin
inline Json GameSettings() { return GameOptions(std::filesystem::current_path() / "content").settings; }

inline void SetTime(Standin::Server& server, DateTime utc)
{
    server.Lock()->time = (utc.Ticks() - DateTime::kUnixTicks) / TimeSpan::kTicksPerMillisecond;
}

// The server with a folder of its own.
struct ServerFolder {
    TemporaryFolder folder;
};
struct GameServer : ServerFolder, Standin::Server {
    explicit GameServer(Options options = {}) : Standin::Server(With(std::move(options))) { SetTime(*this, Noon); }
    ~GameServer()
    {
        for (auto& violation : Violations()) ADD_FAILURE() << "Against the protocol: " << violation;
    }
    size_t Count(const std::string& endpoint) const { return Bodies(endpoint).size(); }

private:
    Options With(Options options)
    {
        options.folder = folder.Path();
        options.settings = GameSettings();
        return options;
    }
};

class ServerTime : public Host {
public:
    explicit ServerTime(Standin::Server& server) : m_server(server) {}
    ~ServerTime() override { InFlight::LetTimeRun(false); }
    void EndFrame() override
    {
        SetTime(m_server, Time::DeviceUtc());
        // More: an answer is under way. Fewer: the server hasn't noticed yet that the game gave one up.
        for (int i = 0; int(InFlight::Open().size()) != m_server.Silent(); ++i) {
            if (i == 2'000'000) throw std::runtime_error("No answer for 200 s: " + Join(InFlight::Open(), ", "));
            usleep(100);
        }
        InFlight::LetTimeRun(m_server.Silent() > 0);
    }

private:
    Standin::Server& m_server;
};

struct PhoneClock {
    SimulatedClock* clock = nullptr;
    void Forward(double minutes) { clock->SetUtc(clock->Utc() + TimeSpan::FromMinutes(minutes)); }
};

struct Phone : PhoneClock, GameStart {
    explicit Phone(Standin::Server& server, const std::filesystem::path& folder = {}, DateTime start = Noon,
                   const char* edition = "store")
        : GameStart(folder, [&](EngineOptions& options) {
              options.settings.update(server.Settings());
              options.settings["edition"] = edition;
              static uint64_t s_starts;
              options.seed = ++s_starts; // each new device has a name of its own
              options.host = std::make_unique<ServerTime>(server);
              auto simulated = std::make_unique<SimulatedClock>(start);
              clock = simulated.get();
              options.clock = std::move(simulated);
          })
    {}
    using State = ServerDispatch::SynchState;
    static State Session() { return ServerDispatch::Instance()->GetSynchState(); }
    static PlayerStateManager& Profiles() { return *PlayerStateManager::Instance(); }
    static int Rings() { return (*PlayerState::Instance())->Rings; }
    static void Earn(int rings)
    {
        PlayerStateWriter writer("Test");
        writer.PlayerState().AddRings(rings);
    }
    void Send(Routine call) // between two frames
    {
        ServerDispatch::Instance()->StartRoutine(std::move(call));
        loop.engine->GetHost()->EndFrame();
    }
    void Wait(double seconds) { loop.Frames(int(seconds * 10), 0.1); }
    bool UntilOnline(double seconds = 30)
    {
        return Until([] { return ServerDispatch::IsServerOnline() && Session() == State::Idle; }, seconds);
    }
    // The server has all that this device knows.
    bool UntilPosted(double seconds = 30)
    {
        return Until([] { return Session() == State::Idle && !Profiles().HasTransactionsPending(); }, seconds);
    }
};

} // namespace Krell
