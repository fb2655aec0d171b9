#include "battle/actors/Battle.h"
#include "battle/effects/Announcements.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/states/States.h"
#include "framework/core/Log.h"

namespace Quest::states {

bool showTitle(BattleRun& run) {
    showQuestTitle(run, run.battle->quest.title);
    return true;
}

bool showSupporters(BattleRun& run) {
    notBuilt("supporters at a battle's start");
    return true;
}

bool openFirstWave(BattleRun& run) {
    const Wave* wave = run.battle->wave();
    return wave && wave->isBoss ? warnOfBoss(run) : showWave(run);
}

}  // namespace Quest::states
