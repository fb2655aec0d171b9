#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <exception>

#include "sample/server/GameServer.h"

// game_server [PORT]: runs until it is ended; shows the requests.
int main(int count, char** arguments) try {
    constexpr int kPort = 8080;
    GameServer server(count > 1 ? std::atoi(arguments[1]) : kPort);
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
