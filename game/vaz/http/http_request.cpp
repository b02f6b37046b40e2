/*
 * Runs a web request on a worker and brings the outcome back to the main thread. Send copies the
 * request into an Exchange that the worker and the routine Watch share. On the worker, Talk
 * repeats Ask while replies redirect or break off; on the main thread, Watch copies the progress
 * each frame and takes the outcome over at the end. A reply and a timeout may race, and Complete
 * lets the first one win. A request can be sent only once.
 */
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

// --- on the worker ---------------------------------------------------------------------------------------------------

namespace {
// The tags of earlier replies, shared by the exchanges that use the cache. Several workers may get
// here at once, so the map is touched only under the mutex.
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

// One sending of a request. The worker and Watch each hold a shared pointer to it, so after a
// timeout the worker can still finish on valid memory.
struct QXVazHTTPRequest::Exchange {
    explicit Exchange(const QXVazHTTPRequest& request)
        : request(request), etags(request.useCache ? &*s_etags : nullptr),
          token(request.method + " " + request.uri.host + request.uri.path)
    {}

    // --- the worker's
    QXVazHTTPRequest request; // a copy
    // Null when the request doesn't use the cache; then tags are neither sent nor stored.
    Etags* etags;

    // --- between the threads
    std::atomic<bool> isReading = false;
    std::atomic<float> progress = 0;
    std::atomic<bool> isDone = false; // from then on the outcome stays as it is
    Outcome outcome;
    InFlight token;

    void Run();
    void TimeOut()
    {
        // The outcome is settled before the connection is cancelled, so the error that this causes
        // on the worker comes second and is dropped. The lock is taken only afterwards, because
        // Complete locks the same mutex and a thread can't lock it twice.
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
        // The outcome has to be in place before isDone is set: Watch reads it without the lock
        // once it sees the flag.
        outcome = std::move(what);
        isDone = true;
        token.Done();
    }
    Outcome Talk();
    Outcome Ask();
    void SetHeaders();
    bool IsRedirected(QXVazHTTPResponse& response);
    void Use(std::shared_ptr<ActiveConnection> next) // the one before closes after the lock
    {
        std::lock_guard lock(m_mutex);
        // After a timeout nobody would cancel a new connection, so none may begin. Null is still
        // accepted, to let go of the old one.
        if (next && isDone) throw NetError("cancelled");
        m_connection.swap(next);
    }

