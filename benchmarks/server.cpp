// What talking to the game's server costs the game's own thread.
#include "benchmarks/figures.h"
#include "engine/app/in_flight.h"
#include "engine/crypto/crypto.h"
#include "engine/driver/loopback_server.h"
#include "game/vaz/http/http_request.h"
#include "game/vaz/request/crypto.h"
#include "game/vaz/request/requests.h"
#include "game/vaz/server_dispatch_friends.h"
#include "tests/engine/game_loop.h"
#include <csignal>
#include <fstream>
#include <sys/wait.h>

namespace Krell {
namespace {

using namespace benchmarks;
using namespace VJVazTypes;

EngineOptions Options()
{
    EngineOptions options;
    options.settings["serverKey"] = "AAECAwQFBgcICQoLDA0ODw==";
    return options;
}

std::string Reply(const std::string& body, const std::string& headers = "")
{
    return "HTTP/1.1 200 OK\r\n" + headers + "Content-Length: " + ToText(body.size()) + "\r\n\r\n" + body;
}

// Fifty changes like those after a run: some thirty entries each, before and after.
PostPlayerStateRequest Post()
{
    PostPlayerStateRequest post{1, 7, std::vector<PlayerStateDataTransaction>(), 0};
    for (int i = 0; i < 50; ++i) {
        PlayerStateDataTransaction change;
        change.TransactionName = "Completed";
        change.Additions.emplace();
        change.Removals.emplace();
        change.Updates.emplace().PlayerStateData.emplace();
        for (int entry = 0; entry < 30; ++entry)
            change.Updates->PlayerStateData->push_back(
                {"Stats[" + ToText(entry * 7) + "]", ToText(i * 7919 + entry * 104729)});
        change.HiScore = HiScoreReport{i * 1000, PlayerSnapshot{i, i}};
        post.TransactionList->push_back(std::move(change));
    }
    return post;
}

void BuildPost(benchmark::State& state)
{
    GameLoop loop(Options());
    auto post = Post();
    for (auto _ : state) {
        auto text = QXVazJSONSerializer::Encode(ToObject(post));
        benchmark::DoNotOptimize(VJVaz::CreatePostRequest("https://localhost/PostPlayerState.qx", text, true));
    }
    Limit(state, 2e6);
}
BENCHMARK(BuildPost)->Name("building and enciphering a post of 50 changes");

void ReadFriends(benchmark::State& state)
{
    GameLoop loop(Options());
    auto& friends = SceneObject::Create("friends").Add<ServerDispatchFriends>();
    UpdateFriendsResponse answer{0, std::vector<ActiveFriend>()};
    for (int i = 0; i < 500; ++i) {
        answer.ActiveFriends->push_back({1000 + i, "facebook " + ToText(i), "game center " + ToText(i), 0});
        WQPluginSocial::Friends->push_back(
            {WQSocialNetworkType::Facebook, "facebook " + ToText(i * 2), "Somebody", {}});
    }
    bool isCompressed;
    auto body = QXVazCrypto::Encode(QXVazJSONSerializer::Encode(ToObject(answer)), isCompressed);
    QXVazHTTPResponse response;
    response.bytes = Bytes(body.begin(), body.end());
    response.headers.Set("QX-Ctrl", "1");
    for (auto _ : state) {
        auto map = QXVazJSONSerializer::DecodeMap(QXVazCrypto::Decode(response).value());
        friends.PopulateActiveInactiveFriendsList(*FromObject<UpdateFriendsResponse>(*map)->ActiveFriends);
    }
    if (friends.InactiveFriends().size() != 250) state.SkipWithError("the lists are wrong");
    Limit(state, 3e6);
}
BENCHMARK(ReadFriends)->Name("reading a reply with 500 friends");

// The longest reply that is read at all, while the game goes on.
void ReadLongReply(benchmark::State& state)
{
    TemporaryFolder folder;
    Certificate certificate("DNS:localhost");
    certificate.WriteTo(folder.Path() / "root.pem");
    std::string body;
    LoopbackServer server([&](const std::string&) { return Reply(body, "QX-Ctrl: 1\r\n"); }, &certificate);
    auto options = Options();
    options.settings["serverHost"] = "localhost";
    options.settings["serverPort"] = server.port;
    options.settings["trustedRoots"] = (folder.Path() / "root.pem").string();
    GameLoop loop(std::move(options));
    auto& host = SceneObject::Create("host").Add<Component>();
    std::string text = R"({"status":0,"eventsHash":"","events":[],"more":[)";
    while (text.size() < (4 << 20) - 10) text += "[],";
    bool isCompressed;
    body = QXVazCrypto::Encode(text + "[]]}", isCompressed);

    InFlight::LetTimeRun(true);
    double longest = 0;
    for (auto _ : state) {
        bool isDone = false;
        host.StartRoutine(QBVazGetPlayerState::send([&](int status, auto*) {
            isDone = true;
            if (status != QXVazInterfaceStatus::DeserialiseError) state.SkipWithError("it was not read");
        }));
        while (!isDone) {
            auto start = Time::HostNanoseconds();
            loop.Frames(1, 0.001);
            longest = std::max(longest, double(Time::HostNanoseconds() - start) / 1e6);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    InFlight::LetTimeRun(false);
    Figure(state, "longest frame ms", longest, 16);
}
BENCHMARK(ReadLongReply)->Name("a reply of 4 MiB")->Iterations(3);

// Beside a frame in which nothing happens.
void WaitForReply(benchmark::State& state)
{
    std::atomic<bool> released = false;
    LoopbackServer server([&](const std::string&) {
        while (!released) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return Reply("");
    });
    GameLoop loop(Options());
    InFlight::LetTimeRun(true);
    auto frames = [&] {
        auto start = Time::HostNanoseconds();
        loop.Frames(1000);
        return double(Time::HostNanoseconds() - start) / 1000;
    };
    QXVazHTTPRequest::CreateGetRequest(server.Address())->Send(); // makes what all requests share
    released = true;
    loop.Frames(200, 0.1);
    double more = 0;
    for (auto _ : state) {
        released = true;
        double without = frames();
        released = false;
        auto request = QXVazHTTPRequest::CreateGetRequest(server.Address());
        request->timeout = 0;
        request->Send();
        more += frames() - without;
        released = true;
        while (!request->isDone) loop.Frames(1);
    }
    InFlight::LetTimeRun(false);
    Figure(state, "more in each frame ns", more / double(state.iterations()), 5000);
}
BENCHMARK(WaitForReply)->Name("a request under way")->Iterations(20);

double ResidentKilobytes()
{
    std::ifstream file("/proc/self/statm");
    double all = 0, resident = 0;
    file >> all >> resident;
    return resident * 4;
}

// In a process of its own, so that only the game's memory counts.
struct ServerProcess {
    ServerProcess()
    {
        int ends[2];
        if (pipe(ends)) return;
        process = fork();
        if (!process) {
            LoopbackServer server([](const std::string&) { return Reply(std::string(2000, 'x')); });
            if (write(ends[1], &server.port, sizeof port)) pause();
        }
        if (read(ends[0], &port, sizeof port) <= 0) port = 0;
        close(ends[0]);
        close(ends[1]);
    }
    ~ServerProcess()
    {
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
    }
    int port = 0;
    pid_t process;
};

void ManyPosts(benchmark::State& state)
{
    ServerProcess server;
    GameLoop loop(Options());
    auto address = "http://127.0.0.1:" + ToText(server.port) + "/";
    std::string body(20'000, 'y');
    auto post = [&](int count) {
        for (int i = 0; i < count; ++i) {
            auto request = QXVazHTTPRequest::CreatePostRequest(address, body);
            request->Send();
            loop.Frames(1);
            if (!request->response) state.SkipWithError(request->exception.value_or("no answer").c_str());
        }
    };
    post(200);
    double before = ResidentKilobytes();
    for (auto _ : state) post(1000);
    Figure(state, "kilobytes that stay", ResidentKilobytes() - before, 500);
}
BENCHMARK(ManyPosts)->Name("1,000 posts")->Iterations(1);

} // namespace
} // namespace Krell
