// Server: the game's server on this machine, to play with and to test against. It checks whatever the game sends, keeps
// its players in a folder and fails on request. Players never get it.
//
//     Standin::Server server({.folder = folder});
//     options.settings.update(server.Settings());              // with these a game of the store edition finds it
//     server.Fail("KeepAlive", Fault::HttpStatus, "503");      // the next one
//     server.Lock()->accounts[1001].profile["Rings"]           // what it knows; the lock ends with the statement
#pragma once
#include "app/standin/world.h"
#include "engine/driver/loopback_server.h"
#include <filesystem>
#include <list>

namespace Standin {

struct Fault {
    enum Kind {
        None,
        Status, // the server's own, in a reply without anything else
        HttpStatus,
        Silence,  // no reply at all
        Close,    // the connection, before the status line
        Redirect, // to an address
        // The request has done its work before these:
        LateSilence,
        LateClose,
        CloseInBody,
        Chunked,   // with a trailer: no fault
        LowerCase, // the headers' names: no fault either
        Text,      // in place of the reply's JSON
        WithoutKey,
        BadBase64,
        BadPadding,
        BadGzip,
        Bomb, // 128 MB, well packed
    };
    Kind kind = None;
    std::string value;
};

struct Request {
    std::string method, endpoint, token;
    World::Query query;
    Json body;
    bool isPacked = false;
};

class Server {
public:
    struct Options {
        std::filesystem::path folder;
        int port = 0;  // any
        Json settings; // of the game: serverKey and the constants of the handshake; those of content/settings.json
        std::string names = "DNS:localhost,IP:127.0.0.1,IP:::1"; // in its certificate
        long secondsValid = 10L * 365 * 24 * 3600;
        bool hasKnownRoot = true;
        std::function<void(const Request&, const std::string& reply)> watch; // on a thread of the server's
    };
    explicit Server(Options options);
    ~Server();

    Json Settings() const;
    int Port() const { return m_port; }
    void Refuse(bool refuse); // connections
    void Fail(const std::string& endpoint, Fault::Kind kind, const std::string& value = "", int times = 1);
    void ClearFaults();

    class Access {
    public:
        Access(std::mutex& mutex, World& world) : m_lock(mutex), m_world(world) {}
        World* operator->() { return &m_world; }
        World& operator*() { return m_world; }

    private:
        std::unique_lock<std::mutex> m_lock;
        World& m_world;
    };
    Access Lock() { return {m_mutex, m_world}; }

    std::vector<std::string> Endpoints() const; // of all requests, oldest first
    std::vector<Json> Bodies(const std::string& endpoint) const;
    std::vector<Request> Requests() const;
    std::vector<std::string> Violations() const; // of the protocol, by the game
    int Connections() const { return m_listener ? m_listener->connections.load() : 0; }
    int BrokenHandshakes() const { return m_listener ? m_listener->brokenHandshakes.load() : 0; }
    int Silent() const { return m_listener ? m_listener->silent.load() : 0; } // requests that are never answered

private:
    std::optional<std::string> Handle(const std::string& text);
    Request Read(const std::string& text) const;
    Fault TakeFault(const std::string& endpoint);
    std::string Write(const std::string& text, bool isPlain, Fault::Kind fault) const;
    std::string File(const std::string& cohort) const;
    void Save();

    Options m_options;
    std::string m_key, m_saved;
    engine::Certificate m_root, m_certificate;
    mutable std::mutex m_mutex;
    World m_world;
    std::vector<Request> m_requests;
    std::vector<std::string> m_violations;
    std::list<std::pair<std::string, Fault>> m_faults;
    int m_port;
    std::unique_ptr<engine::LoopbackServer> m_listener; // last: its threads use the others
};

} // namespace Standin
