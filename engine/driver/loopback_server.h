// A server on this machine, for tests and tools, with or without TLS. Each connection is handled on a thread of its
// own.
#pragma once
#include <atomic>
#include <condition_variable>
#include <csignal>
#include <fcntl.h>
#include <functional>
#include <mutex>
#include <netinet/in.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace engine {

// A key and a certificate for names ("DNS:localhost,IP:127.0.0.1"), signed by an issuer or by itself: as a root it
// vouches for the names in it.
struct Certificate {
    explicit Certificate(const std::string& names, long secondsValid = 3600, const Certificate* issuer = nullptr)
    {
        key = EVP_RSA_gen(2048);
        x509 = X509_new();
        X509_set_version(x509, 2);
        ASN1_INTEGER_set(X509_get_serialNumber(x509), issuer ? 2 : 1);
        X509_gmtime_adj(X509_getm_notBefore(x509), -7200);
        X509_gmtime_adj(X509_getm_notAfter(x509), secondsValid);
        X509_set_pubkey(x509, key);
        X509_NAME* name = X509_get_subject_name(x509);
        auto* text = reinterpret_cast<const uint8_t*>(issuer ? "test server" : "test");
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, text, -1, -1, 0);
        X509_set_issuer_name(x509, issuer ? X509_get_subject_name(issuer->x509) : name);
        for (auto& [id, value] :
             {std::pair(NID_basic_constraints, std::string(issuer ? "CA:FALSE" : "critical,CA:TRUE")),
              std::pair(NID_subject_alt_name, names)}) {
            X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, nullptr, id, value.c_str());
            X509_add_ext(x509, extension, -1);
            X509_EXTENSION_free(extension);
        }
        X509_sign(x509, issuer ? issuer->key : key, EVP_sha256());
    }
    static Certificate FromFile(const std::string& file) // one that KeepIn has written
    {
        FILE* in = fopen(file.c_str(), "r");
        if (!in) throw std::runtime_error("Can't read " + file);
        EVP_PKEY* key = PEM_read_PrivateKey(in, nullptr, nullptr, nullptr);
        X509* x509 = PEM_read_X509(in, nullptr, nullptr, nullptr);
        fclose(in);
        if (!key || !x509) throw std::runtime_error("There is no certificate with its key in " + file);
        return Certificate(key, x509);
    }
    Certificate(const Certificate&) = delete;
    ~Certificate()
    {
        X509_free(x509);
        EVP_PKEY_free(key);
    }
    void WriteTo(const std::string& file) const
    {
        FILE* out = fopen(file.c_str(), "w");
        if (!out) throw std::runtime_error("Can't write " + file);
        PEM_write_X509(out, x509);
        fclose(out);
    }
    void KeepIn(const std::string& file) const // with its key: for nobody else
    {
        int descriptor = open(file.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
        FILE* out = descriptor < 0 ? nullptr : fdopen(descriptor, "w");
        if (!out) throw std::runtime_error("Can't write " + file);
        PEM_write_PrivateKey(out, key, nullptr, nullptr, 0, nullptr, nullptr);
        PEM_write_X509(out, x509);
        fclose(out);
    }
    EVP_PKEY* key;
    X509* x509;

private:
    Certificate(EVP_PKEY* known, X509* signedOne) : key(known), x509(signedOne) {}
};

class LoopbackServer {
public:
    // Gets a whole request: headers and a body of the announced length. The connection is closed after the answer;
    // without one it stays open and silent until the client leaves.
    using Handler = std::function<std::optional<std::string>(const std::string& request)>;

    explicit LoopbackServer(Handler handler, const Certificate* certificate = nullptr, int wantedPort = 0)
        : m_handler(std::move(handler))
    {
        signal(SIGPIPE, SIG_IGN); // a client may leave in the middle of an answer
        if (certificate) {
            m_tls = SSL_CTX_new(TLS_server_method());
            SSL_CTX_set_min_proto_version(m_tls, TLS1_2_VERSION);
            SSL_CTX_use_certificate(m_tls, certificate->x509);
            SSL_CTX_use_PrivateKey(m_tls, certificate->key);
        }
        m_socket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        int yes = 1;
        setsockopt(m_socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes); // a restart finds its port again
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(uint16_t(wantedPort));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        if (bind(m_socket, reinterpret_cast<sockaddr*>(&address), sizeof address) || listen(m_socket, 64)) {
            close(m_socket);
            SSL_CTX_free(m_tls);
            throw std::runtime_error("Port " + std::to_string(wantedPort) + " is taken");
        }
        socklen_t size = sizeof address;
        getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        m_thread = std::thread([this] { Accept(); });
    }
    ~LoopbackServer() // cuts what is still open
    {
        shutdown(m_socket, SHUT_RDWR);
        m_thread.join();
        close(m_socket);
        std::unique_lock lock(m_mutex);
        for (int client : m_clients) shutdown(client, SHUT_RDWR);
        m_left.wait(lock, [this] { return m_clients.empty(); });
        SSL_CTX_free(m_tls);
    }
    std::string Address(const std::string& path = "/") const
    {
        return (m_tls ? "https://localhost:" : "http://localhost:") + std::to_string(port) + path;
    }
    int port;
    std::atomic<int> connections = 0, brokenHandshakes = 0;
    std::atomic<int> silent = 0; // connections that wait for an answer which won't come

private:
    void Accept()
    {
        for (int client; (client = accept4(m_socket, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
            ++connections;
            std::lock_guard lock(m_mutex);
            m_clients.insert(client);
            std::thread([this, client] { Serve(client); }).detach();
        }
    }
    void Serve(int client)
    {
        SSL* ssl = nullptr;
        if (m_tls) {
            ssl = SSL_new(m_tls);
            SSL_set_fd(ssl, client);
        }
        if (ssl && SSL_accept(ssl) != 1)
            ++brokenHandshakes;
        else
            Converse(client, ssl);
        SSL_free(ssl);
        std::lock_guard lock(m_mutex);
        m_clients.erase(client);
        close(client);
        m_left.notify_all(); // under the lock: the server may be gone right after it
    }
    void Converse(int client, SSL* ssl)
    {
        char buffer[4096];
        auto read = [&] { return ssl ? SSL_read(ssl, buffer, sizeof buffer) : recv(client, buffer, sizeof buffer, 0); };
        std::string request;
        while (!IsWhole(request)) {
            auto count = read();
            if (count <= 0) return;
            request.append(buffer, size_t(count));
        }
        auto answer = m_handler(request);
        if (!answer) {
            ++silent;
            while (read() > 0) {
            }
            --silent;
        } else if (!ssl)
            send(client, answer->data(), answer->size(), MSG_NOSIGNAL);
        else {
            if (!answer->empty()) SSL_write(ssl, answer->data(), int(answer->size()));
            SSL_shutdown(ssl);
        }
    }
    static bool IsWhole(const std::string& request)
    {
        auto end = request.find("\r\n\r\n");
        if (end == request.npos) return false;
        auto length = request.find("Content-Length: ");
        return length >= end || request.size() >= end + 4 + std::stoul(request.substr(length + 16));
    }
    Handler m_handler;
    SSL_CTX* m_tls = nullptr;
    int m_socket;
    std::thread m_thread;
    std::mutex m_mutex;
    std::condition_variable m_left;
    std::set<int> m_clients;
};

} // namespace engine
