#pragma once

namespace Quest {

class BattleRun;

// Leads a battle that was interrupted back to the turn in which it was saved.
void resumeTurn(BattleRun& run);

}  // namespace Quest
