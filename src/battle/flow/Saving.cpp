#include "battle/flow/Saving.h"

#include "battle/actors/BattleSave.h"
#include "battle/flow/BattleRun.h"

namespace Quest {

void saveBattle(BattleRun& run, SaveWay way) {
    if (!run.hasPlayer) {
        return;
    }
    Battle& battle = *run.battle;
    // A movie skill saves by itself while it runs.
    battle.marks.resumeFlag = false;
    battle.marks.resumeValue = -1;
    keepBattle(battle, way == SaveWay::Now);
}

}  // namespace Quest
