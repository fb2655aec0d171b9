/*
 * Kills the game in the middle of its first start and then starts it again on the same device,
 * each in a child process so that the caller survives. The second start finds what the first left
 * in the device's folder, the server's world included. Only an exit code or a signal number comes
 * back from a child, and both functions turn that into their answer.
 */
#include "tests/road/InterruptedStart.h"

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>

#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserModel.h"
#include "framework/core/TextFormat.h"
#include "litesql/DataSource.h"
#include "sample/server/Player.h"
#include "tests/road/Player.h"

bool killFirstStart(const std::string& device, const Interruption& moment) {
    const int status = runInOwnProcess([&] {
        Player player(device);
        std::atomic<int> requests = 0;
        // Set before the game goes on, so that counting begins with 1: a moment with request 3
        // ends the process at the third request.
        player.server.setObserver([&](const GameServer::Request&) {
            if (++requests == moment.request) {
                ::usleep(moment.microseconds);
                ::kill(::getpid(), SIGKILL);
            }
        });
        player.comesHome();
    });
    return WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL;
}

std::string startAgain(const std::string& device) {
    // These codes keep clear of 1, which endOwnProcess() gives for a failed expectation and which
    // ends up as "fails".
    constexpr int kNotHome = 10;
    constexpr int kOtherPlayer = 11;
    constexpr int kFewerCharacters = 12;
    const int status = runInOwnProcess([&] {
        int fault = 0;
        {
            // The inner scope destroys the player before _Exit(), which runs no destructors; his
            // own checks the server and the Java side.
            Player player(device);
            if (!player.comesHome()) {
                player.phone.savePicture("build/pictures/road-lost.png");
                fault = kNotHome;
            } else if (UserModel::getSelf().code != "123456789") {
                fault = kOtherPlayer;
            } else if (litesql::select<UserCharacterModel>().count() !=
                       static_cast<int64_t>(player.server.player()->characters().size())) {
                fault = kFewerCharacters;
            }
        }
        if (fault) {
            std::_Exit(fault);
        }
    });
    // Comes first because WEXITSTATUS() means something only for a process that ended by itself.
    if (WIFSIGNALED(status)) {
        return "ended by signal " + std::to_string(WTERMSIG(status));
    }
    switch (WEXITSTATUS(status)) {
    case 0: return "";
    case kNotHome: return "doesn't come home";
    case kOtherPlayer: return "another player";
    case kFewerCharacters: return "characters are missing";
    default: return "fails";
    }
}
