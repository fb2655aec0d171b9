#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "data/boardgame/BoardMap.h"
#include "data/boardgame/BoardPlay.h"
#include "framework/json/JsonTree.h"

struct CardNumbers;

// Takes over what the server says of a play. Whatever a reply gives is the player's at once; the
// play only keeps what he still has to see.
namespace BoardReplies {

BoardMap::Hand readHand(yajl_val hand);
std::map<int64_t, int> readGrowthLevels(yajl_val levels);

// Takes the gifts of the point goals that were reached, and the player's figures beside them.
void takePointGifts(const JsonTree& reply, yajl_val goals, std::vector<BoardReward>& rewards);

// Of a roll, or of the way chosen at a branch. False for a reply that can't be one.
struct Move {
    bool isRoll = false;
    int rollStamina = 0;  // what it has cost
    int gainedStamina = 0;
};
bool takeMove(const JsonTree& reply, const BoardMap& map, BoardPlay& play, Move& move);

// Replaces the play by what the server has of it. False, and nothing changes, for a reply without a
// map.
bool takeSync(const JsonTree& reply, BoardPlay& play);

// What a used card did.
struct CardResult {
    bool hasWorked = false;
    std::vector<int64_t> beaten;  // characters
};
CardResult takeCard(const JsonTree& reply, const CardNumbers& card, BoardPlay& play);
// The hand that is left.
void takeHand(yajl_val hand, BoardPlay& play);

// Of a battle that was won. A kept reply, which is read again, has been taken already.
void takeBattle(const JsonTree& reply, yajl_val result, bool isAtIntruder, BoardPlay& play);

// Who has fought, and who is beaten.
enum class Fighters { Sync, Battle, Card };
void takeFighters(yajl_val reply, Fighters from);

}  // namespace BoardReplies
