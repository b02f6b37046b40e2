/*
 * Carries a VazCall to the server and makes a VazReply of what comes back. Send checks the login
 * and calls back; Travel does the journey itself, either through VJVaz::RequestRoad or by HTTP
 * with SendRequest. On the HTTP way a worker runs ReadReply, which checks the HTTP status,
 * deciphers unless the reply is plain, and leaves the object to ReadObject. Failures on the way,
 * exceptions among them, end as a status without a response.
 */
#include "game/vaz/request/road.h"
#include "engine/log/trace.h"
#include "game/vaz/http/http_request.h"
#include "game/vaz/request/crypto.h"

namespace Krell {

// --- the way back: on a worker, as long replies take their time ------------------------------------------------------

static VazReply ReadObject(const VazCall& call, const QXVazObjectMap* map)
{
    int status;
    if (!map) return {QXVazInterfaceStatus::JSONError};
    if (!map->deserialize("status", status, Required)) return {QXVazInterfaceStatus::MissingStatus};
    // Without AnyStatus a refusal keeps only its number. With it, reading goes on, which is how a
    // conflict brings the server's copy of the profile.
    if (status != VJVaz::Status::OK && !(call.rules & VazCall::AnyStatus)) return {status};
    auto response = call.fromObject(*map);
    // A response that lacks something loses the server's status too, so that 0 never comes without
    // a response.
    return {response ? status : QXVazInterfaceStatus::DeserialiseError, response};
}

static VazReply ReadReply(const VazCall& call, QXVazHTTPResponse& response, ByteView key)
try {
    if (response.status != 200) { // whatever number that is, it is no success and no status of another kind
        // The clamp keeps the sum within the HTTP range: 404 becomes 0x20000194, a negative number
        // 0x20000000.
        constexpr int most = int(QXVazStatusRange::HTTPStatusMax) - QXVazHTTPStatus::first;
        return {QXVazHTTPStatus::first + std::clamp(response.status, 0, most)};
    }
    if (call.rules & VazCall::IsPlain) return ReadObject(call, QXVazJSONSerializer::DecodeMap(response.bytes).get());
    auto text = QXVazCrypto::Decode(response, key);
    if (!text) return {QXVazInterfaceStatus::JSONError};
    VJVaz::RecordJSON(call.endpoint, *text);
    return ReadObject(call, QXVazJSONSerializer::DecodeMap(*text).get());
} catch (const std::exception& error) {
    VJVaz::LogJSON(call.endpoint, error.what());
    return {QXVazInterfaceStatus::JSONError};
}

// --- by HTTP ---------------------------------------------------------------------------------------------------------

// None when the settings name no server, or something in them is wrong. `reply` becomes what the response says.
static QXVazHTTPRequest::Shared SendRequest(const VazCall& call, std::shared_ptr<VazReply> reply)
{
    try {
        if (VJVaz::BaseURL().empty()) return nullptr;
        auto url = VJVaz::BaseURL() + call.endpoint + ".qx" + call.query;
        bool isKnown = !(call.rules & VazCall::IsAnonymous);
        auto text = call.hasBody ? QXVazJSONSerializer::Encode(call.body) : "";
        VJVaz::RecordJSON(call.endpoint, text);
        // An anonymous GET goes past VJVaz, whose CreateGetRequest always adds the token's header;
        // for a POST `isKnown` decides that.
        auto request = call.hasBody ? VJVaz::CreatePostRequest(url, text, isKnown)
                       : isKnown    ? VJVaz::CreateGetRequest(url)
                                    : QXVazHTTPRequest::CreateGetRequest(url);
        request->timeout = call.timeout;
        // The key is fetched here, not in the callback, because keyCrypto belongs to the main
        // thread and the callback runs on a worker. It is set before Send, so even a quick answer
        // finds it.
        request->OnResponse = [call, reply, key = QXVazCrypto::keyCrypto()](QXVazHTTPResponse& response) {
            *reply = ReadReply(call, response, key);
        };
        request->Send();
        return request;
    } catch (const std::exception& error) {
        VJVaz::LogJSON(call.endpoint, error.what());
        return nullptr;
    }
}

// `reply` counts only if there is a response: after a time-out a worker may still write it.
static VazReply ReplyOf(const VazCall& call, const QXVazHTTPRequest& request, VazReply& reply)
{
    if (request.exception) {
        VJVaz::LogJSON(call.endpoint, *request.exception);
        return {QXVazInterfaceStatus::HTTPError};
    }
    return request.response ? std::move(reply) : VazReply();
}

// --- for all ---------------------------------------------------------------------------------------------------------

Routine VazCall::Travel(VazCall call, std::shared_ptr<VazReply> reply)
{
    *reply = {};
    // A body that couldn't be written ends the journey before either road is taken.
    if (call.hasBody && !call.body) {
        reply->status = QXVazInterfaceStatus::SerialiseError;
        co_return;
    }
    if (auto road = *VJVaz::RequestRoad) {
        Completion answered;
        road(call.endpoint, call.body, [call, reply, answered](int status, std::shared_ptr<QXVazObjectMap> map) {
            *reply = status == VJVaz::Status::OK ? ReadObject(call, map.get()) : VazReply{status};
            answered.Finish();
        });
        // The road may have answered within the call above; then there is nothing to wait for.
        if (!answered.IsDone()) co_await answered;
    } else {
        // The worker gets a reply of its own. If it is still writing after a time-out, it doesn't
        // touch the one the caller is reading by then.
        auto read = std::make_shared<VazReply>();
        auto request = SendRequest(call, read);
        if (request) {
            auto answered = request->Wait();
            co_await answered;
            *reply = ReplyOf(call, *request, *read);
        } else
            reply->status = QXVazInterfaceStatus::HTTPError;
    }
    Trace::Add("server", [&] { return call.endpoint + " " + ToText(reply->status); });
}

Routine VazCall::Send(VazCall call, std::function<void(VazReply& reply)> callback)
{
    auto reply = std::make_shared<VazReply>();
    // Player and login are noted before the journey, to be compared with those at its end.
    const int64_t player = *VJVaz::LocalPlayerId;
    const unsigned login = VJVaz::LoginNumber();
    bool isSent = VJVaz::IsLoggedIn() || (call.rules & NeedsNoToken);
    bool hasToken = VJVaz::IsLoggedIn() && !(call.rules & IsAnonymous);
    if (isSent) {
        Routine way = Travel(std::move(call), reply);
        co_await std::move(way);
    }
    bool isRefused = hasToken && reply->status == QXVazHTTPStatus::AuthorizationRequired;
    // A refusal counts only if a token was sent and nobody has logged in since: a late 401 for the
    // old token says nothing about the new one.
    if (isRefused && login == VJVaz::LoginNumber() && *VJVaz::OnRefused) (*VJVaz::OnRefused)();
    // Even a successful reply is dropped when the player has changed, or one player's data would
    // reach the other. This comes after OnRefused, so a change made there counts as well.
    if (!isSent || player != *VJVaz::LocalPlayerId) *reply = {QXVazInterfaceStatus::NotAuthorised};
    callback(*reply);
}

} // namespace Krell
