#pragma once

namespace Quest {

class BattleRun;

// Puts the party and all that shows it on the screen, from the quest's data.
void setUpBattle(BattleRun& run);

}  // namespace Quest
