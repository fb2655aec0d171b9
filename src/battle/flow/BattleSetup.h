#pragma once

namespace Quest {

class Actor;
class BattleRun;

// Puts the party and all that shows it on the screen, from the quest's data.
void setUpBattle(BattleRun& run);
// The first cell of the front holds the captain, that of the back the friend's.
void markCaptain(Actor& actor, bool isFellow, bool isCoop);

}  // namespace Quest
