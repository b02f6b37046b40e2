#include "app/standin/server.h"
#include "app/standin/payload.h"
#include "engine/json/json.h"
#include <fstream>
#include <sstream>

namespace Standin {

static const std::string s_path = "/VeloxKrell23/", s_lineEnd = "\r\n";

// What each endpoint expects in the query; those that have one, or none at all, are asked by GET.
static const std::map<std::string, std::vector<std::string>> s_gets = {
    {"First", {"deviceId", "version"}},    {"GetEvents", {}},   {"GetFriendLeaderboard", {}},
    {"GetLiveStrings", {"locale"}},        {"GetMessages", {}}, {"GetPlayerState", {}},
    {"RedeemPromoCode", {"code", "guid"}},
};

static std::string ReadFile(const std::filesystem::path& file)
{
    std::ostringstream text;
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return text.str();
}

static std::string Unescape(const std::string& text)
{
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        bool isEscape = text[i] == '%' && i + 2 < text.size() && isxdigit(text[i + 1]) && isxdigit(text[i + 2]);
        plain += isEscape ? char(std::stoi(text.substr(i + 1, 2), nullptr, 16)) : text[i];
        if (isEscape) i += 2;
    }
    return plain;
}

// The same after each restart: phones that are on know it.
static engine::Certificate RootIn(const std::filesystem::path& folder)
{
    auto file = folder / "root.key";
    std::filesystem::create_directories(folder);
    if (!std::filesystem::exists(file)) engine::Certificate("DNS:root", 10L * 365 * 24 * 3600).KeepIn(file);
    return engine::Certificate::FromFile(file);
}

Server::Server(Options options)
    : m_options(std::move(options)), m_root(RootIn(m_options.folder)),
      m_certificate(m_options.names, m_options.secondsValid, m_options.hasKnownRoot ? &m_root : nullptr),
      m_port(m_options.port)
{
    m_root.WriteTo(m_options.folder / "root.pem");
    auto& settings = m_options.settings;
    m_key = FromBase64(settings.at("serverKey")).value();
    m_world.divisor = settings.at("handshakeDivisor");
    m_world.bound = settings.at("handshakeBound");
    m_world.base = settings.at("handshakeBase");
    m_saved = ReadFile(m_options.folder / "players.json");
    if (!m_saved.empty()) m_world.FromJson(Json::parse(m_saved));
    Refuse(false);
}

Server::~Server() { m_listener.reset(); }

Json Server::Settings() const
{
    return {{"edition", "store"},
            {"serverHost", "localhost"},
            {"serverPort", m_port},
            {"trustedRoots", std::filesystem::absolute(m_options.folder / "root.pem")}};
}

void Server::Refuse(bool refuse)
{
    m_listener.reset();
    if (refuse) return;
    auto handle = [this](const std::string& text) { return Handle(text); };
    m_listener = std::make_unique<engine::LoopbackServer>(handle, &m_certificate, m_port);
    m_port = m_listener->port;
    Lock()->cohortsAddress = "https://localhost:" + std::to_string(m_port) + "/ab/";
}

// --- a request -------------------------------------------------------------------------------------------------------

struct Violation {
    std::string what;
};

static void Demand(bool isRight, const std::string& what)
{
    if (!isRight) throw Violation{what};
}

static void ReadTarget(const std::string& target, Request& request)
{
    auto question = target.find('?');
    auto path = target.substr(s_path.size(), question - s_path.size());
    Demand(path.ends_with(".qx"), "The path has to end in .qx: " + target);
    request.endpoint = path.substr(0, path.size() - 3);
    if (question != target.npos) {
        std::istringstream query(target.substr(question + 1));
        for (std::string part; std::getline(query, part, '&');) {
            auto equals = part.find('=');
            Demand(equals != part.npos, "The query lacks a value: " + target);
            request.query[part.substr(0, equals)] = Unescape(part.substr(equals + 1));
        }
    }
    std::vector<std::string> keys;
    for (auto& [key, value] : request.query) keys.push_back(key);
    auto get = s_gets.find(request.endpoint);
    bool isGet = get != s_gets.end();
    Demand(request.method == (isGet ? "GET" : "POST"), request.endpoint + " comes by " + request.method);
    Demand(keys == (isGet ? get->second : std::vector<std::string>()), "Another query is expected: " + target);
}

