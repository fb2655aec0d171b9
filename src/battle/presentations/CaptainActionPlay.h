#pragma once

namespace Quest {

class Actor;
class BattleRun;

// Lets a captain do what only he can, after a cut-in. False when there is nothing now.
bool playCaptainAction(BattleRun& run, Actor& captain);

}  // namespace Quest
