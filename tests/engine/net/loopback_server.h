// A server on this machine for one test, with or without TLS. Each connection is handled on a thread of its own.
#pragma once
#include <functional>
#include <netinet/in.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <poll.h>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace engine {

// A key and a certificate that it signed itself: as a root it vouches for the names in it.
struct Certificate {
    explicit Certificate(const std::string& names, long secondsValid = 3600)
    {
        key = EVP_RSA_gen(2048);
        x509 = X509_new();
        X509_set_version(x509, 2);
        ASN1_INTEGER_set(X509_get_serialNumber(x509), 1);
        X509_gmtime_adj(X509_getm_notBefore(x509), -7200);
        X509_gmtime_adj(X509_getm_notAfter(x509), secondsValid);
        X509_set_pubkey(x509, key);
        X509_NAME* name = X509_get_subject_name(x509);
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>("test"), -1, -1, 0);
        X509_set_issuer_name(x509, name);
        for (auto& [id, value] : {std::pair(NID_basic_constraints, std::string("critical,CA:TRUE")),
                                  std::pair(NID_subject_alt_name, names)}) {
            X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, nullptr, id, value.c_str());
            X509_add_ext(x509, extension, -1);
            X509_EXTENSION_free(extension);
        }
        X509_sign(x509, key, EVP_sha256());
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
        PEM_write_X509(out, x509);
        fclose(out);
    }
    EVP_PKEY* key;
    X509* x509;
};

class LoopbackServer {
public:
    // Gets what came up to the end of the headers and of a body of the announced length; the connection is closed after
    // the answer.
    using Handler = std::function<std::string(const std::string& request)>;

    explicit LoopbackServer(Handler handler, const Certificate* certificate = nullptr) : m_handler(std::move(handler))
    {
        if (certificate) {
            m_tls = SSL_CTX_new(TLS_server_method());
            SSL_CTX_use_certificate(m_tls, certificate->x509);
            SSL_CTX_use_PrivateKey(m_tls, certificate->key);
        }
        m_socket = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        bind(m_socket, reinterpret_cast<sockaddr*>(&address), sizeof address);
        listen(m_socket, 16);
        socklen_t size = sizeof address;
        getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        m_thread = std::thread([this] { Accept(); });
    }
    ~LoopbackServer()
    {
        shutdown(m_socket, SHUT_RDWR);
        m_thread.join();
        for (auto& thread : m_connections) thread.join();
        close(m_socket);
        SSL_CTX_free(m_tls);
    }
    std::string Address(const std::string& path = "/") const
    {
        return (m_tls ? "https://localhost:" : "http://localhost:") + std::to_string(port) + path;
    }
    int port;

private:
    void Accept()
    {
        for (int client; (client = accept(m_socket, nullptr, nullptr)) >= 0;)
            m_connections.emplace_back([this, client] { Serve(client); });
    }
    void Serve(int client)
    {
        SSL* ssl = nullptr;
        if (m_tls) {
            ssl = SSL_new(m_tls);
            SSL_set_fd(ssl, client);
        }
        if (!ssl || SSL_accept(ssl) == 1) {
            std::string request;
            char buffer[4096];
            while (!IsWhole(request)) {
                auto count = ssl ? SSL_read(ssl, buffer, sizeof buffer) : recv(client, buffer, sizeof buffer, 0);
                if (count <= 0) break;
                request.append(buffer, size_t(count));
            }
            std::string answer = request.empty() ? "" : m_handler(request);
            if (ssl) {
                if (!answer.empty()) SSL_write(ssl, answer.data(), int(answer.size()));
                SSL_shutdown(ssl);
            } else
                send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
        }
        SSL_free(ssl);
        close(client);
    }
    static bool IsWhole(const std::string& request)
    {
        auto end = request.find("\r\n\r\n");
        if (end == request.npos) return false;
        auto length = request.find("Content-Length: ");
        return length == request.npos || request.size() >= end + 4 + std::stoul(request.substr(length + 16));
    }
    Handler m_handler;
    SSL_CTX* m_tls = nullptr;
    int m_socket;
    std::thread m_thread;
    std::vector<std::thread> m_connections;
};

} // namespace engine
