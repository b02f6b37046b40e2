#include "engine/app/app.h"
#include "engine/app/frame.h"
#include "engine/net/stream.h"
#include <cerrno>
#include <mutex>
#include <openssl/err.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <poll.h>

namespace engine {

struct TlsStream::Session {
    std::unique_ptr<SSL, decltype(&SSL_free)> ssl{nullptr, &SSL_free};
};

// Reading the system's roots takes longer than all the rest of a short exchange, so connections share them.
namespace {
using Context = std::shared_ptr<SSL_CTX>;
std::mutex s_mutex;
std::string s_roots;
Context s_context;
const EnginePart s_part("trusted roots", nullptr, [] { s_context = nullptr; });

Context ContextFor(const std::string& trustedRoots)
{
    std::lock_guard lock(s_mutex);
    if (s_context && s_roots == trustedRoots) return s_context;
    Context context(SSL_CTX_new(TLS_client_method()), &SSL_CTX_free);
    SSL_CTX_set_min_proto_version(context.get(), TLS1_2_VERSION);
    SSL_CTX_set_verify(context.get(), SSL_VERIFY_PEER, nullptr);
    SSL_CTX_set_default_verify_paths(context.get());
    if (!trustedRoots.empty() && !SSL_CTX_load_verify_file(context.get(), trustedRoots.c_str()))
        throw NetError("The file of trusted roots can't be used: " + trustedRoots);
    s_roots = trustedRoots;
    return s_context = context;
}
} // namespace

std::string TlsStream::TrustedRootsSetting() { return App::TextSetting("trustedRoots"); }

template<class F> int TlsStream::Repeat(F&& call)
{
    SSL* ssl = m_session->ssl.get();
    for (;;) {
        if (m_tcp.m_cancelled) throw NetError("cancelled");
        ERR_clear_error();
        errno = 0;
        int result = call(ssl);
        if (result > 0) return result;
        int kind = SSL_get_error(ssl, result);
        if (kind == SSL_ERROR_WANT_READ)
            m_tcp.WaitFor(POLLIN);
        else if (kind == SSL_ERROR_WANT_WRITE)
            m_tcp.WaitFor(POLLOUT);
        else
            return -kind;
    }
}

void TlsStream::Fail(const std::string& what, int result)
{
    int error = errno;
    long verdict = SSL_get_verify_result(m_session->ssl.get());
    std::string reason = "the connection ended";
    if (verdict != X509_V_OK)
        reason = std::string("the certificate is refused: ") + X509_verify_cert_error_string(verdict);
    else if (unsigned long code = ERR_get_error()) {
        auto* text = ERR_reason_error_string(code);
        reason = text ? text : "error " + std::to_string(code);
    } else if (result == -SSL_ERROR_SYSCALL && error)
        reason = std::generic_category().message(error);
    throw NetError(what + ": " + reason);
}

TlsStream::TlsStream(TcpStream& tcp, const std::string& serverName, std::string trustedRoots)
    : m_tcp(tcp), m_session(std::make_unique<Session>())
{
    m_session->ssl.reset(SSL_new(ContextFor(trustedRoots).get()));
    SSL* ssl = m_session->ssl.get();
    // An address of numbers is compared as such and has no server name to send.
    if (!X509_VERIFY_PARAM_set1_ip_asc(SSL_get0_param(ssl), serverName.c_str())) {
        SSL_set_hostflags(ssl, X509_CHECK_FLAG_NO_PARTIAL_WILDCARDS);
        if (serverName.empty() || !SSL_set1_host(ssl, serverName.c_str()) ||
            !SSL_set_tlsext_host_name(ssl, serverName.c_str()))
            throw NetError("No name of a server: \"" + serverName + "\"");
    }
    SSL_set_fd(ssl, tcp.m_socket);
    if (int result = Repeat(&SSL_connect); result <= 0) Fail("No safe connection to " + serverName, result);
}

TlsStream::~TlsStream()
{
    if (m_session->ssl && !m_tcp.m_cancelled) SSL_shutdown(m_session->ssl.get()); // says goodbye, waits for nothing
}

size_t TlsStream::Read(std::span<uint8_t> into)
{
    if (into.empty()) return 0;
    int length = int(std::min<size_t>(into.size(), 1 << 30));
    int result = Repeat([&](SSL* ssl) { return SSL_read(ssl, into.data(), length); });
    if (result == -SSL_ERROR_ZERO_RETURN) return 0;
    if (result <= 0) Fail("The connection broke", result);
    return size_t(result);
}

void TlsStream::Write(ByteView bytes)
{
    while (!bytes.empty()) {
        int length = int(std::min<size_t>(bytes.size(), 1 << 30));
        int result = Repeat([&](SSL* ssl) { return SSL_write(ssl, bytes.data(), length); });
        if (result <= 0) Fail("The connection broke", result);
        bytes = bytes.subspan(size_t(result));
    }
}

} // namespace engine
