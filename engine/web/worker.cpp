// The thread behind all web requests, and the way back to the main thread.
#include "engine/app/frame.h"
#include "engine/base/url.h"
#include "engine/files/files.h"
#include "engine/log/trace.h"
#include "engine/net/stream.h"
#include "engine/threads/workers.h"
#include "engine/web/exchange.h"
#include <curl/curl.h>
#include <mutex>
#include <openssl/ssl.h>

namespace engine {

namespace {
using Shared = std::shared_ptr<WebExchange>;

// --- one transfer, on the worker -------------------------------------------------------------------------------------

class Transfer {
public:
    Transfer(Shared exchange, const std::string& trustedRoots) : exchange(std::move(exchange)), m_roots(trustedRoots)
    {
        auto& x = *this->exchange;
        Set(CURLOPT_PRIVATE, this);
        Set(CURLOPT_ERRORBUFFER, m_error);
        Set(CURLOPT_URL, x.address.c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_MAXREDIRS, 7L);
        Set(CURLOPT_NOSIGNAL, 1L);
        auto host = Url::Parse(x.address).value().host;
        if (host == "localhost" || host == "127.0.0.1" || host == "[::1]") Set(CURLOPT_PROXY, "");
        if (x.method == "POST") {
            Set(CURLOPT_POST, 1L);
            Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(x.body.size()));
            Set(CURLOPT_POSTFIELDS, x.body.data());
            m_headers = curl_slist_append(m_headers, "Expect:");
        }
        // The library wants a header without a value written in a way of its own.
        for (auto& [name, value] : x.options.headers)
            m_headers =
                curl_slist_append(m_headers, value.empty() ? (name + ";").c_str() : (name + ": " + value).c_str());
        Set(CURLOPT_HTTPHEADER, m_headers);
        Set(CURLOPT_WRITEFUNCTION, &Transfer::OnData);
        Set(CURLOPT_WRITEDATA, this);
        Set(CURLOPT_HEADERFUNCTION, &Transfer::OnHeader);
        Set(CURLOPT_HEADERDATA, this);
        Set(CURLOPT_XFERINFOFUNCTION, &Transfer::OnProgress);
        Set(CURLOPT_XFERINFODATA, this);
        Set(CURLOPT_NOPROGRESS, 0L);
        if (!m_roots.empty()) {
            Set(CURLOPT_SSL_CTX_FUNCTION, &Transfer::OnTls);
            Set(CURLOPT_SSL_CTX_DATA, this);
        }
    }
    ~Transfer()
    {
        curl_easy_cleanup(easy);
        curl_slist_free_all(m_headers);
    }

    void Finish(CURLcode result)
    {
        auto& x = *exchange;
        if (x.cancelled) { // whatever came until then
            x.error = "The request timed out.";
            x.data.clear();
            return;
        }
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        if (result == CURLE_OK && status < 400 && !x.options.file.empty()) {
            if (!m_file) m_file.emplace(x.options.file); // an empty answer
            if (!m_file->Commit()) x.error = m_file->Reason();
        }
        if (result != CURLE_OK && x.error.empty()) x.error = m_error[0] ? m_error : curl_easy_strerror(result);
        if (!x.error.empty()) { // half an answer is none
            x.data.clear();
            return;
        }
        x.status = int(status);
        if (status >= 400) x.error = "The server answered with status " + std::to_string(status) + ".";
    }

    Shared exchange;
    CURL* easy = curl_easy_init();

private:
    template<class T> void Set(CURLoption option, T value) { curl_easy_setopt(easy, option, value); }

    static size_t OnData(char* bytes, size_t, size_t count, Transfer* self)
    {
        auto& x = *self->exchange;
        self->m_received += count;
        if (self->m_received > x.options.limit) {
            x.error = "The answer is longer than " + std::to_string(x.options.limit) + " bytes.";
            return CURL_WRITEFUNC_ERROR;
        }
        long status = 0;
        curl_easy_getinfo(self->easy, CURLINFO_RESPONSE_CODE, &status);
        ByteView view(reinterpret_cast<uint8_t*>(bytes), count);
        if (x.options.file.empty() || status >= 400) {
            x.data.insert(x.data.end(), view.begin(), view.end());
            return count;
        }
        if (!self->m_file) self->m_file.emplace(x.options.file);
        if (self->m_file->Write(view)) return count;
        x.error = self->m_file->Reason();
        return CURL_WRITEFUNC_ERROR;
    }
    static size_t OnHeader(char* text, size_t, size_t count, Transfer* self)
    {
        std::string_view line(text, count);
        while (!line.empty() && isspace(static_cast<unsigned char>(line.back()))) line.remove_suffix(1);
        auto colon = line.find(':');
        if (line.starts_with("HTTP/")) // after a redirect the headers begin anew
            self->exchange->headers.clear();
        else if (colon != line.npos) {
            auto value = line.substr(colon + 1);
            while (!value.empty() && value.front() == ' ') value.remove_prefix(1);
            self->exchange->headers.emplace_back(line.substr(0, colon), value);
        }
        return count;
    }
    static int OnProgress(Transfer* self, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t)
    {
        if (total > 0) self->exchange->progress = float(double(now) / double(total));
        return self->exchange->cancelled;
    }
    static CURLcode OnTls(CURL*, void* context, Transfer* self)
    {
        bool fine = SSL_CTX_load_verify_file(static_cast<SSL_CTX*>(context), self->m_roots.c_str());
        return fine ? CURLE_OK : CURLE_SSL_CACERT_BADFILE;
    }

