#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "db/master/MstMapGame.h"

struct BoardMap;

// Somebody to beat in an area of the board game.
struct BoardBoss {
    int64_t id = 0;  // of his row
    int64_t characterId = 0;
    int64_t questId = 0;
    int64_t trademarkId = 0;
    bool isLast = false;
    bool isIntruder = false;
    int points = 0;  // before laps and coefficients count
};

// An area of the board game, as the master data have it.
struct BoardArea {
    int id() const { return row.serverId; }
    // Null for none.
    const BoardBoss* lastBoss() const;
    // Of those on the way.
    int countBossesOnTheWay() const;
    // What a roll costs now.
    int getRollStamina() const;

    masterdb5::MstMapGame row;
    std::vector<BoardBoss> bosses;  // in their order, the intruder not among them
    std::optional<BoardBoss> intruder;
    std::string obstacleMessage;  // as he breaks a block
    std::string birdMessage;      // as he comes
};

namespace BoardAreas {

std::optional<BoardArea> find(int mapGameId);
// The island whose look a map has: the map's own, else that of its area.
int getIsland(const BoardMap& map, int mapGameId);
// In their order.
std::vector<BoardArea> ofLeague(int leagueId);

// How far the player is there.
bool isNew(int mapGameId);
bool isCleared(int mapGameId);
bool isOpen(int mapGameId);
// A voyage has begun there, or was sailed to its end.
void countTry(int mapGameId);
void countClear(int mapGameId);

// The boss of a quest. Without a quest it is the character "enemyCharacterId", who gives no points.
BoardBoss findBoss(int questId, int enemyCharacterId);

}  // namespace BoardAreas

// What grows with the laps.
namespace BoardNumbers {

int64_t getAttack(int64_t base, int lapLevel, double coefficient);
int64_t getStamina(int64_t base, int lapLevel, double coefficient);
int64_t getPoints(int64_t base, int lapLevel, double coefficient);
// The factor on a boss's sign: how much the intruder and a boost raise his points.
float getSign(float trigger, float boost);
// The steps of a roll under a buff and a debuff.
int getSteps(int roll, int buff, int debuff);

}  // namespace BoardNumbers
