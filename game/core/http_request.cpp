#include "game/core/http_request.h"
#include "engine/app/session.h"
#include "game/core/qx_coroutine.h"

namespace Ostrel {

using Status = HTTPRequestBehaviour::Status;

static Session<std::optional<std::string>> s_lastUri;
const std::optional<std::string>& HTTPRequestBehaviour::LastUri() { return *s_lastUri; }

HTTPBody::HTTPBody(std::span<const std::pair<std::string, std::string>> fields)
    : type("application/x-www-form-urlencoded")
{
    for (auto& [key, value] : fields) {
        if (!content.empty()) content.push_back('&');
        for (std::string_view part : {std::string_view(key), std::string_view("="), std::string_view(value)})
            content.insert(content.end(), part.begin(), part.end());
    }
}

Status HTTPRequestBehaviour::decodeStatus(int code)
{
    bool isListed = code != int(Status::MalformedResponse) && code != int(Status::ConnectionFailure) &&
                    !NameOf(Status(code)).empty(); // the two are no codes of a server
    return isListed ? Status(code) : Status::UnknownError;
}

std::optional<HTTPRequestBehaviour::Request>
HTTPRequestBehaviour::createPostRequest(const std::string& uri, HTTPBody body,
                                        const std::optional<std::string>& accessToken, float timeout)
{
    if (!body.type) return std::nullopt;
    WebOptions options{.headers = {{"Content-Type", body.type}}, .timeout = int(timeout)};
    if (accessToken) options.headers.emplace_back("Authorization", *accessToken);
    return Request{uri, std::move(body.content), std::move(options)};
}

static Routine Exchange(HTTPRequestBehaviour::Request request, std::function<void(const WebRequest&)> completion)
{
    auto reply = Web::Post(request.uri, std::move(request.body), std::move(request.options));
    co_await reply;
    s_lastUri = std::move(request.uri);
    completion(reply);
}
bool HTTPRequestBehaviour::sendRequest(Request request, std::function<void(const WebRequest&)> completion)
{
    return bool(QXCoroutine::Instance()->StartRoutine(Exchange(std::move(request), std::move(completion))));
}

void HTTPRequestBehaviour::handleResponse(const WebRequest& reply, const BinaryResponseCallback& callback)
{
    auto status = decodeStatus(reply.Status());
    bool hasData = status == Status::Success || !reply.Data().empty();
    callback(status, hasData ? std::optional(reply.Data()) : std::nullopt);
}
void HTTPRequestBehaviour::handleResponse(const WebRequest& reply, const JSONResponseCallback& callback)
{
    auto status = decodeStatus(reply.Status());
    if (status != Status::Success) return callback(status, nullptr);
    auto json = JSONSerializer::Decode(reply.Text());
    if (!dynamic_cast<JSONHashtable*>(json.get())) return callback(Status::MalformedResponse, nullptr);
    callback(status, JsonPtr<JSONHashtable>(static_cast<JSONHashtable*>(json.release())));
}

template<class Callback>
static bool Post(std::optional<HTTPRequestBehaviour::Request> request, const char* accept, Callback callback)
{
    if (!request) return false;
    request->options.headers.emplace_back("Accept", accept);
    return HTTPRequestBehaviour::sendRequest(std::move(*request),
                                             [callback = std::move(callback)](const WebRequest& reply) {
                                                 HTTPRequestBehaviour::handleResponse(reply, callback);
                                             });
}
bool HTTPRequestBehaviour::post(const std::string& uri, HTTPBody body, float timeout, BinaryResponseCallback callback,
                                const std::optional<std::string>& accessToken)
{
    return Post(createPostRequest(uri, std::move(body), accessToken, timeout), "application/octet-stream, */*",
                std::move(callback));
}
bool HTTPRequestBehaviour::post(const std::string& uri, HTTPBody body, float timeout, JSONResponseCallback callback,
                                const std::optional<std::string>& accessToken)
{
    return Post(createPostRequest(uri, std::move(body), accessToken, timeout), "application/json", std::move(callback));
}

} // namespace Ostrel
