#include "engine/net/stream.h"
#include "engine/threads/workers.h"
#include <cerrno>
#include <condition_variable>
#include <fcntl.h>
#include <mutex>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace engine {

namespace {
using Addresses = std::unique_ptr<addrinfo, decltype(&freeaddrinfo)>;

std::pair<int, Addresses> Look(const std::string& host, int port, int flags)
{
    addrinfo hints{}, *found = nullptr;
    hints.ai_socktype = SOCK_STREAM;
    hints.ai_flags = flags;
    int error = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found);
    return {error, Addresses(error ? nullptr : found, &freeaddrinfo)};
}

// Looking up a name can take half a minute and can't be broken off, so a thread does it that we need not wait for.
Addresses Resolve(const std::string& host, int port, const std::atomic<bool>& cancelled)
{
    if (auto [error, numeric] = Look(host, port, AI_NUMERICHOST); numeric) return std::move(numeric);
    struct Answer {
        std::mutex mutex;
        std::condition_variable there;
        bool done = false;
        int error = 0;
        Addresses found{nullptr, &freeaddrinfo};
    };
    auto answer = std::make_shared<Answer>();
    std::thread([answer, host, port] {
        auto [error, found] = Look(host, port, AI_ADDRCONFIG);
        std::lock_guard lock(answer->mutex);
        answer->error = error;
        answer->found = std::move(found);
        answer->done = true;
        answer->there.notify_all();
    }).detach();

    std::unique_lock lock(answer->mutex);
    while (!answer->done && !cancelled) answer->there.wait_for(lock, std::chrono::milliseconds(50));
    if (cancelled) throw NetError("cancelled");
    if (answer->error) throw NetError("The host " + host + " was not found: " + gai_strerror(answer->error));
    return std::move(answer->found);
}

std::string Reason(int error) { return std::generic_category().message(error); }
} // namespace

TcpStream::TcpStream() : m_wake(eventfd(0, EFD_CLOEXEC)), m_quit(Workers::OnQuit([this] { Cancel(); })) {}

TcpStream::~TcpStream()
{
    m_quit.Cut();
    Close();
    close(m_wake);
}

void TcpStream::Close()
{
    if (m_socket >= 0) close(std::exchange(m_socket, -1));
}

void TcpStream::Cancel()
{
    m_cancelled = true;
    eventfd_write(m_wake, 1); // never read, so it stays readable
}

void TcpStream::WaitFor(short events)
{
    pollfd places[] = {{m_wake, POLLIN, 0}, {m_socket, events, 0}};
    while (!m_cancelled && poll(places, 2, -1) < 0)
        if (errno != EINTR) throw NetError("Waiting for the network failed: " + Reason(errno));
    if (m_cancelled) throw NetError("cancelled");
}

void TcpStream::Connect(const std::string& host, int port)
{
    Close();
    auto addresses = Resolve(host, port, m_cancelled);
    std::string problem = "it has no address";
    for (auto* address = addresses.get(); address; address = address->ai_next) {
        m_socket = socket(address->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, address->ai_protocol);
        int error = m_socket < 0 ? errno : 0;
        if (!error && connect(m_socket, address->ai_addr, address->ai_addrlen) != 0) {
            error = errno;
            if (error == EINPROGRESS) {
                WaitFor(POLLOUT);
                socklen_t size = sizeof error;
                getsockopt(m_socket, SOL_SOCKET, SO_ERROR, &error, &size);
            }
        }
        if (!error) {
            int on = 1;
            setsockopt(m_socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
            return;
        }
        problem = Reason(error);
        Close();
    }
    throw NetError("No connection to " + host + ":" + std::to_string(port) + ": " + problem);
}

size_t TcpStream::Read(std::span<uint8_t> into)
{
    for (;;) {
        if (m_cancelled) throw NetError("cancelled");
        ssize_t count = recv(m_socket, into.data(), into.size(), 0);
        if (count >= 0) return size_t(count);
        if (errno == EAGAIN)
            WaitFor(POLLIN);
        else if (errno != EINTR)
            throw NetError("The connection broke: " + Reason(errno));
    }
}

void TcpStream::Write(ByteView bytes)
{
    while (!bytes.empty()) {
        if (m_cancelled) throw NetError("cancelled");
        ssize_t count = send(m_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count >= 0)
            bytes = bytes.subspan(size_t(count));
        else if (errno == EAGAIN)
            WaitFor(POLLOUT);
        else if (errno != EINTR)
            throw NetError("The connection broke: " + Reason(errno));
    }
}

bool TcpStream::IsOpen()
{
    if (m_socket < 0 || m_cancelled) return false;
    uint8_t byte;
    ssize_t count = recv(m_socket, &byte, 1, MSG_PEEK);
    return count > 0 || (count < 0 && (errno == EAGAIN || errno == EINTR));
}

} // namespace engine
