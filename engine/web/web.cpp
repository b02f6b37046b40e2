/*
 * Sends requests for the game and lets it read the answers. Send() checks a request and gives its
 * exchange to the worker or, when it is wrong, hands it straight back, so that both kinds of
 * failure arrive the same way. Copies of a WebRequest share one Owner; when the last is gone, an
 * unfinished transfer is cancelled. The answer is the worker's until done is set, so its getters
 * give empty values before that.
 */
#include "engine/web/web.h"
#include "engine/app/main_thread.h"
#include "engine/base/text.h"
#include "engine/base/url.h"
#include "engine/files/files.h"
#include "engine/web/exchange.h"

namespace engine {

// --- what the game holds ---------------------------------------------------------------------------------------------

struct WebRequest::Owner {
    explicit Owner(std::shared_ptr<WebExchange> exchange) : exchange(std::move(exchange)) {}
    ~Owner()
    {
        if (exchange->done) return;
        // cancelled is atomic and tells the worker; dropped and done belong to the main thread, so
        // the last copy of a request has to go there.
        exchange->dropped = exchange->cancelled = true;
        WebWorker::Wake();
    }
    std::shared_ptr<WebExchange> exchange;
};

// To be called once for an exchange: a second Owner would cancel it on its way out while the first
// is still in use.
WebRequest WebExchange::MakeRequest(std::shared_ptr<WebExchange> exchange)
{
    WebRequest request;
    request.m_owner = std::make_shared<WebRequest::Owner>(std::move(exchange));
    return request;
}

// Stands in for a request that was never sent: done and failed, so that waiting for it ends at
// once.
static const WebExchange& NoExchange()
{
    static const auto none = [] {
        auto exchange = std::make_unique<WebExchange>();
        exchange->done = true;
        exchange->error = "Nothing was sent.";
        return exchange;
    }();
    return *none;
}
#define EXCHANGE (m_owner ? *m_owner->exchange : NoExchange())

bool WebRequest::IsDone() const { return EXCHANGE.done; }
float WebRequest::Progress() const { return IsDone() ? 1 : EXCHANGE.progress.load(); }
bool WebRequest::HasFailed() const { return IsDone() && !EXCHANGE.error.empty(); }
int WebRequest::Status() const { return IsDone() ? EXCHANGE.status : 0; }
// A reference needs something that lasts, and the method of that exchange is an empty string.
const std::string& WebRequest::Error() const { return IsDone() ? EXCHANGE.error : NoExchange().method; }
const Bytes& WebRequest::Data() const { return IsDone() ? EXCHANGE.data : NoExchange().data; }
std::string WebRequest::Text() const
{
    auto text = AsText(Data());
    // The byte order mark of UTF-8 is no part of the text.
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    return std::string(text);
}
std::string WebRequest::Header(std::string_view name) const
{
    // Names match in any case; of several with the same name the first is given.
    if (IsDone())
        for (auto& [key, value] : EXCHANGE.headers)
            if (ToLower(key) == ToLower(name)) return value;
    return {};
}
Wait WebRequest::Waiting() const
{
    // The copy keeps the Owner alive, so a wait goes on after the caller has let go of its
    // request.
    auto done = [request = *this] { return request.IsDone(); };
    return Wait(Wait::Condition, done);
}

// --- sending ---------------------------------------------------------------------------------------------------------

static WebRequest Send(std::string method, std::string address, Bytes body, WebOptions options)
{
    auto exchange = std::make_shared<WebExchange>();
    exchange->method = std::move(method);
    exchange->body = std::move(body);
    exchange->options = std::move(options);

    auto url = Url::Parse(address);
    auto breaksLine = [](auto& header) {
        return (header.first + header.second).find_first_of("\r\n") != std::string::npos;
    };
    auto& headers = exchange->options.headers;
    if (!url || (url->scheme != "http" && url->scheme != "https") || url->host.empty())
        exchange->error = "No address of the web: " + address;
    else if (std::any_of(headers.begin(), headers.end(), breaksLine))
        exchange->error = "A header may not hold a line break.";
    exchange->address = url ? url->ToText() : address;

    if (exchange->error.empty()) {
        exchange->token = InFlight(exchange->method + " " + url->host + url->path);
        WebWorker::Send(exchange);
    } else
        WebWorker::HandBack(exchange);

    if (int seconds = exchange->options.timeout; seconds > 0)
        MainThread::After(seconds, [weak = std::weak_ptr(exchange)] {
            // Held weakly, so that the timer doesn't keep a finished answer in memory until the
            // time is up.
            auto late = weak.lock();
            // When it was cancelled before, the worker has been woken already. dropped stays false
            // here: the request still has someone who waits for its end.
            if (!late || late->done || late->cancelled.exchange(true)) return;
            WebWorker::Wake(); // it hands the exchange back
        });
    return WebExchange::MakeRequest(std::move(exchange));
}

namespace Web {
WebRequest Get(std::string address, WebOptions options)
{
    return Send("GET", std::move(address), {}, std::move(options));
}
WebRequest Post(std::string address, Bytes body, WebOptions options)
{
    return Send("POST", std::move(address), std::move(body), std::move(options));
}
WebRequest PostForm(std::string address, const WebOptions::Pairs& fields, WebOptions options)
{
    std::string text;
    for (auto& [name, value] : fields)
        text += (text.empty() ? "" : "&") + EscapeUrlPart(name) + "=" + EscapeUrlPart(value);
    // A content type set by the caller wins over the usual one.
    auto isKind = [](auto& header) { return ToLower(header.first) == "content-type"; };
    if (std::none_of(options.headers.begin(), options.headers.end(), isKind))
        options.headers.emplace_back("Content-Type", "application/x-www-form-urlencoded");
    auto bytes = AsBytes(text);
    return Send("POST", std::move(address), Bytes(bytes.begin(), bytes.end()), std::move(options));
}
WebRequest GetLocal(const std::filesystem::path& file)
{
    auto exchange = std::make_shared<WebExchange>();
    exchange->method = "GET";
    exchange->address = "file:" + file.filename().string(); // for the trace: not where the folder is
    // Reads the whole file at once on the calling thread, yet the request isn't done until the
    // exchange has been handed back. A file that can't be read counts as 404, whatever the reason.
    auto data = Files::ReadBytes(file);
    exchange->status = data ? 200 : 404;
    if (data)
        exchange->data = std::move(*data);
    else
        exchange->error = "The file can't be read: " + file.string();
    WebWorker::HandBack(exchange);
    return WebExchange::MakeRequest(std::move(exchange));
}
} // namespace Web

} // namespace engine
