#include "engine/net/stream.h"
#include "engine/threads/workers.h"
#include "tests/engine/game_loop.h"
#include "engine/driver/loopback_server.h"
#include <gmock/gmock.h>

namespace engine {
namespace {

std::string Exchange(Stream& stream, const std::string& text)
{
    stream.Write(AsBytes(text));
    std::string answer;
    uint8_t buffer[100];
    while (size_t count = stream.Read(buffer)) answer += AsText({buffer, count});
    return answer;
}

TEST(NetTest, TcpCarriesBytesAndTellsAnEndFromABreak)
{
    GameLoop loop;
    LoopbackServer server([](const std::string& request) { return "You said " + request; });
    TcpStream stream;
    bool named = std::filesystem::exists("/etc/hosts"); // a bare system has no names at all
    // The server listens on IPv4 alone: the next address has its turn.
    stream.Connect(named ? "localhost" : "127.0.0.1", server.port);
    EXPECT_TRUE(stream.IsOpen());
    EXPECT_EQ(Exchange(stream, "hello\r\n\r\n"), "You said hello\r\n\r\n");
    EXPECT_FALSE(stream.IsOpen());

    int deaf = socket(AF_INET, SOCK_STREAM, 0); // bound, but nobody listens
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bind(deaf, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(deaf, reinterpret_cast<sockaddr*>(&address), &size);
    EXPECT_THROW(TcpStream().Connect("127.0.0.1", ntohs(address.sin_port)), NetError);
    close(deaf);
}

// A server that never answers keeps nobody: neither whoever cancels nor an engine that ends.
TEST(NetTest, CancelUnblocksAndTheEndOfTheEngineCancels)
{
    std::atomic<bool> released = false;
    LoopbackServer server([&](const std::string&) {
        while (!released) std::this_thread::yield();
        return std::string();
    });
    std::atomic<int> cancelled = 0;
    {
        GameLoop loop;
        auto shared = std::make_shared<TcpStream>();
        std::atomic<int> waiting = 0;
        auto work = [&](std::shared_ptr<TcpStream> stream) {
            stream->Connect("127.0.0.1", server.port);
            stream->Write(AsBytes("hello\r\n\r\n"));
            uint8_t byte;
            ++waiting;
            try {
                stream->Read({&byte, 1});
            } catch (const NetError& error) {
                cancelled += std::string(error.what()) == "cancelled";
            }
        };
        Workers::Run("one", [=] { work(shared); });
        Workers::Run("two", [=] { work(std::make_shared<TcpStream>()); });
        while (waiting < 2) std::this_thread::yield();
        shared->Cancel();
        while (!cancelled) std::this_thread::yield();
        shared.reset();
    }
    EXPECT_EQ(cancelled, 2);
    released = true;
}

TEST(NetTest, TlsRefusesWhoeverCannotProveItsName)
{
    GameLoop loop;
    Certificate good("DNS:localhost,IP:127.0.0.1"), other("DNS:elsewhere.example"), old("DNS:localhost", -3600);
    auto roots = [&](const Certificate& certificate, const char* name) {
        auto file = loop.persistent.Path() / name;
        certificate.WriteTo(file);
        return file.string();
    };
    struct Case {
        const Certificate& certificate;
        std::string name, trusted, reason; // reason: empty when the server is accepted
    } cases[] = {
        {good, "localhost", roots(good, "good"), ""},
        {good, "127.0.0.1", roots(good, "good"), ""},
        {good, "localhost", "", "self-signed certificate"},
        {good, "example.com", roots(good, "good"), "hostname mismatch"},
        {other, "localhost", roots(other, "other"), "hostname mismatch"},
        {old, "localhost", roots(old, "old"), "certificate has expired"},
    };
    for (auto& c : cases) {
        bool heard = false;
        std::string answer;
        {
            LoopbackServer server([&](const std::string&) { return heard = true, "safe"; }, &c.certificate);
            TcpStream tcp;
            tcp.Connect("127.0.0.1", server.port);
            try {
                TlsStream stream(tcp, c.name, c.trusted);
                answer = Exchange(stream, "hello\r\n\r\n");
            } catch (const NetError& error) {
                answer = error.what();
            }
        }
        EXPECT_EQ(heard, c.reason.empty()) << "not one byte of the request reaches a wrong server";
        EXPECT_THAT(answer, testing::HasSubstr(c.reason.empty() ? "safe" : c.reason)) << c.name;
    }
}

} // namespace
} // namespace engine
