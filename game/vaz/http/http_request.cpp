#include "game/vaz/http/http_request.h"
#include "engine/app/in_flight.h"
#include "engine/app/session.h"
#include "engine/app/time.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/crypto/crypto.h"
#include "engine/threads/workers.h"
#include "game/vaz/http/simple_www.h"
#include <mutex>

namespace Krell {

using State = QXVazHTTPRequestState;

void ActiveConnection::Open(bool useSsl, const std::string& trustedRoots)
{
    bool isNumber = host.starts_with('['); // [::1]
    auto name = isNumber ? host.substr(1, host.size() - 2) : host;
    client.Connect(name, port);
    if (useSsl) m_tls = std::make_unique<TlsStream>(client, name, trustedRoots);
}

// --- on the worker ---------------------------------------------------------------------------------------------------

namespace {
struct Etags {
    std::mutex mutex;
    std::map<std::string, std::string> byAddress;
};
Session<Etags> s_etags;

struct Outcome {
    State state = State::Done;
    Url uri;
    std::optional<QXVazHTTPResponse> response;
    std::optional<std::string> exception;
    std::shared_ptr<ActiveConnection> upgradedConnection;
};
} // namespace

struct QXVazHTTPRequest::Exchange {
    explicit Exchange(const QXVazHTTPRequest& request)
        : method(ToUpper(request.method)), protocol(request.protocol), uri(request.uri), bytes(request.bytes),
          headers(request.headers), maximumRedirects(request.maximumRedirects), onRedirect(request.OnRedirect),
          etags(request.useCache ? &*s_etags : nullptr), trustedRoots(TlsStream::TrustedRootsSetting()),
          token(method + " " + uri.host + uri.path)
    {}

    // --- the worker's
    std::string method, protocol;
    Url uri;
    Bytes bytes;
    QXVazHTTPHeaders headers;
    int maximumRedirects;
    std::function<void(const Url&)> onRedirect;
    Etags* etags;
    std::string trustedRoots;

    // --- between the threads
    std::atomic<bool> isReading = false;
    std::atomic<float> progress = 0;
    std::atomic<bool> isDone = false; // from then on the outcome stays as it is
    Outcome outcome;
    InFlight token;

    void Run() { Complete(Talk()); }
    void TimeOut()
    {
        Complete({.state = State::Timeout, .exception = "Web request timed out"});
        std::lock_guard lock(m_mutex);
        if (m_connection) m_connection->client.Cancel();
    }

private:
    // The first one counts.
    void Complete(Outcome what)
    {
        std::lock_guard lock(m_mutex);
        if (isDone) return;
        outcome = std::move(what);
        isDone = true;
        token.Done();
    }
    Outcome Talk();
    QXVazHTTPResponse Ask(ActiveConnection& with);
    std::string Head();
    bool IsRedirected(QXVazHTTPResponse& response);
    void Use(std::shared_ptr<ActiveConnection> next) // the one before closes after the lock
    {
        std::lock_guard lock(m_mutex);
        if (next && isDone) throw NetError("cancelled");
        m_connection.swap(next);
    }

