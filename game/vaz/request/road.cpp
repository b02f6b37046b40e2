#include "game/vaz/request/road.h"
#include "engine/log/trace.h"
#include "game/vaz/http/http_request.h"
#include "game/vaz/request/crypto.h"

namespace Krell {

// --- by HTTP ---------------------------------------------------------------------------------------------------------

// None when the settings name no server, or something in them is wrong.
static QXVazHTTPRequest::Shared SendRequest(const VazCall& call)
{
    try {
        auto server = ServerURLs::MainServer();
        if (server.empty()) return nullptr;
        auto url = server + call.endpoint + ".qx" + call.query;
        bool isKnown = !(call.rules & VazCall::IsAnonymous);
        auto text = call.hasBody ? QXVazJSONSerializer::Encode(call.body) : "";
        VJVaz::RecordJSON(call.endpoint, text);
        auto request = call.hasBody ? VJVaz::CreatePostRequest(url, text, isKnown)
                       : isKnown    ? VJVaz::CreateGetRequest(url)
                                    : QXVazHTTPRequest::CreateGetRequest(url);
        request->timeout = call.timeout;
        request->Send();
        return request;
    } catch (const std::exception& error) {
        VJVaz::LogJSON(call.endpoint, error.what());
        return nullptr;
    }
}

static VazReply ReadReply(const VazCall& call, QXVazHTTPRequest& request)
try {
    if (request.exception) {
        VJVaz::LogJSON(call.endpoint, *request.exception);
        return {QXVazInterfaceStatus::HTTPError, nullptr};
    }
    if (!request.response) return {};
    auto& response = *request.response;
    if (response.status != 200) return {QXVazHTTPStatus::first + response.status, nullptr};
    if (call.rules & VazCall::IsPlain) return {VJVaz::Status::OK, QXVazJSONSerializer::DecodeMap(response.bytes)};
    auto text = QXVazCrypto::Decode(response);
    return {VJVaz::Status::OK, text ? QXVazJSONSerializer::DecodeMap(*text) : nullptr};
} catch (const std::exception& error) {
    VJVaz::LogJSON(call.endpoint, error.what());
    return {QXVazInterfaceStatus::JSONError, nullptr};
}

// --- for all ---------------------------------------------------------------------------------------------------------

static void ReadStatus(VazReply& reply)
{
    if (reply.status != VJVaz::Status::OK)
        reply.map = nullptr;
    else if (!reply.map)
        reply.status = QXVazInterfaceStatus::JSONError;
    else if (!reply.map->deserialize("status", reply.status, Required))
        reply = {QXVazInterfaceStatus::MissingStatus, nullptr};
}

Routine VazCall::Travel(VazCall call, std::shared_ptr<VazReply> reply)
{
    *reply = {};
    if (call.hasBody && !call.body) {
        reply->status = QXVazInterfaceStatus::SerialiseError;
        co_return;
    }
    if (auto road = *VJVaz::RequestRoad) {
        Completion answered;
        road(call.endpoint, call.body, [reply, answered](int status, std::shared_ptr<QXVazObjectMap> map) {
            *reply = {status, std::move(map)};
            answered.Finish();
        });
        if (!answered.IsDone()) co_await answered;
    } else if (auto request = SendRequest(call)) {
        auto answered = request->Wait();
        co_await answered;
        *reply = ReadReply(call, *request);
    } else
        reply->status = QXVazInterfaceStatus::HTTPError;
    ReadStatus(*reply);
    Trace::Add("server", [&] { return call.endpoint + " " + ToText(reply->status); });
}

Routine VazCall::Send(VazCall call, std::function<void(VazReply& reply)> callback)
{
    auto reply = std::make_shared<VazReply>();
    const int64_t player = *VJVaz::LocalPlayerId;
    bool isSent = VJVaz::IsLoggedIn() || (call.rules & NeedsNoToken);
    if (isSent) {
        Routine way = Travel(std::move(call), reply);
        co_await std::move(way);
    }
    if (!isSent || player != *VJVaz::LocalPlayerId) *reply = {QXVazInterfaceStatus::NotAuthorised, nullptr};
    callback(*reply);
}

} // namespace Krell
