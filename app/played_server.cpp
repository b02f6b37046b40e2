#include "app/played_server.h"
#include "app/standin/records.h"
#include "engine/app/time.h"
#include "game/platform/device_utils.h"
#include "game/settings.h"
#include "game/util/time_utils.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_events.h"

namespace Krell {

using VJVazTypes::EventDef;
using VJVazTypes::EventsFetchResponse;

PlayedServer::PlayedServer()
{
    world.divisor = Settings::Number("handshakeDivisor", 1);
    world.bound = Settings::Number("handshakeBound", 2);
    world.base = Settings::Number("handshakeBase", 2);
    TakeFor(Player);
    *VJVaz::RequestRoad = [this](std::string_view endpoint, auto body, auto answer) { Hear(endpoint, body, answer); };
}
PlayedServer::~PlayedServer() { *VJVaz::RequestRoad = nullptr; }

void PlayedServer::TakeFor(int64_t player)
{
    world.strangers = player;
    for (auto& [device, owner] : world.devices) owner = player;
    auto& account = world.accounts[player];
    account.id = player;
    account.friendCode = "RUN" + ToText(player);
}

void PlayedServer::StartEvents()
{
    SetTime();
    world.Fill();
    for (auto& plan : world.plans) plan["requiredXP"] = 0; // here everybody may try them
    auto session = ServerDispatch::Instance();
    session->BeginAnew();
    session->StartLogin();
    for (auto& event : world.events) ServerDispatchEvents::Instance()->EventDataFetch(event["eventId"]);
}

std::vector<EventDef> PlayedServer::Events()
{
    return FromObject<EventsFetchResponse>(*Ask("GetEvents", nullptr))->Events.value();
}
void PlayedServer::Publish(std::vector<EventDef> events)
{
    auto hash = "list " + ToText(requests.size());
    answers["GetEvents"] = [=](auto&) { return ToObject(EventsFetchResponse{0, hash, events}); };
    ServerDispatchEvents::Instance()->RefreshEvents(hash);
}

std::vector<PlayedServer::Json> PlayedServer::Bodies(std::string_view endpoint) const
{
    std::vector<Json> bodies;
    for (auto& [name, body] : requests)
        if (name == endpoint) bodies.push_back(body);
    return bodies;
}

void PlayedServer::SetTime() { world.time = TimeUtils::ToUnixTime(Time::DeviceUtc()); }

static Standin::Json ToJson(const PlayedServer::Map& map)
{
    return map ? Standin::Json::parse(QXVazJSONSerializer::Encode(map)) : Standin::Json();
}

PlayedServer::Map PlayedServer::Ask(std::string_view endpoint, const Map& body)
{
    const Standin::World::Query query = {{"version", ToText(VJVaz::Version)},
                                         {"deviceId", QXPlugin::Utils::GetDeviceId()}};
    SetTime();
    auto token = VJVaz::AuthenticationToken().value_or("");
    auto answer = world.Answer(std::string(endpoint), token, query, ToJson(body));
    return QXVazJSONSerializer::DecodeMap(answer.dump(-1, ' ', true));
}

void PlayedServer::Hear(std::string_view endpoint, const Map& body, const VJVaz::Answer& answer)
try {
    requests.emplace_back(endpoint, ToJson(body));
    if (auto wrong = body ? Standin::CheckRecord(std::string(endpoint), requests.back().second) : ""; !wrong.empty())
        throw std::logic_error("app/standin/records.cpp: " + std::string(endpoint) + wrong);
    if (auto failing = failures.find(endpoint); failing != failures.end() && !failing->second.empty()) {
        int status = failing->second.front();
        failing->second.pop_front();
        if (status >= QXVazStatusRange::InterfaceStatusMin) return answer(status, nullptr);
        auto map = std::make_shared<QXVazObjectMap>();
        map->serialize("status", status, Required);
        return answer(0, map);
    }
    auto known = answers.find(endpoint);
    auto reply = known == answers.end() ? Ask(endpoint, body) : known->second(body);
    bool isLost = endpoint == "PostPlayerState" && lostAnswers > 0 && lostAnswers--;
    isLost ? answer(QXVazInterfaceStatus::HTTPError, nullptr) : answer(0, reply);
} catch (const Standin::Refusal& refusal) {
    answer(QXVazHTTPStatus::first + refusal.httpStatus, nullptr);
}

} // namespace Krell
