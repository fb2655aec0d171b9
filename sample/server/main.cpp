#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <exception>

#include "sample/server/GameServer.h"
#include "sample/server/World.h"

// game_server [PORT [PLAYER]]: runs until it is ended; shows the requests. PLAYER is who begins on
// a new phone, a file of sample/server/players.
int main(int count, char** arguments) try {
    constexpr int kPort = 8080;
    const char* const start = count > 2 ? arguments[2] : "beginner";
    GameServer server(count > 1 ? std::atoi(arguments[1]) : kPort,
                      std::make_shared<sample::World>("", start));
    server.setObserver([](const GameServer::Request& request) {
        std::printf("%s %s %s\n", request.method.c_str(), request.path.c_str(),
                    request.body.c_str());
        std::fflush(stdout);
    });
    std::printf("%s\n", server.address().c_str());
    std::fflush(stdout);
    ::pause();
} catch (const std::exception& fault) {
    std::fprintf(stderr, "%s\n", fault.what());
    return 1;
}
