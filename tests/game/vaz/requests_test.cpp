/*
 * Checks the game's side of the server protocol: the cipher, the compression, the handshake sum
 * and the status in which a request ends. A fixture runs a loopback server with scripted replies
 * beside a game loop; its Ask starts a request as a routine on a host component, runs some frames
 * and returns as text what the callback heard. The server's handler and the test share the lists
 * of replies and requests, so a test sets the replies before it asks and reads the requests
 * afterwards. The authentication token lives in the game, not in the fixture, so tests that depend
 * on it set it first.
 */
#include "engine/app/in_flight.h"
#include "engine/base/text.h"
#include "engine/crypto/crypto.h"
#include "engine/driver/loopback_server.h"
#include "game/vaz/http/http_request.h"
#include "game/vaz/request/crypto.h"
#include "game/vaz/request/login.h"
#include "game/vaz/request/requests.h"
#include "tests/engine/game_loop.h"
#include <gmock/gmock.h>

namespace Krell {
namespace RequestTests { // the messages have a Text of their own: no other file may see it

using VJVazTypes::CheckNameRequest;
using VJVazTypes::KeepAliveRequest;
using VJVazTypes::LoginRequest;
using VJVazTypes::LoginResponse;
using VJVazTypes::MessageItem;
using VJVazTypes::PlayerStateDataTransaction;
using VJVazTypes::PostPlayerStateRequest;
using VJVazTypes::RenewedTokenResponse;
using Failure = QXVazInterfaceStatus;
using testing::HasSubstr;
using testing::Not;

const std::string kKey = "AAECAwQFBgcICQoLDA0ODw==";

// Without arguments the settings name no server. That is enough for the tests that only reckon,
// and one test uses it to see a request fail without a connection.
EngineOptions Options(std::string host = "", int port = 0, std::string roots = "")
{
    EngineOptions options;
    options.settings = {{"serverHost", host}, {"serverPort", port},       {"trustedRoots", roots},
                        {"serverKey", kKey},  {"handshakeDivisor", 1009}, {"handshakeBound", 1000},
                        {"handshakeBase", 10}};
    return options;
}

// Enciphers first and encodes last, so that QXVazCrypto::Decode can go the same way back. Nothing
// is compressed here: who wants that passes in the result of Gzip and adds a QX-Ctrl header to the
// reply.
std::string Seal(ByteView payload) { return ToBase64(*EncipherEcb(*FromBase64(kKey), payload)); }
// The headers are put in as they are, right before Content-Length, so each one has to bring its
// own line end.
std::string Reply(std::string body, std::string headers = "")
{
    return "HTTP/1.1 200 OK\r\n" + headers + "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}
std::string Sealed(const std::string& json) { return Reply(Seal(AsBytes(json))); }

// A server whose replies the test writes, and a game that trusts it.
struct VazRequestTest : testing::Test {
    // The order matters: the certificate must lie in the folder and the server must have its port
    // before the settings for the loop can name both. The certificate is static, so one serves all
    // tests of the fixture, while each test writes it into a folder of its own.
    VazRequestTest()
    {
        static const Certificate certificate("DNS:localhost");
        certificate.WriteTo(folder.Path() / "root.pem");
        server.emplace(
            [this](const std::string& request) {
                // Keeps two calls of the handler from changing the lists at the same time. Take
                // relies on this lock and doesn't lock again.
                std::lock_guard lock(mutex);
                requests.push_back(request);
                // The last reply stays and is repeated. With two replies the first request gets
                // the first, and the second and all later ones get the second. With none the
                // client gets an empty answer.
                return replies.empty() ? "" : replies.size() == 1 ? replies[0] : Take();
            },
            &certificate);
        loop.emplace(Options("localhost", server->port, (folder.Path() / "root.pem").string()));
        host = &SceneObject::Create("host").Add<Component>();
    }
    std::string Take()
    {
        auto reply = replies.front();
        replies.erase(replies.begin());
        return reply;
    }
    // The status, once it has come; more than one would show.
    template<class Request, class... A> std::string Ask(A... arguments)
    {
        // Shared with the callback, so that one which comes after Ask has returned still finds its
        // string. A success reads "0 response"; two calls would read "0 response0 response". The
        // trailing auto&... takes the request which some senders also hand over.
        auto statuses = std::make_shared<std::string>();
        host->StartRoutine(Request::send(arguments..., [statuses](int status, auto* response, auto&...) {
            *statuses += ToHex(uint32_t(status)) + (response ? " response" : "");
        }));
        // The status has to come within these frames, otherwise the result is an empty string and
        // the comparison fails.
        loop->Frames(2);
        return *statuses;
    }
    // Members are destroyed from the last to the first: the loop ends before the server, and the
    // server before the lists and the mutex which its handler uses.
    TemporaryFolder folder;
    std::mutex mutex;
    std::vector<std::string> replies, requests;
    std::optional<LoopbackServer> server;
    std::optional<GameLoop> loop;
    // Belongs to the scene of the current loop. A test which replaces the loop must create a new
    // host too.
    Component* host;
};

TEST(VazCryptoTest, AgreesWithOtherToolsAndSaysWhenItCompresses)
{
    GameLoop loop(Options());
    bool compressed;
    EXPECT_EQ(QXVazCrypto::Encode("", compressed), "lU9k8uTobp7ugtICFmhImQ==");
    EXPECT_EQ(QXVazCrypto::Encode(R"({"status":0})", compressed), "7Eiidr0GqSl2u8QPJkZqig==");

    std::string accents;
    // A hundred characters of two bytes each: 200 bytes, but the header below is expected to say
    // 100, so it counts characters and not bytes.
    for (int i = 0; i < 100; ++i) accents += "\xC3\xA9";
    // 31 equal letters go plain and 32 are compressed. Length alone doesn't decide, though: the
    // third text has 43 characters and still goes as it is.
    struct Case {
        std::string text, control; // the latter: empty when it goes as it is
    } cases[] = {{std::string(31, 'a'), ""},
                 {std::string(32, 'a'), "32"},
                 {"a text of which no byte repeats: 0123456789", ""},
                 {accents, "100"}};
    for (bool allowed : {true, false})
        for (auto& c : cases) {
            VJVaz::UseClientCompression = allowed;
            auto request = VJVaz::CreatePostRequest("https://localhost/", c.text, false);
            EXPECT_EQ(request->headers.Get("QX-Ctrl"), allowed ? c.control : "") << c.text;
            // What was made for sending is read back as if it had been received. This works only
            // if the header comes along, as it tells Decode whether to unpack.
            QXVazHTTPResponse same;
            same.bytes = request->bytes;
            same.headers = request->headers;
            EXPECT_EQ(QXVazCrypto::Decode(same), c.text);
        }

    auto zipped = Gzip(AsBytes("hello"));
    auto cut = zipped;
    // Leaves the ten bytes of the gzip header and two of the data, so the text begins properly and
    // then breaks off.
    cut.resize(12);
    // Any value of the header makes Decode unpack, not only a number. Without it zipped bytes come
    // back as they are, and with it a text which isn't zipped is an error. Nine bytes are no whole
    // number of cipher blocks.
    std::tuple<std::string, std::string, std::optional<std::string>> replies[] = {
        {Seal(zipped), "any", "hello"},          {Seal(zipped), "", std::string(AsText(zipped))},
        {Seal(cut), "any", std::nullopt},        {Seal(AsBytes("hello")), "any", std::nullopt},
        {"not Base64!", "", std::nullopt},       {ToBase64(AsBytes("too short")), "", std::nullopt},
        {ToBase64(Bytes(16)), "", std::nullopt}, // no padding within
    };
    for (auto& [body, control, text] : replies) {
        QXVazHTTPResponse response;
        response.bytes = Bytes(body.begin(), body.end());
        if (!control.empty()) response.headers.Set("qx-ctrl", control);
        EXPECT_EQ(QXVazCrypto::Decode(response), text) << body;
    }
}

TEST(VazLoginTest, DoesTheServersSum)
{
    GameLoop loop(Options());
    // The numbers can be followed by hand. 123456789012 / 1009 is 122355588, and an exclusive or
    // with 1 makes it 122355589. The last digit then gives way to a check digit: 1+2+2+3+5+5+5+8
    // is 31, which leaves 1. For 5000 and 3 the quotient 4 becomes 7, a single digit, which is
    // replaced by 0.
    EXPECT_EQ(VJVazLogin::Answer(123456789012, 1), 122355581);
    EXPECT_EQ(VJVazLogin::Answer(123456789012, 999), 122354782);
    EXPECT_EQ(VJVazLogin::Answer(5000, 3), 0);
    // The last digit is left out of the sum, so nothing remains of -9. For -123 it is 1+2, and the
    // sign stays.
    EXPECT_EQ(VJVazLogin::calculateCheck(-9), 0);
    EXPECT_EQ(VJVazLogin::calculateCheck(-123), -3);
}

TEST_F(VazRequestTest, EndsOnceWithOneStatus)
{
    const std::string alive = R"({"status":0,"lastMessageId":1,"serverTime":2,"playerRank":3,"assetsVersions":"",)"
                              R"("eventsHash":"e","authenticationToken":"renewed"})";
    // The same reply with one required field under another name, so it is valid JSON with status 0
    // and still can't be read as a response.
    auto withoutToken = ReplaceAll(alive, "authenticationToken", "token");
    // The token is the one expected afterwards; only a complete success may replace "old". HTTP
    // errors are added to 0x20000000: 404 is 0x194 and gives 20000194. A negative code could leave
    // that range, since -536870912 would add up to 0 and -268435447 to 10000009. Both must
    // therefore count as 20000000.
    struct Case {
        std::string reply, status;
        const char* token = "old";
    } cases[] = {
        {Sealed(alive), "0 response", "renewed"},
        {Sealed(withoutToken), "10000007"},
        {Sealed(R"({"status":9})"), "9"},
        {Sealed(R"({"state":0})"), "10000004"},
        {Sealed("[1]"), "10000004"},
        {Sealed("null"), "10000003"},
        {Reply(alive), "10000003"},
        {Reply(""), "10000003"},
        {Reply(Seal(Gzip(Bytes(5 << 20, ' '))), "QX-Ctrl: 1\r\n"),
         "10000003"}, // more than fits into any memory, if it is let
        {"HTTP/1.1 404 Not Found\r\n\r\n", "20000194"},
        {"HTTP/1.1 401 No\r\n\r\n", "20000191"},
        {"HTTP/1.1 -536870912 It would pass for success\r\n\r\n", "20000000"},
        {"HTTP/1.1 -268435447 It would pass for a busy server\r\n\r\n", "20000000"},
        {"", "10000001"},
    };
    for (auto& c : cases) {
        VJVaz::SetAuthenticationToken("old");
        requests.clear();
        replies = {c.reply};
        EXPECT_EQ(Ask<VJVazKeepAlive>(KeepAliveRequest{}), c.status) << c.reply.substr(0, 200);
        EXPECT_EQ(VJVaz::AuthenticationToken(), c.token);
        // An empty answer is tried seven times before the request gives up; whatever came as an
        // HTTP reply, even an error, is final.
        EXPECT_EQ(requests.size(), c.reply.empty() ? 7u : 1u);
        EXPECT_THAT(requests[0],
                    testing::StartsWith("POST /VeloxKrell23/KeepAlive.qx HTTP/1.1\r\nQX-Auth: old\r\nHost:"));
    }
}

TEST_F(VazRequestTest, SendsNothingThatCannotSucceed)
{
    replies = {Sealed(R"({"status":0,"result":0})")};
    EXPECT_EQ(Ask<VJVazCheckName>(CheckNameRequest{"Mila"}), "10000008") << "nobody is logged in";
    VJVaz::SetAuthenticationToken("T");
    EXPECT_EQ(Ask<VJVazCheckName>(CheckNameRequest{}), "10000006") << "no name";
    // The line break would smuggle a second Host header into the request, so it has to be refused
    // before anything is sent.
    VJVaz::SetAuthenticationToken("T\r\nHost: elsewhere");
    EXPECT_EQ(Ask<VJVazCheckName>(CheckNameRequest{"Mila"}), "10000001");
    EXPECT_TRUE(requests.empty());
    VJVaz::SetAuthenticationToken("T");
    EXPECT_EQ(Ask<VJVazCheckName>(CheckNameRequest{"Mila"}), "0 response");
    // The reply has no field that this request needs, hence the status. What counts here is the
    // address: the code must arrive as one parameter, with & and the blank escaped.
    EXPECT_EQ(Ask<VJVazRedeemPromoCode>("A&B C"), "10000007");
    EXPECT_THAT(requests.back(),
                testing::StartsWith("GET /VeloxKrell23/RedeemPromoCode.qx?guid=1&code=A%26B%20C HTTP/1.1\r\n"));

    // The profile goes even without a session, and a conflict brings the server's copy.
    VJVaz::SetAuthenticationToken(std::nullopt);
    EXPECT_EQ(Ask<QBVazGetPlayerState>(), "10000007");
    EXPECT_THAT(requests.back(), HasSubstr("\r\nQX-Auth: \r\n"));
    replies = {
        Sealed(R"({"status":4,"stateVersion":9,"newMessage":false,"currentPlayerState":{"playerStateData":[]}})")};
    int64_t marker = 0;
    // The callback runs before StartRoutine returns, as the check of the marker below needs no
    // frame in between. The marker shows that the sender gets his own request back even when it
    // never left.
    host->StartRoutine(QBVazPostPlayerState::send(
        {77, 7, std::vector<PlayerStateDataTransaction>(1), 0}, [&](int status, auto*, auto& sent) {
            EXPECT_EQ(status, Failure::SerialiseError) << "a change without a name";
            marker = sent.RequestMarker;
        }));
    EXPECT_EQ(marker, 77);
    // Needs its type spelled out, because a template parameter of Ask can't be deduced from a list
    // in braces.
    PostPlayerStateRequest post{78, 7, std::vector<PlayerStateDataTransaction>(), 0};
    EXPECT_EQ(Ask<QBVazPostPlayerState>(post), "4 response");

    loop.reset();
    loop.emplace(Options());
    host = &SceneObject::Create("host").Add<Component>();
    size_t heard = requests.size();
    EXPECT_EQ(Ask<QBVazGetPlayerState>(), "10000001") << "the settings name no server";
    EXPECT_EQ(requests.size(), heard);
}

// Fills the texts of the request, so that no login fails for want of one before it is sent.
LoginRequest ALogin()
{
    LoginRequest login;
    login.DeviceId = "device 1";
    login.Version = VJVaz::Version;
    for (auto text :
         {&LoginRequest::DeviceIdBackup, &LoginRequest::DeviceOS, &LoginRequest::Platform, &LoginRequest::Locale,
          &LoginRequest::ClientVersion, &LoginRequest::ClientBuild, &LoginRequest::ClientCode})
        login.*text = "x";
    return login;
}

TEST_F(VazRequestTest, LogsInWithTwoRequestsAndWithoutASession)
{
    LoginResponse response;
    response.PlayerId = 1001;
    for (auto text : {&LoginResponse::AssetsVersions, &LoginResponse::CohortData, &LoginResponse::EventsHash,
                      &LoginResponse::LiveStringsHash, &LoginResponse::UrlBundle, &LoginResponse::UrlAB,
                      &LoginResponse::FriendCode, &LoginResponse::PlayerName})
        response.*text = "";
    response.AuthenticationToken = "new";
    response.CustomParams.emplace();
    // Plain, unlike the second reply. The number is the one from the test of the sum, so the
    // answer to it is known but for the part which the game chooses.
    const auto first = Reply(R"({"status":0,"version":23,"hshake":123456789012})");
    VJVaz::SetAuthenticationToken("old");

    replies = {Sealed(R"({"status":0,"version":23,"hshake":1})")};
    EXPECT_EQ(Ask<VJVazLogin>(ALogin()), "10000003") << "the first reply is never enciphered";
    replies = {first, Sealed(R"({"status":1})")};
    EXPECT_EQ(Ask<VJVazLogin>(ALogin()), "1");
    EXPECT_EQ(VJVaz::AuthenticationToken(), "old");

    requests.clear();
    replies = {first, Sealed(QXVazJSONSerializer::Encode(ToObject(response)))};
    EXPECT_EQ(Ask<VJVazLogin>(ALogin()), "0 response");
    EXPECT_EQ(VJVaz::AuthenticationToken(), "new");
    EXPECT_EQ(*VJVaz::LocalPlayerId, 1001);
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_THAT(requests[0],
                testing::StartsWith("GET /VeloxKrell23/First.qx?version=23&deviceId=device%201 HTTP/1.1\r\nHost:"));
    EXPECT_THAT(requests[1], testing::StartsWith("POST /VeloxKrell23/Login.qx HTTP/1.1\r\n"));
    EXPECT_THAT(requests[1], Not(HasSubstr("QX-Auth")));
    QXVazHTTPResponse sent;
    auto body = requests[1].substr(requests[1].find("\r\n\r\n") + 4);
    sent.bytes = Bytes(body.begin(), body.end());
    // Only the body was copied from the request, so Decode has to be told here that it is
    // compressed.
    sent.headers.Set("QX-Ctrl", "1");
    auto login = FromObject<LoginRequest>(*QXVazJSONSerializer::DecodeMap(QXVazCrypto::Decode(sent).value()));
    // The test doesn't know the game's second operand, so it checks two things that hold for each
    // choice: the last digit fits the others, and the rest stays near the quotient 122355588.
    int64_t answer = login->Hshake;
    EXPECT_EQ(answer % 10, VJVazLogin::calculateCheck(answer));
    EXPECT_LT(std::abs(answer - 123456789012 / 1009), 1024);
}

// A reply that was meant for the former player must not put the new one out of his session.
TEST_F(VazRequestTest, OnlyTheRepliesOfASessionRenewIt)
{
    // Requests go no further than this list, which lets the test answer them when it likes. The
    // latest is answered first.
    std::vector<VJVaz::Answer> waiting;
    *VJVaz::RequestRoad = [&](std::string_view, auto, VJVaz::Answer answer) { waiting.push_back(answer); };
    VJVaz::SetAuthenticationToken("A1");
    auto post = [&] {
        host->StartRoutine(VJVazPostMessage::send(
            {.PlayerFullName = "", .Message = MessageItem{.MessageCaption = "", .MessageBody = ""}},
            [](int status, auto*) { EXPECT_EQ(status, 0); }));
    };
    auto answer = [&](std::string token) {
        waiting.back()(0, ToObject(RenewedTokenResponse{0, token}));
        waiting.pop_back();
        loop->Frames(1);
        return VJVaz::AuthenticationToken().value_or("none");
    };
    post();
    EXPECT_EQ(answer("A2"), "A2");
    post();
    post();
    // Two requests of the session A2 are still open. The first is answered under B1, the other
    // when nobody is logged in, and neither may bring its token in.
    VJVaz::SetAuthenticationToken("B1");
    EXPECT_EQ(answer("A3"), "B1");
    VJVaz::SetAuthenticationToken(std::nullopt);
    EXPECT_EQ(answer("A4"), "none");
}

// Long replies are read by workers while time runs out, players change, and those who asked go; then the game ends. For
// the thread sanitizer.
TEST_F(VazRequestTest, ReadsWhileAllElseChanges)
{
    VJVazTypes::GetMessagesResponse messages{0, std::vector<MessageItem>(500), "T"};
    for (auto& message : *messages.Messages) message.MessageCaption = message.MessageBody = "";
    replies = {Reply(Seal(Gzip(AsBytes(QXVazJSONSerializer::Encode(ToObject(messages))))), "QX-Ctrl: 1\r\n")};
    VJVaz::SetAuthenticationToken("T");
    InFlight::LetTimeRun(true);
    std::map<int, int> ends;
    for (int i = 0; i < 100; ++i) {
        auto& caller = SceneObject::Create("caller");
        caller.Add<Component>().StartRoutine(VJVazGetMessages::send([&ends](int status, auto* response) {
            ++ends[status];
            EXPECT_EQ(response ? response->Messages->size() : 0, status ? 0u : 500u);
        }));
        // Each fifth caller goes while his request is open. Every eleventh round the player
        // changes, and five of the frames last 15 seconds, so that requests run out of time.
        if (i % 5 == 0) DestroyNow(caller);
        if (i % 11 == 0) VJVaz::LocalPlayerId = i;
        loop->Frames(1, i % 17 == 16 ? 15 : 0.01);
        std::this_thread::sleep_for(std::chrono::milliseconds(3));
    }
    // Ends the game with requests still open, and does so before the counts are read. The switch
    // is put back for the tests that follow.
    loop.reset();
    InFlight::LetTimeRun(false);
    for (auto& [status, count] : ends)
        EXPECT_THAT(status, testing::AnyOf(0, Failure::HTTPError, Failure::NotAuthorised)) << count;
}

} // namespace RequestTests
} // namespace Krell
