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

struct ActiveConnection {
    ActiveConnection(std::string host, int port) : host(std::move(host)), port(port) {}
    bool Connected() { return client.IsOpen(); }

    const std::string host;
    const int port;
    TcpStream client;
    std::unique_ptr<Stream> tls; // over `client`
    Stream* stream = nullptr;    // the one to use of these two, once it is open
};

class QXVazHTTPRequest : public QXVazHTTPMessage, public std::enable_shared_from_this<QXVazHTTPRequest> {
public:
    using Shared = std::shared_ptr<QXVazHTTPRequest>;
    using Headers = std::vector<std::pair<std::string, std::string>>;
    // All throw when the address isn't an absolute one of the web.
    QXVazHTTPRequest(std::string method, std::string_view address, Bytes bytes = {});
    QXVazHTTPRequest(std::string method, std::string_view address, std::same_as<bool> auto useCache)
        : QXVazHTTPRequest(std::move(method), address)
    {
        this->useCache = useCache;
    }
    static Shared CreateGetRequest(std::string_view address, const Headers& headers = {});
    static Shared CreatePostRequest(std::string_view address, Bytes body, const Headers& headers = {});
    static Shared CreatePostRequest(std::string_view address, std::string_view body, const Headers& headers = {});

    // --- set before it is sent ---------------------------------------------------------------------------------------
    std::string method, protocol = "HTTP/1.1";
    Url uri;     // afterwards: where redirects have led
    Bytes bytes; // the body, unless it is empty
    void SetText(std::string_view text) { bytes.assign(text.begin(), text.end()); }
    int maximumRedirects = 8; // one more than there are attempts: for redirects, and replies that break off at once
    bool useCache = false;    // tell the server which version came last ("Etag")
    float timeout = 15;       // seconds of game time; 0: none
    bool acceptGzip = true, enableCookies = true; // nobody asks: bodies stay as they come, and there are no cookies
    // The worker calls these two.
    std::function<void(const Url& to)> OnRedirect;               // in place of following it
    std::function<void(QXVazHTTPResponse& response)> OnResponse; // what takes long: the request isn't done before

    void Send();          // once
    RoutineHandle Wait(); // sends it, if that wasn't done; the routine ends when `isDone`
    // Hand on what came of it: see QXVazSimpleWWW.
    void Send(std::function<void(QXVazHTTPRequest&)> requestHandler);
    void Send(std::function<void(QXVazHTTPResponse&)> responseHandler);

    // --- what became of it -------------------------------------------------------------------------------------------
    QXVazHTTPRequestState state = QXVazHTTPRequestState::Waiting;
    float progress = 0; // of the reply
    bool sent = false, isDone = false;
    std::optional<QXVazHTTPResponse> response;
    std::optional<std::string> exception;                 // why there is none
    std::shared_ptr<ActiveConnection> upgradedConnection; // kept after a reply 101

    // --- the parts of an exchange: all block, so they are a worker's -------------------------------------------------
    static constexpr char EOL[] = "\r\n";
    // `onBegin` gets the connection before it is open: for whoever may want to cancel it.
    std::shared_ptr<ActiveConnection>
    GetClient(const std::string& host, int port, bool useSsl,
              const std::function<void(std::shared_ptr<ActiveConnection>)>& onBegin = {}) const;
    // TLS with a server that has proved to be `host`: by its name, a chain to a trusted root, and the date. Throws.
    std::unique_ptr<Stream> ValidateServerCertificate(TcpStream& client, const std::string& host) const;
    void WriteToStream(Stream& outputStream);

    static std::string CalculateHash(std::string_view input); // MD5 in capital digits
    static void LoadEtags() {}                                // nothing is kept from one start to the next
    static void SaveEtags() {}

private:
    struct Exchange;
    static Routine Watch(Shared request, std::shared_ptr<Exchange> exchange);
    RoutineHandle m_watch;
    std::string m_trustedRoots = TlsStream::TrustedRootsSetting();
};

} // namespace Krell
