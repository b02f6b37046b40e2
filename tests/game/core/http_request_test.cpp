// What is posted, and what is made of the replies.
#include "engine/driver/loopback_server.h"
#include "game/core/http_request.h"
#include "tests/engine/game_loop.h"

namespace Ostrel {
namespace {

using Status = HTTPRequestBehaviour::Status;

// Content-Length is counted from the body itself, so the client knows where a reply ends, an empty
// one included.
std::string Reply(int status, const std::string& body)
{
    return "HTTP/1.1 " + std::to_string(status) + " -\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
           body;
}

TEST(HTTPRequestTest, EachBodyGoesOutUnderItsKind)
{
    // The server sends the whole request back as the body of its reply, so the callback receives
    // the headers and the body as they went out.
    LoopbackServer echo([](const std::string& request) { return Reply(200, request); });
    GameLoop loop;
    // The & inside the second value is not escaped: the expected body is a=1&b=2&3.
    const std::pair<std::string, std::string> fields[] = {{"a", "1"}, {"b", "2&3"}};
    const std::tuple<HTTPBody, std::string, std::string> cases[] = {
        {{}, "application/text", ""},
        {Bytes{'x', 0xC3}, "application/octet-stream", "x\xC3"},
        {HTTPBody(fields), "application/x-www-form-urlencoded", "a=1&b=2&3"},
        {JSONBody(std::vector{1, 2}), "application/json", "[1, 2]"}};
    for (auto& [body, type, text] : cases) {
        std::string sent;
        HTTPRequestBehaviour::BinaryResponseCallback keep = [&](Status, std::optional<Bytes> data) {
            sent = AsText(*data);
        };
        EXPECT_TRUE(HTTPRequestBehaviour::post(echo.Address(), body, 10, keep, "Secret 1"));
        loop.Frames(3);
        for (auto& header : {"Content-Type: " + type, std::string("Authorization: Secret 1"),
                             std::string("Accept: application/octet-stream, */*")})
            EXPECT_TRUE(sent.find(header + "\r\n") != sent.npos) << header;
        // Checking the end together with the blank line before it shows that nothing follows the
        // body, and that an empty body adds nothing to the headers.
        EXPECT_TRUE(sent.ends_with("\r\n\r\n" + text)) << sent;
    }
    HTTPRequestBehaviour::BinaryResponseCallback never = [](Status, std::optional<Bytes>) { ADD_FAILURE(); };
    // One null int pointer makes a body that can't be posted: post returns false, and the callback
    // must not come in later frames either.
    EXPECT_FALSE(HTTPRequestBehaviour::post(echo.Address(), JSONBody(std::vector<int*>(1)), 10, never));
    loop.Frames(3);
}

TEST(HTTPRequestTest, OnlyAnObjectIsAJSONReply)
{
    const std::tuple<int, std::string, Status> cases[] = {
        {200, R"({"a":1})", Status::Success}, {200, "[1]", Status::MalformedResponse},
        {200, "", Status::MalformedResponse}, {401, R"({"a":1})", Status::Unauthorized},
        {429, "", Status::UnknownError},      {0, "", Status::Timeout}};
    GameLoop loop;
    for (auto& [code, text, expected] : cases) {
        LoopbackServer server([&](auto&) { return Reply(code, text); });
        // Code 0 never reaches Reply: the request goes to an address without a server, which is
        // expected to end as Timeout.
        auto address = code ? server.Address() : "nowhere";
        // Stays empty when no callback comes, which then fails the comparison with expected.
        std::optional<Status> heard;
        HTTPRequestBehaviour::JSONResponseCallback listen = [&](Status status, JsonPtr<JSONHashtable> reply) {
            heard = status;
            // The table is there with Success only: the 401 reply carries a readable object and
            // still gives null.
            EXPECT_EQ(reply != nullptr, status == Status::Success);
        };
        HTTPRequestBehaviour::post(address, {}, 10, listen);
        loop.Frames(3);
        EXPECT_EQ(heard, expected) << code << text;
        EXPECT_EQ(HTTPRequestBehaviour::LastUri(), address);
    }
}

} // namespace
} // namespace Ostrel
