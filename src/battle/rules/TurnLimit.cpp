/*
 * Measures the turns begun against the quest's limit and tells whether a fallen party may go on. A
 * limit of 0 or less means none.
 */
#include "battle/rules/TurnLimit.h"

#include <algorithm>

#include "battle/actors/Battle.h"

namespace Quest {
namespace {

int turnsBegun(const Battle& battle) {
    const QuestData& quest = battle.quest;
    // Either setting makes a continue give no turns back, as all turns of the battle count.
    const bool countsAll = quest.voyageQuestMissionLevel != 0 || quest.questData2.forceGameOver > 0;
    return countsAll ? battle.progress.battleTurns : battle.progress.turnsSinceContinue;
}

}  // namespace

bool isTurnLimitExceeded(const Battle& battle) {
    return battle.quest.turnLimit > 0 && turnsBegun(battle) > battle.quest.turnLimit;
}

int turnsLeft(const Battle& battle) {
    const int limit = battle.quest.turnLimit;
    // With a limit of 10 and 3 turns begun, 8 are left. Before the first turn the clamp keeps 11
    // down to 10.
    return std::clamp(limit - turnsBegun(battle) + 1, 0, std::max(0, limit));
}

bool isTurnLimitFinal(const Battle& battle) {
    return battle.quest.turnLimit > 0 && battle.quest.questData2.forceGameOver > 0;
}

bool mayPayToGoOn(const Battle& battle) {
    const bool isWithoutTurns = isTurnLimitFinal(battle) &&
                                battle.quest.voyageQuestMissionLevel <= 0 &&
                                battle.progress.battleTurns >= battle.quest.turnLimit;
    const bool isPartnersFall =
        battle.isCoop() && battle.field.status.gameOverReason == GameOverReason::Resumed;
    // A continueLimit of 0 forbids paying; other values pass here.
    return battle.quest.continueLimit != 0 && !isWithoutTurns && !isPartnersFall;
}

bool areTurnsRunningOut(const Battle& battle) {
    constexpr int kSpareTurns = 2;
    // The present wave is included.
    const int wavesLeft = static_cast<int>(battle.quest.waves.size()) - battle.progress.wave;
    return turnsLeft(battle) <= wavesLeft + kSpareTurns;
}

}  // namespace Quest