    std::mutex m_mutex;
    std::shared_ptr<ActiveConnection> m_connection; // for whoever cancels
};

Outcome QXVazHTTPRequest::Exchange::Talk()
{
    Outcome outcome;
    for (int attempt = 1; attempt < maximumRedirects; ++attempt) {
        try {
            auto with = std::make_shared<ActiveConnection>(uri.host, uri.PortOrDefault());
            Use(with);
            outcome = {.response = Ask(*with)};
            if (outcome.response->status == 101) outcome.upgradedConnection = with;
            Use(nullptr);
            if (!IsRedirected(*outcome.response)) break;
        } catch (const QXVazHTTPException& error) {
            outcome = {.exception = error.what()}; // it broke off at once: ask again
        } catch (const std::exception& error) {
            outcome = {.exception = error.what()};
            break;
        }
    }
    Use(nullptr);
    if (etags && outcome.response && outcome.response->cacheable) {
        std::lock_guard lock(etags->mutex);
        etags->byAddress[uri.ToText()] = outcome.response->GetHeader("Etag");
    }
    outcome.uri = uri;
    return outcome;
}

QXVazHTTPResponse QXVazHTTPRequest::Exchange::Ask(ActiveConnection& with)
{
    auto head = Head();
    with.Open(uri.scheme == "https", trustedRoots);
    try {
        with.GetStream().Write(AsBytes(head));
        with.GetStream().Write(bytes);
        isReading = true;
        QXVazHTTPResponse response;
        response.ReadFromStream(with.GetStream(), progress);
        return response;
    } catch (const NetError& error) {
        throw NetError("Server closed the connection:" + std::string(error.what()));
    }
}

std::string QXVazHTTPRequest::Exchange::Head()
{
    if (etags) {
        std::lock_guard lock(etags->mutex);
        if (auto tag = etags->byAddress.find(uri.ToText()); tag != etags->byAddress.end())
            headers.Set("If-None-Match", tag->second);
    }
    int port = uri.PortOrDefault();
    headers.Set("Host", port == 80 || port == 443 ? uri.host : uri.host + ":" + ToText(port));
    if (!uri.userInfo.empty() && !headers.Contains("Authorization"))
        headers.Set("Authorization", "Basic " + ToBase64(AsBytes(uri.userInfo)));
    headers.Pop("Content-Length");
    if (!bytes.empty()) headers.Set("Content-Length", ToText(bytes.size()));
    return method + " " + uri.PathAndQuery() + " " + protocol + "\r\n" + headers.Write() + "\r\n";
}

bool QXVazHTTPRequest::Exchange::IsRedirected(QXVazHTTPResponse& response)
{
    if (response.status != 301 && response.status != 302 && response.status != 307) return false;
    auto to = Url::Parse(response.GetHeader("Location"));
    if (!to || !to->hasHost) throw std::invalid_argument("The reply leads to no address");
    if (uri.scheme == "https" && to->scheme != "https")
        throw std::invalid_argument("The reply leads to an address where everybody could read along");
    uri = *to;
    if (onRedirect) onRedirect(uri);
    return !onRedirect;
}

// --- on the main thread ----------------------------------------------------------------------------------------------

QXVazHTTPRequest::QXVazHTTPRequest(std::string method, std::string_view address, Bytes bytes)
    : method(std::move(method)), bytes(std::move(bytes))
{
    auto parsed = Url::Parse(address);
    if (!parsed || (parsed->scheme != "http" && parsed->scheme != "https"))
        throw std::invalid_argument("No address of the web: " + std::string(address));
    uri = *parsed;
}

static QXVazHTTPRequest::Shared Create(const char* method, std::string_view address, ByteView body,
                                       const QXVazHTTPRequest::Headers& headers)
{
    auto request = std::make_shared<QXVazHTTPRequest>(method, address, Bytes(body.begin(), body.end()));
    for (auto& [name, value] : headers) request->headers.Set(name, value);
    return request;
}
QXVazHTTPRequest::Shared QXVazHTTPRequest::CreateGetRequest(std::string_view address, const Headers& headers)
{
    return Create("GET", address, {}, headers);
}
QXVazHTTPRequest::Shared QXVazHTTPRequest::CreatePostRequest(std::string_view address, std::string_view body,
                                                             const Headers& headers)
{
    return Create("POST", address, AsBytes(body), headers);
}

void QXVazHTTPRequest::Send()
{
    if (std::exchange(m_sent, true)) throw std::logic_error("QXVazHTTPRequest has already completed.");
    auto exchange = std::make_shared<Exchange>(*this);
    m_watch = QXVazSimpleWWW::Instance()->StartRoutine(Watch(shared_from_this(), exchange));
    Workers::Run("http", [exchange] { exchange->Run(); });
}

RoutineHandle QXVazHTTPRequest::Wait()
{
    if (!m_sent) Send();
    return m_watch;
}

Routine QXVazHTTPRequest::Watch(Shared request, std::shared_ptr<Exchange> exchange)
{
    const double start = Time::Elapsed();
    while (!request->isDone) {
        co_await NextFrame(); // first of all, so that it doesn't matter how quick the worker is
        if (request->timeout > 0 && Time::Elapsed() - start >= request->timeout) exchange->TimeOut();
        request->state = exchange->isReading ? State::Reading : State::Waiting;
        request->progress = exchange->progress;
        request->isDone = exchange->isDone;
    }
    auto& outcome = exchange->outcome;
    request->state = outcome.state;
    if (outcome.response) request->uri = outcome.uri;
    request->response = std::move(outcome.response);
    request->exception = std::move(outcome.exception);
    request->upgradedConnection = std::move(outcome.upgradedConnection);
}

std::string QXVazHTTPRequest::CalculateHash(std::string_view input) { return ToUpper(Md5(AsBytes(input))); }

} // namespace Krell
