#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/arena/GrandPartyMatch.h"
#include "net/http/ServerCall.h"

// Whom the player can fight in the arena. The lists are made for each visit; nothing keeps them.
namespace ArenaOpponents {

struct Rival {
    std::string userCode;
    std::string name;
    int pointsForWin = 0;
    int pointsForLoss = 0;
    int ranking = 0;  // 0 for none
    std::vector<ArenaRivalMember> members;
};

// Somebody whom the game plays. Some stay only for a while.
struct Computer {
    int id = 0;
    int priority = 0;
    int category = 1;
    std::string userCode;
    std::string name;
    bool isBeaten = false;
    bool isLocked = true;
    int64_t endAt = 0;  // 0 for one who stays
    std::string rewardImage;
    std::string unlockCondition;
    std::vector<ArenaRivalMember> members;
};
struct Computers {
    std::vector<Computer> all;
    // Unlocked by the last fight; -1 for nobody.
    int unlockedId = -1;
};

struct Parties {
    std::vector<GrandPartyMatch::Rival> rivals;
    // How often others can still be asked for; -1 when the server doesn't say.
    int searchesLeft = -1;
    int searchesAdded = 0;
};

template <class List>
using Callback = std::function<void(RZHttpAgent& agent, ASYNC_RESULT result, const List& list)>;

void fetchRivals(RZHttpAgent& agent, Callback<std::vector<Rival>> done);
void fetchComputers(RZHttpAgent& agent, Callback<Computers> done);
void fetchParties(RZHttpAgent& agent, Callback<Parties> done);

// ---- for other replies that bring the same ----
std::vector<Rival> readRivals(const JsonTree& reply);
Parties readParties(const JsonTree& reply);
GrandPartyMatch::Rival readParty(yajl_val rival);
Computer readComputer(yajl_val computer);

}  // namespace ArenaOpponents