// The length of the body before it was packed; empty when it wasn't.
static std::string ReadHeaders(std::istream& head, int port, Request& request)
{
    std::string order, host, packedLength;
    for (std::string line; std::getline(head, line);) {
        if (line.ends_with('\r')) line.pop_back();
        auto colon = line.find(": ");
        auto name = line.substr(0, colon), value = colon == line.npos ? "" : line.substr(colon + 2);
        order += name + " ";
        if (name == "QX-Auth") request.token = value;
        if (name == "QX-Ctrl") packedLength = value;
        if (name == "Host") host = value;
    }
    request.isPacked = !packedLength.empty();
    bool isOpening = request.endpoint == "First" || request.endpoint == "Login";
    auto expected = std::string(isOpening ? "" : "QX-Auth ") + (request.isPacked ? "QX-Ctrl " : "") + "Host " +
                    (request.method == "GET" ? "" : "Content-Length ");
    Demand(order == expected, request.endpoint + " has the headers " + order + "instead of " + expected);
    Demand(host.ends_with(":" + std::to_string(port)), "The header Host names no port: " + host);
    return packedLength;
}

static Json ReadBody(const std::string& key, const std::string& text, const std::string& packedLength)
{
    bool isPacked = !packedLength.empty();
    auto payload = FromBase64(text);
    Demand(payload.has_value(), "The body is no Base64");
    payload = Decipher(key, *payload);
    Demand(payload.has_value(), "The body can't be deciphered");
    Demand(isPacked == payload->starts_with("\x1f\x8b"), "QX-Ctrl has to tell whether the body is packed");
    auto json = isPacked ? Unpack(*payload) : payload;
    Demand(json.has_value(), "The body can't be unpacked");
    if (isPacked) {
        Demand(json->size() >= 32 && payload->size() <= json->size() * 80 / 100, "The body wasn't worth packing");
        Demand(packedLength == std::to_string(json->size()), "QX-Ctrl is " + packedLength + ", not the text's length");
    }
    Demand(std::ranges::all_of(*json, [](char c) { return c >= ' ' && c <= '~'; }),
           "The JSON isn't plain ASCII: " + *json);
    std::string reason;
    auto body = engine::ParseJson(*json, &reason);
    Demand(body.has_value(), "The body is no JSON: " + reason);
    return *body;
}

Request Server::Read(const std::string& text) const
{
    Request request;
    auto headEnd = text.find("\r\n\r\n");
    Demand(headEnd != text.npos, "The request has no end");
    std::istringstream head(text.substr(0, headEnd));
    std::string target, protocol, line;
    head >> request.method >> target >> protocol;
    std::getline(head, line);
    Demand(protocol == "HTTP/1.1" && target.starts_with(s_path), "No request of the game's: " + target);
    ReadTarget(target, request);
    auto packedLength = ReadHeaders(head, m_port, request);
    if (request.method == "GET") return request;

    request.body = ReadBody(m_key, text.substr(headEnd + 4), packedLength);
    auto wrong = CheckRecord(request.endpoint, request.body);
    Demand(wrong.empty(), request.endpoint + wrong);
    if (request.endpoint == "PostPlayerState") {
        auto count = request.body["transactionList"].size();
        Demand(count >= 1 && count <= 50, "A post has 1 to 50 transactions");
    }
    return request;
}

static std::string Head(const std::string& status, const std::string& headers = "Content-Length: 0\r\n")
{
    return "HTTP/1.1 " + status + s_lineEnd + headers + s_lineEnd;
}

std::optional<std::string> Server::Handle(const std::string& text)
{
    std::lock_guard lock(m_mutex);
    if (text.starts_with("GET /ab/")) return File(Unescape(text.substr(8, text.find(".json") - 8)));
    try {
        auto request = Read(text);
        m_requests.push_back(request);
        auto [fault, value] = TakeFault(request.endpoint);
        if (m_options.watch && fault == Fault::HttpStatus) m_options.watch(request, value + " as wished");
        if (fault == Fault::HttpStatus) return Head(value + " As wished");
        if (fault == Fault::Silence) return {};
        if (fault == Fault::Close) return "";
        if (fault == Fault::Redirect) return Head("302 Found", "Location: " + value + "\r\nContent-Length: 0\r\n");
        auto answer = fault == Fault::Status
                          ? Json{{"status", std::stoi(value)}}
                          : m_world.Answer(request.endpoint, request.token, request.query, request.body);
        Save();
        if (m_options.watch) m_options.watch(request, answer.dump());
        if (fault == Fault::LateSilence) return {};
        if (fault == Fault::LateClose) return "";
        if (fault == Fault::WithoutKey) answer.erase(value);
        auto json = fault == Fault::Text ? value : answer.dump(-1, ' ', true);
        return Write(json, request.endpoint == "First", fault);
    } catch (const Refusal& refusal) {
        return Head(std::to_string(refusal.httpStatus) + " Refused");
    } catch (const Violation& violation) {
        m_violations.push_back(violation.what);
    } catch (const std::exception& problem) {
        m_violations.push_back(problem.what());
    }
    if (m_options.watch) m_options.watch({}, m_violations.back());
    return Head("400 Bad Request");
}

