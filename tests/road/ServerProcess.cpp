/*
 * Runs the game server in a forked child, so that it outlives a killed phone. The child first
 * sends two addresses over a socket pair, the server's and that of the Line, and then answers each
 * one-byte question with the server's figures. The constructor reads both addresses, so it returns
 * only when the server can be reached or has died.
 */
#include "tests/road/ServerProcess.h"

#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <new>
#include <stdexcept>

#include "framework/core/Clock.h"
#include "sample/server/Player.h"
#include "tests/kit/TestPhone.h"
#include "tests/road/Deals.h"

namespace {

void say(int socket, const std::string& text) {
    ::send(socket, text.c_str(), text.size() + 1, MSG_NOSIGNAL);
}

// A text ends at its zero byte, or early if the other side is gone.
std::string hear(int socket) {
    std::string text;
    for (char byte = 0; ::recv(socket, &byte, 1, 0) == 1 && byte;) {
        text += byte;
    }
    return text;
}

}  // namespace

ServerProcess::ServerProcess(const Plan& plan) {
    void* const shared = ::mmap(nullptr, sizeof(std::atomic<int>), PROT_READ | PROT_WRITE,
                                MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    int sockets[2];
    if (shared == MAP_FAILED || ::socketpair(AF_UNIX, SOCK_STREAM, 0, sockets) != 0) {
        throw std::runtime_error("no room for a server");
    }
    // Shared memory, because the phone's process id is set after the fork; 0 means there is nobody
    // to kill.
    m_phone = new (shared) std::atomic<int>(0);
    // Output still in the buffers would be copied by the fork and might be printed twice.
    std::fflush(nullptr);
    m_process = ::fork();
    if (m_process == 0) {
        ::close(sockets[0]);
        serve(plan, sockets[1]);
    }
    ::close(sockets[1]);
    m_socket = sockets[0];
    m_address = hear(m_socket);
    m_line = hear(m_socket);
}

ServerProcess::~ServerProcess() {
    ::kill(m_process, SIGKILL);
    ::waitpid(m_process, nullptr, 0);
    ::close(m_socket);
    ::munmap(m_phone, sizeof *m_phone);
}

void ServerProcess::serve(const Plan& plan, int socket) const {
    // Not longer than the test, however that ends.
    ::prctl(PR_SET_PDEATHSIG, SIGKILL);
    Clock::hold(kNoonInJapan * 1'000'000);
    GameServer server;
    equipForDeals(*server.player());
    for (const auto& [path, answer] : plan.answers) {
        server.answer(path, answer);
    }
    server.setObserver([&](const GameServer::Request& request) {
        if (request.path.substr(0, request.path.find('?')) == plan.lastRequest && *m_phone > 0) {
            ::kill(m_phone->exchange(0), SIGKILL);
        }
    });
    const Line line(server.address(), plan.cut);
    say(socket, server.address());
    say(socket, line.address());
    for (char question = 0; ::recv(socket, &question, 1, 0) == 1;) {
        // Takes back the planned answers before the figures are told.
        if (question == 'b') {
            for (const auto& [path, answer] : plan.answers) {
                server.answer(path, {});
            }
        }
        say(socket, figuresAtServer(server));
    }
    // Skips the destructors and exit handlers inherited from the test.
    std::_Exit(0);
}

std::string ServerProcess::ask(char question) const {
    ::send(m_socket, &question, 1, MSG_NOSIGNAL);
    return hear(m_socket);
}
