// One exchange of the web module, shared by the game's request and the worker.
#pragma once
#include "engine/app/in_flight.h"
#include "engine/web/web.h"
#include <atomic>

namespace engine {

struct WebExchange {
    // --- set before it is sent
    uint64_t number = 0;
    std::string method, address;
    WebOptions options;
    Bytes body;

    // --- between the threads
    std::atomic<bool> cancelled = false;
    std::atomic<float> progress = 0;

    // --- the answer: the worker's until it has handed it back, then the main thread's
    int status = 0;
    std::string error;
    Bytes data;
    WebOptions::Pairs headers;
    InFlight token;
    bool done = false, dropped = false; // main thread only

    static WebRequest MakeRequest(std::shared_ptr<WebExchange> exchange);
};

// The thread that runs all transfers. Started with the first request of an engine.
class WebWorker {
public:
    static void Send(std::shared_ptr<WebExchange> exchange);
    static void Wake();                                          // something was cancelled
    static void HandBack(std::shared_ptr<WebExchange> exchange); // any thread; done in the next queue phase
};

} // namespace engine
