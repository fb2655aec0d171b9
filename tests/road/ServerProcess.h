#pragma once

#include <atomic>
#include <map>
#include <string>

#include "sample/server/GameServer.h"
#include "tests/kit/Line.h"

// The stand-in server in a process of its own, for tests that start the game in others: who forks
// beside running threads may hang.
class ServerProcess {
public:
    struct Plan {
        // Instead of the usual ones.
        std::map<std::string, GameServer::Answer> answers;
        // The phone's process ends as this request comes; the server still does it.
        std::string lastRequest;
        Line::Cut cut;
    };
    explicit ServerProcess(const Plan& plan = {});
    ~ServerProcess();
    ServerProcess(const ServerProcess&) = delete;
    ServerProcess& operator=(const ServerProcess&) = delete;

    // By the line that may be cut, or past it.
    const std::string& line() const { return m_line; }
    const std::string& address() const { return m_address; }
    // Which process the last request ends.
    std::atomic<int>& phone() { return *m_phone; }

    // From now on it answers as usual.
    void behave() const { ask('b'); }
    // What the player has, a line for each of these figures.
    std::string figures() const { return ask('f'); }

private:
    [[noreturn]] void serve(const Plan& plan, int socket) const;
    std::string ask(char question) const;

    std::atomic<int>* m_phone;  // shared between the processes
    int m_process = 0;
    int m_socket = -1;
    std::string m_address;
    std::string m_line;
};
