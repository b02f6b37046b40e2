// Web requests. The game sees only the main thread: a request is sent, some frames later it is done.
//
//     auto request = Web::Get("https://example.com/news.json");
//     co_await request;
//     if (!request.HasFailed()) Show(request.Text());
//
// An answer arrives between frames, never within one. Addresses are http and https only; certificates are always
// checked, by the system's roots and those in the file of the setting "trustedRoots".
#pragma once
#include "engine/base/bytes.h"
#include "engine/routines/routine.h"
#include <filesystem>

namespace engine {

struct WebOptions {
    using Pairs = std::vector<std::pair<std::string, std::string>>;
    Pairs headers;              // as they stand; they replace what would be sent otherwise
    int timeout = 0;            // whole seconds of Time::Real; 0: none
    size_t limit = 32 << 20;    // a longer answer is an error
    std::filesystem::path file; // takes the answer in place of the memory; written only when the whole has arrived
};

// Copies share one exchange. It is cancelled when the last of them goes.
class WebRequest {
public:
    WebRequest() = default; // none: done and failed
    bool IsDone() const;
    float Progress() const; // of the answer, 0 to 1
    // All below: once it is done.
    bool HasFailed() const;           // no answer, or a status from 400 on; such an answer can still be read
    int Status() const;               // 0: no answer, or none in time
    const std::string& Error() const; // for people; empty unless it failed
    const Bytes& Data() const;
    std::string Text() const; // without a byte order mark
    std::string Header(std::string_view name) const;

    Wait Waiting() const; // for co_await

private:
    friend struct WebExchange;
    struct Owner;
    std::shared_ptr<Owner> m_owner;
};

namespace Web {
WebRequest Get(std::string address, WebOptions options = {});
WebRequest Post(std::string address, Bytes body, WebOptions options = {}); // name the Content-Type in the headers
WebRequest PostForm(std::string address, const WebOptions::Pairs& fields, WebOptions options = {}); // escapes them
// A file of this machine through the same object. Never give it an address from outside.
WebRequest GetLocal(const std::filesystem::path& file);
} // namespace Web

} // namespace engine