    std::mutex m_mutex;
    std::shared_ptr<ActiveConnection> m_connection; // for whoever cancels
};

void QXVazHTTPRequest::Exchange::Run()
{
    auto what = Talk();
    try {
        // The handler runs on the worker, before the main thread can see the response. If it
        // throws, its error replaces the whole outcome, response included.
        if (what.response && request.OnResponse) request.OnResponse(*what.response);
    } catch (const std::exception& error) {
        what = {.exception = error.what()};
    }
    Complete(std::move(what));
}

Outcome QXVazHTTPRequest::Exchange::Talk()
{
    Outcome outcome;
    // Redirects and repeats after a break share one count, so a server that keeps causing either
    // can't hold the worker forever. When the count runs out, the last reply or error stands.
    for (int attempt = 1; attempt < request.maximumRedirects; ++attempt) {
        try {
            outcome = Ask();
            if (!IsRedirected(*outcome.response)) break;
        } catch (const QXVazHTTPException& error) {
            outcome = {.exception = error.what()}; // it broke off at once: ask again
        } catch (const std::exception& error) {
            outcome = {.exception = error.what()};
            break;
        }
    }
    // Ask lets go of its connection only when it succeeds; this covers the rounds that threw.
    Use(nullptr);
    if (etags && outcome.response && outcome.response->cacheable) {
        std::lock_guard lock(etags->mutex);
        // Filed under the current address, which is where SetHeaders looks for a tag.
        etags->byAddress[request.uri.ToText()] = outcome.response->GetHeader("Etag");
    }
    outcome.uri = request.uri;
    return outcome;
}

Outcome QXVazHTTPRequest::Exchange::Ask()
{
    // Done in each round, since a redirect may have changed the host.
    SetHeaders();
    auto& uri = request.uri;
    // Use receives the connection before it is opened, so that a timeout can cancel the connecting
    // as well.
    auto with = request.GetClient(uri.host, uri.PortOrDefault(), uri.scheme == "https",
                                  [this](auto connection) { Use(std::move(connection)); });
    Outcome outcome{.response = QXVazHTTPResponse()};
    try {
        request.WriteToStream(*with->stream);
        isReading = true;
        outcome.response->ReadFromStream(with->stream, progress);
    } catch (const NetError& error) {
        throw NetError("Server closed the connection:" + std::string(error.what()));
    }
    // Status 101 switches protocols and the connection lives on, so the outcome takes a share
    // before the exchange gives up its own.
    if (outcome.response->status == 101) outcome.upgradedConnection = with;
    Use(nullptr);
    return outcome;
}

void QXVazHTTPRequest::Exchange::SetHeaders()
{
    auto& uri = request.uri;
    if (etags) {
        std::lock_guard lock(etags->mutex);
        if (auto tag = etags->byAddress.find(uri.ToText()); tag != etags->byAddress.end())
            request.SetHeader("If-None-Match", tag->second);
    }
    int port = uri.PortOrDefault();
    // The port is left out for 80 and 443; with 8080 the host is followed by ":8080".
    request.SetHeader("Host", port == 80 || port == 443 ? uri.host : uri.host + ":" + ToText(port));
}

bool QXVazHTTPRequest::Exchange::IsRedirected(QXVazHTTPResponse& response)
{
    if (response.status != 301 && response.status != 302 && response.status != 307) return false;
    auto to = Url::Parse(response.GetHeader("Location"));
    // Location must be a full address: one like "/next" has no host and is refused. The exception
    // ends the rounds, since Talk asks again only after a QXVazHTTPException.
    if (!to || !to->hasHost) throw std::invalid_argument("The reply leads to no address");
    if (request.uri.scheme == "https" && to->scheme != "https")
        throw std::invalid_argument("The reply leads to an address where everybody could read along");
    request.uri = *to;
    if (request.OnRedirect) request.OnRedirect(request.uri);
    // With a handler the request isn't followed further: the handler learns the new address, and
    // the redirecting reply becomes the outcome. Without one, Talk asks again at the new address.
    return !request.OnRedirect;
}

std::shared_ptr<ActiveConnection>
QXVazHTTPRequest::GetClient(const std::string& host, int port, bool useSsl,
                            const std::function<void(std::shared_ptr<ActiveConnection>)>& onBegin) const
{
    auto connection = std::make_shared<ActiveConnection>(host, port);
    if (onBegin) onBegin(connection);
    auto name = host.starts_with('[') ? host.substr(1, host.size() - 2) : host; // [::1]
    connection->client.Connect(name, port);
    if (useSsl) connection->tls = ValidateServerCertificate(connection->client, name);
    // The stream points at a member of the connection or at what its tls pointer owns, so it is
    // valid only as long as the connection is held.
    connection->stream = useSsl ? connection->tls.get() : &connection->client;
    return connection;
}

std::unique_ptr<Stream> QXVazHTTPRequest::ValidateServerCertificate(TcpStream& client, const std::string& host) const
{
    return std::make_unique<TlsStream>(client, host, m_trustedRoots);
}

void QXVazHTTPRequest::WriteToStream(Stream& outputStream)
{
    // An Authorization header that is already set takes precedence over the user part of the
    // address.
    if (!uri.userInfo.empty() && !HasHeader("Authorization"))
        SetHeader("Authorization", "Basic " + ToBase64(AsBytes(uri.userInfo)));
    if (bytes.empty())
        PopHeader("Content-Length");
    else
        SetHeader("Content-Length", ToText(bytes.size()));
    // Each header line brings its own line end, so the last EOL makes the empty line that closes
    // the head. The head is complete before the first write, so a header that Write refuses throws
    // before anything is sent.
    auto head = ToUpper(method) + " " + uri.PathAndQuery() + " " + protocol + EOL + headers.Write() + EOL;
    outputStream.Write(AsBytes(head));
    outputStream.Write(bytes);
}

// --- on the main thread ----------------------------------------------------------------------------------------------

QXVazHTTPRequest::QXVazHTTPRequest(std::string method, std::string_view address, Bytes bytes)
    : method(std::move(method)), bytes(std::move(bytes))
{
    // Checked on construction, so that a bad address throws at the caller and not later on the
    // worker.
    auto parsed = Url::Parse(address);
    if (!parsed || (parsed->scheme != "http" && parsed->scheme != "https"))
        throw std::invalid_argument("No address of the web: " + std::string(address));
    uri = *parsed;
}

static QXVazHTTPRequest::Shared Create(const char* method, std::string_view address, Bytes body,
                                       const QXVazHTTPRequest::Headers& headers)
{
    auto request = std::make_shared<QXVazHTTPRequest>(method, address, std::move(body));
    // A name that is given twice keeps its last value.
    for (auto& [name, value] : headers) request->SetHeader(name, value);
    return request;
}
QXVazHTTPRequest::Shared QXVazHTTPRequest::CreateGetRequest(std::string_view address, const Headers& headers)
{
    return Create("GET", address, {}, headers);
}
QXVazHTTPRequest::Shared QXVazHTTPRequest::CreatePostRequest(std::string_view address, Bytes body,
                                                             const Headers& headers)
{
    return Create("POST", address, std::move(body), headers);
}
QXVazHTTPRequest::Shared QXVazHTTPRequest::CreatePostRequest(std::string_view address, std::string_view body,
                                                             const Headers& headers)
{
    auto request = Create("POST", address, {}, headers);
    request->SetText(body);
    return request;
}

void QXVazHTTPRequest::Send()
{
    if (std::exchange(sent, true)) throw std::logic_error("QXVazHTTPRequest has already completed.");
    // The worker gets its copy here, so later changes to this request don't reach it.
    auto exchange = std::make_shared<Exchange>(*this);
    // A shared pointer must already own the request, or shared_from_this throws. The routine holds
    // another one, so the request lives until Watch is through even if the caller drops it.
    m_watch = QXVazSimpleWWW::Instance()->StartRoutine(Watch(shared_from_this(), exchange));
    Workers::Run("http", [exchange] { exchange->Run(); });
}

RoutineHandle QXVazHTTPRequest::Wait()
{
    if (!sent) Send();
    return m_watch;
}

void QXVazHTTPRequest::Send(std::function<void(QXVazHTTPRequest&)> requestHandler)
{
    QXVazSimpleWWW::Instance()->Send(shared_from_this(), std::move(requestHandler));
}
void QXVazHTTPRequest::Send(std::function<void(QXVazHTTPResponse&)> responseHandler)
{
    QXVazSimpleWWW::Instance()->Send(shared_from_this(), std::move(responseHandler));
}

// Both parameters come by value: a coroutine keeps them across its waits, where references could
// dangle.
Routine QXVazHTTPRequest::Watch(Shared request, std::shared_ptr<Exchange> exchange)
{
    const double start = Time::Elapsed();
    while (!request->isDone) {
        co_await NextFrame(); // first of all, so that it doesn't matter how quick the worker is
        // A timeout of 0 or less sets no limit. TimeOut sets isDone before it returns, so the loop
        // ends in this same frame.
        if (request->timeout > 0 && Time::Elapsed() - start >= request->timeout) exchange->TimeOut();
        request->state = exchange->isReading ? State::Reading : State::Waiting;
        request->progress = exchange->progress;
        request->isDone = exchange->isDone;
    }
    auto& outcome = exchange->outcome;
    request->state = outcome.state;
    // A timeout or a handler's exception leaves the outcome without an address, so the request
    // then keeps its own.
    if (outcome.response) request->uri = outcome.uri;
    request->response = std::move(outcome.response);
    request->exception = std::move(outcome.exception);
    request->upgradedConnection = std::move(outcome.upgradedConnection);
}

std::string QXVazHTTPRequest::CalculateHash(std::string_view input) { return ToUpper(Md5(AsBytes(input))); }

} // namespace Krell
