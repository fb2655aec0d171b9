/*
 * Runs a small HTTP or HTTPS server on the loopback address, with a script giving the answers. The
 * constructor starts one thread that accepts, and each connection gets a thread of its own, in
 * which the script reads and sends. With a certificate the TLS handshake comes first, and the
 * script is called only if the connection is ready. Scripts may run at the same time, so whatever
 * they share must bear that. The destructor waits for all threads, and a script that doesn't
 * return holds it up.
 */
#include "tests/kit/ScriptedServer.h"

#include <arpa/inet.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <vector>

namespace {

template <class Object, class Write>
std::string toPem(Object* object, Write write) {
    BIO* const memory = BIO_new(BIO_s_mem());
    write(memory, object);
    char* text = nullptr;
    const long size = BIO_get_mem_data(memory, &text);
    // Copied before the BIO is freed, as the pointer leads into its memory.
    std::string pem(text, static_cast<size_t>(size));
    BIO_free(memory);
    return pem;
}

std::shared_ptr<SSL_CTX> makeTls(const TestCertificate& certificate) {
    std::shared_ptr<SSL_CTX> context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
    BIO* const chain = BIO_new_mem_buf(certificate.certificate.data(), -1);
    BIO* const secret = BIO_new_mem_buf(certificate.key.data(), -1);
    X509* const own = PEM_read_bio_X509(chain, nullptr, nullptr, nullptr);
    EVP_PKEY* const key = PEM_read_bio_PrivateKey(secret, nullptr, nullptr, nullptr);
    SSL_CTX_use_certificate(context.get(), own);
    SSL_CTX_use_PrivateKey(context.get(), key);
    // The context holds its own references to certificate and key, so these can go.
    X509_free(own);
    EVP_PKEY_free(key);
    BIO_free(chain);
    BIO_free(secret);
    return context;
}

}  // namespace

TestCertificate::TestCertificate(const std::string& host, int daysLeft) {
    constexpr long kDay = 24 * 60 * 60;
    EVP_PKEY* const pair = EVP_EC_gen("P-256");
    X509* const own = X509_new();
    X509_set_version(own, X509_VERSION_3);
    ASN1_INTEGER_set(X509_get_serialNumber(own), std::rand());
    X509_gmtime_adj(X509_getm_notBefore(own), -30 * kDay);
    // A negative number gives a certificate that has run out: -1 ended it a day ago.
    X509_gmtime_adj(X509_getm_notAfter(own), daysLeft * kDay);
    X509_set_pubkey(own, pair);
    X509_NAME* const name = X509_get_subject_name(own);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC,
                               reinterpret_cast<const unsigned char*>(host.c_str()), -1, -1, 0);
    // Issuer and subject are the same, as the certificate is signed with its own key. The
    // signature covers all fields, so they must be set before X509_sign.
    X509_set_issuer_name(own, name);
    X509_EXTENSION* const names =
        X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, ("DNS:" + host).c_str());
    X509_add_ext(own, names, -1);
    X509_sign(own, pair, EVP_sha256());
    certificate = toPem(own, PEM_write_bio_X509);
    key = toPem(pair, [](BIO* memory, EVP_PKEY* secret) {
        PEM_write_bio_PrivateKey(memory, secret, nullptr, nullptr, 0, nullptr, nullptr);
    });
    X509_EXTENSION_free(names);
    X509_free(own);
    EVP_PKEY_free(pair);
}

ScriptedServer::Connection::Connection(int socket, SSL_CTX* tls) : m_socket(socket) {
    if (tls) {
        m_tls = SSL_new(tls);
        SSL_set_fd(m_tls, socket);
        m_isReady = SSL_accept(m_tls) == 1;
    }
}

ScriptedServer::Connection::~Connection() {
    // After a failed handshake no TLS farewell may be sent.
    if (m_isReady && m_tls) {
        SSL_shutdown(m_tls);
    }
    SSL_free(m_tls);
    ::close(m_socket);
}

