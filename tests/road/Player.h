#pragma once

#include <atomic>
#include <functional>
#include <string>
#include <vector>

#include "sample/server/GameServer.h"
#include "tests/kit/PhoneTaps.h"

namespace Quest {
class BattleRun;
}

// Who starts the game on a device, as often as a test wants: a process can do that once.

// Runs it in a process of its own and answers how that ended, as waitpid() does. Somebody else may
// want to know the process's number.
int runInOwnProcess(const std::function<void()>& start, std::atomic<int>* process = nullptr);
// The same for a start that has to end well.
void inOwnProcess(const std::function<void()>& start);
// Ends this one at once, whatever its threads are doing; a test that has failed here fails.
[[noreturn]] void endOwnProcess(bool isWell = true);
// Ends this one as a phone does that needs the memory, unless the test has failed.
void killOwnProcess();
// Throws unless it was: what follows needs what was played until then.
void requireKilled(int status);

// Taps the first of the party who may be tapped. False when nobody may.
bool tapNextAlly(Phone& phone, const Quest::BattleRun& run);

// Somebody who plays on a phone.
struct PhoneOwner : PhoneTaps {
    PhoneOwner(const std::string& device, const std::string& server, int width = 640,
               int height = 960);

    bool waitFor(const std::function<bool()>& mark) { return phone.runUntil(mark, 20); }
    // At a place that may still have to come.
    bool tapUntil(float x, float y, const std::function<bool()>& mark);
    // Through the questions and stories on the way, as an impatient player does it.
    bool goesOnUntil(const std::function<bool()>& mark);
    bool comesHome();
    // From the home screen over sea and map to the helpers of the first quest.
    bool goesToHelpers();
    // Whoever greets him there has been answered.
    static bool isHome();

private:
    Phone m_phone;
};

struct OwnServer {
    GameServer server;
};

// A player with his phone and the stand-in server.
struct Player : OwnServer, PhoneOwner {
    // "start" is who he is at first, a file of sample/server/players.
    explicit Player(const std::string& device, int width = 640, int height = 960,
                    const std::string& start = "newcomer");
    ~Player();

    // As "POST /users/sessions", without those that come whenever they like.
    std::vector<std::string> takeRequests();
    // Keeps a picture of the screen to look at.
    void look(const std::string& name);

    // From the launch to the title, which stands.
    void waitForTitle();
    // On to the login.
    void tapThroughTitle();

    static bool isLoggedIn();
};

// What somebody plays until his game is killed, of which nothing ends in order.
template <class Kind>
void inKilledProcess(const std::string& device, const std::function<void(Kind& player)>& play) {
    requireKilled(runInOwnProcess([&] {
        Kind player(device);
        play(player);
        killOwnProcess();
    }));
}
