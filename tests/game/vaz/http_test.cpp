// The client for the game server's HTTP. It stands on the engine alone: the thread sanitizer watches these tests, too.
#include "engine/app/in_flight.h"
#include "engine/driver/loopback_server.h"
#include "game/platform/plugin_controller.h"
#include "game/vaz/http/simple_www.h"
#include "tests/engine/game_loop.h"
#include <gmock/gmock.h>

namespace Krell {
namespace {

using testing::HasSubstr;

// What a server sends; then the end comes, in order or not.
class Sent : public Stream {
public:
    explicit Sent(std::string text, bool breaks = false) : m_text(std::move(text)), m_breaks(breaks) {}
    size_t Read(std::span<uint8_t> into) override
    {
        // Thrown only after the whole text has been handed out, so the reader has seen every byte
        // before the connection breaks.
        if (m_at == m_text.size() && m_breaks) throw NetError("gone");
        // copy stops at the end of the text and returns 0 when m_at has reached it, which a reader
        // takes as an orderly end of the stream.
        size_t count = m_text.copy(reinterpret_cast<char*>(into.data()), into.size(), m_at);
        m_at += count;
        return count;
    }
    void Write(ByteView) override {}
    void Cancel() override {}

private:
    std::string m_text;
    size_t m_at = 0;
    bool m_breaks;
};

TEST(HttpResponseTest, TakesRepliesAsTheyAreAndRefusesWhatIsNone)
{
    // "Chunked" has a capital on purpose: the value of the header must be understood in either
    // case.
    const std::string ok = "HTTP/1.1 200 OK\r\n", chunked = ok + "Transfer-Encoding: Chunked\r\n\r\n";
    std::string manyHeaders = ok;
    // The same line again and again: the limit counts lines, not different names.
    for (int i = 0; i < 300; ++i) manyHeaders += "A: b\r\n";
    struct Case {
        // A 503 whose reply has neither a length nor chunks comes out with no body, although
        // "body" was sent. The double space in its message is kept.
        std::string sent, result; // status, message and body, or the error
        // The same bytes may end either way: with 9 announced and 5 sent, an orderly end still
        // gives "hello", a broken one gives the error "gone".
        bool breaks = false;
    } cases[] = {
        {ok + "Content-Length: 5\r\n\r\nhello", "200 OK: hello"},
        {ok + "content-length: 5\n\nhello", "200 OK: hello"},
        {"HTTP/1.1 404\r\n\r\n", "404 : "},
        {"HTTP/1.1 503 Try  again\r\n\r\nbody", "503 Try  again: "},
        {ok + "Content-Length: 5\r\nno colon\r\nhello", "200 OK: hello"},
        {ok + "Content-Length: 3\r\n\r\nhello", "200 OK: hello"}, // more than announced, in one piece
        {ok + "Content-Length: 9\r\n\r\nhello", "200 OK: hello"},
        {ok + "Content-Length: 9\r\n\r\nhello", "gone", true},
        {chunked + "5\r\nhello\r\n0\r\n\r\n", "200 OK: hello"},
        {chunked + "3\r\nhel\r\n02\r\nlo\r\n00\r\nX-Trailer: 1\r\n\r\n", "200 OK: hello +1"},
        {chunked + "A\r\nhello", "200 OK: hello"},
        {chunked + "five\r\nhello", "The length of a chunk is no number"},
        {chunked + "FFFFFFFFFFFFFFFF\r\n" + std::string(5 << 20, 'x'), "The reply is too long"},
        {ok + "Content-Length: 99999999999\r\n\r\n" + std::string(5 << 20, 'x'), "The reply is too long"},
        {ok + "A: " + std::string(70 << 10, 'x') + "\r\n\r\n", "A line of the reply is too long"},
        {manyHeaders + "\r\n", "The reply has too many headers"},
        {"", "again: Unterminated Stream"},
        {"HTTP/1.1 200", "again: Terminated Stream", true},
        {"HTTP/1.1\r\n\r\n", "again: Bad Status Code, server probably dropped the connection."},
        {"HTTP/1.1 OK 200\r\n\r\n", "again: Bad Status Code, server probably dropped the connection."},
        {"HTTP/1.1 99999999999 OK\r\n\r\n", "again: Bad Status Code, server probably dropped the connection."},
    };
    // The long cases go past the limits on purpose. A chunk length of sixteen F is a valid number,
    // so the bound on the whole reply has to stop it, not the parser of the length; that bound is
    // below the 5 MiB sent here.
    for (auto& c : cases) {
        std::string result;
        try {
            Sent stream(c.sent, c.breaks);
            QXVazHTTPResponse response;
            std::atomic<float> progress;
            response.ReadFromStream(&stream, progress);
            result = std::to_string(response.status) + " " + response.message + ": " + response.Text();
            // A header after the last chunk lands among the ordinary ones, hence "+1". Contains is
            // asked first because it tells a missing header from an empty one.
            if (response.headers.Contains("x-trailer")) result += " +" + response.GetHeader("x-trailer");
        } catch (const QXVazHTTPException& error) {
            // The prefix keeps this type of exception apart from the others. "Unterminated Stream"
            // is one of them, and a request that meets it is sent again, as the tests of the
            // client show.
            result = "again: " + std::string(error.what());
        } catch (const std::exception& error) {
            result = error.what();
        }
        // Some of the texts are over 5 MiB, so a failure prints just the beginning.
        EXPECT_EQ(result, c.result) << c.sent.substr(0, 100);
    }
}

TEST(HttpHeadersTest, KeepTheirOrderAndTheirFirstSpelling)
{
    QXVazHTTPHeaders headers;
    headers.Add("One", "1");
    headers.Add("Two", "2");
    // Joins the entry "One" as a second value. An empty value counts too, and Write gives it a
    // line of its own under the first spelling.
    headers.Add("ONE", "");
    // Asking for an absent name leaves an entry without values: Keys lists "three" from now on,
    // while Contains denies it and Write omits it.
    EXPECT_EQ(headers.Get("three"), "");
    EXPECT_EQ(headers.Keys(), (std::vector<std::string>{"One", "Two", "three"}));
    EXPECT_FALSE(headers.Contains("three"));
    // Pop wants the exact spelling, unlike Add and Set, so "Two" is still written below and goes
    // only with the next Pop.
    headers.Pop("two");
    EXPECT_EQ(headers.Write(), "One: 1\r\nOne: \r\nTwo: 2\r\n");
    headers.Pop("Two");
    // Set replaces all values of the name: the two lines of "One" become a single one.
    headers.Set("one", "3");
    EXPECT_EQ(headers.Write(), "One: 3\r\n");
    // A line break in a value would start a header of its own. Set takes it without complaint; the
    // refusal comes when the headers are written.
    headers.Set("QX-Auth", "token\r\nHost: elsewhere");
    EXPECT_THROW(headers.Write(), std::invalid_argument);
}

// --- the client ------------------------------------------------------------------------------------------------------

std::string HttpReply(std::string status, std::string body = "", std::string headers = "")
{
    // Further headers must each bring their own line end, as MovedTo does, because they are put in
    // as they are.
    return "HTTP/1.1 " + status + "\r\n" + headers + "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
           body;
}
std::string MovedTo(const std::string& address) { return HttpReply("302 Found", "", "Location: " + address + "\r\n"); }

// Gives one reply after the other, the last one for ever.
struct Server : LoopbackServer {
    explicit Server(std::vector<std::string> replies, const Certificate* certificate = nullptr)
        : LoopbackServer([this](const std::string& request) { return Answer(request); }, certificate),
          replies(std::move(replies))
    {}
    std::string Answer(const std::string& request)
    {
        // Requests can be answered on several threads at once, and both the list and the choice of
        // the reply depend on its length.
        std::lock_guard lock(mutex);
        requests.push_back(request);
        // The request just added has the index size - 1. With two replies the third request gets
        // replies[min(3, 2) - 1], the second again. There must be at least one reply.
        return replies[std::min(requests.size(), replies.size()) - 1];
    }
    std::mutex mutex;
    std::vector<std::string> replies, requests;
};

std::string Outcome(const QXVazHTTPRequest& request)
{
    if (!request.isDone) return "not done";
    // The error wins over a response, so a failed request shows its text even if a reply had been
    // read.
    if (request.exception) return *request.exception;
    return request.response ? std::to_string(request.response->status) + " " + request.response->Text() : "nothing";
}

TEST(HttpRequestTest, TriesAgainAndFollowsWithinBounds)
{
    GameLoop loop;
    const std::string fine = HttpReply("200 OK", "fine"), moved = "moved", broken; // closed before the status line
    struct Case {
        std::vector<std::string> replies;
        std::string outcome;
        // Seven is the bound for redirects and retries together: one first attempt and six more.
        // Six redirects and a broken reply therefore end with that error after a single break, and
        // a seventh redirect is handed out as the plain 302.
        size_t requests;
    } cases[] = {
        {{fine}, "200 fine", 1},
        {{moved}, "302 ", 7},
        {{moved, moved, moved, moved, moved, moved, fine}, "200 fine", 7},
        {{broken}, "Unterminated Stream", 7},
        {{moved, moved, moved, moved, moved, moved, broken}, "Unterminated Stream", 7},
        {{broken, moved, broken, fine}, "200 fine", 4},
        {{HttpReply("302 Found")}, "The reply leads to no address", 1},
        {{HttpReply("304 Not Modified")}, "304 ", 1},
    };
    for (auto& c : cases) {
        Server server(c.replies);
        // The address is known only once the server runs, so the marker is exchanged here, before
        // the first request is sent.
        for (auto& reply : server.replies)
            if (reply == moved) reply = MovedTo(server.Address("/there"));
        auto request = QXVazHTTPRequest::CreatePostRequest(server.Address("/here"), "body");
        request->Send();
        EXPECT_THROW(request->Send(), std::logic_error);
        // Even a quick answer isn't visible before the next frame: the result reaches the request
        // through the game loop.
        EXPECT_EQ(Outcome(*request), "not done");
        loop.Frames(1);
        EXPECT_EQ(Outcome(*request), c.outcome);
        // ASSERT ends the test here on a wrong count, so back() below can't meet an empty list.
        ASSERT_EQ(server.requests.size(), c.requests);
        EXPECT_THAT(server.requests.back(), testing::EndsWith("\r\n\r\nbody"))
            << "a redirect changes nothing but the address";
    }
    int port = Server({fine}).port; // nobody listens there any more
    auto request = QXVazHTTPRequest::CreateGetRequest("http://127.0.0.1:" + std::to_string(port));
    request->Send();
    loop.Frames(1);
    EXPECT_THAT(Outcome(*request), HasSubstr("No connection to 127.0.0.1"));
    // Bad addresses fail when the request is made, not later as an outcome.
    for (auto* address : {"", "/relative", "ftp://localhost/", "http://"})
        EXPECT_THROW(QXVazHTTPRequest::CreateGetRequest(address), std::invalid_argument) << address;
}

TEST(HttpRequestTest, WritesTheHeadersOfTheGameServerAndNoOthers)
{
    GameLoop loop;
    Server server({HttpReply("200 OK", "", "ETag: v1\r\n")});
    auto host = "localhost:" + std::to_string(server.port);
    auto ask = [&](QXVazHTTPRequest::Shared request) {
        request->useCache = true;
        request->Send();
        loop.Frames(1);
        return server.requests.back();
    };
    // The whole text is compared, so one extra header would fail the test. The caller's headers
    // come first, then Host, and Content-Length only where there is a body.
    EXPECT_EQ(
        ask(QXVazHTTPRequest::CreatePostRequest(server.Address("/A.qx"), "body", {{"QX-Auth", "T"}, {"QX-Ctrl", "9"}})),
        "POST /A.qx HTTP/1.1\r\nQX-Auth: T\r\nQX-Ctrl: 9\r\nHost: " + host + "\r\nContent-Length: 4\r\n\r\nbody");
    // The query goes out as given: %20 is neither decoded nor escaped a second time.
    EXPECT_EQ(ask(QXVazHTTPRequest::CreateGetRequest(server.Address("/B.qx?a=%20b"))),
              "GET /B.qx?a=%20b HTTP/1.1\r\nHost: " + host + "\r\n\r\n");
    // Depends on the order: the first request to /A.qx left the tag v1 for that address, and this
    // one sends it back. /B.qx was asked for the first time and had none to send.
    EXPECT_THAT(ask(std::make_shared<QXVazHTTPRequest>("GET", server.Address("/A.qx"), true)),
                HasSubstr("If-None-Match: v1\r\n"));
    // Name and password leave the address and go out as a Basic Authorization header.
    auto withUser = "http://me:secret@" + host + "/";
    EXPECT_THAT(ask(QXVazHTTPRequest::CreateGetRequest(withUser)), HasSubstr("Authorization: Basic bWU6c2VjcmV0\r\n"));
}

TEST(HttpRequestTest, TrustsOnlyWhoProvesHisNameAndNeverGoesOnInTheOpen)
{
    TemporaryFolder folder;
    Certificate good("DNS:localhost"), other("DNS:elsewhere.example");
    good.WriteTo(folder.Path() / "good.pem");
    other.WriteTo(folder.Path() / "other.pem");
    // Each certificate serves as its own root. The second case fails because the signer is
    // unknown; the third has a known signer but the wrong name.
    struct Case {
        const Certificate& certificate;
        const char *root, *outcome;
        bool isHeard;
    } cases[] = {
        {good, "good.pem", "200 fine", true},
        {good, "other.pem", "self-signed certificate", false},
        {other, "other.pem", "hostname mismatch", false},
    };
    for (auto& c : cases) {
        EngineOptions options;
        options.settings["trustedRoots"] = (folder.Path() / c.root).string();
        GameLoop loop(std::move(options));
        // Speaks plain HTTP. The second reply of the server below leads here, and following it
        // would carry the request out of TLS.
        Server open({HttpReply("200 OK", "everybody reads this")});
        Server server({HttpReply("200 OK", "fine"), MovedTo(open.Address())}, &c.certificate);
        // The first round gets "fine", the second the redirect. Where the certificate is refused,
        // no reply is ever used up and both rounds end with the same error.
        for (auto* outcome : {c.outcome, c.isHeard ? "everybody could read along" : c.outcome}) {
            auto request = QXVazHTTPRequest::CreateGetRequest(server.Address(), {{"QX-Auth", "secret"}});
            request->Send();
            loop.Frames(1);
            EXPECT_THAT(Outcome(*request), HasSubstr(outcome));
        }
        // Zero means that the connection was given up before the request, with its QX-Auth header,
        // was sent.
        EXPECT_EQ(server.requests.size(), c.isHeard ? 2u : 0u);
        EXPECT_TRUE(open.requests.empty());
    }
}

TEST(HttpRequestTest, HandsOnTheReplyAndTellsTheLogOfFailures)
{
    GameLoop loop;
    // The first request gets "fine"; the second and the third get the redirect without an address,
    // since the last reply repeats.
    Server server({HttpReply("200 OK", "fine"), HttpReply("302 Found")});
    std::string replies, outcomes;
    for (int i = 0; i < 2; ++i) {
        auto request = std::make_shared<QXVazHTTPRequest>("GET", server.Address());
        // A callback that takes the response runs for a success only, so the second round adds
        // nothing to replies.
        request->Send([&](QXVazHTTPResponse& response) { replies += response.Text(); });
        loop.Frames(2);
    }
    loop.ExpectError("The reply leads to no address");
    auto request = std::make_shared<QXVazHTTPRequest>("GET", server.Address());
    // A callback that takes the request runs after a failure as well, and finds the error in it.
    request->Send([&](QXVazHTTPRequest& request) { outcomes += Outcome(request); });
    loop.Frames(2);
    EXPECT_EQ(replies, "fine");
    EXPECT_EQ(outcomes, "The reply leads to no address");
}

TEST(SimpleWwwTest, DoesWhatWaitsForTheEndOnce)
{
    GameLoop loop;
    std::string done;
    QXVazSimpleWWW::Instance()->OnQuit([] { throw std::runtime_error("the first one fails"); });
    QXVazSimpleWWW::Instance()->OnQuit([&] { done += "second"; });
    // Fired twice, yet "second" is appended once: each action is dropped after its turn. The
    // exception of the first must not keep the second from running.
    for (int i = 0; i < 2; ++i) QXPluginController::OnGameApplicationQuit().Fire();
    loop.ExpectError("the first one fails");
    EXPECT_EQ(done, "second");
}

// --- time and threads ------------------------------------------------------------------------------------------------

struct HangingServer : LoopbackServer {
    HangingServer()
        : LoopbackServer([this](const std::string&) {
              // Counted before the wait begins, so a test can spin until its requests have really
              // arrived and only then let time pass.
              ++waiting;
              while (!released) std::this_thread::yield();
              return HttpReply("200 OK", "late");
          })
    {}
    std::atomic<int> waiting = 0;
    // Has to become true before the server goes, or its handlers would spin for ever.
    std::atomic<bool> released = false;
};

TEST(HttpRequestTest, GivesUpInGameTimeAndHearsNothingAfterwards)
{
    HangingServer server;
    GameLoop loop;
    // Otherwise a frame would wait for the open answers, which don't come before released is set.
    InFlight::LetTimeRun(true);
    auto request = QXVazHTTPRequest::CreateGetRequest(server.Address());
    auto patient = QXVazHTTPRequest::CreateGetRequest(server.Address());
    // Zero switches the limit off, so this request outlives the other one.
    patient->timeout = 0;
    request->Send();
    patient->Send();
    while (server.waiting < 2) std::this_thread::yield();
    Time::SetScale(0);
    loop.Frames(20, 1);
    EXPECT_FALSE(request->isDone) << "while the game stands still nothing is late";
    Time::SetScale(1);
    // The limit is 15 s of game time: 20 frames of 1 s at scale 0 count nothing, 14 at scale 1
    // aren't enough, and the next one ends the request.
    loop.Frames(14, 1);
    EXPECT_FALSE(request->isDone);
    loop.Frames(1, 1);
    EXPECT_EQ(request->state, QXVazHTTPRequestState::Timeout);
    EXPECT_EQ(Outcome(*request), "Web request timed out");
    EXPECT_FALSE(patient->isDone);
    server.released = true;
    // From here a frame waits for answers again, so the single one below is enough for the patient
    // request. The late answer to the other must not replace its time-out.
    InFlight::LetTimeRun(false);
    loop.Frames(1);
    EXPECT_EQ(Outcome(*request), "Web request timed out");
    EXPECT_EQ(Outcome(*patient), "200 late");
}

TEST(HttpRequestTest, NobodyWaitsForAnswersAtTheEnd)
{
    HangingServer server;
    {
        // The loop ends in this scope with five requests unanswered, and the server is released
        // only after it. If the end waited for answers, the test would hang here.
        GameLoop loop;
        for (int i = 0; i < 5; ++i) QXVazHTTPRequest::CreateGetRequest(server.Address())->Send();
        while (server.waiting < 5) std::this_thread::yield();
    }
    server.released = true;
}

// Answers and time-outs meet in every order; for the thread sanitizer.
TEST(HttpRequestTest, AnswersRaceWithTimeOuts)
{
    std::atomic<unsigned> count = 0;
    LoopbackServer server([&](const std::string&) {
        // Delays run from 0 to 1800 microseconds in steps of 300. The counter is atomic because
        // handlers run side by side.
        std::this_thread::sleep_for(std::chrono::microseconds(count++ % 7 * 300));
        return HttpReply("200 OK", "fine");
    });
    GameLoop loop;
    InFlight::LetTimeRun(true);
    std::vector<QXVazHTTPRequest::Shared> requests;
    for (int i = 0; i < 200; ++i) {
        requests.push_back(QXVazHTTPRequest::CreateGetRequest(server.Address()));
        // One to five sixtieths of a second, for instance 3/60 for i = 7, so that some limits fall
        // close to the arrival of the answer.
        requests.back()->timeout = float(i % 5 + 1) / 60;
        requests.back()->Send();
        // Gives up the test's reference right after sending: an answer or a time-out must cope
        // with a request that nobody else holds.
        if (i % 3 == 0) requests.pop_back(); // nobody wants to know
        loop.Frames(1);
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    // Time still runs here, so the last requests also come to an end; one that is "not done" would
    // fail the check below.
    loop.Frames(6);
    InFlight::LetTimeRun(false);
    for (auto& request : requests) EXPECT_THAT(Outcome(*request), testing::AnyOf("200 fine", "Web request timed out"));
}

} // namespace
} // namespace Krell
