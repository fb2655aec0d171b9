#pragma once

namespace Quest {

class BattleRun;

// Leads a battle that was interrupted back to the turn in which it was saved. False when it had
// none yet and begins like a new one.
bool resumeTurn(BattleRun& run);

}  // namespace Quest