int ScriptedServer::Connection::receive(char* bytes, int size) {
    return m_tls ? SSL_read(m_tls, bytes, size)
                 : static_cast<int>(::recv(m_socket, bytes, static_cast<size_t>(size), 0));
}

std::string ScriptedServer::Connection::read() {
    std::string request;
    char piece[4096];
    // No size is known until the head is complete, so the loop goes on until then. If the blank
    // line begins at 100 and the body has 20 bytes, 124 are wanted. When the peer stops early,
    // what has arrived is returned.
    size_t wanted = std::string::npos;
    while (request.size() < wanted) {
        const int count = receive(piece, sizeof(piece));
        if (count <= 0) {
            break;
        }
        request.append(piece, static_cast<size_t>(count));
        const size_t end = request.find("\r\n\r\n");
        if (end != std::string::npos) {
            const size_t length = request.find("Content-Length: ");
            // The 16 skips the header's name, colon and space. A match behind the head belongs to
            // the body and doesn't count.
            wanted = end + 4 + (length < end ? std::stoul(request.substr(length + 16)) : 0);
        }
    }
    return request;
}

bool ScriptedServer::Connection::send(std::string_view bytes) {
    while (!bytes.empty()) {
        // At most 64 KiB at once, so the size fits an int. Less may be accepted, and the rest goes
        // out in the next round.
        const auto size = static_cast<int>(std::min<size_t>(bytes.size(), 1 << 16));
        const int count = m_tls ? SSL_write(m_tls, bytes.data(), size)
                                : static_cast<int>(::send(m_socket, bytes.data(),
                                                          static_cast<size_t>(size), MSG_NOSIGNAL));
        if (count <= 0) {
            return false;
        }
        bytes.remove_prefix(static_cast<size_t>(count));
    }
    return true;
}

void ScriptedServer::Connection::stall() {
    char ignored[256];
    // Answers nothing and blocks until the peer hangs up or the connection fails.
    while (receive(ignored, sizeof(ignored)) > 0) {
    }
}

void ScriptedServer::Connection::breakOff() {
    // With a linger time of 0 the close in the destructor resets the connection instead of ending
    // it in order. Clearing m_isReady drops the TLS farewell, too.
    const linger atOnce{1, 0};
    ::setsockopt(m_socket, SOL_SOCKET, SO_LINGER, &atOnce, sizeof(atOnce));
    m_isReady = false;
}

ScriptedServer::ScriptedServer(Script script, const TestCertificate* certificate)
    : m_script(std::move(script)), m_socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    if (certificate) {
        m_tls = makeTls(*certificate);
    }
    // The port stays 0, so the system picks a free one, which getsockname then reports.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof(address);
    if (::bind(m_socket, reinterpret_cast<sockaddr*>(&address), size) != 0 ||
        ::listen(m_socket, 16) != 0 ||
        ::getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
        throw std::runtime_error("no socket to listen on");
    }
    m_port = ntohs(address.sin_port);
    // Started last, since the thread uses the script, the TLS context and the socket.
    m_thread = std::thread([this] { accept(); });
}

ScriptedServer::~ScriptedServer() {
    ::shutdown(m_socket, SHUT_RDWR);
    // The shutdown wakes the waiting accept4 with an error. The socket is closed only after the
    // join, so its number can't be given to another file while the thread still uses it.
    m_thread.join();
    ::close(m_socket);
}

std::string ScriptedServer::url(const std::string& path) const {
    return (m_tls ? "https" : "http") + ("://localhost:" + std::to_string(m_port)) + path;
}

void ScriptedServer::accept() {
    std::vector<std::thread> connections;
    for (int socket; (socket = ::accept4(m_socket, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
        connections.emplace_back([this, socket] {
            Connection connection(socket, m_tls.get());
            if (connection.isReady()) {
                m_script(connection);
            }
        });
    }
    for (std::thread& connection : connections) {
        connection.join();
    }
}
