#pragma once

#include <string>

namespace Quest {

class Actor;
class BattleRun;

// What is seen when an enemy does something of its own accord. The enemies wait for it.
void markActingEnemy(BattleRun& run, const Actor& enemy, bool isAnswer);
// In large letters; a tap ends it.
void announceEnemyAct(BattleRun& run, const std::string& text);
// A paralysed one that misses its turn.
void markHeldEnemy(BattleRun& run, const Actor& enemy);

}  // namespace Quest
