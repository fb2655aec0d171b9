#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "sample/server/Held.h"

namespace sample {
class Player;
class World;
}  // namespace sample

// A game server for a try-out and for tests, on this machine. What its players have, and how it
// answers them, is up to its World; this speaks to the phones, and hands out the made-up resources.
class GameServer {
public:
    using World = sample::World;

    // A free port unless one is named. Without a world it has one of its own.
    explicit GameServer(int port = 0, std::shared_ptr<World> world = nullptr);
    ~GameServer();
    GameServer(const GameServer&) = delete;
    GameServer& operator=(const GameServer&) = delete;

    // As "http://127.0.0.1:8080".
    const std::string& address() const;

    // How a path, with or without its query, is answered from now on; what is left out stays as
    // usual.
    struct Answer {
        enum class Connection { Whole, BreaksAtOnce, BreaksHalfway, Garbles };

        int status = 200;
        std::optional<std::string> body = std::nullopt;
        Connection connection = Connection::Whole;
        std::chrono::milliseconds delay{0};
        // After so many answers the usual ones come again.
        int times = 1'000'000;
    };
    void answer(const std::string& path, Answer answer);

    struct Request {
        std::string method;
        std::string path;  // with the query
        std::string session;
        std::string body;  // deciphered
    };
    // What has come since the last call.
    std::vector<Request> takeRequests();
    // Requests that no endpoint fits, since the last call; they got a 404.
    std::vector<std::string> takeUnknown();

    World& world() const;
    // Who has logged in last, or will be the first.
    sample::Held<sample::Player> player() const;
    // One of his figures, to look at or to set.
    double userValue(const std::string& member) const;
    void setUserValue(const std::string& member, double value);
    // Called with each request, on the server's threads.
    void setObserver(std::function<void(const Request&)> observer);

private:
    struct Core;
    const std::unique_ptr<Core> m_core;
};
