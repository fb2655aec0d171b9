#pragma once

#include <openssl/ssl.h>

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <thread>

// A certificate that vouches for itself and for nobody else, with its key.
struct TestCertificate {
    explicit TestCertificate(const std::string& host, int daysLeft = 1);

    std::string certificate;  // PEM
    std::string key;
};

// A server on this machine that answers each connection as the test has scripted it, byte by byte.
class ScriptedServer {
public:
    // One connection. It closes in order when the script returns.
    class Connection {
    public:
        Connection(int socket, SSL_CTX* tls);
        ~Connection();
        Connection(const Connection&) = delete;
        Connection& operator=(const Connection&) = delete;

        bool isReady() const { return m_isReady; }

        // The request with its body.
        std::string read();
        // False once the client has gone.
        bool send(std::string_view bytes);
        // Silence until the client goes.
        void stall();
        // Breaks off instead of closing in order.
        void breakOff();

    private:
        int receive(char* bytes, int size);

        int m_socket;
        SSL* m_tls = nullptr;
        bool m_isReady = true;
    };
    using Script = std::function<void(Connection&)>;

    // Speaks TLS when it has a certificate.
    explicit ScriptedServer(Script script, const TestCertificate* certificate = nullptr);
    ~ScriptedServer();
    ScriptedServer(const ScriptedServer&) = delete;
    ScriptedServer& operator=(const ScriptedServer&) = delete;

    std::string url(const std::string& path = "/") const;

private:
    void accept();

    const Script m_script;
    std::shared_ptr<SSL_CTX> m_tls;
    int m_socket;
    int m_port = 0;
    std::thread m_thread;
};
