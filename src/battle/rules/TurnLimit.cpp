#include "battle/rules/TurnLimit.h"

#include "battle/actors/Battle.h"

namespace Quest {

bool isTurnLimitExceeded(const Battle& battle) {
    const QuestData& quest = battle.quest;
    const bool countsAll = quest.voyageQuestMissionLevel != 0 || quest.questData2.forceGameOver > 0;
    const int turns = countsAll ? battle.progress.battleTurns : battle.progress.turnsSinceContinue;
    return quest.turnLimit > 0 && turns > quest.turnLimit;
}

}  // namespace Quest
