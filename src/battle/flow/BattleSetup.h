#pragma once

namespace Quest {

class Actor;
class BattleRun;

// Puts the party and all that shows it on the screen, from the quest's data.
void setUpBattle(BattleRun& run);
// The first cell of the front holds the captain, that of the back the friend's. In a battle for two
// the partner's captain stands in front of the own one.
void markCaptain(Actor& actor, bool isFellow, bool isCoop);

}  // namespace Quest
