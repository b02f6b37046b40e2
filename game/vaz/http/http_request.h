// QXVazHTTPRequest: one exchange with a web server.
//
//     auto request = QXVazHTTPRequest::CreateGetRequest("https://example.com/news.json");
//     auto answered = request->Wait();
//     co_await answered;
//     if (request->response) Show(request->response->Text());                // else request->exception tells why not
//
// A worker talks to the server, over a connection that ends with the reply. It has copies of everything and hands over
// one outcome; the main thread looks once a frame whether it is there, and gives up when it takes too long.
#pragma once
#include "engine/base/url.h"
#include "engine/routines/routine.h"
#include "game/vaz/http/http_response.h"

namespace Krell {

enum class QXVazHTTPRequestState { Waiting, Reading, Done, Timeout };

class ActiveConnection {
public:
    ActiveConnection(std::string host, int port) : host(std::move(host)), port(port) {}
    // Connects. With TLS, only to the server that it names.
    void Open(bool useSsl, const std::string& trustedRoots);
    Stream& GetStream() { return m_tls ? static_cast<Stream&>(*m_tls) : client; }
    bool Connected() { return client.IsOpen(); }

    const std::string host;
    const int port;
    TcpStream client;

private:
    std::unique_ptr<TlsStream> m_tls;
};

class QXVazHTTPRequest : public std::enable_shared_from_this<QXVazHTTPRequest> {
public:
    using Shared = std::shared_ptr<QXVazHTTPRequest>;
    using Headers = std::vector<std::pair<std::string, std::string>>;
    // All throw when the address isn't an absolute one of the web.
    QXVazHTTPRequest(std::string method, std::string_view address, Bytes bytes = {});
    static Shared CreateGetRequest(std::string_view address, const Headers& headers = {});
    static Shared CreatePostRequest(std::string_view address, std::string_view body, const Headers& headers = {});

    // --- set before it is sent ---------------------------------------------------------------------------------------
    std::string method, protocol = "HTTP/1.1";
    Url uri;     // afterwards: where redirects have led
    Bytes bytes; // the body, unless it is empty
    QXVazHTTPHeaders headers;
    int maximumRedirects = 8; // one more than there are attempts: for redirects, and replies that break off at once
    bool useCache = false;    // tell the server which version came last ("Etag")
    float timeout = 15;       // seconds of game time; 0: none
    std::function<void(const Url& to)> OnRedirect; // in place of following it; the worker calls it

    void Send();          // once
    RoutineHandle Wait(); // sends it, if that wasn't done; the routine ends when `isDone`

    // --- what became of it -------------------------------------------------------------------------------------------
    QXVazHTTPRequestState state = QXVazHTTPRequestState::Waiting;
    float progress = 0; // of the reply
    bool isDone = false;
    std::optional<QXVazHTTPResponse> response;
    std::optional<std::string> exception;                 // why there is none
    std::shared_ptr<ActiveConnection> upgradedConnection; // kept after a reply 101

    static std::string CalculateHash(std::string_view input); // MD5 in capital digits

private:
    struct Exchange;
    static Routine Watch(Shared request, std::shared_ptr<Exchange> exchange);
    RoutineHandle m_watch;
    bool m_sent = false;
};

} // namespace Krell
