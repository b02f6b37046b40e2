#include "game/core/http_request.h"
#include "engine/app/session.h"
#include "engine/web/web.h"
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

static Routine Exchange(std::string uri, WebRequest request, std::function<void(const WebRequest&)> completion)
{
    co_await request;
    s_lastUri = std::move(uri);
    completion(request);
}
static void Send(const std::string& uri, HTTPBody body, float timeout, const char* accept,
                 const std::optional<std::string>& accessToken, std::function<void(const WebRequest&)> completion)
{
    WebOptions options{.headers = {{"Content-Type", body.type}, {"Accept", accept}}, .timeout = int(timeout)};
    if (accessToken) options.headers.emplace_back("Authorization", *accessToken);
    auto request = Web::Post(uri, std::move(body.content), std::move(options));
    QXCoroutine::Instance()->StartRoutine(Exchange(uri, request, std::move(completion)));
}

void HTTPRequestBehaviour::post(const std::string& uri, HTTPBody body, float timeout, BinaryResponseCallback callback,
                                const std::optional<std::string>& accessToken)
{
    Send(uri, std::move(body), timeout, "application/octet-stream, */*", accessToken,
         [callback = std::move(callback)](const WebRequest& request) {
             auto status = decodeStatus(request.Status());
             bool hasData = status == Status::Success || !request.Data().empty();
             callback(status, hasData ? std::optional(request.Data()) : std::nullopt);
         });
}

void HTTPRequestBehaviour::post(const std::string& uri, HTTPBody body, float timeout, JSONResponseCallback callback,
                                const std::optional<std::string>& accessToken)
{
    Send(uri, std::move(body), timeout, "application/json", accessToken,
         [callback = std::move(callback)](const WebRequest& request) {
             auto status = decodeStatus(request.Status());
             if (status != Status::Success) return callback(status, nullptr);
             auto reply = JSONSerializer::Decode(request.Text());
             if (!dynamic_cast<JSONHashtable*>(reply.get())) return callback(Status::MalformedResponse, nullptr);
             callback(status, JsonPtr<JSONHashtable>(static_cast<JSONHashtable*>(reply.release())));
         });
}

} // namespace Ostrel
