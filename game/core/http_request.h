// HTTPRequestBehaviour: posts something and calls back once, on the main thread, some frames later. It never retries.
//
//     HTTPRequestBehaviour::post(address, JSONBody(*table), 10, [](Status status, JsonPtr<JSONHashtable> reply) { ...
//     });
//
// The callback says what is wanted: the bytes of the reply, or the JSON object in it.
#pragma once
#include "engine/web/web.h"
#include "game/core/json_serializer.h"

namespace Ostrel {

// What is posted, and how its kind is announced.
struct HTTPBody {
    HTTPBody() : type("application/text") {}
    HTTPBody(std::string_view text) : HTTPBody(AsBytes(text), "application/text") {}
    HTTPBody(Bytes bytes) : content(std::move(bytes)), type("application/octet-stream") {}
    // key=value&key=value, as they stand: nothing is escaped.
    explicit HTTPBody(std::span<const std::pair<std::string, std::string>> fields);
    HTTPBody(ByteView bytes, const char* type) : content(bytes.begin(), bytes.end()), type(type) {}

    Bytes content;
    const char* type; // none: it can't be sent
};
// Tables, lists and records. What JSON can't hold gives a body that can't be sent.
template<class T> HTTPBody JSONBody(const T& value)
{
    auto text = JSONSerializer::Encode(value);
    return text ? HTTPBody(AsBytes(*text), "application/json") : HTTPBody(ByteView(), nullptr);
}

class HTTPRequestBehaviour {
public:
    enum class Status : int32_t {
        Success = 200,
        Unauthorized = 401,
        Forbidden = 403,
        NotFound = 404,
        LoginTimeOut = 440,
        ServerError = 500,
        UnknownError = 520,      // also each code that isn't listed here
        MalformedResponse = 998, // 200, but no JSON object
        ConnectionFailure = 999,
        Timeout = 0 // no answer at all
    };
    using BinaryResponseCallback =
        std::function<void(Status, std::optional<Bytes>)>; // none unless some arrived, or 200
    using JSONResponseCallback = std::function<void(Status, JsonPtr<JSONHashtable>)>; // none unless Success

    // The timeout counts in whole seconds; what is beyond is cut off. The token is sent as it stands. False: the body
    // can't be sent, and the callback never comes.
    static bool post(const std::string& uri, HTTPBody body, float timeout, BinaryResponseCallback callback,
                     const std::optional<std::string>& accessToken = {});
    static bool post(const std::string& uri, HTTPBody body, float timeout, JSONResponseCallback callback,
                     const std::optional<std::string>& accessToken = {});

    // --- its steps
    struct Request {
        std::string uri;
        Bytes body;
        WebOptions options;
    };
    static std::optional<Request> createPostRequest(const std::string& uri, HTTPBody body,
                                                    const std::optional<std::string>& accessToken, float timeout);
    static bool sendRequest(Request request, std::function<void(const WebRequest&)> completion);
    static void handleResponse(const WebRequest& reply, const BinaryResponseCallback& callback);
    static void handleResponse(const WebRequest& reply, const JSONResponseCallback& callback);

    static const std::optional<std::string>& LastUri(); // of the request that ended last, however it ended
    static Status decodeStatus(int code);
};
ENUM(HTTPRequestBehaviour::Status, Success, Unauthorized, Forbidden, NotFound, LoginTimeOut, ServerError, UnknownError,
     MalformedResponse, ConnectionFailure, Timeout)

} // namespace Ostrel