    std::string m_roots;
    curl_slist* m_headers = nullptr;
    char m_error[CURL_ERROR_SIZE] = "";
    size_t m_received = 0;
    std::optional<Files::Writer> m_file;
};

// --- the worker ------------------------------------------------------------------------------------------------------

struct State {
    std::mutex mutex;
    CURLM* multi = nullptr; // none: no thread is running
    std::vector<Shared> sent, back;
    uint64_t number = 0;
    std::atomic<bool> quit = false;
    Connection onQuit;
};
State s_state;

void Labour(CURLM* multi, const std::string& trustedRoots)
{
    std::vector<std::unique_ptr<Transfer>> transfers;
    auto end = [&](Transfer* transfer) {
        curl_multi_remove_handle(multi, transfer->easy);
        WebWorker::HandBack(transfer->exchange);
        std::erase_if(transfers, [&](auto& t) { return t.get() == transfer; });
    };
    while (!s_state.quit) {
        std::vector<Shared> sent;
        {
            std::lock_guard lock(s_state.mutex);
            sent.swap(s_state.sent);
        }
        for (auto& exchange : sent) {
            transfers.push_back(std::make_unique<Transfer>(exchange, trustedRoots));
            curl_multi_add_handle(multi, transfers.back()->easy);
        }
        for (size_t i = transfers.size(); i-- > 0;)
            if (transfers[i]->exchange->cancelled) {
                transfers[i]->Finish(CURLE_ABORTED_BY_CALLBACK);
                end(transfers[i].get());
            }
        int left = 0;
        curl_multi_perform(multi, &left);
        while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            CURLcode result = message->data.result;
            Transfer* transfer = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            transfer->Finish(result);
            end(transfer);
        }
        curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
    }
    for (auto& transfer : transfers) {
        curl_multi_remove_handle(multi, transfer->easy);
        transfer->exchange->token.Done();
    }
}

// --- back on the main thread -----------------------------------------------------------------------------------------

// "GET example.com/news 200". Without the query, which may hold keys, and without a port, which a test's server draws.
std::string Describe(const WebExchange& exchange)
{
    auto url = Url::Parse(exchange.address);
    auto place = url && url->hasHost ? url->host + url->path : exchange.address;
    return exchange.method + " " + place + " " + std::to_string(exchange.status);
}

void TakeAnswers()
{
    std::vector<Shared> back;
    {
        std::lock_guard lock(s_state.mutex);
        back.swap(s_state.back);
    }
    // In order of sending: which answer was quicker is chance.
    std::sort(back.begin(), back.end(), [](auto& a, auto& b) { return a->number < b->number; });
    for (auto& exchange : back) {
        exchange->done = true;
        if (!exchange->dropped) Trace::Add("web", [&] { return Describe(*exchange); });
    }
}

void End()
{
    if (s_state.multi) curl_multi_cleanup(s_state.multi);
    s_state.multi = nullptr;
    for (auto& exchange : s_state.sent) exchange->token.Done(); // whoever holds the request may live on
    s_state.sent.clear();
    s_state.back.clear();
    s_state.onQuit.Cut();
    s_state.quit = false;
    s_state.number = 0;
}

const FramePart s_answers(Phase::Queue, "answers of the web", &TakeAnswers);
const EnginePart s_part("web", nullptr, &End);
} // namespace

void WebWorker::Send(Shared exchange)
{
    std::lock_guard lock(s_state.mutex);
    exchange->number = ++s_state.number;
    s_state.sent.push_back(std::move(exchange));
    if (s_state.multi) {
        curl_multi_wakeup(s_state.multi);
        return;
    }
    static const auto once = curl_global_init(CURL_GLOBAL_ALL);
    (void)once;
    s_state.multi = curl_multi_init();
    s_state.onQuit = Workers::OnQuit([] {
        s_state.quit = true;
        curl_multi_wakeup(s_state.multi);
    });
    Workers::Run("web", [multi = s_state.multi, roots = TlsStream::TrustedRootsSetting()] { Labour(multi, roots); });
}

void WebWorker::Wake()
{
    std::lock_guard lock(s_state.mutex);
    if (s_state.multi) curl_multi_wakeup(s_state.multi);
}

void WebWorker::HandBack(Shared exchange)
{
    auto token = std::move(exchange->token); // goes last: a frame may begin as soon as it is gone
    std::lock_guard lock(s_state.mutex);
    if (!exchange->number) exchange->number = ++s_state.number; // it was never sent
    s_state.back.push_back(std::move(exchange));
}

} // namespace engine
