/*
 * Relays TCP connections from a port of its own on the loopback address to the server. One thread
 * accepts and starts a carrier thread per connection, which copies bytes both ways until either
 * end stops, the line is cut or it closes. The byte count and the cut are shared by all
 * connections, so one busy connection can end the others. Waits are short polls, so that threads
 * soon see those flags.
 */
#include "tests/kit/Line.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <stdexcept>

namespace {

constexpr int kPollMs = 50;

sockaddr_in localAddress(int port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return address;
}

int portOf(const std::string& address) {
    return std::stoi(address.substr(address.rfind(':') + 1));
}

bool isReady(int socket) {
    pollfd entry{socket, POLLIN, 0};
    return ::poll(&entry, 1, kPollMs) > 0;
}

}  // namespace

// Port 0 lets the system choose a free one, and getsockname then tells which, for m_address. The
// thread starts last, when the socket it polls is listening.
Line::Line(const std::string& server, const Cut& cut) : m_server(server), m_cut(cut) {
    m_socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address = localAddress(0);
    socklen_t size = sizeof(address);
    auto* const any = reinterpret_cast<sockaddr*>(&address);
    if (m_socket < 0 || ::bind(m_socket, any, size) != 0 || ::listen(m_socket, 64) != 0 ||
        ::getsockname(m_socket, any, &size) != 0) {
        throw std::runtime_error("no port is free");
    }
    m_address = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    m_acceptor = std::thread([this] { accept(); });
}

// The acceptor is joined first, as it alone adds to m_carriers; after that the loop needs no lock.
Line::~Line() {
    m_isClosing = true;
    m_acceptor.join();
    for (std::thread& carrier : m_carriers) {
        carrier.join();
    }
    ::close(m_socket);
}

void Line::accept() {
    while (!m_isClosing) {
        if (!isReady(m_socket)) {
            continue;
        }
        const int client = ::accept4(m_socket, nullptr, nullptr, SOCK_CLOEXEC);
        if (client >= 0) {
            const std::lock_guard lock(m_mutex);
            m_carriers.emplace_back([this, client] { carry(client); });
        }
    }
}

void Line::carry(int client) {
    const int server = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address = localAddress(portOf(m_server));
    // During a cut the server isn't even called, and the client, though accepted, is closed at
    // once.
    bool isOpen =
        !isCut() && ::connect(server, reinterpret_cast<sockaddr*>(&address), sizeof(address)) == 0;
    std::array<pollfd, 2> ends{pollfd{client, POLLIN, 0}, pollfd{server, POLLIN, 0}};
    while (isOpen && !m_isClosing) {
        if (::poll(ends.data(), ends.size(), kPollMs) > 0) {
            isOpen = (!ends[0].revents || pass(client, server)) &&
                     (!ends[1].revents || pass(server, client));
        }
        // Asked after quiet polls too, so that a cut also ends connections that carry nothing.
        isOpen = isOpen && !isCut();
    }
    ::close(server);
    ::close(client);
}

// False at the end of the connection.
bool Line::pass(int from, int to) {
    std::array<char, 1024> bytes;
    const ssize_t count = ::recv(from, bytes.data(), bytes.size(), 0);
    // An error gives -1, which must not lower the count. The bytes are counted before the cut is
    // checked, so the piece that reaches the limit is lost itself: with afterBytes 1500 and two
    // pieces of 1024, the first passes and the second is dropped.
    m_bytes += std::max<ssize_t>(count, 0);
    return count > 0 && !isCut() && ::send(to, bytes.data(), count, MSG_NOSIGNAL) == count;
}

bool Line::isCut() {
    const std::lock_guard lock(m_mutex);
    const auto now = std::chrono::steady_clock::now();
    // Whichever thread first sees the limit reached starts the break. m_wasCut then stays true, so
    // the count can't cause a second one; a cut lasting 0 ms never starts.
    if (!m_wasCut && m_cut.lasting.count() > 0 && m_bytes >= m_cut.afterBytes) {
        m_wasCut = true;
        m_mended = now + m_cut.lasting;
    }
    return m_isHeldCut || (m_wasCut && now < m_mended);
}
