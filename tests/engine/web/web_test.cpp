#include "engine/app/in_flight.h"
#include "engine/log/trace.h"
#include "engine/web/web.h"
#include "tests/engine/game_loop.h"
#include "engine/driver/loopback_server.h"
#include <gmock/gmock.h>

namespace engine {
namespace {

std::string Reply(const std::string& request)
{
    auto path = request.substr(request.find(' ') + 1);
    path = path.substr(0, path.find(' '));
    auto answer = [](std::string status, std::string body, std::string headers = "") {
        return "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n" + headers + "\r\n" +
               body;
    };
    if (path == "/missing") return answer("404 Not Found", "no such page");
    if (path == "/empty") return answer("200 OK", "");
    if (path == "/moved") return answer("302 Found", "", "Location: /echo\r\n");
    if (path == "/local") return answer("302 Found", "", "Location: file:///etc/passwd\r\n");
    if (path == "/round") return answer("302 Found", "", "Location: /round\r\n");
    if (path == "/break") return "HTTP/1.1 200 OK\r\nContent-Length: 99\r\n\r\nhalf";
    if (auto delay = request.find("Delay: "); delay != request.npos)
        std::this_thread::sleep_for(std::chrono::milliseconds(std::stoi(request.substr(delay + 7))));
    return answer("200 OK", request, "X-Kind: Echo\r\n");
}

class WebTest : public testing::Test {
public:
    LoopbackServer server{&Reply};
    GameLoop loop;
};

TEST_F(WebTest, AnswersAndFailures)
{
    struct Case {
        std::string path;
        int status;
        const char *text, *error;
    } cases[] = {
        {"/echo", 200, "GET /echo", ""},
        {"/moved", 200, "GET /echo", ""},
        {"/missing", 404, "no such page", "status 404"},
        {"/local", 0, "", "Protocol"},
        {"/round", 0, "", "Maximum (7) redirects"},
        {"/break", 0, "", "transfer closed"},
    };
    std::vector<WebRequest> requests;
    for (auto& c : cases) requests.push_back(Web::Get(server.Address(c.path)));
    EXPECT_FALSE(requests[0].IsDone());
    loop.Frames(1); // begins when all is answered, however long that takes
    for (size_t i = 0; i < requests.size(); ++i) {
        auto& request = requests[i];
        ASSERT_TRUE(request.IsDone()) << cases[i].path;
        EXPECT_EQ(request.Status(), cases[i].status) << cases[i].path;
        EXPECT_EQ(request.HasFailed(), *cases[i].error != 0) << cases[i].path;
        EXPECT_THAT(request.Text(), testing::HasSubstr(cases[i].text));
        EXPECT_THAT(request.Error(), testing::HasSubstr(cases[i].error));
    }
    EXPECT_EQ(requests[0].Header("x-kind"), "Echo");

    for (auto address : {"file:///etc/passwd", "ftp://localhost/", "echo", ""}) {
        auto refused = Web::Get(address);
        loop.Frames(1);
        EXPECT_TRUE(refused.IsDone() && refused.HasFailed()) << address;
    }
}

TEST_F(WebTest, SendsHeadersAndBodiesAsGiven)
{
    auto post = Web::PostForm(server.Address("/echo"), {{"name", "A&B"}, {"n", "1"}},
                              {.headers = {{"Accept", "text/x"}, {"X-Empty", ""}}});
    auto split = Web::Get(server.Address("/echo"), {.headers = {{"A", "b\r\nEvil: yes"}}});
    auto large = Web::Get(server.Address("/echo"), {.limit = 10});
    auto own = Web::PostForm(server.Address("/echo"), {}, {.headers = {{"content-type", "text/own"}}});
    auto file = loop.persistent.Path() / "today", none = loop.persistent.Path() / "none";
    auto nothing = loop.persistent.Path() / "nothing";
    auto empty = Web::Get(server.Address("/empty"), {.file = nothing});
    auto kept = Web::Get(server.Address("/echo"), {.file = file});
    auto lost = Web::Get(server.Address("/break"), {.file = none});
    loop.Frames(1);
    for (auto part : {"POST /echo", "Accept: text/x\r\n", "X-Empty:\r\n",
                      "Content-Type: application/x-www-form-urlencoded", "\r\n\r\nname=A%26B&n=1"})
        EXPECT_THAT(post.Text(), testing::HasSubstr(part));
    EXPECT_THAT(own.Text(), testing::Not(testing::HasSubstr("x-www-form-urlencoded"))) << "the caller's wins";
    EXPECT_TRUE(split.HasFailed());
    EXPECT_THAT(large.Error(), testing::HasSubstr("longer than 10 bytes"));
    EXPECT_TRUE(kept.Data().empty() && std::filesystem::file_size(file) > 0);
    EXPECT_TRUE(lost.HasFailed() && !std::filesystem::exists(none));
    EXPECT_TRUE(!empty.HasFailed() && std::filesystem::exists(nothing));
    auto local = Web::GetLocal(file);
    loop.Frames(1);
    EXPECT_THAT(local.Text(), testing::StartsWith("GET /echo"));
}

class Reader : public Component {
    TYPE(Reader)
public:
    Routine Read(std::string address, WebOptions options)
    {
        co_await Seconds(0.1);
        auto request = Web::Get(address, options);
        co_await request;
        Trace::Add("read", request.HasFailed() ? request.Error() : "fine");
    }
    void OnFrame() override { Trace::Add("frame", "begins"); }
};
DESCRIBE(Reader, Component) {}

// By the wall clock the second answer comes long after the time-out. The game must not notice.
TEST_F(WebTest, GameTimeWaitsForAnswersUnlessToldOtherwise)
{
    auto traceWithDelay = [&](std::string milliseconds) {
        auto& reader = SceneObject::Create("reader").Add<Reader>();
        loop.Frames(1);
        Trace::Start();
        WebOptions options{.headers = {{"Delay", milliseconds}}, .timeout = 1};
        reader.StartRoutine(reader.Read(server.Address("/echo?key=secret"), options));
        uint64_t start = Time::Frame();
        loop.Frames(60);
        std::string trace;
        for (auto& entry : Trace::Entries())
            trace += std::to_string(entry.frame - start) + " " + entry.kind + " " + entry.text + "\n";
        Trace::Stop();
        DestroyNow(reader.Owner());
        return trace;
    };
    auto quick = traceWithDelay("0");
    EXPECT_THAT(quick, testing::HasSubstr("web GET localhost/echo 200\n")) << "and not the key";
    EXPECT_THAT(quick, testing::HasSubstr("read fine\n"));
    EXPECT_EQ(traceWithDelay("1500"), quick);

    LoopbackServer silent([](const std::string&) { return std::nullopt; });
    InFlight::LetTimeRun(true);
    auto late = Web::Get(silent.Address(), {.timeout = 2});
    loop.Frames(3, 1);
    InFlight::LetTimeRun(false);
    loop.Frames(1);
    EXPECT_TRUE(late.IsDone() && late.HasFailed());
    EXPECT_EQ(late.Status(), 0);
    EXPECT_THAT(late.Error(), testing::HasSubstr("timed out"));
}

TEST(WebTlsTest, ChecksCertificates)
{
    Certificate certificate("DNS:localhost");
    LoopbackServer server(&Reply, &certificate);
    TemporaryFolder folder;
    certificate.WriteTo(folder.Path() / "roots.pem");
    for (bool trusted : {false, true}) {
        EngineOptions options;
        if (trusted) options.settings["trustedRoots"] = (folder.Path() / "roots.pem").string();
        GameLoop loop(std::move(options));
        auto request = Web::Get(server.Address("/echo"));
        loop.Frames(1);
        EXPECT_EQ(request.Status(), trusted ? 200 : 0) << request.Error();
    }
}

} // namespace
} // namespace engine
