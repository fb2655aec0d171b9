#pragma once

#include <atomic>
#include <chrono>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// A line between the phone and a server that breaks once: after so many bytes in both directions
// all connections end at once, in the middle of whatever they carry, and for a while nobody gets
// through.
class Line {
public:
    struct Cut {
        int64_t afterBytes = 0;
        std::chrono::milliseconds lasting{0};
    };
    Line(const std::string& server, const Cut& cut);
    ~Line();
    Line(const Line&) = delete;
    Line& operator=(const Line&) = delete;

    // As "http://127.0.0.1:8080".
    const std::string& address() const { return m_address; }
    // Cuts it, until it is mended.
    void setCut(bool isCut) { m_isHeldCut = isCut; }

private:
    void accept();
    void carry(int client);
    bool pass(int from, int to);
    bool isCut();

    const std::string m_server;
    const Cut m_cut;
    std::string m_address;
    int m_socket = -1;
    std::atomic<bool> m_isClosing = false;
    std::atomic<bool> m_isHeldCut = false;
    std::atomic<int64_t> m_bytes = 0;
    std::mutex m_mutex;  // guards what follows
    std::chrono::steady_clock::time_point m_mended;
    bool m_wasCut = false;
    std::vector<std::thread> m_carriers;
    std::thread m_acceptor;
};