// --- the reply -------------------------------------------------------------------------------------------------------

std::string Server::Write(const std::string& text, bool isPlain, Fault::Kind fault) const
{
    std::string body = text, headers = "Content-Type: text/plain\r\n";
    if (!isPlain) {
        bool isPacked = text.size() >= 256 || fault == Fault::BadGzip;
        if (isPacked || fault == Fault::Bomb) headers += "QX-Ctrl: 1\r\n";
        if (isPacked) body = Pack(text);
        if (fault == Fault::Bomb) body = Pack(std::string(128 << 20, ' '));
        if (fault == Fault::BadGzip) body[body.size() / 2] ^= 0x55;
        if (fault == Fault::BadPadding) body.resize((body.size() + 15) / 16 * 16, ' ');
        body = Encipher(m_key, body);
        if (fault == Fault::BadPadding) body.resize(body.size() - 16); // the block that held it
        body = ToBase64(body);
        if (fault == Fault::BadBase64) body[body.size() / 2] = '#';
    }
    if (fault == Fault::Chunked) {
        std::ostringstream chunks;
        for (size_t at = 0; at < body.size(); at += 100)
            chunks << std::hex << std::min<size_t>(100, body.size() - at) << s_lineEnd << body.substr(at, 100)
                   << s_lineEnd;
        body = chunks.str() + "0\r\nX-Trailer: 1\r\n\r\n";
        headers += "Transfer-Encoding: chunked\r\n";
    } else
        headers += "Content-Length: " + std::to_string(body.size()) + s_lineEnd;
    if (fault == Fault::LowerCase)
        std::ranges::transform(headers, headers.begin(), [](char c) { return char(tolower(c)); });
    if (fault == Fault::CloseInBody) body.resize(body.size() / 2);
    return Head("200 OK", headers) + body;
}

std::string Server::File(const std::string& cohort) const
{
    auto tests = m_world.cohorts.find(cohort);
    if (tests == m_world.cohorts.end()) return Head("404 Not Found");
    auto text = tests->second.dump();
    if (m_options.watch) m_options.watch({.endpoint = "A/B tests of \"" + cohort + "\""}, text);
    auto file = EncipherFile(m_options.settings.at("abKey"), m_options.settings.at("saveVector"), text);
    return Head("200 OK", "Content-Length: " + std::to_string(file.size()) + s_lineEnd) + file;
}

// --- for who tests ---------------------------------------------------------------------------------------------------

void Server::Fail(const std::string& endpoint, Fault::Kind kind, const std::string& value, int times)
{
    std::lock_guard lock(m_mutex);
    for (; times > 0; --times) m_faults.push_back({endpoint, {kind, value}});
}

void Server::ClearFaults()
{
    std::lock_guard lock(m_mutex);
    m_faults.clear();
}

Fault Server::TakeFault(const std::string& endpoint)
{
    auto found = std::ranges::find(m_faults, endpoint, &std::pair<std::string, Fault>::first);
    if (found == m_faults.end()) return {};
    auto fault = found->second;
    m_faults.erase(found);
    return fault;
}

std::vector<Request> Server::Requests() const
{
    std::lock_guard lock(m_mutex);
    return m_requests;
}

std::vector<std::string> Server::Endpoints() const
{
    std::vector<std::string> endpoints;
    for (auto& request : Requests()) endpoints.push_back(request.endpoint);
    return endpoints;
}

std::vector<Json> Server::Bodies(const std::string& endpoint) const
{
    std::vector<Json> bodies;
    for (auto& request : Requests())
        if (request.endpoint == endpoint) bodies.push_back(request.body);
    return bodies;
}

std::vector<std::string> Server::Violations() const
{
    std::lock_guard lock(m_mutex);
    return m_violations;
}

// Before the reply leaves, and whole or not at all: the server may be killed at any time.
void Server::Save()
{
    auto text = m_world.ToJson().dump(1);
    if (text == m_saved) return;
    auto file = m_options.folder / "players.json", draft = m_options.folder / "players.json.new";
    std::ofstream(draft, std::ios::binary) << text;
    std::filesystem::rename(draft, file);
    m_saved = text;
}

} // namespace Standin
