// Streams of bytes to other machines, for workers: every call but Cancel blocks.
//
//     TcpStream tcp;
//     tcp.Connect("example.com", 443);
//     TlsStream stream(tcp, "example.com");       // or go on with `tcp` itself
//     stream.Write(AsBytes(request));
//     while (size_t count = stream.Read(buffer)) ...
//
// What goes wrong is a NetError; an end in good order reads as 0 bytes. When the engine ends, every stream is
// cancelled.
#pragma once
#include "engine/base/bytes.h"
#include "engine/base/connection.h"
#include <atomic>
#include <memory>
#include <stdexcept>
#include <string>

namespace engine {

class NetError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

class Stream {
public:
    virtual ~Stream() = default;
    virtual size_t Read(std::span<uint8_t> into) = 0; // at least one byte; 0 at the end
    virtual void Write(ByteView bytes) = 0;           // all of them
    virtual void Cancel() = 0; // from any thread: what blocks now and every later call fails with "cancelled"
};

class TcpStream final : public Stream {
public:
    TcpStream();
    ~TcpStream() override;
    TcpStream(const TcpStream&) = delete;

    // Tries every address of the host in turn.
    void Connect(const std::string& host, int port);
    size_t Read(std::span<uint8_t> into) override;
    void Write(ByteView bytes) override;
    void Cancel() override;
    bool IsOpen(); // false once the other side has ended and all it sent has been read

private:
    friend class TlsStream;
    void WaitFor(short events); // poll.h
    void Close();

    int m_socket = -1, m_wake; // m_wake becomes readable with Cancel
    std::atomic<bool> m_cancelled = false;
    Connection m_quit;
};

// TLS over a connected stream, which has to outlive it. The constructor makes the handshake and throws unless the
// server proves that it is the one named: name, chain and validity are checked, and there is no way around it.
class TlsStream final : public Stream {
public:
    // Besides the system's roots those in a PEM file are trusted; by default the one named in the setting
    // "trustedRoots".
    TlsStream(TcpStream& tcp, const std::string& serverName, std::string trustedRoots = TrustedRootsSetting());
    ~TlsStream() override;
    size_t Read(std::span<uint8_t> into) override;
    void Write(ByteView bytes) override;
    void Cancel() override { m_tcp.Cancel(); }

    static std::string TrustedRootsSetting(); // empty when there is none

private:
    struct Session;
    [[noreturn]] void Fail(const std::string& what, int result);
    template<class F> int Repeat(F&& call); // until the socket let it through
    TcpStream& m_tcp;
    std::unique_ptr<Session> m_session;
};

} // namespace engine
