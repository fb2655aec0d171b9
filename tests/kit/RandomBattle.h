#pragma once

#include <cstdint>
#include <string>

#include "tests/kit/SampleResources.h"
#include "tests/kit/Stage.h"

namespace Quest {

class BattleRun;
class Dice;

// Looks on while a random battle is fought.
struct BattleWatcher {
    virtual ~BattleWatcher() = default;
    virtual void begin(BattleRun& run) = 0;
    virtual void tick(BattleRun& run) = 0;
};

// What the player does next: at times he uses a skill first.
void tapNext(BattleRun& run, Dice& dice);

}  // namespace Quest

// While it lives, random battles take the time of the made-up animations; without it nothing that
// is seen lasts. Made before the player's database.
class BattleAnimations {
public:
    BattleAnimations();

private:
    const Stage m_stage;
    const SampleResources m_resources;
    HeldResources m_fighters;
};

// A battle between made-up parties, played to its end without a screen. One seed gives one battle.
struct RandomBattle {
    // With a server's answer its enemies are fought; who is missing there is made up. In so many
    // of a hundred turns the player leaves the game and comes back, which must change nothing; with
    // a hundred in each of them.
    explicit RandomBattle(uint32_t seed, const std::string& answer = {}, int interruptions = 10,
                          Quest::BattleWatcher* watcher = nullptr);

    // What was wrong; empty when all went well.
    std::string fault;
    bool isWon = false;
    // The last turn in which the player left the game and came back.
    int interruptedTurn = 0;
    int turns = 0;
    int ticks = 0;
    int64_t damage = 0;
};
